// Lines of a grid at even distances, the same in each direction.
#pragma once

#include <vector>

#include "grid/PRJKeyPointList.h"

// With halos there are two more of them beyond either end, as a local grid has them.
inline PRJKeyPointList evenLines(float low, float high, int cells, bool hasHalos = false) {
  std::vector<float> positions;
  const int beyond = hasHalos ? 2 : 0;
  for (int i = -beyond; i <= cells + beyond; ++i) {
    positions.push_back(low + static_cast<float>(i) * (high - low) / static_cast<float>(cells));
  }
  const auto list = [&](int direction) { return PRJGridList(positions, direction, hasHalos, hasHalos, hasHalos); };
  return {list(1), list(2), list(3)};
}
