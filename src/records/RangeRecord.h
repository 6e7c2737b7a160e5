#pragma once

#include <cstdint>

// Two ranges of values of one variable, the lower end first.
struct RangeRecord {
  struct Ends {
    float low = 0, high = 1;
  };

  uint32_t variableId = 0;  // the variable's code
  uint32_t spareWord = 0;   // for the host alone
  Ends first, second;
};
static_assert(sizeof(RangeRecord) == 24);  // the host exchanges it as it lies in memory
