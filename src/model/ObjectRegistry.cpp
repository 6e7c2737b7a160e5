#include "model/ObjectRegistry.h"

#include <algorithm>

#include "model/PRJTransfObj.h"

PRJTransfObj* ObjectRegistry::find(const ZYNSerial& serial) const {
  const auto found = objects_.find(serial);
  return found == objects_.end() ? nullptr : found->second;
}

void ObjectRegistry::add(PRJTransfObj& object) {
  const bool isFirst = objects_.try_emplace(object.getSerial(), &object).second;
  if (!isFirst) later_.emplace(object.getSerial(), &object);
}

void ObjectRegistry::remove(const PRJTransfObj& object) {
  if (removeUnder(object.getSerial(), object)) return;
  // It was given another serial since.
  const auto isObject = [&](const auto& entry) { return entry.second == &object; };
  if (const auto first = std::ranges::find_if(objects_, isObject); first != objects_.end()) {
    removeUnder(ZYNSerial(first->first), object);
  } else if (const auto later = std::ranges::find_if(later_, isObject); later != later_.end()) {
    later_.erase(later);
  }
}

bool ObjectRegistry::removeUnder(const ZYNSerial& serial, const PRJTransfObj& object) {
  const auto known = objects_.find(serial);
  if (known == objects_.end()) return false;
  const auto [first, last] = later_.equal_range(serial);
  if (known->second == &object) {
    if (first == last) {
      objects_.erase(known);
    } else {
      known->second = first->second;
      later_.erase(first);
    }
    return true;
  }
  const auto place = std::find_if(first, last, [&](const auto& entry) { return entry.second == &object; });
  if (place == last) return false;
  later_.erase(place);
  return true;
}
