/*
 * Pairs the rack's heat values and its shared settings with the fields of the rack's data set, one
 * list by which the sheet is filled and its changes are taken.
 */
#include "attributes/PRJRackP.h"

#include "data/CodeMap.h"
#include "data/DataChangeRecord.h"
#include "hostdata/RackDataSet.h"

void PRJRackP::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::RackDataSet*>(&all)) {
    using enum zyndata::Change;
    RackHeat& heat = data.heat;
    RecircSharedSettingsBlock& settings = data.sharedSettings;
    x(set->power, heat.power, parameter);
    x(set->powerUnit, heat.powerUnit, parameter);
    x(set->temperatureRise, heat.temperatureRise, parameter);
    x(set->temperatureRiseUnit, heat.temperatureRiseUnit, parameter);
    x(set->flowPerWatt, heat.flowPerWatt, parameter);
    x(set->flowPerWattUnit, heat.flowPerWattUnit, parameter);
    x(set->sharedSettings, zyndata::CodeMap<1, 1, 0>::field(settings.isOff), parameter);
    x(set->sharedTemperature, settings.temperature, parameter);
    x(set->sharedTemperatureUnit, settings.temperatureUnit, parameter);
    x(set->sharedPercentage, settings.percentage, parameter);
  }
  // Outside the test, so that a set of another type still reaches the base, which tests it for
  // itself.
  RecircAttribute::exchange(x, all);
}
