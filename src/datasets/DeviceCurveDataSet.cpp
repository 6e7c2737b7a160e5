/*
 * Adds the results of the last solution to a device's curve: once the curve is loaded, it collects
 * the results of each named object and hands them to the derived class to draw.
 */
#include "datasets/DeviceCurveDataSet.h"

namespace zyndata {

void DeviceCurveDataSet::curveLoaded() {
  // Comes before the early return, so that points of an earlier solution go even when there are no
  // objects now.
  getGraphProperty().clearPoints();
  const AttributeResolver* const resolver = getAttributeResolver();
  if (!resolver || solved_.empty()) return;
  std::vector<ObjectResults> results;
  for (const ZYNSerial& object : solved_) results.push_back(resolver->getResults(object, solvedType_));
  showResults(results);
}

std::unique_ptr<Number> DeviceCurveDataSet::makeResult(unsigned id, std::string_view key, const UnitProxy* unit,
                                                       double value) const {
  auto result = std::make_unique<Number>(id, key, unit);
  result->initValue(value);
  result->setForceChanged(true);
  return result;
}

}  // namespace zyndata
