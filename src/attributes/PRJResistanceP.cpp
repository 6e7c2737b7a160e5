/*
 * Moves the coefficients of a resistance along three axes, its filter efficiencies and its flow
 * direction between record, sheet and printout. The record holds most values. The angle vector,
 * the curve and the choice of what the sheet shows are members beside it, so `setFromRecord`,
 * `writeReferences` and `exchangeRecords` have to look after those they concern. In `exchange`,
 * model and formula come before the coefficients, because they decide which of these
 * `exchangeDirection` takes.
 */
#include "attributes/PRJResistanceP.h"

#include <algorithm>
#include <ostream>

#include "attributes/AttributeDump.h"
#include "base/NearlyEqual.h"
#include "data/CodeMap.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/ResistanceDataSet.h"
#include "records/RecordExchange.h"

using zyndata::Access;
using zyndata::Checked;
using zyndata::CodeMap;
using zyndata::ResistanceDataSet;

PRJResistanceP::PRJResistanceP(const ResistanceAttributeRecord& record) : RecordAttribute(record) {
  // Needed for `angleVector_`, which the base does not know.
  setFromRecord(record);
}

void PRJResistanceP::setFromRecord(const ResistanceAttributeRecord& record) {
  data = record;
  angleVector_ = {record.angleVector[0], record.angleVector[1], record.angleVector[2]};
}

void PRJResistanceP::writeReferences(ResistanceAttributeRecord& record) const {
  // `exchange` changes the member alone, so a record that is handed out must take the vector from
  // there and not from `data`, where it may be out of date.
  for (int i = 0; i < 3; ++i) record.angleVector[i] = static_cast<float>(angleVector_[i]);
}

const ResistanceDirectionData& PRJResistanceP::along(uint32_t direction) const {
  // Static, so that the reference outlives the call. Directions 0 and 4 both have the index -1 and
  // end here.
  static constexpr ResistanceDirectionData none{.freeAreaRatio = 0};
  const int index = directionIndex(direction);
  return index < 0 ? none : data.directions[index];
}

float PRJResistanceP::getFilterEfficiency(uint32_t species) const {
  // Species 1 reads place 0. Without the lower test, 0 - 1 would wrap round to a huge unsigned
  // index.
  return species >= 1 && species <= data.filterEfficiencies.size() ? data.filterEfficiencies[species - 1] : 0;
}

void PRJResistanceP::removeCurvePointAt(std::size_t index) {
  // An index past the end is ignored: with 3 points, 3 does nothing.
  if (index < curve_.size()) curve_.removeAt(index);
}

static bool isSameDirection(const ResistanceDirectionData& a, const ResistanceDirectionData& b) {
  return allNearlyEqual({{a.freeAreaRatio, b.freeAreaRatio},
                         {a.lengthScale, b.lengthScale},
                         {a.coeffA, b.coeffA},
                         {a.coeffB, b.coeffB},
                         {a.powerIndex, b.powerIndex}});
}

bool PRJResistanceP::isEqual(const PRJResistanceP& other) const {
  // Compares what is kept, not just what the chosen model uses: two planar resistances that differ
  // along x alone are unequal.
  const ResistanceAttributeRecord &a = data, &b = other.data;
  return a.resistanceModel == b.resistanceModel && a.resistanceModelType == b.resistanceModelType &&
         a.lossCoefficientMode == b.lossCoefficientMode && a.flowDirectionType == b.flowDirectionType &&
         a.filtrationActive == b.filtrationActive && a.transparent == b.transparent &&
         std::ranges::equal(a.directions, b.directions, isSameDirection) && angleVector_ == other.angleVector_ &&
         std::ranges::equal(a.filterEfficiencies, b.filterEfficiencies, nearlyEqual) &&
         nearlyEqual(a.referenceLength, b.referenceLength);
}

void PRJResistanceP::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ResistanceDataSet*>(&all)) {
    set->setConcentrationsAvailable(set->filter.concentrationName.getCodeCount() > 0);
  }
  PRJProperty::fillDataSet(all);
}

// Side by side, since neither depends on the other: where one list ends, its last stays on show.
void PRJResistanceP::showEach(const std::function<void()>& look) {
  std::vector<Shown> all;
  for (uint32_t i = 0; i < data.directions.size(); ++i) {
    // A direction that equals a default one gets no view of its own.
    if (!isSameDirection(data.directions[i], {})) all.push_back({i + 1, shown_.species});
  }
  std::size_t place = 0;
  // With values along x and z and species at places 0, 3 and 7, the views are (1, 0), (3, 3) and
  // (3, 7): each species is written to its own view and all later ones, and the third view begins
  // as a copy of the second. Without any direction, the one now on show is used.
  for (const uint32_t species : placesOfValues(data.filterEfficiencies)) {
    if (place == all.size()) all.push_back(all.empty() ? shown_ : all.back());
    for (std::size_t i = place; i < all.size(); ++i) all[i].species = species;
    ++place;
  }
  showEachOf(shown_, all, look);
}

