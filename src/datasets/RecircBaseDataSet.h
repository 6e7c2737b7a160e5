// What the data sets of racks, cooling units and other recirculation devices share: how much air the device moves
// against which pressure, and where its thermostat stands. Each brings the choice of how its flow is given, under the
// id 152, and settings of its own.
#pragma once

#include <string_view>

#include "data/FindProperties.h"
#include "datasets/FanCurveDataSet.h"
#include "datasets/LocationDataSet.h"
#include "datasets/RecirculationEnums.h"

namespace zyndata {

class RecircBaseDataSet : public LocationDataSet {
 public:
  VolRateUnit volRateUnit{*this, 154};
  Number volumeFlowRate{*this, 153, "volumeFlowRate", volRateUnit, ofWhole(above(0))};
  PressureUnit pressureUnit{*this, 156};
  Number pressure{*this, 155, "pressure", pressureUnit, above(0)};
  LengthUnit sensorLengthUnit{*this, 162, "sensorLengthUnit"};
  DoubleTriplet thermostatLocation{
      *this, 158, {"thermostatLocationXo", "thermostatLocationYo", "thermostatLocationZo"}, sensorLengthUnit};
  FanCurveDataSet fanCurve{getAttributeResolver(), volRateUnit, pressureUnit};  // its chart stands here under 147

  virtual RecircBaseFlowTypeEnum& getFlowType() = 0;

  std::unique_ptr<DataSet> clone() const override = 0;
  static void appendFindProperties(FindProperties& list);

 protected:
  RecircBaseDataSet(AttributeResolver* resolver, std::string_view tab);  // a literal

  void showFlow();                        // what goes with the chosen way in which the flow is given
  void layOutFlow(PropertySheet& sheet);  // begins the construction data; others append theirs

  LogicalGroup constructionData;
};

}  // namespace zyndata
