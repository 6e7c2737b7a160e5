// The conductivity record of a material: a value for all directions, one for each direction, and where each comes from.
#pragma once

#include <array>
#include <cstdint>

struct ValueRecord {
  float value = 0;                      // isotropic
  std::array<float, 3> directional{};   // in-plane and normal values stand under 1 and 3
  std::array<uint32_t, 6> fromCurve{};  // 1: of a temperature curve; value, directions, in-plane, normal

  float getValue() const { return value; }
  const float* getDirectionalValues() const { return directional.data(); }
};
static_assert(sizeof(ValueRecord) == 40);
