#pragma once

#include "records/AttributeRecord.h"

// The sub-functions and curves of the attribute are exchanged by operations of their own.
struct TransientAttributeRecord {
  static constexpr std::size_t fieldCount = 12;

  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t overlap = 0;   // of sub-functions: 0 they are added, 1 multiplied
  uint32_t periodic = 0;  // 1: the multiplier over time repeats
  uint8_t unused[52] = {};
  uint32_t profile = 0;      // the multiplier over time: 0 sub-functions, 1 a time profile
  uint32_t activation = 0;   // multipliers over 0 time, 1 temperature, 2 both, 3 neither
  zynserial monitorPoint{};  // where the temperature is read
  uint32_t temperatureUnit = 0, timeUnit = 0;
  uint8_t hysteresis = 0;  // 1: falling temperatures have a curve of their own

  static constexpr UnitField<TransientAttributeRecord> units[] = {{&TransientAttributeRecord::temperatureUnit, 4},
                                                                  {&TransientAttributeRecord::timeUnit, 2}};
};
static_assert(sizeof(TransientAttributeRecord) == 156);  // the host exchanges it as it lies in memory

inline TransientAttributeRecord& initTransientRecord(TransientAttributeRecord& record, const char* name,
                                                     const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
