// The pressure of a fan over the air that it moves, with the curves that follow from it: as the host modifies it, and
// both at the fan's derating. Fans and recirculation devices hold one.
#pragma once

#include "datasets/DeviceCurveDataSet.h"

namespace zyndata {

class FanCurveDataSet : public DeviceCurveDataSet {
 public:
  // Units and factor are those of the data set that holds this one. Without a factor there are no derated curves.
  FanCurveDataSet(AttributeResolver* resolver, const UnitProxy* flowUnit, const UnitProxy* pressureUnit,
                  const Number* deratingFactor = nullptr);

  void refresh() override;
  // Whether the rows of an imported file are a fan curve, from no flow down to no pressure. Says which one is not.
  bool validate() override;
  std::unique_ptr<DataSet> clone() const override;  // over the same units, without a factor

 protected:
  void showResults(const std::vector<ObjectResults>& results) override;

 private:
  void modify(const GraphCurve* from, std::string_view name, CurveStyle style);
  GraphCurve& makeAnew(std::string_view name, CurveStyle style);

  const Number* deratingFactor_;
};

}  // namespace zyndata
