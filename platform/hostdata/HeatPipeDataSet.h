// The settings of a heat pipe: the resistance along it, and the power up to which it works.
#pragma once

#include "data/Units.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class HeatPipeDataSet : public Cloned<HeatPipeDataSet, LocationDataSet> {
 public:
  explicit HeatPipeDataSet(AttributeResolver* resolver);
  ~HeatPipeDataSet() override;

  ResistanceUnit resistanceUnit{*this, 147};
  Number effectiveResistance{*this, 148, "effectiveResistance", resistanceUnit, above(0)};
  PowerUnit powerUnit{*this, 149};
  Number maximumHeatFlow{*this, 150, "maximumHeatFlow", powerUnit, above(0)};

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup constructionData_{"constructionData", "HeatPipe"};
};

}  // namespace zyndata
