// A fixed flow as a plain record: an opening through which a given flow of air enters or leaves the model.
#pragma once

#include <array>

#include "records/AttributeRecord.h"

struct FixedFlowRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t lengthUnit = 0;
  float sizeX = 1, sizeY = 1;  // metres
  uint32_t flowType = 0;       // 0 volume flow, 1 velocity
  float flowRate = 0;
  uint32_t flowRateUnit = 0;
  float flowSpeed = 0;
  uint32_t flowSpeedUnit = 0;
  uint32_t flowDir = 0;  // 0 in, 1 out
  float supplyTemperature = 0;
  uint32_t supplyTemperatureUnit = 0;
  float turbKE = 0;
  uint32_t turbKEUnit = 0;
  float turbDiss = 0;
  uint32_t turbDissUnit = 0;
  uint32_t flowDirection = 0;               // 0 normal, 1 angled
  std::array<float, 3> direction{0, 0, 1};  // of an angled flow
  float freeAreaRatio = 1;
  EntityRecord ambient;
  uint32_t transparentToSolar = 0;

  static constexpr UnitField<FixedFlowRecord> units[] = {
      {&FixedFlowRecord::lengthUnit, 0},     {&FixedFlowRecord::flowRateUnit, 11},
      {&FixedFlowRecord::flowSpeedUnit, 10}, {&FixedFlowRecord::supplyTemperatureUnit, 4},
      {&FixedFlowRecord::turbKEUnit, 30},    {&FixedFlowRecord::turbDissUnit, 31}};
};
static_assert(sizeof(FixedFlowRecord) == 192);  // the host exchanges it as it lies in memory
