/*
 * Builds the grid settings of one direction and keeps their limits and visibility. The extent of
 * the domain sets the steps of the size sliders, while each size's limit follows the present value
 * of the other. To present several directions as one, limitSizesAlso tightens this axis's limits
 * and merge combines the settings; both take one other axis per call.
 */
#include "datasets/SystemGridAxisData.h"

#include <limits>

#include "data/DataSet.h"
#include "datasets/SystemGridSteps.h"

namespace zyndata {

SystemGridAxisData::SystemGridAxisData(DataSet& owner, unsigned firstId, std::string_view axis, const UnitProxy* length)
    : minNoMaxSize(owner, firstId),
      minimumSize(owner, firstId + 1, "minimumSize", length, atLeast(1e-15)),
      minimumNumber(owner, firstId + 2, "minimumNumber", nullptr, above(0)),
      maximumSize(owner, firstId + 3, "maximumSize", length, above(0)),
      smoothingValue(owner, firstId + 4, "smoothingValue", nullptr, atLeast(0), atMost(50)) {
  minNoMaxSize.key.qualifier = axis;
  // The keys are the same for x, y and z, so without the qualifier the directions could not be
  // told apart.
  for (BoundedDoubleValue* const slider : {&minimumSize, &minimumNumber, &maximumSize, &smoothingValue}) {
    slider->key.qualifier = axis;
    slider->numberOfSteps = std::tuple_size_v<GridSteps>;
  }
  minimumSize.descendingTable = maximumSize.descendingTable = true;
  minimumNumber.setSteps(minimumNumberSteps);
  smoothingValue.sliderFlag = false;
}

void SystemGridAxisData::setExtent(double extent) {
  // An extent of 2 m passes 0.02 along with each table.
  minimumSize.setSteps(minimumSizeSteps, extent / 100);
  maximumSize.setSteps(maximumSizeSteps, extent / 100);
}

void SystemGridAxisData::updateSizeLimits() {
  const auto isKnown = [](const Number& size) { return size.hasValue() && size.valid; };
  // The largest size binds the smallest only while the grid goes by it: a value of 0.1 then keeps
  // the smallest strictly below 0.1. Otherwise the limit is opened again, or the earlier one would
  // stay in force.
  if (isKnown(maximumSize) && minNoMaxSize.isMaximumSize()) {
    minimumSize.limits.setMaximum(maximumSize.value, LimitKind::strict,
                                  {"minSizeMaxSize", "first make maximumSize larger"});
  } else {
    minimumSize.limits.setMaximum(std::numeric_limits<float>::max(), LimitKind::strict, {"maximumNumericLimit", ""});
  }
  if (isKnown(minimumSize))
    maximumSize.limits.setMinimum(minimumSize.value, LimitKind::strict,
                                  {"maxSizeMinSize", "first make minimumSize smaller"});
}

void SystemGridAxisData::limitSizesAlso(const SystemGridAxisData& other) {
  const auto &smallest = other.minimumSize.limits, &largest = other.maximumSize.limits;
  // This compares limits, not sizes, so updateSizeLimits has to come first on both axes. Only a
  // tighter limit is taken, with its kind and text: 0.3 here and 0.2 there give 0.2.
  if (smallest.upper < minimumSize.limits.upper) {
    minimumSize.limits.setMaximum(smallest.upper, smallest.upperKind, smallest.upperText);
  }
  if (largest.lower > maximumSize.limits.lower) {
    maximumSize.limits.setMinimum(largest.lower, largest.lowerKind, largest.lowerText);
  }
}

void SystemGridAxisData::merge(SystemGridAxisData& other) {
  // Showing everything first lets hidden settings take part. It overwrites the visibility of both
  // axes, so the caller has to set that again afterwards.
  for (SystemGridAxisData* const axis : {this, &other}) {
    show(true, axis->minNoMaxSize, axis->minimumSize, axis->minimumNumber, axis->maximumSize, axis->smoothingValue);
  }
  minNoMaxSize.merge(other.minNoMaxSize);
  minimumSize.merge(other.minimumSize);
  minimumNumber.merge(other.minimumNumber);
  maximumSize.merge(other.maximumSize);
  smoothingValue.merge(other.smoothingValue);
}

void SystemGridAxisData::setVisible(bool visible, bool smoothingOn) {
  show(visible, minNoMaxSize, minimumSize);
  refreshSpecVisibility(visible);
  smoothingValue.setVisible(visible && smoothingOn);
}

void SystemGridAxisData::refreshSpecVisibility(bool visible) {
  minimumNumber.setVisible(visible && !minNoMaxSize.isMaximumSize());
  maximumSize.setVisible(visible && minNoMaxSize.isMaximumSize());
}

}  // namespace zyndata
