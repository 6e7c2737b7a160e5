// The settings of a generic recirculation device: how it moves, heats and cleans the air that it returns.
#pragma once

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/SplitterProperty.h"
#include "datasets/RecircBaseDataSet.h"
#include "datasets/SpeciesFilter.h"

namespace zyndata {

// Adds the choice of flow, the inflow, the thermal settings, the thermostat and the filters to
// what the base class holds. Each unit is declared ahead of the numbers that take it, because
// members are built in this order.
class RecirculationDataSet : public Cloned<RecirculationDataSet, RecircBaseDataSet> {
 public:
  explicit RecirculationDataSet(AttributeResolver* resolver);
  ~RecirculationDataSet() override;

  RecircFlowTypeEnum flowType{*this, 152};
  VelocityUnit velocityUnit{*this, 165};
  // Zero is allowed here, unlike for the base class's volumeFlowRate, which must be above zero.
  Number velocity{*this, 164, "velocity", velocityUnit, ofWhole(atLeast(0))};

  Switch inflowOfPrimaryFluid{*this, 187, "inflowOfPrimaryFluid"};
  // Uses the base class's unit, which is therefore common to this rate, the device's own and the
  // secondary one.
  Number inflowVolumeFlowRate{*this, 188, "inflowVolumeFlowRate", volRateUnit};
  AttachmentProperty inflowAmbientConditions{*this, 189, "inflowAmbientConditions", AttributeType::ambient};

  RecircThermalTypeEnum thermalProperty{*this, 163};
  TemperatureDifferenceUnit temperatureDifferenceUnit{*this, 167};
  // Has no bounds, so a negative change can be given too.
  Number temperatureChange{*this, 166, "temperatureChange", temperatureDifferenceUnit};
  PowerUnit powerUnit{*this, 169};
  Number heatInputExtractionRate{*this, 168, "heatInputExtractionRate", powerUnit};
  TemperatureUnit temperatureUnit{*this, 171};

  HeatExchangerModelTypeEnum exchangerModel{*this, 170};
  SplitterProperty secondaryInletCondition{"secondaryInletCondition"};
  AttachmentProperty fluid{*this, 172, "fluid", AttributeType::fluid};
  Number secondaryVolumeFlowRate{*this, 173, "secondaryVolumeFlowRate", volRateUnit, atLeast(0)};
  // The bound is absolute zero in degrees Celsius.
  Number secondaryTemperature{*this, 174, "secondaryTemperature", temperatureUnit, atLeast(-273.15)};
  HeatXFerCoeffTimesAreaUnit htcaUnit{*this, 177};
  Number heatTransferCoefficient{*this, 176, "heatTransferCoefficient", htcaUnit, atLeast(0)};
  HeatExchangerConfigTypeEnum configurationType{*this, 178};

  Number maximumPower{*this, 179, "maximumPower", powerUnit};  // these two of a cooling unit
  Number desiredTemperature{*this, 180, "desiredTemperature", temperatureUnit, atLeast(-273.15)};

  Switch thermostatTransientSolutionOnly{*this, 157, "thermostatTransientSolutionOnly"};
  Number thermostatTemperature{*this, 181, "thermostatTemperature", temperatureUnit, atLeast(-273.15)};
  Number deadbandTemperature{*this, 182, "deadbandTemperature", temperatureDifferenceUnit, atLeast(0)};
  RecircTemperatureSideEnum applyThermostatTo{*this, 186};

  SpeciesFilter filtration{*this, 191, "filtration", "percentageFiltration"};

  // The base class reaches the choice only through this. flowType is built after the base, so it
  // cannot be used in the base's constructor.
  RecircBaseFlowTypeEnum& getFlowType() override { return flowType; }
  // Only stores the flag; call updateFiltrationStates() afterwards to bring the visibility of the
  // filters up to date.
  void setConcentrationsAvailable(bool on) { filtration.isOffered = on; }  // whether the model has any

  void updateVisibility() override;
  // Passing false hides all seven exchanger settings; passing true still leaves three of them to
  // the chosen model.
  void showHeatExchangerProperties(bool shown);
  // Can be called by itself when only the filters are affected; updateVisibility() ends with it.
  void updateFiltrationStates() { filtration.updateVisibility(getAttributeResolver()); }

  void fillPropertySheet(PropertySheet& sheet) override;
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  // Reads the flow type and also sets which flow types can be chosen, so it works in both
  // directions.
  void updateInflow();

  // Entered more than once in the construction data, as the same object.
  SplitterProperty splitter_;
  LogicalGroup thermostatSpecification_{"thermostatSpecification", "Recirculation"};
};

}  // namespace zyndata
