/*
 * Decides which settings of a cooler apply to its flow type and capacity limit, and lays them out
 * ahead of the location settings.
 */
#include "hostdata/CoolerDataSet.h"

namespace zyndata {

CoolerDataSet::CoolerDataSet(AttributeResolver* resolver) : Cloned(resolver, "Cooler") {
  // The curve is a data set of its own, so its graph has to be added to the cooler's properties
  // here.
  addProperty(capacityCurve.getGraphProperty());
}
CoolerDataSet::~CoolerDataSet() = default;

void CoolerDataSet::updateVisibility() {
  enum : unsigned { byTemperature = 4, byGroupTemperature = 5 };  // the model's codes
  const unsigned flow = flowType.getStoredModelValue(), limit = capacityLimit.getStoredModelValue();
  showFlow();
  show(flow == byTemperature, temperatureDrop, maximumFlowRate, minimumFlowRate);
  // Also shown for fixed flows and fan curves: type 0 shows the set point but no temperature drop.
  show(flow != byGroupTemperature, setPointLocation, setPoint);
  show(flow == byGroupTemperature, inletTemperaturePoint, groupMaximumFlowRate, groupMinimumFlowRate, groupTemperature);
  show(limit == 1, coolingCapacity);
  capacityCurve.show(limit == 2);
}

void CoolerDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutFlow(sheet);
  append(constructionData, temperatureDrop, maximumFlowRate, minimumFlowRate, setPointLocation, setPoint,
         inletTemperaturePoint, groupMaximumFlowRate, groupMinimumFlowRate, groupTemperature, capacityLimit,
         coolingCapacity);
  capacityCurve.addToGroup(constructionData);
  append(constructionData, coolingFlowRate, extraValue);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
