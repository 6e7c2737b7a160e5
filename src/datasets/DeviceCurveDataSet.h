// The characteristic curve of an airflow device. Beside it the chart shows how the last solution ran the device, for
// which the device names its objects before it loads the curve.
#pragma once

#include <utility>
#include <vector>

#include "data/AttributeResolver.h"
#include "data/CurveDataSet.h"

namespace zyndata {

class DeviceCurveDataSet : public CurveDataSet {
 public:
  using CurveDataSet::CurveDataSet;

  // All of one type, as the solver knows them.
  void setSolvedObjects(std::vector<ZYNSerial> objects, unsigned typeCode) {
    solved_ = std::move(objects), solvedType_ = typeCode;
  }

 protected:
  virtual void showResults(const std::vector<ObjectResults>& results) = 0;  // of each object, in order
  void curveLoaded() override;
  std::unique_ptr<Number> makeResult(unsigned id, std::string_view key, const UnitProxy* unit, double value) const;

 private:
  std::vector<ZYNSerial> solved_;
  unsigned solvedType_ = 0;
};

}  // namespace zyndata
