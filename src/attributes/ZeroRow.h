// The row of a code whose setting knows two values: 0, and any other, which it gives back as 1.
//
//   x(set->densityType, zeroRow(data.densityType));
#pragma once

#include <cstdint>

#include "data/Exchange.h"

inline auto zeroRow(uint32_t& code) {
  return zyndata::Access{[&code] { return code == 0; },
                         [&code](bool isZero) {
                           code = isZero ? 0 : 1;
                           return true;
                         }};
}
