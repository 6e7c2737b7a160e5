/*
 * Turns a plate with holes into a flat resistance and, if the flow is to be straightened, a source
 * of the same shape. The free area is either given or follows from the holes, and the second case
 * is worked out anew wherever it is needed. The resistance type decides whether the loss comes
 * from one coefficient, from the user's own formula values or from a computed curve. Edits go
 * straight into the record, with the free area settled after the holes.
 */
#include "smartparts/GOPerforatedPlate.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>

#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "base/NearlyEqual.h"
#include "data/DataChangeRecord.h"
#include "datasets/PerforatedPlateDataSet.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/PerforatedPlateLoss.h"

using zyndata::Change;
using zyndata::PerforatedPlateDataSet;

namespace {

constexpr uint32_t advanced = 1, automatic = 2;  // resistance types

// What no setting asks for: the free area follows from holes that have changed.
struct FollowingRatio {
  // True only when the holes were changed in this very edit.
  bool isDue;
  float ratio;
};
// There is no setting to show the value in or to keep it for, so these two do nothing. Only take
// acts, and it reports a change just when the ratio is due.
void load(const FollowingRatio&, float) {}
void keep(const FollowingRatio&, float) {}
bool take(const FollowingRatio& following, float& ratio) {
  if (following.isDue) ratio = following.ratio;
  return following.isDue;
}

// By the logarithm of the Reynolds number.
std::array<CurvePoint, 101> lossCurve(float freeAreaRatio) {
  std::array<CurvePoint, 101> curve;
  for (std::size_t i = 0; i < curve.size(); ++i) {
    // The 101 points run from 1 to 6 in steps of 0.05, so from a Reynolds number of 10 to a
    // million. Point 20 has x = 2, which is 100.
    const float x = 1 + static_cast<float>(i) / 20;
    curve[i] = {x, computeLossCoefficient(std::pow(10.f, x), freeAreaRatio)};
  }
  return curve;
}

std::unique_ptr<PRJSourceP> makeStraightening() {
  constexpr uint32_t xVelocity = 2, yVelocity = 3;
  SourceAttributeRecord record;
  auto source = std::make_unique<PRJSourceP>(initSourceRecord(record, "Source Property"));
  record.settings.sourceType = PRJSourceP::fixedValue;
  record.settings.active = 1;
  // One record is used twice with only the variable changed, so the source is told about each
  // velocity in turn. The one along z, through the plate, is left alone.
  for (const uint32_t variable : {xVelocity, yVelocity}) {
    record.settings.variable = variable;
    source->setFromRecord(record);
  }
  return source;
}

}  // namespace

GOPerforatedPlate::GOPerforatedPlate(const ObjectRecord& object, const PerforatedPlateRecord& record)
    : SmartPart(object, record) {
  if (record_.hasRatioOfHoles()) record_.freeAreaRatio = record_.getFreeAreaRatio();
}

bool GOPerforatedPlate::setFromRecord(const PerforatedPlateRecord& record) {
  SmartPart::setFromRecord(record);
  return isValid();
}

std::vector<uint32_t> GOPerforatedPlate::validate() const {
  std::vector<uint32_t> problems;
  // Written as a negation so that a size that is not a number fails as well as zero or less.
  if (!(record_.sizeX > 0)) problems.push_back(noSizeX);
  if (!(record_.sizeY > 0)) problems.push_back(noSizeY);
  // The tolerance lets holes through that fill the plate exactly but for rounding.
  if (record_.hasRatioOfHoles() && !atLeastNearly(1, record_.getFreeAreaRatio())) problems.push_back(tooManyHoles);
  return problems;
}

bool GOPerforatedPlate::resize(const Vector3D& size) {
  PerforatedPlateRecord wanted = record_;
  wanted.sizeX = static_cast<float>(std::abs(size.x));
  wanted.sizeY = static_cast<float>(std::abs(size.y));
  // A size without depth, such as that of a flat box, must not wipe out the thickness.
  if (!nearlyZero(size.z)) wanted.thickness = static_cast<float>(std::abs(size.z));
  return tryRecord(wanted);
}

ZYNDoubleBox GOPerforatedPlate::getLocalBoundingBox() {
  if (!isValid()) return {};
  return {0, record_.sizeX, 0, record_.sizeY, 0, record_.thickness, false, 3};
}

// Its attributes

PRJEMVentP GOPerforatedPlate::getVent() const {
  // A copy takes the computed ratio, so asking for the vent leaves the plate's own record as it
  // is.
  PerforatedPlateRecord vent = record_;
  if (vent.hasRatioOfHoles()) vent.freeAreaRatio = vent.getFreeAreaRatio();
  return PRJEMVentP(vent);
}

