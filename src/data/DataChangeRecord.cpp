#include "data/DataChangeRecord.h"

#include <algorithm>

#include "data/AttributeType.h"

namespace zyndata {

Reach DataChangeRecord::reachOf(const Flags& ofOneChange) {
  const auto hasAny = [&](auto... changes) { return (ofOneChange.test(static_cast<std::size_t>(changes)) || ...); };
  if (hasAny(Change::geometry)) return Reach::grid;
  if (hasAny(Change::name, Change::nodeName, Change::display)) return Reach::display;
  return hasAny(Change::power, Change::coefficients) ? Reach::solution : Reach::grid;
}

void DataChangeRecord::markRow(std::initializer_list<uint64_t> changes, bool isUnit, std::optional<uint32_t> attached) {
  Flags marked;
  for (const uint64_t change : changes) marked.set(change);
  flags_ |= marked;
  if (attached) {
    attached_.set(*attached);
  } else if (!isUnit) {
    reach_ = std::max(reach_, reachOf(marked));
  }
}

void DataChangeRecord::addChangedAttribute(int32_t type) {
  attributes_.insert(type);
  const auto attached = static_cast<uint32_t>(type);
  type == AttributeType::material ? markAttached(attached, Change::flag2, Change::flag3) : markAttached(attached);
}

bool DataChangeRecord::isMaterialOrSurfaceChanged() const {
  return isAttributeChanged(AttributeType::material) || isAttributeChanged(AttributeType::surface);
}

}  // namespace zyndata
