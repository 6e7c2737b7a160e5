#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

// Towards 0, and within the range of the integer; 0 for what is no number.
inline std::int32_t toInteger(double value) {
  using Limits = std::numeric_limits<std::int32_t>;
  if (std::isnan(value)) return 0;
  return static_cast<std::int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}
