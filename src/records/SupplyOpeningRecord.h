// The openings of rooms and recirculation devices as plain records.
#pragma once

#include <array>

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct OpeningRecord {  // of an extract
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t planeAxis = 3;           // 1 x, 2 y, 3 z
  std::array<float, 3> position{};  // global
  std::array<float, 3> size{1, 1, 1e-6f};
  uint32_t lengthUnit = 0;

  static constexpr UnitField<OpeningRecord> units[] = {{&OpeningRecord::lengthUnit, 0}};
};
static_assert(sizeof(OpeningRecord) == 88);  // the host exchanges it as it lies in memory

// How air leaves a supply.
struct SupplyFlow {
  uint32_t supplyDirection = 0;             // 0 normal, 1 angled, 4 sheared
  std::array<float, 3> direction{0, 0, 1};  // of an angled supply
  float freeAreaRatio = 1;
  float turbKE = 0;
  uint32_t turbKEUnit = 0;
  float turbDiss = 0;
  uint32_t turbDissUnit = 0;
  uint32_t shearDirection = 2;       // 1 x, 2 y
  uint32_t maxVelocityLocation = 0;  // 0 high, 1 low
  uint32_t shearModel = 0;           // 0 constant, 1 dependent on the flow

  static constexpr UnitField<SupplyFlow> units[] = {{&SupplyFlow::turbKEUnit, 30}, {&SupplyFlow::turbDissUnit, 31}};
};

struct SupplyOpeningRecord : OpeningRecord {
  using Base = OpeningRecord;

  SupplyFlow flow;

  static constexpr std::tuple parts{&SupplyOpeningRecord::flow};
};
static_assert(sizeof(SupplyOpeningRecord) == 136);  // as above

// The records of new openings. Of the size, x and y count; an extract stands as far along z as it reaches.
SupplyOpeningRecord& initSupplyRectangleRecord(SupplyOpeningRecord& record, const char* name, const Vector3D& size,
                                               const UnitSettings* units = nullptr);
OpeningRecord& initExtractRectangleRecord(OpeningRecord& record, const char* name, const Vector3D& size,
                                          const UnitSettings* units = nullptr);
