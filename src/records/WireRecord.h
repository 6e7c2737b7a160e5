// A wire as a plain record, without its points: they are objects of their own. Most of it means something to the host
// alone.
#pragma once

#include "records/AttributeRecord.h"

struct WireRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t wireSetting1 = 0, wireSetting2 = 0, wireSetting3 = 0;
  float wireValue = 0;
  uint32_t wireSetting4 = 2;
  EntityRecord firstCircuit;  // without a serial: none
  uint32_t firstCircuitSetting = 0;
  EntityRecord secondCircuit;
  uint32_t secondCircuitSetting = 0;
  uint32_t wireSetting5 = 0, wireSetting6 = 0;

  static constexpr UnitField<WireRecord> units[] = {{&WireRecord::wireSetting1, 0},
                                                    {&WireRecord::wireSetting2, 51},
                                                    {&WireRecord::wireSetting3, 52},
                                                    {&WireRecord::wireSetting4, 0}};
};
static_assert(sizeof(WireRecord) == 196);  // the host exchanges it as it lies in memory

inline WireRecord& initWireRecord(WireRecord& record, const char* name, const UnitSettings* units = nullptr) {
  initRecord(record, name, units).wireValue = 0.001f;
  return record;
}
