#pragma once

#include "records/AttributeRecord.h"

// What a thermal attribute does. The last two are reported by the sides of a thermo-electric cooler, and never stored.
namespace ThermalModel {
enum : uint32_t { conduction, temperature, totalPower, powerPerArea, jouleHeating, coolerHotSide, coolerColdSide };
}

struct ThermalAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t thermalModel = ThermalModel::conduction;
  float temperature = 0;
  uint32_t secondPowerUnit = 0;  // for the host alone
  uint32_t temperatureUnit = 0;
  float powerPerArea = 0;
  uint32_t powerPerAreaUnit = 0;
  float totalPower = 0;  // of conduction, too
  uint32_t totalPowerUnit = 0;
  EntityRecord transient;

  // Joule heating
  uint32_t electricalFlowType = 0;  // 0 the current is given, 1 the voltage
  float current = 0;
  uint32_t currentUnit = 0;
  float voltage = 0;
  uint32_t voltageUnit = 0;
  uint32_t electricalDirection = 0;  // 0 along the longest extent, 1 x, 2 y, 3 z

  static constexpr UnitField<ThermalAttributeRecord> units[] = {
      {&ThermalAttributeRecord::secondPowerUnit, 5},  {&ThermalAttributeRecord::temperatureUnit, 4},
      {&ThermalAttributeRecord::powerPerAreaUnit, 6}, {&ThermalAttributeRecord::totalPowerUnit, 5},
      {&ThermalAttributeRecord::currentUnit, 57},     {&ThermalAttributeRecord::voltageUnit, 51}};
};
static_assert(sizeof(ThermalAttributeRecord) == 168);  // the host exchanges it as it lies in memory

inline ThermalAttributeRecord& initThermalRecord(ThermalAttributeRecord& record, const char* name,
                                                 const UnitSettings* units = nullptr) {
  return initRecord(record, name, units);
}
