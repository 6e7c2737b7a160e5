/*
 * Lays out the flow of a rack ahead of its heat and shared settings, and gives a hint on two that
 * leave the flow alone.
 */
#include "hostdata/RackDataSet.h"

namespace zyndata {

RackDataSet::RackDataSet(AttributeResolver* resolver) : Cloned(resolver, "Rack") {}
RackDataSet::~RackDataSet() = default;

std::string_view RackDataSet::hintFor(const Property& setting) const {
  // Compares addresses, so only the two properties of this very object match, not those of a
  // clone.
  const bool isForHost = &setting == &temperatureRise || &setting == &flowPerWatt;
  return isForHost ? "does not change the flow of the rack" : "";
}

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
