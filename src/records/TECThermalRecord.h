// What a thermo-electric cooler keeps with the thermal attribute of each of its two sides.
#pragma once

#include <cstdint>

#include "base/EntityRecord.h"

struct TECThermalRecord {
  EntityRecord identity;
  uint32_t side = 0;  // what the attribute reports as its thermal model: 5 hot, 6 cold
  double operationalCurrent = 0;
  // the maximum ratings
  double hotSideTemperature = 0, power = 0, temperatureDifference = 0, current = 0, voltage = 0;
};
