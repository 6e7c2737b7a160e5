// An enclosure as a plain record: its box, and its six walls in the order low x, high x, low y, high y, low z, high z.
#pragma once

#include <algorithm>
#include <array>

#include "base/NearlyEqual.h"
#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct EnclosureWallRecord {
  uint32_t sideExists = 1;     // any other value: the side is open
  uint32_t modelingLevel = 2;  // 0 thick, 1 thin, 2 as the enclosure says, with its thickness
  double wallThickness = 0.1;
  uint32_t reserved = 0;
  EntityRecord identity;  // as it was when the record was written; without a serial: none
};

struct EnclosureRecord {
  EntityRecord identity;
  uint32_t sizeDefinition = 1;  // 0 the size is that of the space inside, any other that of the whole box
  Vector3D size{1, 1, 1};
  uint32_t lengthUnit = 0;
  double wallThickness = 0.1;
  uint32_t reserved = 0;
  uint32_t modelingLevel = 1;  // 0 thick, any other thin
  std::array<EnclosureWallRecord, 6> walls{};
};

// Of an enclosure that a user makes: walls of a millimetre, unless the box is too small for them.
inline EnclosureRecord newEnclosureRecord(const Vector3D& size) {
  const double shortest = std::min({size.x, size.y, size.z});
  EnclosureRecord record;
  record.size = size;
  record.wallThickness = shortest < 0.002 || nearlyEqual(shortest, 0.002) ? shortest / 4 : 0.001;
  for (EnclosureWallRecord& wall : record.walls) wall.wallThickness = record.wallThickness;
  return record;
}
