#pragma once

#include <array>
#include <cstdint>

// The system grid: how fine the lines are in each direction, and how gently cell sizes change from one to the next.
struct GridSmoothRecord {
  struct Direction {
    float minimumSize = 9e-6f;  // of a cell, metres
    float maximumSize = 100;    // the same in percent of the domain's extent
    uint32_t minimumNumber = 1;
    uint32_t smoothingValue = 0;  // 0 to 50
    uint32_t minNoMaxSize = 1;    // 0: the lines follow the minimum number, otherwise the maximum size
  };

  uint32_t firstWord = 1, secondWord = 3;  // for the host alone
  uint32_t direction = 1;                  // the one on show: 0 all together, 1 x, 2 y, 3 z
  uint32_t smoothingOn = 1;
  uint32_t fourthWord = 1, fifthWord = 0;  // for the host alone
  uint32_t version = 1;                    // of the table of smoothing levels; 0 is the older one
  std::array<Direction, 3> directions;
  uint32_t lengthUnit = 0;
  uint32_t availabilityMask = 0;
  uint32_t automaticGridding = 0;  // 1: on
};
static_assert(sizeof(GridSmoothRecord) == 100);  // the host exchanges it as it lies in memory