void PRJResistanceP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<ResistanceDataSet*>(&all)) {
    x(set->resistanceType, CodeMap<1, 1, 0>::field(data.resistanceModel));
    x(set->lossCoefficientBasedOn, data.lossCoefficientMode);
    x(set->formulaType, CodeMap<1, 1, 0>::field(data.resistanceModelType));
    x(set->direction, shown_.direction);
    // The volume's z and the planar group share `directions[2]`. Only the group of the chosen
    // model may write there, or the planar one, coming last, would overwrite the other.
    for (int i = 0; i < 3; ++i) exchangeDirection(x, set->volume[i], data.directions[i], false);
    exchangeDirection(x, set->planar, data.directions[2], true);
    x(set->externalAngledResistance, data.flowDirectionType);
    x(set->flowDirection, angleVector_);
    x(set->transparentToRadiation, data.transparent);
    // One unit serves length scale and reference length: it is read from the first direction and
    // written to both.
    x(set->lengthUnit,
      Access{[this] { return data.directions[0].lengthScaleUnit; },
             [this](uint32_t unit) { data.directions[0].lengthScaleUnit = data.referenceLengthUnit = unit; }});
    x(set->inverseLengthUnit, data.directions[0].coeffAUnit);
    x(set->filter.active, data.filtrationActive);
    x(set->filter.concentrationName, shown_.species);
    for (std::size_t i = 0; i < data.filterEfficiencies.size(); ++i) {
      x(set->filter.percentages[i], data.filterEfficiencies[i]);
    }
    x(set->referenceLength, data.referenceLength);
  }
  PRJProperty::exchange(x, all);
}

// A user changes what the sheet shows: the coefficients of the chosen model, by the chosen formula.
void PRJResistanceP::exchangeDirection(zyndata::Exchange& x, zyndata::ResistanceCoefficientGroup& group,
                                       ResistanceDirectionData& direction, bool isPlanar) {
  constexpr uint32_t advanced = 1;
  // Tests the model, not the number: with model 0 the planar group counts and the volume's do not,
  // with model 1 the reverse. `data` is read when the test runs, so it sees a model taken just
  // before.
  const auto counts = [=, this](float) { return (data.resistanceModel == 0) == isPlanar; };
  x(group.freeAreaRatio, Checked{direction.freeAreaRatio, counts}, zyndata::Change::coefficients);
  // `coeffA` has two fields in the sheet, and the formula picks one: type 1 takes `aCoefficient`,
  // any other `lossCoefficient`.
  x(group.lossCoefficient,
    Checked{direction.coeffA, [=, this](float a) { return counts(a) && data.resistanceModelType != advanced; }});
  x(group.aCoefficient,
    Checked{direction.coeffA, [=, this](float a) { return counts(a) && data.resistanceModelType == advanced; }});
  x(group.bCoefficient, Checked{direction.coeffB, counts});
  x(group.lengthScale, Checked{direction.lengthScale, counts});
  x(group.index, Checked{direction.powerIndex, counts});
}

void PRJResistanceP::exchangeRecords(RecordExchange& x) {
  curve_.exchangeRecords(x, "curve");
  // Kept here as well, because the record's floats would lose digits of what the user gave.
  x("angleVector", angleVector_);
  x("shownDirection", shown_.direction);
  x("shownSpecies", shown_.species);
}

std::ostream& PRJResistanceP::print(std::ostream& stream) const {
  AttributeDump dump(stream, *this);
  dump.line(1, "ResistanceModel", data.resistanceModel);
  dump.line(1, "ResistanceModelType", data.resistanceModelType);
  dump.line(1, "LossCoefficientMode", data.lossCoefficientMode);
  dump.line(1, "Transparent", data.transparent);
  stream << '\n';
  for (int i = 0; i < 3; ++i) {
    const ResistanceDirectionData& direction = data.directions[i];
    // Counted from 0 here, so z is printed as 2, where the getters take 3.
    dump.line(2, "Direction", i);
    dump.line(2, "FreeAreaRatio", direction.freeAreaRatio);
    dump.value(2, "LengthScale", direction.lengthScale, direction.lengthScaleUnit);
    dump.line(2, "CoeffA", direction.coeffA);
    dump.line(2, "CoeffB", direction.coeffB);
    dump.line(2, "PowerIndex", direction.powerIndex);
    stream << '\n';
  }
  const bool isAngled = data.flowDirectionType == 1;
  dump.line(1, "Flow Direction", isAngled ? "Angled" : "Normal");
  if (isAngled) stream << "        Unit-Vector:\n" << angleVector_ << '\n';
  // Printed even while the filter is inactive; the line after the list tells whether it is.
  for (const float efficiency : data.filterEfficiencies) dump.line(2, "Filtration", efficiency);
  dump.line(2, "Filtration Active", data.filtrationActive);
  dump.rule();
  return stream;
}
