// The project's transient attributes, the functions of time, as the data set of the transient solution knows them: by
// serial and name. A user may delete one at any time; from then on it is passed over.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/AttributeResolver.h"

namespace zyndata {

class TransientFunctionsData;

class TransientAttributeMap {
 public:
  explicit TransientAttributeMap(AttributeResolver* resolver) : resolver_(resolver) {}

  void addTransientAttribute(const ZYNSerial& serial, std::string_view name) { names_.insert_or_assign(serial, name); }
  Interface::IProperty* findTransientAttribute(const ZYNSerial& serial) const;  // null when it is not here, or gone
  void clear() { names_.clear(); }

  // In seconds, and in the order of serials.
  std::vector<CurvePoint> sample(const ZYNSerial& serial, double start, double end) const;
  void collectKeyTimes(std::vector<double>& times, double start, double end) const;  // appends them
  void fillFunctionsData(TransientFunctionsData& functions) const;

 private:
  AttributeResolver* resolver_;
  std::map<ZYNSerial, std::string> names_;
};

}  // namespace zyndata
