#pragma once

#include "records/ObjectRecord.h"

// What every object holds beside its serial, its name and its place, as it is stored. In an `ObjectRecord` stand size
// and groups as well, which follow from others.
struct StoredObjectRecord {
  ObjectState state;
  uint32_t availabilityMask = 0;
  uint32_t constructionLengthUnit = 0;
  uint32_t lightweight = 0;
  AxisTurn rotation;
};
