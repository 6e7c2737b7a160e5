#pragma once

#include <ostream>

// A point of the curves that attributes and parts hold and that charts show, in SI units.
struct CurvePoint {
  float x = 0, y = 0;

  friend bool operator==(const CurvePoint&, const CurvePoint&) = default;
  friend std::ostream& operator<<(std::ostream& stream, const CurvePoint& point) {
    return stream << point.x << ' ' << point.y;
  }
};
