#include "records/ObjectRecord.h"

#include "data/TypeSet.h"
#include "files/ProductMode.h"

ObjectRecord& initGeometryRecord(ObjectRecord& record, uint32_t typeCode, const char* name,
                                 const ObjectRecord* reference, const UnitSettings* units) {
  constexpr TypeSet clear{{3, 4}, {17, 17}, {34, 34}, {40, 40}}, clearer{{30, 30}, {35, 36}};
  constexpr TypeSet sizedByContent{{5, 5}, {10, 10}, {13, 13}, {18, 18}, {20, 50}, {52, 127}};
  constexpr uint32_t length = 0, angle = 3;

  record = ObjectRecord();
  record.identity.setName(name ? name : "");
  record.typeCode = typeCode;
  record.collapseDirection = 1;
  record.state.transparency = clear.contains(typeCode) ? 0.7 : clearer.contains(typeCode) ? 0.2 : -1;
  record.state.lengthUnit = units ? units->at(length) : 0;
  record.size = {1, 1, 1};
  if (!sizedByContent.contains(typeCode)) record.size = reference ? reference->size * 0.1 : Vector3D{0.1, 0.1, 0.1};
  record.transform = Transform3D::makeScaling(record.size);
  record.availabilityMask = unsetInRecords;
  record.constructionLengthUnit = units ? units->at(angle) : 0;  // of the rotation
  record.lightweight = isLayerTypeCode(typeCode);
  return record;
}
