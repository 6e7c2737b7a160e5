#pragma once

#include "records/AttributeRecord.h"

struct SurfaceExchangeAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t htcMode = 0;  // 0 calculated, 1 specified
  float htc = 0;         // the heat-transfer coefficient, as specified
  uint32_t htcUnit = 0;
  uint32_t refTempMode = 0;  // 0 calculated, 1 specified
  float refTemp = 0;
  uint32_t refTempUnit = 0;
  uint32_t heatTransferMethod = 0;  // 0 through the surface, 1 through a volume, 2 of a heat sink
  float extentOfHeatTransferDelta = 0;
  uint32_t extentUnit = 0;
  float wettedAreaVolumeTransferRatio = 1;
  uint32_t wettedAreaVolumeTransferRatioUnit = 0;
  float auxiliaryValue = 0;          // of a heat sink
  uint32_t constantCoefficient = 1;  // of a volume; 0: by the profile
  uint32_t resistanceUnit = 0;       // of the profile, as the next one
  uint32_t speedUnit = 0;

  static constexpr UnitField<SurfaceExchangeAttributeRecord> units[] = {
      {&SurfaceExchangeAttributeRecord::htcUnit, 19},
      {&SurfaceExchangeAttributeRecord::refTempUnit, 4},
      {&SurfaceExchangeAttributeRecord::extentUnit, 0},
      {&SurfaceExchangeAttributeRecord::resistanceUnit, 28},
      {&SurfaceExchangeAttributeRecord::speedUnit, 10}};
};
static_assert(sizeof(SurfaceExchangeAttributeRecord) == 120);  // the host exchanges it as it lies in memory

inline SurfaceExchangeAttributeRecord& initSurfaceExchangeRecord(SurfaceExchangeAttributeRecord& record,
                                                                 const char* name,
                                                                 const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
