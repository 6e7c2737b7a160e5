/*
 * Builds the melting settings inside the owner's data set, adds them to a group of its property
 * sheet, shows or hides them together and lists them for searching. The ids in the constructor and
 * in the search table must agree.
 */
#include "datasets/PhaseChangeProperties.h"

namespace zyndata {

// Members are built in the order of their declaration, so each unit must stay declared ahead of
// the number that receives it.
PhaseChangeProperties::PhaseChangeProperties(DataSet& owner, const UnitProxy* specificHeatUnit,
                                             const UnitProxy* temperatureUnit)
    : phaseChangeEnabled(owner, 2232, "phaseChangeEnabled"),
      liquidSpecificHeat(owner, 2233, "liquidSpecificHeat", specificHeatUnit, atLeast(0)),
      latentHeatUnit(owner, 2234),
      latentHeat(owner, 2235, "latentHeat", latentHeatUnit, atLeast(0)),
      meltTemperature(owner, 2236, "meltTemperature", temperatureUnit),
      bandUnit(owner, 2237),
      meltTemperatureBand(owner, 2238, "meltTemperatureBand", bandUnit, above(0)) {}

void PhaseChangeProperties::appendTo(LogicalGroup& group) {
  // The group receives the addresses of these members, so this object must stay in place for as
  // long as the group is used.
  group.members.insert(group.members.end(),
                       {&phaseChangeEnabled, &liquidSpecificHeat, &latentHeat, &meltTemperature, &meltTemperatureBand});
}

void PhaseChangeProperties::updateVisibility() {
  show(phaseChangeEnabled.value, liquidSpecificHeat, latentHeat, meltTemperature, meltTemperatureBand);
}

void PhaseChangeProperties::appendFindProperties(FindProperties& list) {
  // The units' own ids, 2234 and 2237, have no row; the row of the number names the type of unit
  // instead.
  static constexpr FindRow rows[] = {{"phaseChangeEnabled", 2232, find<Switch>},
                                     {"liquidSpecificHeat", 2233, findIn<SpecificHeatUnit>},
                                     {"latentHeat", 2235, findIn<SpecificEnergyUnit>},
                                     {"meltTemperature", 2236, findIn<TemperatureUnit>},
                                     {"meltTemperatureBand", 2238, findIn<TemperatureDifferenceUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
