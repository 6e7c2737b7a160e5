#pragma once

#include "data/DataSet.h"
#include "data/NumericValue.h"

namespace zyndata {

// A data set whose heat power programs can scale together with that of others, by a factor; the power then counts as
// changed. What differs among the selected objects is left as it is.
class PowerScalableDataSet {
 public:
  virtual void scalePower(double factor) = 0;

 protected:
  ~PowerScalableDataSet() = default;

  // To be called when a further object's data set has been folded in: the general merge passes over a power that is
  // hidden.
  static void mergeShared(Number& power, const DataSet& other) {
    const auto* const theirs = dynamic_cast<const Number*>(other.getProperty(power.propertyId));
    if (theirs && power.hasValue() && !power.valueEquals(*theirs)) power.state = ValueState::mixed;
  }
  static void scaleShared(Number& power, double factor) {
    if (power.state != ValueState::mixed) power.setStoredValue(factor * power.value);
  }
};

}  // namespace zyndata
