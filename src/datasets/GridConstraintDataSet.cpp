/*
 * Manages the limits on grid size, together with an inflation group each for the low and the high
 * side. minNoMaxSize chooses between a maximum size and a minimum number, and a switch turns the
 * minimum size on. updateVisibility() derives from both which fields show and which bounds apply;
 * it has to run after a change to either size, since each can bound the other.
 */
#include "datasets/GridConstraintDataSet.h"

#include <limits>

namespace zyndata {
namespace {

// The key minimumSize means the number here, which the class holds as minimumSizeValue; the member
// called minimumSize is the switch, found as minimumSizeOn.
constexpr FindRow constraintFindRows[] = {{"minimumSizeOn", 2179, find<Switch>},
                                          {"minimumSize", 2178, findIn<LengthUnit>},
                                          {"minNoMaxSize", 2181, find<GridSpecEnum>},
                                          {"minimumNumber", 2182, find<Count>},
                                          {"maximumSize", 2183, findIn<LengthUnit>}};

}  // namespace

GridConstraintDataSet::GridConstraintDataSet() : Cloned("GridConstraint") {}
GridConstraintDataSet::~GridConstraintDataSet() = default;

void GridConstraintDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, minimumSize, minimumSizeValue, minNoMaxSize, minimumNumber, maximumSize);
  lowSide.appendTo(attributeData);
  highSide.appendTo(attributeData);
}

void GridConstraintDataSet::updateVisibility() {
  const bool hasMaximum = minNoMaxSize.isMaximumSize();
  minimumSizeValue.setVisible(minimumSize.value);
  maximumSize.setVisible(hasMaximum);
  minimumNumber.setVisible(!hasMaximum);
  // With a minimum of 0.2 and a maximum of 0.5, the maximum must stay above 0.2 and the minimum
  // below 0.5; strict rules out equal sizes.
  if (minimumSize.value && hasMaximum) {
    maximumSize.limits.setMinimum(minimumSizeValue.value, LimitKind::strict,
                                  {"gridMaximumSize", "first make minimumSizeValue smaller"});
    minimumSizeValue.limits.setMaximum(maximumSize.value, LimitKind::strict,
                                       {"gridMinimumSize", "first make maximumSize larger"});
  } else {
    // Releases the bounds set above, as a size that is hidden would otherwise go on limiting the
    // other one.
    maximumSize.limits.setMinimum(0, LimitKind::strict);
    minimumSizeValue.limits.setMaximum(std::numeric_limits<float>::max(), LimitKind::strict,
                                       {"maximumNumericLimit", ""});
  }
  lowSide.updateVisibility();
  highSide.updateVisibility();
}

void GridConstraintDataSet::appendFindProperties(FindProperties& list) {
  zyndata::appendFindProperties(list, constraintFindRows);
  // The ids of the low side start at 2185 and must end before 2191, where those of the high side
  // begin.
  GridInflationGroup::appendFindProperties(list, 2185, "lowSideInflation");
  GridInflationGroup::appendFindProperties(list, 2191, "highSideInflation");
}

}  // namespace zyndata
