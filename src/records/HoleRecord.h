// A hole in a block as a plain record: where it lies in the plane of the block, and what takes its place.
#pragma once

#include <array>

#include "records/AttributeRecord.h"

struct HoleRecord {
  EntityRecord identity{};
  uint32_t constructionLengthUnit = 0;
  // In metres, along the two axes of the block that the hole does not follow, in their order.
  std::array<double, 2> planeSize{0.1, 0.1}, planePosition{};
  std::array<uint32_t, 2> firstReserved{};
  uint32_t holeReplaceWith = 0;           // 0 open space, 1 material, 2 resistance
  EntityRecord material{}, resistance{};  // without a serial: none
  uint32_t holeModelLevel = 2;            // 0 thick, 1 thin, 2 as deep as the block
  uint32_t holePosition = 1;              // of what is less deep than the block: 1 low face, 2 middle, 3 high face
  double holeThickness = 0.01;
  uint32_t holeKind = 0;  // 1 and 2 are slots, for the electromagnetic analysis alone
  std::array<uint32_t, 2> secondReserved{0, 1};

  static constexpr UnitField<HoleRecord> units[] = {{&HoleRecord::constructionLengthUnit, 0}};
};
static_assert(sizeof(HoleRecord) == 240);  // the host exchanges it as it lies in memory
