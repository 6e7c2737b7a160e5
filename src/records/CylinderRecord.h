// A cylinder as a plain record. Its round cross-section stands in the grid as a stair of blocks, or as a polygon with
// prisms between the steps.
#pragma once

#include <cmath>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

// What the cross-section has in common with the circle. Any other code leaves nothing of it.
namespace KeptMeasure {
enum : uint32_t { area, perimeter, width };
}

struct CylinderRecord {
  EntityRecord identity;
  uint32_t keptMeasure = KeptMeasure::area;
  uint32_t reserved = 1;
  int32_t stepCount = 0;          // a quarter of the polygon has one side more
  double radius = 1, height = 1;  // metres; the axis is the cylinder's own z axis
  uint32_t lengthUnit = 0;
  uint32_t usePrisms = 1;  // not 1: the stair alone

  static constexpr UnitField<CylinderRecord> units[] = {{&CylinderRecord::lengthUnit, 0}};
};
static_assert(sizeof(CylinderRecord) == 88);  // the host exchanges it as it lies in memory

// The record of a new cylinder that fills a box.
inline CylinderRecord& initCylinderRecord(CylinderRecord& record, const char* name, const UnitSettings* units,
                                          const Vector3D& size) {
  initRecord(record, name, units);
  record.keptMeasure = KeptMeasure::width;
  record.stepCount = 2;
  record.radius = std::abs(size.x) / 2;
  record.height = std::abs(size.z);
  return record;
}
