#pragma once

#include "data/NumericValue.h"

namespace zyndata {

// A data set whose heat power can be scaled together with that of others, by a factor; the power then counts as
// changed. What differs among the selected objects is left as it is.
class PowerScalableDataSet {
 public:
  virtual void scalePower(double factor) = 0;

 protected:
  ~PowerScalableDataSet() = default;

  static void scaleShared(Number& power, double factor) {
    if (power.state != ValueState::mixed) power.setStoredValue(factor * power.value);
  }
};

}  // namespace zyndata
