// The settings of a functional group of a board design.
#pragma once

#include "datasets/LocationDataSet.h"

namespace zyndata {

class EDAFunctionalGroupDataSet : public Cloned<EDAFunctionalGroupDataSet, LocationDataSet> {
 public:
  explicit EDAFunctionalGroupDataSet(AttributeResolver* resolver);
  ~EDAFunctionalGroupDataSet() override;

  // Has to stay above the value, which is constructed with it; members are initialised in the
  // order of declaration, not in that of their ids.
  PowerUnit valueUnit{*this, 147, "valueUnit"};
  StringProperty primaryText{*this, 148, "primaryText"};
  StringProperty secondaryText{*this, 149, "secondaryText"};
  // Has a unit but no limits, so no range is set here.
  Number value{*this, 150, "value", valueUnit};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "EDAFunctionalGroup"};
};

}  // namespace zyndata
