/*
 * Handles a die's power, which is either uniform or comes from a list of sources or a grid. The
 * choice of dissipation type and source type steers updateVisibility and scalePower, so both act
 * on the same alternative. Imported rows are checked as text by validate, and the fit of the
 * sources on the die by collectProblemIds. The die itself is reached through the two callbacks of
 * setOwner, and update and collectProblemIds cope with either being unset.
 */
#include "datasets/DieDataSet.h"

#include <algorithm>
#include <string>

#include "base/ModelMessageSink.h"
#include "data/Reload.h"
#include "files/NumberText.h"

namespace zyndata {
namespace {

// Digits with or without a point, not behind it, and an exponent; nothing before or after.
bool hasNumberForm(std::string_view text) {
  // Removes leading characters of the given set, at most as many as allowed, and tells whether
  // there were any. The calls below thus eat the text from the front.
  const auto skip = [&text](std::string_view characters, std::size_t most = std::string_view::npos) {
    const std::size_t count = std::min({text.find_first_not_of(characters), text.size(), most});
    text.remove_prefix(count);
    return count > 0;
  };
  constexpr std::string_view digits = "0123456789";
  bool ends = skip(digits);
  // A point needs digits after it but none before: ".5" passes and "5." does not.
  if (skip(".", 1)) ends = skip(digits);
  if (ends && skip("eE", 1)) {
    skip("+-", 1);
    // An exponent without digits spoils the number, so "1e" and "1e+" fail.
    ends = skip(digits);
  }
  return ends && text.empty();
}

// An amount that a cell in this unit can hold.
bool isAmount(std::string_view text, const UnitProxy* unit) {
  if (!hasNumberForm(text)) return false;
  const std::optional<double> amount = leadingDouble(text);
  // The form alone is not enough: the amount also has to lie within the limits for the unit.
  return amount && ValueLimits<double>(unit).accepts(*amount);
}

}  // namespace

DieDataSet::DieDataSet(AttributeResolver* resolver) : Cloned(resolver, "Die") {
  dieMaterial.attachmentRequired = true;
  powerNonUniform.setForceChanged(true);
}

DieDataSet::~DieDataSet() = default;

void DieDataSet::setOwner(Refill refill, SourceCheck check) {
  refill_ = std::move(refill);
  check_ = std::move(check);
}

void DieDataSet::update() {
  // With no refill set, the reload runs an empty step.
  reload({&powerUnit, &sizeLengthUnit, &numberInX0Direction, &numberInY0Direction, &discreteSources, &powerGrid,
          &sourceDefinitionDiscrete, &sourceDefinitionTotal},
         [this] {
           if (refill_) refill_(*this);
         });
}

bool DieDataSet::isRowOfSources(const std::vector<std::string>& row) const {
  // Also makes sure that front and back below have cells to refer to.
  if (row.size() != discreteSources.getColumns().size()) return false;
  std::string_view name = row.front();  // which no number can be
  // hasNumberForm knows no leading sign, so it is taken off first: "-5" is then seen as a number
  // and refused as a name.
  if (name.starts_with('+') || name.starts_with('-')) name.remove_prefix(1);
  // The last cell is a power and those between it and the name are lengths, each checked in its
  // own unit.
  return !hasNumberForm(name) && isAmount(row.back(), powerUnit) &&
         std::all_of(row.begin() + 1, row.end() - 1,
                     [this](const std::string& place) { return isAmount(place, sizeLengthUnit); });
}

bool DieDataSet::isRowOfPowers(const std::vector<std::string>& row) const {
  return std::ranges::all_of(row, [this](const std::string& power) { return isAmount(power, powerUnit); });
}

bool DieDataSet::validate() {
  const bool isGrid = sourceType.value != 0;
  const auto& rows = isGrid ? powerGrid.getCsvRows() : discreteSources.getCsvRows();
  const auto bad = std::ranges::find_if_not(
      rows, [&](const auto& row) { return isGrid ? isRowOfPowers(row) : isRowOfSources(row); });
  invalidSourceRow_ = 0;
  if (!rows.empty() && bad == rows.end()) return true;
  // Counted from 1: if the third row is the first bad one, the index 2 gives 3. A file without
  // rows fails too and reports row 1.
  invalidSourceRow_ = static_cast<std::size_t>(bad - rows.begin()) + 1;
  constexpr unsigned badRow = 5;
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, badRow,
                         std::to_string(invalidSourceRow_).c_str());
  return false;
}

bool DieDataSet::collectProblemIds(std::vector<unsigned>& codeOfEachRow) {
  if (!check_) return false;
  const auto sources = discreteSources.getSourceRectangles();
  // One code for each source, in the same order and cleared, so that the check has a place to mark
  // for every source.
  codeOfEachRow.assign(sources.size(), 0);
  return check_(sources, codeOfEachRow);
}

void DieDataSet::updateVisibility() {
  // Until the dissipation type is valid, its value cannot decide what to show.
  if (!powerDissipationType.valid) return;
  const bool bySources = powerDissipationType.isNonUniform(), byGrid = sourceType.isTotalCoverage();
  powerUniform.setVisible(!bySources);
  show(bySources, powerNonUniform, nonUniformSource, sourceType);
  show(bySources && !byGrid, sourceDefinitionDiscrete, discreteSources);
  // The numbers of divisions belong to the grid and are shown just with it.
  show(bySources && byGrid, sourceDefinitionTotal, powerGrid, numberInX0Direction, numberInY0Direction);
}

bool DieDataSet::merge(const DataSet& other) {
  const bool agree = GenObjSizeDataSet::merge(other);
  // The uniform power is merged apart, and its outcome does not enter the returned agreement.
  mergeShared(powerUniform, other);
  return agree;
}

void DieDataSet::scalePower(double factor) {
  const auto scale = [factor](auto& sources) {
    // Sources that differ among the merged dies have no common values to scale.
    if (sources.isMixed()) return;
    sources.scalePower(factor);
    sources.setModified();
  };
  const bool bySources = powerDissipationType.isNonUniform();
  const auto isMixed = [](const Property& choice) { return choice.state == ValueState::mixed; };
  // A mixed choice leaves open which power is in force, so nothing is scaled. A mixed source type
  // matters just when the power comes from sources; with uniform power it is ignored.
  if (isMixed(powerDissipationType) || (bySources && isMixed(sourceType))) return;
  if (!bySources) {
    scaleShared(powerUniform, factor);
  } else if (sourceType.isTotalCoverage()) {
    scale(powerGrid);
  } else {
    scale(discreteSources);
  }
}

void DieDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutSized(sheet, ownSize, dieMaterial, powerDissipationType, nonUniformSource, sourceType, powerUniform,
              sourceDefinitionDiscrete, sourceDefinitionTotal, powerNonUniform);
}

}  // namespace zyndata
