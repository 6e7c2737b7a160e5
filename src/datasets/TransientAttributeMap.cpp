/*
 * Looks up transient attributes through the resolver, and only for serials that were added here.
 * Sampling, key times and the list of functions all pass through this lookup first, so an
 * attribute that is gone drops out of each.
 */
#include "datasets/TransientAttributeMap.h"

#include "data/AttributeType.h"
#include "datasets/TransientFunctionsData.h"

namespace zyndata {

Interface::IProperty* TransientAttributeMap::findTransientAttribute(const ZYNSerial& serial) const {
  return resolver_ && names_.contains(serial) ? resolver_->findAttribute(serial, AttributeType::transient) : nullptr;
}

std::vector<CurvePoint> TransientAttributeMap::sample(const ZYNSerial& serial, double start, double end) const {
  // This also covers a null resolver, which the next line would otherwise dereference.
  if (!findTransientAttribute(serial)) return {};
  return resolver_->sampleTransient(serial, start, end);
}

void TransientAttributeMap::collectKeyTimes(std::vector<double>& times, double start, double end) const {
  for (const auto& [serial, name] : names_) {
    if (!findTransientAttribute(serial)) continue;
    const std::vector<double> keyTimes = resolver_->getKeyTimes(serial, start, end);
    // Appended serial after serial, neither merged nor sorted: 0, 5 and then 0, 3 leave 0, 5, 0,
    // 3.
    times.insert(times.end(), keyTimes.begin(), keyTimes.end());
  }
}

void TransientAttributeMap::fillFunctionsData(TransientFunctionsData& functions) const {
  functions.clear();
  for (const auto& [serial, name] : names_) {
    if (findTransientAttribute(serial)) functions.addFunction(serial, name);
  }
}

}  // namespace zyndata
