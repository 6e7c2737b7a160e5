// The conductivity record of a material: a value for all directions, one for each direction, and where each comes from.
#pragma once

#include <array>
#include <cstdint>

#include "base/NearlyEqual.h"

struct ValueRecord {
  float value = 0;                      // isotropic
  std::array<float, 3> directional{};   // in-plane and normal values stand under 1 and 3
  std::array<uint32_t, 6> fromCurve{};  // 1: of a temperature curve; value, directions, in-plane, normal

  float getValue() const { return value; }
  const float* getDirectionalValues() const { return directional.data(); }
  bool isEqual(const ValueRecord& other) const {
    const auto &a = directional, &b = other.directional;
    return fromCurve == other.fromCurve &&
           allNearlyEqual({{value, other.value}, {a[0], b[0]}, {a[1], b[1]}, {a[2], b[2]}});
  }
};
static_assert(sizeof(ValueRecord) == 40);
