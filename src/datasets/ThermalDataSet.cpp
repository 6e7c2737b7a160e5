/*
 * Shows, merges, scales and lists the settings of a thermal attribute. The thermal model decides
 * which values are seen, and for a fixed heat flow or Joule heating a second choice picks between
 * two of them. The comparisons are made with row numbers, not with the codes of the model: a fixed
 * heat flow is row 2 but code 3.
 */
#include "datasets/ThermalDataSet.h"

namespace zyndata {
namespace {

enum Model : unsigned { conduction, givenTemperature, heatFlow, jouleHeating };  // rows of ThermalModelEnum

// The two total powers share their key on the sheet, so the search gives each a name of its own.
constexpr FindRow thermalFindRows[] = {{"thermalModel", 2178, find<ThermalModelEnum>},
                                       {"findConductionTotalPower", 2184, findIn<PowerUnit>},
                                       {"fixedTemperature", 2179, findIn<TemperatureUnit>},
                                       {"findPowerSpecification", 2181, find<PowerTypeEnum>},
                                       {"findPowerArea", 2182, findIn<PowerAreaUnit>},
                                       {"findFixedHeatFlowTotalPower", 2185, findIn<PowerUnit>},
                                       {"findElectricalFlowType", 2188, find<ElectricalFlowTypeEnum>},
                                       {"findCurrent", 2189, findIn<CurrentUnit>},
                                       {"findVoltage", 2191, findIn<VoltageUnit>},
                                       {"findElectricalFlowDirection", 2193, find<ElectricalDirectionEnum>}};

}  // namespace

ThermalDataSet::ThermalDataSet(AttributeResolver* resolver) : Cloned("Thermal", resolver) {}
ThermalDataSet::~ThermalDataSet() = default;

void ThermalDataSet::fillPropertySheet(PropertySheet& sheet) {
  AttributeDataSet::fillPropertySheet(sheet);
  append(attributeData, thermalModel, powerSpecification, powerArea, conductionPower, heatFlowPower, fixedTemperature,
         electricalFlowType, current, voltage, electricalFlowDirection, transientAttribute);
}

// No more than one of the four conditions holds, so the two members with the key totalPower are
// not shown together.
void ThermalDataSet::updateVisibility() {
  conductionPower.setVisible(thermalModel.value == conduction);
  fixedTemperature.setVisible(thermalModel.value == givenTemperature);
  setFixedHeatFlowShown(thermalModel.value == heatFlow);
  setJouleHeatingShown(thermalModel.value == jouleHeating);
}

void ThermalDataSet::setFixedHeatFlowShown(bool shown) {
  powerSpecification.setVisible(shown);
  // Row 0 of the power specification is the power per area; any other row asks for the total
  // power.
  powerArea.setVisible(shown && powerSpecification.value == 0);
  heatFlowPower.setVisible(shown && powerSpecification.value != 0);
}

void ThermalDataSet::setJouleHeatingShown(bool shown) {
  show(shown, electricalFlowDirection, electricalFlowType);
  // Row 0 of the flow type is the current; any other row asks for the voltage.
  current.setVisible(shown && electricalFlowType.value == 0);
  voltage.setVisible(shown && electricalFlowType.value != 0);
}

bool ThermalDataSet::merge(const DataSet& other) {
  // The result is that of the base class; merging the conduction power does not change it.
  const bool agree = AttributeDataSet::merge(other);
  mergeShared(conductionPower, other);
  return agree;
}

void ThermalDataSet::scalePower(double factor) {
  // With a mixed model the value does not speak for all that was merged, so the power is left as
  // it is.
  const bool isConducting = thermalModel.state != ValueState::mixed && thermalModel.value == conduction;
  if (isConducting) scaleShared(conductionPower, factor);
}

void ThermalDataSet::appendFindProperties(FindProperties& list) {
  zyndata::appendFindProperties(list, thermalFindRows);
}

}  // namespace zyndata
