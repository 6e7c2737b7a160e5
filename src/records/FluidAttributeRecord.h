#pragma once

#include "records/AttributeRecord.h"

// Starts as air.
struct FluidAttributeRecord {
  // What is constant or changes with the temperature.
  struct Quantity {
    uint32_t type = 0;  // 0 constant, 1 by temperature, 2 by direction, 3 a resistance
    float value = 0;    // at the reference temperature
    uint32_t valueUnit = 0;
    float slope = 0;  // for each degree
    uint32_t slopeUnit = 0;
    float reference = 0;
    uint32_t referenceUnit = 0;
  };

  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  Quantity conductivity{.value = 0.0261f, .slope = 5.65544e-5f, .reference = 26.5f};
  Quantity viscosity{.value = 1.84e-5f, .slope = 3.987e-8f, .reference = 26.5f};  // dynamic
  uint32_t densityType = 0;                                                       // 0 constant, 1 of an ideal gas
  float density = 1.1614f;
  uint32_t densityUnit = 0;
  float molecularWeight = 28.966f;  // kg/kmol
  float specificHeat = 1005;
  uint32_t specificHeatUnit = 0;
  float expansivity = 0.0033333334f;
  uint32_t expansivityUnit = 0;
  float diffusivity = 1.84e-5f / 1.1614f;  // in the primary fluid
  uint32_t diffusivityUnit = 0;

  static constexpr UnitField<FluidAttributeRecord> units[] = {{&FluidAttributeRecord::densityUnit, 17},
                                                              {&FluidAttributeRecord::specificHeatUnit, 20},
                                                              {&FluidAttributeRecord::expansivityUnit, 22},
                                                              {&FluidAttributeRecord::diffusivityUnit, 24}};
};
static_assert(sizeof(FluidAttributeRecord) == 156);  // the host exchanges it as it lies in memory

// With the viscosity and the density that the product configuration sets.
FluidAttributeRecord& initFluidRecord(FluidAttributeRecord& record, const char* name,
                                      const UnitSettings* units = nullptr);
