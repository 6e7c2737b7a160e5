#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"

// What a point of a wire carries for the electromagnetic analysis. Most of it means something to the host alone.
struct WirePointValues {
  std::array<float, 5> values{0, 0, 0, 0, 1};
  std::array<uint32_t, 3> settings{0, 0, 3};
  std::array<uint32_t, 3> extra{};
  uint32_t flag = 0;  // not 0: the derived value follows from the last two values
};

struct WirePointRecord {
  EntityRecord identity;
  WirePointValues values;
  EntityRecord transient;  // without a serial: none
};
