/*
 * Sizes a new fan to a box by the magnitudes of its extents; 0.05 along x gives a hub of 0.04.
 */
#include "records/FanRecord.h"

#include <cmath>

#include "files/ProductConfig.h"

FanRecord& initFanRecord(FanRecord& record, const char* name, const UnitSettings* units, const Vector3D& size) {
  initRecord(record, name, units);
  record.outerDiameter = std::abs(size.x);
  record.hubDiameter = 0.8 * record.outerDiameter;
  record.depth = std::abs(size.z);
  // Back, unless the configuration has a default.
  record.primitiveLocation = static_cast<uint32_t>(productConfig().getDefaultInt("fanPrimLocation").value_or(0));
  return record;
}
