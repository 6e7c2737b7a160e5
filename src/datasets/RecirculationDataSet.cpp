/*
 * Decides which settings of the device are shown for the stored choices, lays them out and lists
 * them for searching. updateVisibility() leaves the shared flow settings to the base class, then
 * follows the thermal choice, the thermostat switch, the inflow and the filters. The inflow step
 * also acts back on the flow choice, since an inflow bars the fan curves. Where the product
 * withholds optional entries, the inflow settings are neither shown nor searchable.
 */
#include "datasets/RecirculationDataSet.h"

namespace zyndata {
namespace {

// To be compared with getStoredModelValue() and not with the value: "normalVelocityAtSupply" is
// row 3 of the flow types, but its code is 1.
enum Flow : unsigned { fixedVolume, fixedVelocity };                            // the model's codes
// These follow the order of the rows, so byCoolingUnit is 3, the row "crac". Reordering the rows
// there needs the same change here.
enum Thermal : unsigned { byTemperature, byHeat, byExchanger, byCoolingUnit };  // rows of RecircThermalTypeEnum
constexpr unsigned lmtd = 1;                                                    // of HeatExchangerModelTypeEnum

}  // namespace

RecirculationDataSet::RecirculationDataSet(AttributeResolver* resolver) : Cloned(resolver, "Recirculation") {
  thermostatTransientSolutionOnly.readOnlyReason = {"thermostatToolTip", "only a transient solution has it"};
}

RecirculationDataSet::~RecirculationDataSet() = default;

void RecirculationDataSet::updateVisibility() {
  const unsigned thermal = thermalProperty.value;
  showFlow();
  // The velocity belongs to this class alone, so showFlow() does not deal with it.
  velocity.setVisible(flowType.getStoredModelValue() == fixedVelocity);
  temperatureChange.setVisible(thermal == byTemperature);
  heatInputExtractionRate.setVisible(thermal == byHeat);
  showHeatExchangerProperties(thermal == byExchanger);
  show(thermal == byCoolingUnit, maximumPower, desiredTemperature);
  // The location comes from the base class, but its visibility hangs on this switch like that of
  // the others.
  show(thermostatTransientSolutionOnly.value, thermostatTemperature, deadbandTemperature, thermostatLocation,
       applyThermostatTo);
  updateInflow();
  updateFiltrationStates();
}

void RecirculationDataSet::showHeatExchangerProperties(bool shown) {
  show(shown, exchangerModel, secondaryTemperature, heatTransferCoefficient, secondaryInletCondition);
  // Tests `shown` again because the model keeps its value while it is hidden. With "lmtd" stored
  // and a thermal choice of "crac", these three must stay hidden.
  show(shown && exchangerModel.value == lmtd, fluid, secondaryVolumeFlowRate, configurationType);
}

// Inflow and fan curves exclude each other: a curve as the flow type hides the inflow settings,
// and an inflow switched on bars the curves. For example, "linearFanCurve" has code 2, so
// `offered` is false and all three inflow settings are hidden.
void RecirculationDataSet::updateInflow() {
  const unsigned flow = flowType.getStoredModelValue();
  const bool exists = !productFacts(getAttributeResolver()).withholdsOptionalEntries;
  const bool offered = exists && (flow == fixedVolume || flow == fixedVelocity);
  inflowOfPrimaryFluid.setVisible(offered);
  // Hiding the switch does not clear it, so its value counts only while it is offered.
  show(offered && inflowOfPrimaryFluid.value, inflowAmbientConditions, inflowVolumeFlowRate);
  // Changes only which list of flow types is offered, not the type that is chosen. Where the
  // entries are withheld, the list is left as it stands.
  if (exists) flowType.setFanCurvesEnabled(!inflowOfPrimaryFluid.value);
}

void RecirculationDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Has to come first, because it begins the construction data that the following lines extend.
  layOutFlow(sheet);
  // Everything is entered whatever the present choices are; what is shown of it is left to
  // updateVisibility().
  append(constructionData, velocity, inflowOfPrimaryFluid, inflowVolumeFlowRate, inflowAmbientConditions, splitter_,
         thermalProperty, temperatureChange, heatInputExtractionRate, secondaryInletCondition, exchangerModel, fluid,
         secondaryVolumeFlowRate, secondaryTemperature, heatTransferCoefficient, configurationType, maximumPower,
         desiredTemperature, splitter_);
  filtration.appendTo(constructionData);
  layOut(sheet, thermostatSpecification_, thermostatTransientSolutionOnly, thermostatTemperature, deadbandTemperature,
         thermostatLocation, applyThermostatTo);
  // Comes last here, so the location settings follow the two groups above.
  LocationDataSet::fillPropertySheet(sheet);
}

// Static, so it has no data set to ask and needs the resolver handed in, both for the product's
// facts and for the attachments.
void RecirculationDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow before[] = {{"flowType", 152, find<RecircFlowTypeEnum>},
                                       {"thermalProperty", 163, find<RecircThermalTypeEnum>},
                                       {"velocity", 164, findIn<VelocityUnit>}},
                           ofInflow[] = {{"inflowOfPrimaryFluid", 187, find<Switch>},
                                         {"inflowVolumeFlowRate", 188, findIn<VolRateUnit>}},
                           ofHeat[] = {{"temperatureChange", 166, findIn<TemperatureDifferenceUnit>},
                                       {"heatInputExtractionRate", 168, findIn<PowerUnit>},
                                       {"exchangerModel", 170, find<HeatExchangerModelTypeEnum>}},
                           others[] = {{"secondaryVolumeFlowRate", 173, findIn<VolRateUnit>},
                                       {"secondaryTemperature", 174, findIn<TemperatureUnit>},
                                       {"heatTransferCoefficient", 176, findIn<HeatXFerCoeffTimesAreaUnit>},
                                       {"configurationType", 178, find<HeatExchangerConfigTypeEnum>},
                                       {"maximumPower", 179, findIn<PowerUnit>},
                                       {"desiredTemperature", 180, findIn<TemperatureUnit>},
                                       {"thermostatTransientSolutionOnly", 157, find<NumericValue<bool>>},
                                       {"thermostatTemperature", 181, findIn<TemperatureUnit>},
                                       {"deadbandTemperature", 182, findIn<TemperatureDifferenceUnit>},
                                       {"applyThermostatTo", 186, find<RecircTemperatureSideEnum>},
                                       {"findThermostatLocationXo", 159, findIn<LengthUnit>},
                                       {"findThermostatLocationYo", 160, findIn<LengthUnit>},
                                       {"findThermostatLocationZo", 161, findIn<LengthUnit>}};
  // An attachment needs the resolver, for which a row of the constant tables has no place. It is
  // therefore pushed singly, and the tables are split where one has to stand between them.
  const auto appendAttachment = [&](unsigned id, std::string_view key, unsigned type) {
    list.push_back(std::make_unique<AttachmentProperty>(id, key, type, resolver));
  };
  RecircBaseDataSet::appendFindProperties(list);
  zyndata::appendFindProperties(list, before);
  // The same condition as in updateInflow(); the two must agree, or a search would offer settings
  // that are never shown.
  if (!productFacts(resolver).withholdsOptionalEntries) {
    zyndata::appendFindProperties(list, ofInflow);
    appendAttachment(189, "inflowAmbientConditions", AttributeType::ambient);
  }
  zyndata::appendFindProperties(list, ofHeat);
  appendAttachment(172, "fluid", AttributeType::fluid);
  zyndata::appendFindProperties(list, others);
}

}  // namespace zyndata
