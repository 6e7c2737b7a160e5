#include "hostdata/RackDataSet.h"

namespace zyndata {

RackDataSet::RackDataSet(AttributeResolver* resolver) : Cloned(resolver, "Rack") {}
RackDataSet::~RackDataSet() = default;

void RackDataSet::updateVisibility() {
  showFlow();
  show(sharedSettings.value, sharedTemperature, sharedPercentage);
}

void RackDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOutFlow(sheet);
  append(constructionData, power, temperatureRise, flowPerWatt, sharedSettings, sharedTemperature, sharedPercentage);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
