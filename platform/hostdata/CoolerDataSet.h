// The settings of a cooling unit: how much air it moves and can cool, and which temperature it holds, by itself or with
// the other units of its group.
#pragma once

#include "datasets/CapacityCurveDataSet.h"
#include "datasets/RecircBaseDataSet.h"

namespace zyndata {

struct CoolerFlowTypeEnum : FlowTypeOf<CoolerFlowTypeEnum> {
  using FlowTypeOf::FlowTypeOf;
  static constexpr EnumRow rows[] = {{"volumeFlowRate", 0},
                                     {"linearFanCurve", 2},
                                     {"nonLinearFanCurve", 3},
                                     {"temperatureControl", 4},
                                     {"groupTemperatureControl", 5}};
};

class CoolerDataSet : public Cloned<CoolerDataSet, RecircBaseDataSet> {
 public:
  explicit CoolerDataSet(AttributeResolver* resolver);
  ~CoolerDataSet() override;

  CoolerFlowTypeEnum flowType{*this, 152};
  TemperatureUnit temperatureUnit{*this, 176};
  PowerUnit capacityUnit{*this, 181};

  // Of a unit that holds its own temperature.
  TemperatureDifferenceUnit temperatureDropUnit{*this, 168};
  Number temperatureDrop{*this, 167, "temperatureDrop", temperatureDropUnit, atLeast(0)};
  Number maximumFlowRate{*this, 169, "maximumFlowRate", volRateUnit, above(0)};
  Number minimumFlowRate{*this, 170, "minimumFlowRate", volRateUnit, atLeast(0)};
  CRACChildUnitTypeEnum setPointLocation{*this, 177};
  Number setPoint{*this, 178, "temperatureSetPoint", temperatureUnit, atLeast(-273.15)};

  // The same for its group, by the air that enters the racks.
  RackInletTempPointTypeEnum inletTemperaturePoint{*this, 171};
  Number groupMaximumFlowRate{*this, 172, "groupMaximumFlowRate", volRateUnit, above(0)};
  Number groupMinimumFlowRate{*this, 173, "groupMinimumFlowRate", volRateUnit, atLeast(0)};
  Number groupTemperature{*this, 174, "groupTemperature", temperatureUnit, atLeast(-273.15)};

  CapacityLimitTypeEnum capacityLimit{*this, 179};
  Number coolingCapacity{*this, 180, "coolingCapacity", capacityUnit, atLeast(0)};
  Number coolingFlowRate{*this, 182, "coolingFlowRate", volRateUnit, atLeast(0)};
  Number extraValue{*this, 183, "extraValue"};
  CapacityCurveDataSet capacityCurve{getAttributeResolver(), temperatureUnit, capacityUnit};  // stands here under 163

  RecircBaseFlowTypeEnum& getFlowType() override { return flowType; }
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
