// The settings of an equipment rack: how much air it moves, and how much heat it gives to it.
#pragma once

#include "datasets/EditHints.h"
#include "datasets/RecircBaseDataSet.h"

namespace zyndata {

struct RackFlowTypeEnum : FlowTypeOf<RackFlowTypeEnum> {
  using FlowTypeOf::FlowTypeOf;
  // The numbers skip 1, so a row's number is not its position: the linear fan curve is at index 1
  // but has the number 2.
  static constexpr EnumRow rows[] = {{"volumeFlowRate", 0}, {"linearFanCurve", 2}, {"nonLinearFanCurve", 3}};
};

class RackDataSet : public Cloned<RackDataSet, RecircBaseDataSet>, public EditHints {
 public:
  explicit RackDataSet(AttributeResolver* resolver);
  ~RackDataSet() override;

  RackFlowTypeEnum flowType{*this, 152};
  // Declared ahead of the power though its id is higher, since the power is handed the unit as it
  // is built; the temperature units below follow the same order.
  PowerUnit powerUnit{*this, 164};
  Number power{*this, 163, "rackPower", powerUnit, atLeast(0)};
  TemperatureDifferenceUnit temperatureRiseUnit{*this, 166};
  Number temperatureRise{*this, 165, "rackTemperatureRise", temperatureRiseUnit, atLeast(0)};
  NumericValue<unsigned> flowPerWattUnit{*this, 168, "flowPerWattUnit"};  // nobody chooses it
  Number flowPerWatt{*this, 167, "flowPerWatt", atLeast(0)};              // m3/s
  Switch sharedSettings{*this, 169, "sharedSettings"};
  TemperatureUnit sharedTemperatureUnit{*this, 171};
  // The lower bound is absolute zero in degrees Celsius.
  Number sharedTemperature{*this, 170, "sharedTemperature", sharedTemperatureUnit, atLeast(-273.15)};
  Number sharedPercentage{*this, 172, "sharedPercentage", atLeast(0), atMost(100)};

  // Lets the base work on the rack's own choice. flowType is built after the base, so the base
  // cannot use this in its constructor.
  RecircBaseFlowTypeEnum& getFlowType() override { return flowType; }
  std::string_view hintFor(const Property& setting) const override;
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;
};

}  // namespace zyndata
