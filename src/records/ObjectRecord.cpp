/*
 * Starts an object's record from the row of its type, so that transparency and starting size
 * depend on the type code.
 */
#include "records/ObjectRecord.h"

#include "data/TypeSet.h"
#include "files/ProductMode.h"

ObjectRecord& initGeometryRecord(ObjectRecord& record, uint32_t typeCode, const char* name,
                                 const ObjectRecord* reference, const UnitSettings* units) {
  const TypeRow* const row = findTypeRow(typeCode);
  constexpr uint32_t length = 0, angle = 3;

  record = ObjectRecord();
  record.identity.setName(name ? name : "");
  record.typeCode = typeCode;
  record.collapseDirection = 1;
  record.state.transparency = row ? row->transparency : -1;
  record.state.lengthUnit = units ? units->at(length) : 0;
  record.size = {1, 1, 1};
  // A type without a row starts small too; a reference 2 m long then gives 0.2 m.
  const bool isSmall = !row || (row->traits & startsSmall) != 0;
  if (isSmall) record.size = reference ? reference->size * 0.1 : Vector3D{0.1, 0.1, 0.1};
  // The size has to be final here, as the transform takes its scale from it.
  record.transform = Transform3D::makeScaling(record.size);
  record.availabilityMask = unsetInRecords;
  record.constructionLengthUnit = units ? units->at(angle) : 0;  // of the rotation
  record.lightweight = isLayerTypeCode(typeCode);
  return record;
}
