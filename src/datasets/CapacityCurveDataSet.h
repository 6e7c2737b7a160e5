// What a cooling unit can cool over the temperature of the air that returns to it. The cooling unit's data set holds
// it.
#pragma once

#include "datasets/DeviceCurveDataSet.h"

namespace zyndata {

class CapacityCurveDataSet : public DeviceCurveDataSet {
 public:
  // Units as of the data set that holds this one.
  CapacityCurveDataSet(AttributeResolver* resolver, const UnitProxy* temperatureUnit, const UnitProxy* capacityUnit);

  std::unique_ptr<DataSet> clone() const override;

 protected:
  void showResults(const std::vector<ObjectResults>& results) override;  // the load of the last opening
};

}  // namespace zyndata
