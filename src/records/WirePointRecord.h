#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"

// What a point of a wire carries for the electromagnetic analysis. Most of it means something to the host alone.
struct WirePointValues {
  static constexpr int32_t newNumber = -1;  // of a record: the point gets the next one of the project

  std::array<float, 5> values{0, 0, 0, 0, 1};
  std::array<uint32_t, 3> settings{0, 0, 3};  // the first is the point's number
  std::array<uint32_t, 3> extra{};
  uint32_t flag = 0;  // not 0: its number counts, and the derived value follows from the last two values

  int32_t getNumber() const { return static_cast<int32_t>(settings[0]); }
  void setNumber(int32_t number) { settings[0] = static_cast<uint32_t>(number); }
};

struct WirePointRecord {
  EntityRecord identity;
  WirePointValues values;
  EntityRecord transient;  // without a serial: none
};
