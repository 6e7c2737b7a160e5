// The records of a control: its own, one for each of its frequencies, and one for the points of each.
#pragma once

#include "records/AttributeRecord.h"

struct ControlAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t frequencyUnit = 3, powerUnit = 0, temperatureUnit = 0;

  static constexpr UnitField<ControlAttributeRecord> units[] = {{&ControlAttributeRecord::frequencyUnit, 48, 3},
                                                                {&ControlAttributeRecord::powerUnit, 5},
                                                                {&ControlAttributeRecord::temperatureUnit, 4}};
};
static_assert(sizeof(ControlAttributeRecord) == 72);  // the host exchanges it as it lies in memory

inline ControlAttributeRecord& initControlRecord(ControlAttributeRecord& record, const char* name,
                                                 const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}

// Starts with 1 GHz.
struct ControlFrequencyAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t key = 0;                                  // in its control
  double frequency = 1e9;                            // Hz
  double minTemperature = 10, maxTemperature = 100;  // the limits of operation, in degrees Celsius
};
static_assert(sizeof(ControlFrequencyAttributeRecord) == 88);

// One point of the powers of a frequency, by its temperature.
struct ControlPowerRecord {
  uint32_t key = 0;  // of the frequency
  float temperature = 0, power = 0;
};

// Stands before `count` points: temperature and power, in single precision.
struct ControlFrequencyPointsRecord {
  EntityRecord identity;  // of the control
  uint32_t key = 0;
  uint32_t count = 0;
};
static_assert(sizeof(ControlFrequencyPointsRecord) == 60);
