#include "model/ObjectRegistry.h"

#include <algorithm>

#include "model/PRJTransfObj.h"

PRJTransfObj* ObjectRegistry::find(const ZYNSerial& serial) const {
  const auto found = objects_.lower_bound(serial);
  return found != objects_.end() && found->first == serial ? found->second : nullptr;
}

void ObjectRegistry::add(PRJTransfObj& object) { objects_.emplace(object.getSerial(), &object); }

void ObjectRegistry::remove(const PRJTransfObj& object) {
  const auto isObject = [&](const auto& entry) { return entry.second == &object; };
  const auto [first, last] = objects_.equal_range(object.getSerial());
  auto place = std::find_if(first, last, isObject);
  // It was given another serial since.
  if (place == last) place = std::find_if(objects_.begin(), objects_.end(), isObject);
  if (place != objects_.end()) objects_.erase(place);
}
