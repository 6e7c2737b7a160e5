// A sloping plate as a plain record. Its slope is given by its angle and length or by the two sides under it; those
// that are not given follow from the others.
#pragma once

#include <cmath>
#include <numbers>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct SlopingPlateRecord {
  EntityRecord identity;
  double width = 1, length = 1, thickness = 0;  // metres; the length is that of the slope
  uint32_t lengthUnit = 0;
  double angle = 45;  // degrees
  uint32_t angleUnit = 0;
  uint32_t modelingLevel = 1;  // 0 thick, 1 thin
  uint32_t reserved = 1;
  double opposite = 1, adjacent = 1;  // the rise and the run
  uint32_t defineUsing = 0;           // 0 angle and length, else the sides

  static constexpr UnitField<SlopingPlateRecord> units[] = {{&SlopingPlateRecord::lengthUnit, 0},
                                                            {&SlopingPlateRecord::angleUnit, 3}};
};

// The record of a new plate, from the box in which it was drawn.
inline SlopingPlateRecord& initSlopingPlateRecord(SlopingPlateRecord& record, const char* name,
                                                  const UnitSettings* units, const Vector3D& size) {
  initRecord(record, name, units);
  record.width = std::abs(size.z);
  record.length = std::hypot(size.x, size.y);
  record.thickness = record.width / 10;
  record.angle = std::atan2(std::abs(size.x), std::abs(size.y)) * 180 / std::numbers::pi;
  return record;
}
