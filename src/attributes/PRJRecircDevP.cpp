/*
 * Links the record of a generic recirculation device to its sheet, its printout and its stored
 * form. `exchange` lists what treats the air and then lets the base list flow, pressure and curve.
 * The heat exchanger's fields have a list of their own, which serves both the whole sheet and a
 * change to the exchanger alone. The species on show is kept beside the record, and `showEach`
 * moves it through those that are filtered.
 */
#include "attributes/PRJRecircDevP.h"

#include <ostream>

#include "attributes/AttributeDump.h"
#include "data/DataChangeRecord.h"
#include "datasets/RecirculationDataSet.h"
#include "records/RecordExchange.h"
#include "settings/SettingsEntity.h"

// With percentages for species 2 and 5 alone, `look` runs with 1 and then 4 in `shownSpecies_`.
void PRJRecircDevP::showEach(const std::function<void()>& look) {
  showEachOf(shownSpecies_, placesOfValues(data.treatment.percentageFiltration), look);
}

void PRJRecircDevP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::RecirculationDataSet*>(&all)) {
    using enum zyndata::Change;
    AirTreatment& air = data.treatment;
    x(set->thermalProperty, air.thermalType, parameter);
    x(set->velocity, air.flowSpeed, parameter);
    x(set->velocityUnit, air.flowSpeedUnit, parameter);
    x(set->temperatureChange, air.temperatureRise, parameter);
    x(set->temperatureDifferenceUnit, air.temperatureRiseUnit, parameter);
    x(set->temperatureUnit, air.temperatureUnit, parameter);
    x(set->heatInputExtractionRate, air.power, parameter);
    x(set->powerUnit, air.powerUnit, parameter);
    x(set->inflowOfPrimaryFluid, SwitchWord::field(air.inflowOfPrimaryFluid), parameter);
    x(set->inflowVolumeFlowRate, air.inflowVolumeFlowRate, parameter);
    exchangeHeatExchanger(x, *set);
    x(set->maximumPower, air.maximumPower, parameter);
    x(set->desiredTemperature, air.desiredTemperature, parameter);
    // Unlike its neighbours, this lies in the part of the record that all devices share, and its
    // change is marked as one of geometry too.
    x(set->thermostatTransientSolutionOnly, SwitchWord::field(data.thermostatTransientOnly), parameter, geometry);
    x(set->applyThermostatTo, air.temperatureSide, parameter);
    x(set->thermostatTemperature, air.thermostatTemperature, parameter);
    x(set->deadbandTemperature, air.deadbandTemperature, parameter);

    zyndata::SpeciesFilter& filter = set->filtration;
    // Without names to choose from, the sheet has no concentrations to offer, whatever the record
    // holds.
    set->setConcentrationsAvailable(filter.concentrationName.getCodeCount() != 0);
    x(filter.active, air.filtration, parameter);
    x(filter.concentrationName, shownSpecies_, parameter);
    // The sheet's list sets the bound, so the record's must be no shorter. Percentages are
    // exchanged whether or not the filter is active.
    for (std::size_t i = 0; i < filter.percentages.size(); ++i) {
      x(filter.percentages[i], air.percentageFiltration[i], parameter);
    }
  }
  RecircAttribute::exchange(x, all);
}

void PRJRecircDevP::exchangeHeatExchanger(zyndata::Exchange& x, zyndata::RecirculationDataSet& set) {
  using enum zyndata::Change;
  AirTreatment& air = data.treatment;
  x(set.exchangerModel, air.heatExchangerModel, parameter);
  x(set.secondaryVolumeFlowRate, air.secondaryVolumeFlowRate, parameter);
  x(set.secondaryTemperature, air.secondaryTemperature, parameter);
  x(set.heatTransferCoefficient, air.heatTransferCoefficient, parameter);
  x(set.htcaUnit, air.heatTransferCoefficientUnit, parameter);
  x(set.configurationType, air.heatExchangerConfig, parameter);
}

void PRJRecircDevP::applyHeatExchangerDataSet(zyndata::RecirculationDataSet& next,
                                              zyndata::RecirculationDataSet& previous,
                                              zyndata::DataChangeRecord& record) {
  // Stands in for the device and lists the exchanger's fields alone; passing the device itself
  // would take the other changed values in `next` as well. The cast needs no test, since `next`
  // and `previous` are of that type by signature.
  struct {
    PRJRecircDevP& device;
    void exchange(zyndata::Exchange& x, zyndata::DataSet& set) {
      device.exchangeHeatExchanger(x, static_cast<zyndata::RecirculationDataSet&>(set));
    }
  } exchanger{*this};
  zyndata::apply(exchanger, next, previous, record);
}

std::ostream& PRJRecircDevP::print(std::ostream& stream) const {
  const AirTreatment& air = data.treatment;
  AttributeDump dump(stream, *this);
  dump.line(1, "ThermalType", air.thermalType);
  dump.value(1, "FlowSpeed", air.flowSpeed, air.flowSpeedUnit);
  dump.value(1, "TemperatureRise", air.temperatureRise, air.temperatureRiseUnit);
  dump.value(1, "Power", air.power, air.powerUnit);
  dump.value(1, "HTC", air.heatTransferCoefficient, air.heatTransferCoefficientUnit);
  // No species number is printed, so zeros are kept in the list and the place of a line tells its
  // species.
  if (air.filtration != 0) {
    for (const float percentage : air.percentageFiltration) dump.line(1, "filtration", percentage);
  }
  if (air.inflowOfPrimaryFluid != 0) {
    dump.value(1, "PrimaryFlow", air.inflowVolumeFlowRate, air.inflowVolumeFlowRateUnit);
    stream << "    Ambient " << air.ambient.getName() << '\n';
  }
  dump.rule();
  return stream;
}

void PRJRecircDevP::exchangeRecords(RecordExchange& x) {
  RecircAttribute::exchangeRecords(x);
  // This is no part of the record, so it has to be named here to be kept.
  x("shownSpecies", shownSpecies_);
}