ResistanceAttributeRecord GOPerforatedPlate::describeResistance() const {
  constexpr uint32_t byCurve = 3;
  constexpr float leastRatio = 1e-4f;  // or the air would lose an infinite pressure
  ResistanceAttributeRecord record;
  initResistanceRecord(record, "Resistance Property");
  const bool followsHoles = record_.hasRatioOfHoles();
  const float ratio = followsHoles ? record_.getFreeAreaRatio() : record_.freeAreaRatio;
  ResistanceDirectionData along;
  // The ratio is brought between 0.0001 and 1 before it serves as a divisor in the next line.
  along.freeAreaRatio = ratio > leastRatio ? std::min(ratio, 1.f) : leastRatio;
  // Holes of 5 mm with a free area of 0.25 give a length of 20 mm. Advanced settings replace this
  // value below.
  along.lengthScale = (followsHoles ? record_.getHydraulicDiameter() : record_.holeSize) / along.freeAreaRatio;
  // In automatic mode the loss comes from the curve, so no coefficient is given.
  along.coeffA = record_.resistanceType == automatic ? 0 : record_.lossCoefficient;
  if (record_.resistanceType == advanced) {
    along.lengthScale = record_.lengthScale;
    along.coeffA = record_.coefficientA;
    along.coeffB = record_.coefficientB;
    along.powerIndex = record_.index;
  }
  record.lossCoefficientMode = record_.lossCoefficientBasis;
  // The comparison gives 1 for the advanced type and 0 for the plain coefficient.
  record.resistanceModelType = record_.resistanceType == automatic ? byCurve : record_.resistanceType == advanced;
  // Every direction gets the same values, so it does not matter which one is asked for its ratio
  // later.
  record.directions.fill(along);
  return record;
}

std::unique_ptr<PRJResistanceP> GOPerforatedPlate::makeResistance() const {
  auto resistance = std::make_unique<PRJResistanceP>(describeResistance());
  if (record_.resistanceType == automatic) {
    // The ratio is read back from the resistance, which has the limited value, so the curve and
    // the length scale rest on the same number.
    resistance->setCurvePoints(lossCurve(resistance->getFreeAreaRatio(1)));
  }
  resistance->takeGroupsOf(*this);
  return resistance;
}

void GOPerforatedPlate::makePrimitives() {
  const auto shape = [this](PRJCuboid& plate) {
    plate.setRelativeSize({record_.sizeX, record_.sizeY, record_.thickness}, 1);
    // Both primitives are collapsed along z, so the thickness given above does not make them
    // solid.
    plate.setCollapse(1, 3);
  };
  auto& resistance = add<PRJResistanceCuboid>("ResistancePrimitive");
  shape(resistance);
  resistance.attachResistance(&generate(makeResistance()));
  if (record_.straightenFlow == 0) return;
  auto& source = add<PRJSourceCuboid>("SourcePrimitive");
  shape(source);
  source.attachAttribute(generate(makeStraightening()));
  source.setSide(record_.sourceSide == 1);
}

// Settings

void GOPerforatedPlate::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<PerforatedPlateDataSet*>(&all)) {
    x(set->constructionLengthUnit, state.lengthUnit, Change::parameter);
    x(set->sizeXPerf, record_.sizeX, Change::geometry);
    x(set->sizeYPerf, record_.sizeY, Change::geometry);
    x(set->thickness, record_.thickness, Change::geometry);
    exchangeHoles(x, *set);
    x(set->lossCoefficientsBasedOn, record_.lossCoefficientBasis);
    x(set->lossCoefficient, record_.lossCoefficient);
    x(set->lengthScale, record_.lengthScale);
    x(set->aCoefficient, record_.coefficientA);
    x(set->bCoefficient, record_.coefficientB);
    x(set->index, record_.index);
    x(set->straightenFlow, record_.straightenFlow, Change::geometry, Change::flag5);
    x(set->straightenedSide, record_.sourceSide, Change::geometry, Change::flag5);
  }
  SmartPart::exchange(x, all);
}

// The side of a square hole and the diameter of a round one are one value, and so are both free areas. While that
// follows from the holes, nobody sets it.
void GOPerforatedPlate::exchangeHoles(zyndata::Exchange& x, PerforatedPlateDataSet& set) {
  PerforatedPlateRecord& r = record_;
  // The tuple holds copies, so it still has the old values after the settings below have written
  // to the record.
  const auto pattern = [&r] { return std::tuple(r.hasRatioOfHoles(), r.holeType, r.holeSize, r.pitchX, r.pitchY); };
  const auto before = pattern();
  x(set.resistanceModel, r.resistanceType);
  x(set.holeType, r.holeType);
  x(set.diameter, r.holeSize);
  x(set.sideLength, r.holeSize);
  x(set.coverage, r.coverage);
  x(set.pitchX0, r.pitchX);
  x(set.pitchY0, r.pitchY);
  // Looks at the record when it is called, not when it is made. The coverage and the holes
  // therefore have to be exchanged before the two free areas.
  const auto isFree = [&r](float) { return !r.hasRatioOfHoles(); };
  x(set.definedFreeAreaRatio, zyndata::Checked{r.freeAreaRatio, isFree});
  x(set.freeAreaRatioCalculated, zyndata::Checked{r.freeAreaRatio, isFree});
  // A new pitch, for instance, makes the pattern differ and the ratio due. With the previous
  // values it is not, since the old ratio comes back with them.
  FollowingRatio following{r.hasRatioOfHoles() && pattern() != before && !set.holdsPrevious, r.getFreeAreaRatio()};
  x(following, r.freeAreaRatio);
}
