#include "data/DataChangeRecord.h"

#include "data/AttributeType.h"

namespace zyndata {

void DataChangeRecord::addChangedAttribute(int32_t type) {
  attributes_.insert(type);
  if (type == AttributeType::material) mark(Change::flag2, Change::flag3);
}

bool DataChangeRecord::isMaterialOrSurfaceChanged() const {
  return isAttributeChanged(AttributeType::material) || isAttributeChanged(AttributeType::surface);
}

}  // namespace zyndata
