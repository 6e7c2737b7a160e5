#pragma once

#include "records/AttributeRecord.h"

struct SurfaceAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  float roughnessHeight = 0;
  uint32_t roughnessHeightUnit = 0;
  float rSurfFluid = 0;                // surface resistance towards the fluid
  uint32_t surfaceResistanceUnit = 0;  // of both
  float rSurfSolid = 0;                // and towards the solid
  uint32_t rSurfSolidUnit = 0;         // for the host alone
  float areaFactor = 1, emissivity = 1;
  float displayAbsorptivity = 0, displayReflectivity = 0, solarReflectivity = 0;  // 0 to 1
  double red = 0.5, green = 0.5, blue = 0.5;
  int32_t colourIndex = 0;  // -1: no colour
  double electricalResistance = 0;
  uint32_t electricalResistanceUnit = 0;

  static constexpr UnitField<SurfaceAttributeRecord> units[] = {
      {&SurfaceAttributeRecord::roughnessHeightUnit, 0},
      {&SurfaceAttributeRecord::surfaceResistanceUnit, 35},
      {&SurfaceAttributeRecord::rSurfSolidUnit, 35},
      {&SurfaceAttributeRecord::electricalResistanceUnit, 67}};
};
static_assert(sizeof(SurfaceAttributeRecord) == 152);  // the host exchanges it as it lies in memory

inline SurfaceAttributeRecord& initSurfaceRecord(SurfaceAttributeRecord& record, const char* name,
                                                 const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
