#pragma once

#include <cstdint>

// Whether the flow is turbulent, and the inputs of the turbulence model.
struct TurbulenceRecord {
  uint32_t type = 1;        // 0 laminar; each product writes a code of its own for turbulent flow
  float velocityScale = 1;  // m/s
  uint32_t velocityUnit = 0;
  uint32_t model = 1;          // 1 revised algebraic, 2 automatic algebraic, 3 LVEL k-epsilon
  float lengthScale = 0.025f;  // metres
  uint32_t lengthUnit = 0;
  uint32_t stratification = 0;
  float multiplier = 1;
};
static_assert(sizeof(TurbulenceRecord) == 32);  // the host exchanges it as it lies in memory
