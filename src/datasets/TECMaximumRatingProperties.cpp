/*
 * Builds the five ratings of one hot side, puts them in a group of the sheet and lists them for a
 * search. The constructor and the search list both count the ids up from the first one in the same
 * order, so a rating that is moved or added has to change in both places.
 */
#include "datasets/TECMaximumRatingProperties.h"

#include "data/DataSet.h"
#include "data/Units.h"

namespace zyndata {

TECMaximumRatingProperties::TECMaximumRatingProperties(DataSet& owner, unsigned firstId, std::string_view group,
                                                       const UnitProxy* current, const UnitProxy* power,
                                                       const UnitProxy* temperature,
                                                       const UnitProxy* temperatureDifference, const UnitProxy* voltage)
    : hotSideTemperature(owner, firstId, "hotSideTemperature", temperature, atLeast(-273.15)),
      powerMax(owner, firstId + 1, "powerMax", power, atLeast(0)),
      deltaTempMax(owner, firstId + 2, "deltaTempMax", temperatureDifference, atLeast(0)),
      currentMax(owner, firstId + 3, "currentMax", current, atLeast(0)),
      voltageMax(owner, firstId + 4, "voltageMax", voltage, atLeast(0)) {
  // The two blocks of a data set use the same five names, so without the group as qualifier their
  // keys would be alike.
  for (Number* const rating : {&hotSideTemperature, &powerMax, &deltaTempMax, &currentMax, &voltageMax}) {
    rating->key.qualifier = group;
  }
}

void TECMaximumRatingProperties::addToGroup(LogicalGroup& group) {
  append(group, hotSideTemperature, powerMax, deltaTempMax, currentMax, voltageMax);
}

void TECMaximumRatingProperties::appendFindProperties(FindProperties& list, unsigned firstId, std::string_view group) {
  // The second field is the distance from the first id: with 165 for the second hot side, the
  // maximum current is found under 168. Apart from the temperature, the names differ from those on
  // the sheet.
  static constexpr FindRow rows[] = {{"hotSideTemperature", 0, findIn<TemperatureUnit>},
                                     {"hotSidePowerMax", 1, findIn<PowerUnit>},
                                     {"hotSideDeltaTempMax", 2, findIn<TemperatureDifferenceUnit>},
                                     {"hotSideCurrentMax", 3, findIn<CurrentUnit>},
                                     {"hotSideVoltageMax", 4, findIn<VoltageUnit>}};
  zyndata::appendFindProperties(list, rows, firstId, group);
}

}  // namespace zyndata
