// A block with holes as a plain record: its box in its own frame, the direction of the holes and how it is collapsed.
#pragma once

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct BlockWithHolesRecord {
  EntityRecord identity;
  uint32_t sizeLengthUnit = 0;
  Vector3D size{1, 1, 1};  // a negative size grows from position + size to position
  Vector3D position;       // the low corner
  uint32_t collapsed = 0;
  uint32_t collapsedTo = 0;    // 0 not, 1 low face, 2 middle, 3 high face
  uint32_t holeDirection = 3;  // 1 x, 2 y, 3 z

  static constexpr UnitField<BlockWithHolesRecord> units[] = {{&BlockWithHolesRecord::sizeLengthUnit, 0}};
};
