#pragma once

namespace zyndata {

// A data set whose heat power can be scaled together with that of others, by a factor; the power then counts as
// changed.
class PowerScalableDataSet {
 public:
  virtual void scalePower(double factor) = 0;

 protected:
  ~PowerScalableDataSet() = default;
};

}  // namespace zyndata
