// A square diffuser as a plain record: a box that blows air through up to four of its sides.
#pragma once

#include "records/AttributeRecord.h"

struct SquareDiffuserRecord {
  static constexpr std::size_t fieldCount = 19;

  EntityRecord identity;
  uint32_t reserved = 0;
  float lengthX = 1, widthY = 1, thicknessZ = 1;  // metres
  uint32_t lengthUnit = 0;
  uint32_t secondReserved = 0, thirdReserved = 0;
  uint32_t x0Low = 1, x0High = 1, y0High = 1, y0Low = 1;  // the sides with a jet
  float volumeFlowRate = 0;                               // of all together, m3/s
  float jetAngle = 20;                                    // out of the plane of the diffuser, degrees
  uint32_t volRateUnit = 0, angleUnit = 0;
  zynserial ambient{};
  char ambientName[32] = {};  // ended by a zero byte
  uint32_t lastReserved = 0;
};
static_assert(sizeof(SquareDiffuserRecord) == 164);  // the host exchanges it as it lies in memory
