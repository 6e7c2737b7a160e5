#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"

// What surrounds the whole project. Temperatures are in degrees Celsius.
struct GlobalSettingsRecord {
  float pressure = 1;  // Pa
  uint32_t pressureUnit = 4;
  float radiantTemperature = 35;
  uint32_t temperatureUnit = 0;  // of both temperatures
  float ambientTemperature = 35;
  uint32_t ambientTemperatureUnit = 0;  // for the host alone
  std::array<float, 15> ambientConcentrations{};
  uint32_t concentrationUnit = 0;
  EntityRecord ambientTransient{}, radiantTransient{};  // what varies the temperatures in time, if anything
};
static_assert(sizeof(GlobalSettingsRecord) == 192);  // the host exchanges it as it lies in memory
