/*
 * Builds six directions of conductivity, of which the chosen type shows one, three or two, and
 * switches each between a number and a chart. The order of directionKeys gives the ids, the places
 * in directions and the search list, so these stay in step. Visibility runs from the type down to
 * each direction, whose input method then decides between its number and its chart.
 */
#include "datasets/ThermalConductivityProperties.h"

#include "data/Units.h"

namespace zyndata {
namespace {

constexpr std::string_view typeKey = "thermalConductivityType";
constexpr unsigned idsOfADirection = 5;  // of which it uses three
// The number that ends a row is the type that shows it: 0 for the first direction, 1 for x, y and
// z, 2 for in-plane and normal.
constexpr ConductivityInputProperties::Keys directionKeys[] = {
    {"inputMethod", "conductivity", "conductivityTemperatureChart", 0},
    {"xInputMethod", "xConductivity", "xConductivityTemperatureChart", 1},
    {"yInputMethod", "yConductivity", "yConductivityTemperatureChart", 1},
    {"zInputMethod", "zConductivity", "zConductivityTemperatureChart", 1},
    {"inPlaneInputMethod", "inPlaneConductivity", "inPlaneConductivityTemperatureChart", 2},
    {"normalInputMethod", "normalConductivity", "normalConductivityTemperatureChart", 2}};

CurveSpec conductivityChartSpec(std::string_view key, unsigned id) {
  return {.key = key,
          .id = id,
          .x = "temperature",
          .y = "conductivity",
          .graphType = 10,
          .tag = 0,
          .limitsFollowPoints = false,
          .originWhenEmpty = false};
}

}  // namespace

ConductivityInputProperties::ConductivityInputProperties(DataSet& owner, unsigned firstId, const Keys& keys,
                                                         const UnitProxy* conductivityUnit,
                                                         const UnitProxy* temperatureUnit)
    : inputMethod(owner, firstId, keys.method),
      conductivity(owner, firstId + 1, keys.value, conductivityUnit, atLeast(0)),
      chart(conductivityChartSpec(keys.chart, firstId + 2), temperatureUnit, conductivityUnit,
            owner.getAttributeResolver()) {
  // The chart is built without the owner, unlike the two members before it, so its graph has to be
  // added here.
  owner.addProperty(chart.getGraphProperty());
}

void ConductivityInputProperties::appendTo(LogicalGroup& group) {
  group.members.insert(group.members.end(), {&inputMethod, &conductivity});
  chart.addToGroup(group);
}

void ConductivityInputProperties::setVisible(bool shown) {
  inputMethod.setVisible(shown);
  // With no input method to go by, number and chart are both shown. Hiding takes the other branch
  // too, so that neither of them stays behind.
  if (shown && inputMethod.hasValue()) {
    updateVisibility();
  } else {
    conductivity.setVisible(shown);
    chart.show(shown);
  }
}

void ConductivityInputProperties::updateVisibility() {
  unsigned method;
  // Without a value, the visibility that setVisible gave stands.
  if (!inputMethod.getValue(method)) return;
  conductivity.setVisible(method == 0);
  chart.show(method != 0);
}

ThermalConductivityProperties::ThermalConductivityProperties(DataSet& owner, unsigned firstId,
                                                             const UnitProxy* conductivityUnit,
                                                             const UnitProxy* temperatureUnit)
    : type(owner, firstId, typeKey) {
  // Direction i starts at firstId + 1 + 5 * i, so the last one takes firstId + 26 to firstId + 28.
  // A deque does not move its elements as it grows at the end, which keeps good the member
  // addresses that appendTo hands to a group.
  for (unsigned id = firstId + 1; const auto& keys : directionKeys) {
    directions.emplace_back(owner, id, keys, conductivityUnit, temperatureUnit);
    id += idsOfADirection;
  }
}

void ThermalConductivityProperties::appendTo(LogicalGroup& group) {
  group.members.push_back(&type);
  for (ConductivityInputProperties& direction : directions) direction.appendTo(group);
}

void ThermalConductivityProperties::updateVisibility() {
  for (std::size_t i = 0; i < directions.size(); ++i) directions[i].setVisible(type.value == directionKeys[i].type);
}

void ThermalConductivityProperties::appendFindProperties(FindProperties& list, unsigned firstId) {
  list.push_back(find<ConductivityTypeEnum>(firstId, typeKey));
  // Walks the ids as the constructor does, so both must use the same step. The chart, the third id
  // of a direction, is not among the rows.
  for (unsigned id = firstId + 1; const auto& keys : directionKeys) {
    const FindRow rows[] = {{keys.method, 0, find<ConductivityInputTypeEnum>},
                            {keys.value, 1, findIn<ConductivityUnit>}};
    zyndata::appendFindProperties(list, rows, id);
    id += idsOfADirection;
  }
}

}  // namespace zyndata
