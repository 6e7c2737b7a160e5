// A perforated plate as a plain record: its size, the pattern of its holes, and the resistance that the air meets.
#pragma once

#include "records/AttributeRecord.h"

struct PerforatedPlateRecord {
  EntityRecord identity;
  float sizeX = 1, sizeY = 1, thickness = 1;  // metres
  uint32_t firstReserved = 0;
  uint32_t holeType = 0;   // 0 square, 1 round, 2 hexagonal
  float holeSize = 0.05f;  // the side, or the diameter of a round hole
  uint32_t coverage = 1;   // 0 the free-area ratio is given, 1 it follows from the holes
  float pitchX = 0.1f, pitchY = 0.1f;
  float freeAreaRatio = 1;
  uint32_t secondReserved = 1;
  uint32_t resistanceType = 2;  // 0 standard, 1 advanced, 2 automatic
  uint32_t thirdReserved = 1;
  uint32_t lossCoefficientBasis = 0;  // 0 approach velocity, 1 device velocity, 2 accelerated
  float lossCoefficient = 0;          // of a standard resistance
  float lengthScale = 0;              // these four of an advanced one
  float coefficientA = 0, coefficientB = 0, index = 0;
  uint32_t straightenFlow = 0;
  uint32_t sourceSide = 1;  // of the straightened flow: 1 high, else low

  // The pattern of the holes, in metres. A type that is not known counts as 1.
  float getHoleArea() const;
  float getHolePerimeter() const;
  float getHydraulicDiameter() const { return getHolePerimeter() > 0 ? 4 * getHoleArea() / getHolePerimeter() : 0; }
  float getFreeAreaRatio() const { return getHoleArea() / (pitchX * pitchY); }
  float getHoleFrequency() const;  // below which nothing passes a hole, in MHz
  bool holesFitPlate() const;
  bool hasRatioOfHoles() const { return coverage == 1 && resistanceType == 2; }

  static constexpr UnitField<PerforatedPlateRecord> units[] = {{&PerforatedPlateRecord::firstReserved, 0}};
};
static_assert(sizeof(PerforatedPlateRecord) == 136);  // the host exchanges it as it lies in memory
