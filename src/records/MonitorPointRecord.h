#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"

struct MonitorPointRecord {
  EntityRecord identity;
  std::array<float, 3> position{};           // in the parent's frame
  uint32_t setting = 0, mode = 0, flag = 0;  // for the host alone
};
