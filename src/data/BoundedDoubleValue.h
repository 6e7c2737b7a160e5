// A number that the sheet shows as a slider. The value is free within its limits; the step tells where the slider
// stands: evenly between the limits, or at the entries of a table. All is worked out in the base unit, so the slider
// stands at the same place whatever unit is shown.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "data/NumericValue.h"

namespace zyndata {

class BoundedDoubleValue : public Cloned<BoundedDoubleValue, Number> {
 public:
  BoundedDoubleValue(unsigned id, std::string_view name, const UnitProxy* unit = nullptr, Limit = {}, Limit = {});
  BoundedDoubleValue(DataSet& owner, unsigned id, std::string_view name, const UnitProxy* unit = nullptr, Limit = {},
                     Limit = {});

  bool initValue(double) override;
  bool setValue(double shown) override;  // what the limits refuse moves the slider nevertheless
  void setStoredValue(double) override;
  bool copyValue(const Property&) override;

  // Takes the steps from the table, which outlives the setting. Its entries times the scale are values in the base
  // unit, in ascending order unless `descendingTable` says otherwise.
  void setSteps(std::span<const double> table, double scale = 1);
  void setValueAndStep(std::span<const double> table, double value, double scale = 1);  // loads the value too
  void updateStep(double shown);

  unsigned getStep() const { return step_; }  // 0 to the number of steps; that one lies at or past the last entry
  double getStepValue(unsigned step) const;   // in the shown unit

  // The step of a value in the base unit; the scans leave the ends of the table aside.
  unsigned findStepAscending(double value) const { return findStep(value, false, true); }
  unsigned findStepDescending(double value) const { return findStep(value, true, true); }
  unsigned scanStepAscending(double value) const { return findStep(value, false, false); }
  unsigned scanStepDescending(double value) const { return findStep(value, true, false); }

  unsigned numberOfSteps = 100;
  bool descendingTable = false;
  // For the host's slider.
  bool sliderFlag = true, secondFlag = false, thirdFlag = false;
  std::vector<unsigned> markedSteps;

 private:
  std::span<const double> entries() const { return table_.first(std::min<std::size_t>(table_.size(), numberOfSteps)); }
  unsigned findStep(double value, bool descending, bool testEnds) const;
  void placeStep(double value);

  std::span<const double> table_;
  double scale_ = 1;
  unsigned step_ = 0;
};

}  // namespace zyndata
