#pragma once

#include "records/AttributeRecord.h"

struct RadiationAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t radiationType = 1;  // 0 none, 1 the surface as one, 2 in parts
  float tolerance = 1;         // of the parts, a length
  uint32_t toleranceUnit = 0;
  float minimumArea = 0;  // smaller surfaces do not take part
  uint32_t minimumAreaUnit = 0;

  static constexpr UnitField<RadiationAttributeRecord> units[] = {{&RadiationAttributeRecord::toleranceUnit, 0},
                                                                  {&RadiationAttributeRecord::minimumAreaUnit, 8}};
};
static_assert(sizeof(RadiationAttributeRecord) == 80);  // the host exchanges it as it lies in memory

inline RadiationAttributeRecord& initRadiationRecord(RadiationAttributeRecord& record, const char* name,
                                                     const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
