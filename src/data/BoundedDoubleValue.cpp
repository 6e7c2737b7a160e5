/*
 * Keeps a slider step in line with a number. Loading, entering, storing and copying a value each
 * end in placeStep or pass through it, which searches the table if there is one and otherwise
 * divides the range between the limits evenly. getStepValue goes the other way, from a step to a
 * value. The step is not worked out again when `numberOfSteps` or `descendingTable` is assigned,
 * so set these before the table and the value.
 */
#include "data/BoundedDoubleValue.h"

#include <algorithm>
#include <cmath>

#include "data/Units.h"

namespace zyndata {

BoundedDoubleValue::BoundedDoubleValue(unsigned id, std::string_view name, const UnitProxy* unit, Limit first,
                                       Limit second)
    : Cloned(id, name, unit, first, second) {
  valueType = ValueType::stepped;
}

BoundedDoubleValue::BoundedDoubleValue(DataSet& owner, unsigned id, std::string_view name, const UnitProxy* unit,
                                       Limit first, Limit second)
    : Cloned(owner, id, name, unit, first, second) {
  valueType = ValueType::stepped;
}

bool BoundedDoubleValue::initValue(double loaded) {
  const bool taken = Number::initValue(loaded);
  // Goes by the value that the base class now holds, not by the number passed in.
  placeStep(value);
  return taken;
}

bool BoundedDoubleValue::setValue(double shown) {
  // Converts a copy, so the base class still receives the number in the shown unit.
  updateStep(shown);
  return Number::setValue(shown);
}

void BoundedDoubleValue::setStoredValue(double stored) {
  Number::setStoredValue(stored);
  placeStep(value);
}

bool BoundedDoubleValue::copyValue(const Property& from) {
  if (!Number::copyValue(from)) return false;
  placeStep(value);
  return true;
}

void BoundedDoubleValue::setSteps(std::span<const double> table, double scale) {
  table_ = table;
  scale_ = scale;
  placeStep(value);
}

void BoundedDoubleValue::setValueAndStep(std::span<const double> table, double loaded, double scale) {
  setSteps(table, scale);
  initValue(loaded);
  // initValue has placed the step by the value held; this places it by the loaded number, even if
  // that was not taken.
  placeStep(loaded);
}

void BoundedDoubleValue::updateStep(double shown) {
  if (limits.unit) limits.unit->toSI(shown);
  placeStep(shown);
}

double BoundedDoubleValue::getStepValue(unsigned step) const {
  double value = limits.lower;
  if (const auto steps = entries(); !steps.empty()) {
    // Steps past the end, such as `numberOfSteps` itself, give the last entry.
    value = steps[std::min<std::size_t>(step, steps.size() - 1)] * scale_;
  } else if (numberOfSteps > 1) {
    // The first and last steps lie on the limits, so 11 steps from 0 to 50 are 5 apart and step 3
    // is 15.
    value += (limits.upper - limits.lower) / (numberOfSteps - 1) * step;
  }
  if (limits.unit) limits.unit->fromSI(value);
  return value;
}

// Between two entries the step is that of the entry beyond the value, in the order of the table.
unsigned BoundedDoubleValue::findStep(double value, bool descending, bool testEnds) const {
  const auto steps = entries();
  const auto before = [descending](double a, double b) { return descending ? a > b : a < b; };
  const auto entry = [&](std::size_t k) { return steps[k] * scale_; };
  if (testEnds && (steps.empty() || !before(entry(0), value))) return 0;
  // The last entry gives `numberOfSteps`, not its index. With entries 1, 2, 5 and three steps, 1
  // gives 0, 2 gives 1, 3 gives 2 and 5 gives 3.
  if (testEnds && !before(value, entry(steps.size() - 1))) return numberOfSteps;
  for (std::size_t k = 1; k < steps.size(); ++k) {
    if (before(entry(k - 1), value) && (before(value, entry(k)) || equalNumbers(entry(k), value))) {
      return static_cast<unsigned>(k);
    }
  }
  // Scans without the end tests also come here for a value at or before the first entry.
  return numberOfSteps;
}

void BoundedDoubleValue::placeStep(double value) {
  if (!table_.empty()) {
    step_ = findStep(value, descendingTable, true);
    return;
  }
  if (limits.lower == ValueLimits<double>().lower) return;  // no range: the slider stays
  const double stepWidth = numberOfSteps > 1 ? (limits.upper - limits.lower) / (numberOfSteps - 1) : 0;
  const double position = (value - limits.lower) / stepWidth;
  // Written as a negation so that NaN, as from 0 divided by a width of 0, ends at step 0 and is
  // never converted to an integer.
  if (!(stepWidth > 0 && position > 0)) {
    step_ = 0;
  } else if (position >= numberOfSteps) {
    // The upper limit stands at `numberOfSteps` - 1, so only values at least a full step beyond it
    // come here.
    step_ = numberOfSteps;
  } else {
    // Rounds down, then compares both neighbours: with 0 to 50 in 11 steps, 12 stays at step 2 and
    // 13 moves to 3.
    step_ = static_cast<unsigned>(position);
    const auto distance = [&](unsigned step) { return std::abs(step * stepWidth + limits.lower - value); };
    if (distance(step_) > distance(step_ + 1)) ++step_;  // half-way between two steps: the lower one
  }
}

}  // namespace zyndata
