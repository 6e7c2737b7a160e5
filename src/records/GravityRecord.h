#pragma once

#include <array>
#include <cstdint>

// Whether gravity acts, in which direction, and how strongly.
struct GravityRecord {
  int32_t gravityOption = 1;                 // 0 off, 1 along an axis, 2 at an angle
  int32_t directionIndex = 3;                // 0 +x, 1 -x, 2 +y, 3 -y, 4 +z, 5 -z
  std::array<float, 3> direction{0, -1, 0};  // at an angle; of any length
  int32_t userGravityValue = 0;              // 0: the standard value
  float gravityValue = 9.81f;                // m/s^2
  uint32_t gravityValueUnit = 0;
};
static_assert(sizeof(GravityRecord) == 32);  // the host exchanges it as it lies in memory
