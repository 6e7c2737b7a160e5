#pragma once

#include <cstdint>

#include "base/EntityRecord.h"

// The lines or time steps that a user lays out between two places, in metres or seconds.
struct PatchValues {
  float start = 0;
  uint32_t startUnit = 0;
  float end = 0;
  uint32_t endUnit = 0;
  uint32_t stepType = 0;  // 0 so many cells more, 1 at least so many, 2 none above the maximum size
  uint32_t cellCount = 0;
  float maximumSize = 0;
  uint32_t maximumSizeUnit = 0;
  uint32_t distribution = 0;  // 0 uniform; by a power law: 1 increasing, 2 decreasing, 3 symmetrical
  float power = 1;
};

struct TimePatchRecord {
  EntityRecord identity;
  PatchValues values;
};

// A line of the grid that a user has switched off, in metres.
struct KeypointRecord {
  uint32_t direction = 0;  // 1 x, 2 y, 3 z; 0 for the host alone
  float position = 0;
};

struct GridPatchRecord {
  EntityRecord identity;
  uint32_t direction = 1;  // 1 x, 2 y, 3 z
  PatchValues values;
};
