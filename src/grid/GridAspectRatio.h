// How far two widths of one grid differ: that of a cell along one axis over that of a cell along another.
#pragma once

#include <iosfwd>

class PRJGrid;

struct AxisCoordinate {
  int axis = 0;  // 1 x, 2 y, 3 z
  float value = 0;
};

struct GridAspectRatio {
  bool valid = false;  // the ratio of an invalid one is 1
  const PRJGrid* grid = nullptr;
  AxisCoordinate numeratorLow, numeratorHigh, denominatorLow, denominatorHigh;  // where the two cells begin and end

  void set(int axisA, float a0, float a1, int axisB, float b0, float b1);
  float ratio() const;  // also 1 where there is no second width
};

std::ostream& operator<<(std::ostream& out, const GridAspectRatio& ratio);  // "X=0 X=2 Y=1 Y=2 => 2"
