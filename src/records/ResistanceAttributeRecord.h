#pragma once

#include <array>

#include "records/AttributeRecord.h"

// How a flow is obstructed along one axis.
struct ResistanceDirectionData {
  float freeAreaRatio = 1;
  float lengthScale = 0;
  uint32_t lengthScaleUnit = 0;
  float coeffA = 0;  // the loss coefficient of the standard formula, A of the advanced one
  uint32_t coeffAUnit = 0;
  float coeffB = 0;
  uint32_t coeffBUnit = 0;
  float powerIndex = 0;

  static constexpr UnitField<ResistanceDirectionData> units[] = {{&ResistanceDirectionData::lengthScaleUnit, 0},
                                                                 {&ResistanceDirectionData::coeffAUnit, 42},
                                                                 {&ResistanceDirectionData::coeffBUnit, 42}};
};

struct ResistanceAttributeRecord {
  static constexpr std::size_t speciesCount = 15;

  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t resistanceModel = 0;      // 0 planar, 1 volume
  uint32_t lossCoefficientMode = 0;  // the velocity it refers to: 0 approach, 1 device, 2 accelerated
  uint32_t resistanceModelType = 0;  // the formula: 0 standard, 1 advanced, 3 by the curve
  std::array<ResistanceDirectionData, 3> directions;
  uint32_t flowDirectionType = 0;  // 1: the flow leaves at an angle
  std::array<float, 3> angleVector{};
  std::array<float, speciesCount> filterEfficiencies{};  // in percent
  uint32_t extraInverseLengthUnit = 0;                   // for the host alone
  uint32_t filtrationActive = 0;
  float referenceLength = 1;
  uint32_t referenceLengthUnit = 0;
  uint32_t transparent = 0;  // to radiation

  static constexpr UnitField<ResistanceAttributeRecord> units[] = {
      {&ResistanceAttributeRecord::extraInverseLengthUnit, 42}, {&ResistanceAttributeRecord::referenceLengthUnit, 0}};
};
static_assert(sizeof(ResistanceAttributeRecord) == 264);  // the host exchanges it as it lies in memory

inline ResistanceAttributeRecord& initResistanceRecord(ResistanceAttributeRecord& record, const char* name,
                                                       const UnitSettings* units = nullptr) {
  initRecord(record, name, units);
  for (ResistanceDirectionData& direction : record.directions) setUnits(direction, units);
  return record;
}
