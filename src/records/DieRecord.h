// A semiconductor die as a plain record. Its sources are exchanged by operations of their own.
#pragma once

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct DieRecord {
  EntityRecord identity;
  uint32_t lengthUnit = 2, powerUnit = 5;
  Vector3D size{0.0049, 0.0049, 0.00022};  // metres
  uint32_t reserved = 0;                   // for the host alone
  uint32_t dissipationType = 0;            // 0 spread evenly, 1 by sources
  float uniformPower = 0;                  // watts
  uint32_t sourceType = 0;                 // 0 rectangles, 1 a grid of cells
  uint32_t numberInX = 5, numberInY = 5;   // the divisions of the grid
  EntityRecord material{{{0x28, 0x474C20B9, 0x81008697, 0x1421493A}}, "Silicon (Pure)"};
  uint32_t sourceCount = 1;  // the rectangles
};
static_assert(sizeof(DieRecord) == 168);  // the host exchanges it as it lies in memory

// A source of a die: a rectangle from its lower corner, in metres, and its power in watts.
struct DieSourceRecord {
  static constexpr std::size_t fieldCount = 6;

  double xStart = 0, xEnd = 0, yStart = 0, yEnd = 0, power = 0;
  char name[33] = {};
};

// The record of a new die. Its units are those in which data sheets give such values, whatever the user has chosen.
inline DieRecord& initDieRecord(DieRecord& record, const char* name, const UnitSettings* /*units*/,
                                const Vector3D& size) {
  initRecord(record, name);
  record.size = {std::abs(size.x), std::abs(size.y), std::abs(size.z)};
  return record;
}
