#pragma once

#include "records/AttributeRecord.h"

// How a source acts on one solver variable: what the values mean, and one value for each meaning.
struct SourceSettings {
  struct Amount {
    float value = 0;
    uint32_t carried = 0;  // for the host alone
    uint32_t unit = 0;
  };

  uint32_t variable = 0;    // 0: none
  uint32_t sourceType = 2;  // 0 per area, 1 per volume, 2 total, 3 value of the variable, 4 linear in it, 5 not linear
  Amount perVolume{.unit = 2}, perArea, total, fixedValue, linearCoefficient, linearValue;
  uint32_t applyTransientToCoefficient = 0;
  uint32_t active = 0;
};

// The record carries the settings of one variable at a time.
struct SourceAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  SourceSettings settings;
  EntityRecord transient;
};

inline SourceAttributeRecord& initSourceRecord(SourceAttributeRecord& record, const char* name,
                                               const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
