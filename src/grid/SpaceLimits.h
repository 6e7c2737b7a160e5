// What a grid space asks of the lines inside it. By default what holds outside any space.
#pragma once

#include <array>

#include "base/ZYNBox.h"

struct SpaceLimits {
  ZYNDoubleBox box;
  std::array<float, 3> minimumCellSize{1e-10f, 1e-10f, 1e-10f};
  bool rejected = false;  // the space gets no grid of its own, so the grid around it has to be fine enough
};
