// The settings of a thermal attribute.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/PowerScalableDataSet.h"
#include "datasets/ThermalSourceEnums.h"

namespace zyndata {

// Holds a thermal attribute's choice of model, the values that the models need and their units,
// and lets the power of a conducting one be scaled. The values are members whatever the model is;
// updateVisibility decides which of them are seen. There are two total powers, one for conduction
// and one for a fixed heat flow, under the same key but with separate ids.
class ThermalDataSet : public Cloned<ThermalDataSet, AttributeDataSet>, public PowerScalableDataSet {
 public:
  explicit ThermalDataSet(AttributeResolver* resolver);
  ~ThermalDataSet() override;

  ThermalModelEnum thermalModel{*this, 2178};
  // Members are built in the order of their declaration, so each unit stands before the number
  // that is given it.
  PowerUnit powerUnit{*this, 2186};
  Number conductionPower{*this, 2184, "totalPower", powerUnit};
  Number heatFlowPower{*this, 2185, "totalPower", powerUnit};  // the same value, for a fixed heat flow
  PowerAreaUnit powerAreaUnit{*this, 2183};
  Number powerArea{*this, 2182, "powerArea", powerAreaUnit};
  TemperatureUnit temperatureUnit{*this, 2180};
  Number fixedTemperature{*this, 2179, "fixedTemperature", temperatureUnit, atLeast(-273.15)};
  PowerTypeEnum powerSpecification{*this, 2181, "powerSpecification"};
  ElectricalFlowTypeEnum electricalFlowType{*this, 2188, "electricalFlowType"};
  CurrentUnit currentUnit{*this, 2190};
  Number current{*this, 2189, "current", currentUnit};
  VoltageUnit voltageUnit{*this, 2192};
  Number voltage{*this, 2191, "voltage", voltageUnit};
  ElectricalDirectionEnum electricalFlowDirection{*this, 2193, "electricalFlowDirection"};
  // updateVisibility has no rule for this one, so it does not depend on the thermal model.
  AttachmentProperty transientAttribute{*this, 2194, "transientAttribute", AttributeType::transient};

  void fillPropertySheet(PropertySheet& sheet) override;
  void updateVisibility() override;  // each thermal model shows its own values
  bool merge(const DataSet& other) override;
  void scalePower(double factor) override;  // of a conducting solid alone

  static void appendFindProperties(FindProperties& list);

 private:
  // Both helpers take whether their model is the chosen one; false hides the second choice and its
  // two values alike.
  void setFixedHeatFlowShown(bool shown);
  void setJouleHeatingShown(bool shown);
};

}  // namespace zyndata
