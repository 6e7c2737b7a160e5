// A component of a printed circuit board, or a regular array of equal ones, as a plain record.
#pragma once

#include "records/AttributeRecord.h"

struct ComponentRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  float positionX = 0, positionY = 0;  // metres: the low corner of the first one on its board
  uint32_t sideOfBoard = 0;            // 0 top, 1 bottom
  int32_t numberInX = 1, numberInY = 1;
  float pitchInX = 0, pitchInY = 0;
  uint32_t lumpComponents = 0;  // 1: the whole array is one block
  uint32_t lengthUnit = 0;
  float lengthX = 0.1f, widthY = 0.1f, heightZ = 0.1f;  // of one
  uint32_t discrete = 0;                                // 0: the board spreads its heat; 1: it has geometry of its own
  uint32_t solid = 0;                                   // which is a block then, and not a flat source
  // K/W, of one, towards the board, the sides and the top of its case.
  float junctionBoardResistance = 0, junctionSidesResistance = 0, junctionCaseTopResistance = 0;
  uint32_t secondReserved = 0;
  uint32_t resistanceUnit = 0;
  EntityRecord material;
  float power = 0;  // watts, of one
  uint32_t powerUnit = 0;
};
static_assert(sizeof(ComponentRecord) == 192);  // the host exchanges it as it lies in memory
