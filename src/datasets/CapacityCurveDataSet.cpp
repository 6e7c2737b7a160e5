/*
 * Sets up a device curve of cooling capacity over return air temperature and marks the solved load
 * on its graph. The constant spec goes to the base class, which is given the units as well.
 */
#include "datasets/CapacityCurveDataSet.h"

namespace zyndata {
namespace {

constexpr CurveSpec capacityCurveSpec{.key = "capacityCurve",
                                      .id = 163,
                                      .x = "returnAirTemperature",
                                      .y = "sensibleCoolingCapacity",
                                      .graphType = 1,
                                      .tag = 1,
                                      .limitsFollowPoints = false,
                                      .originWhenEmpty = true};

}  // namespace

CapacityCurveDataSet::CapacityCurveDataSet(AttributeResolver* resolver, const UnitProxy* temperatureUnit,
                                           const UnitProxy* capacityUnit)
    : DeviceCurveDataSet(capacityCurveSpec, temperatureUnit, capacityUnit, resolver) {}

void CapacityCurveDataSet::showResults(const std::vector<ObjectResults>& results) {
  // At least one result must be present, since back() needs an element. An empty load adds no
  // point.
  const std::optional<double> load = results.back().coolerLoad;
  GraphProperty& graph = getGraphProperty();
  if (load) graph.addPoint(nullptr, makeResult(166, "coolerLoad", graph.getYUnitProxy(), *load));
}

std::unique_ptr<DataSet> CapacityCurveDataSet::clone() const {
  // The constructor needs units besides the resolver, so they are read back from the graph. The
  // points of this curve are not passed on here.
  return std::make_unique<CapacityCurveDataSet>(getAttributeResolver(), getGraphProperty().getXUnitProxy(),
                                                getGraphProperty().getYUnitProxy());
}

}  // namespace zyndata
