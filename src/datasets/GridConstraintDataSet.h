// The settings of a grid constraint.
#pragma once

#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/GridEnums.h"
#include "datasets/GridInflationGroup.h"

namespace zyndata {

class GridConstraintDataSet : public Cloned<GridConstraintDataSet, AttributeDataSet> {
 public:
  GridConstraintDataSet();
  ~GridConstraintDataSet() override;

  LengthUnit lengthUnit{*this, 2180};
  Switch minimumSize{*this, 2179, "minimumSize"};
  Number minimumSizeValue{*this, 2178, "minimumSizeValue", lengthUnit, above(0)};
  Count minimumNumber{*this, 2182, "minimumNumber", above(0), atMost(32767)};
  Number maximumSize{*this, 2183, "maximumSize", lengthUnit, above(0)};
  GridSpecEnum minNoMaxSize{*this, 2181};
  GridInflationGroup lowSide{*this, 2185, "lowSideInflation", lengthUnit};
  GridInflationGroup highSide{*this, 2191, "highSideInflation", lengthUnit};

  void fillPropertySheet(PropertySheet& sheet) override;
  // While both sizes apply, each also limits the other, by what they are now.
  void updateVisibility() override;

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
