#pragma once

#include "records/AttributeRecord.h"

struct OccupancyAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  float occupancyLevel = 0;     // the number of people
  uint32_t activityOption = 0;  // 0 as specified, 1 low, 2 medium, 3 high
  float activityValue = 0;      // W for each of them, as specified
  uint32_t activityValueUnit = 0;

  static constexpr UnitField<OccupancyAttributeRecord> units[] = {{&OccupancyAttributeRecord::activityValueUnit, 5}};
};

inline OccupancyAttributeRecord& initOccupancyRecord(OccupancyAttributeRecord& record, const char* name,
                                                     const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
