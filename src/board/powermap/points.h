// The points of an imported net: corners of its cell grid, and places in metres.
#pragma once

#include <cstdint>

namespace qx {

// A corner of the cell grid: the lower left corner of the cell in column x and row y.
struct grid_point {
  std::uint64_t x = 0, y = 0;
  bool operator==(const grid_point&) const = default;
};

struct point2 {
  float x = 0, y = 0;
  bool operator==(const point2&) const = default;
};

struct point3 {
  float x = 0, y = 0, z = 0;
  bool operator==(const point3&) const = default;
};

}  // namespace qx
