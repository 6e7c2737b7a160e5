/*
 * Both initialisers take the size of a new opening from an extent of either sign through one
 * template; the extract then gets its place along z as well.
 */
#include "records/SupplyOpeningRecord.h"

#include <cmath>

namespace {

template <class Record>
Record& initOpeningRecord(Record& record, const char* name, const Vector3D& size, const UnitSettings* units) {
  initRecord(record, name, units);
  // An x of -2 gives 2. The third size is not set from the extent.
  record.size[0] = static_cast<float>(std::abs(size.x));
  record.size[1] = static_cast<float>(std::abs(size.y));
  return record;
}

}  // namespace

SupplyOpeningRecord& initSupplyRectangleRecord(SupplyOpeningRecord& record, const char* name, const Vector3D& size,
                                               const UnitSettings* units) {
  return initOpeningRecord(record, name, size, units);
}

OpeningRecord& initExtractRectangleRecord(OpeningRecord& record, const char* name, const Vector3D& size,
                                          const UnitSettings* units) {
  // A z of -0.5 gives 0.5.
  initOpeningRecord(record, name, size, units).position[2] = static_cast<float>(std::abs(size.z));
  return record;
}
