// An electronic package with a compact thermal network, as a plain record. Lengths and areas are in metres,
// resistances in K/W. A new package is 1 m long, wide and high; whoever makes one scales it.
#pragma once

#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

struct CompactComponentRecord {
  EntityRecord identity;
  uint32_t firstReserved = 0;
  uint32_t constructionLengthUnit = 0;
  uint32_t packageType = 0;       // 0 balls or pins below the body, 1 leads at its sides
  uint32_t ballPinsCoverage = 3;  // 0 full, 1 peripheral, 2 inner, 3 both
  uint32_t topStyle = 0;          // 0 flat, 1 raised core
  uint32_t modelType = 1;         // 0 two resistors, any other the general network
  uint32_t secondReserved = 0;
  // 0 and 1 leads at all four sides, 2 and 3 at two, 4 and 5 at one; the even ones at half the height.
  uint32_t leadsInterconnect = 0;
  float junctionPower = 0;  // of the first junction, in watts
  uint32_t powerUnit = 0;
  uint32_t radiationOn = 0;

  float bodyLengthX0 = 1, topCoreLengthX0 = 0.5f, bottomCoreLengthX0 = 0.5f;
  float bodyWidthY0 = 1, topCoreWidthY0 = 0.5f, bottomCoreWidthY0 = 0.5f;
  float topLayerThicknessZ0 = 0.3f, twoResistorTopThicknessZ0 = 0.5f;
  float middleLayerThicknessZ0 = 0.3f;  // of the general network alone
  float standoffThickness = 0;
  float bottomLayerThicknessZ0 = 0.3f, twoResistorBottomThicknessZ0 = 0.5f;
  float xoExtent = 0.05f, yoExtent = 0.05f;  // of the leads, beyond the body
  float standoffAreaInnerBallsPins = 0, standoffAreaOuterBallsPins = 0;
  uint32_t areaUnit = 0, resistanceUnit = 0;

  // Of the inner balls and of the outer ones, or of the leads along x and of those along y.
  float firstInterconnectResistance = 1e10f, secondInterconnectResistance = 1e10f;
  uint32_t thirdReserved = 0;
  uint32_t numberOfLeadsNodes = 1;                                            // 1, 2 or 4
  uint32_t numberOfSideNodes = 1;                                             // 1 or 2
  float junctionToCaseResistance = 1e10f, junctionToBoardResistance = 1e10f;  // of the two resistors
  EntityRecord underfill;                                                     // without a serial: none
  int32_t displayedJunction = 1;
  float calculationFactor = 0;  // of the case temperature, 0 to 1

  static constexpr UnitField<CompactComponentRecord> units[] = {{&CompactComponentRecord::constructionLengthUnit, 0},
                                                                {&CompactComponentRecord::powerUnit, 5},
                                                                {&CompactComponentRecord::areaUnit, 8},
                                                                {&CompactComponentRecord::resistanceUnit, 28}};
};
static_assert(sizeof(CompactComponentRecord) == 256);  // the host exchanges it as it lies in memory

// The record of a new package that fills a box with its footprint.
CompactComponentRecord& initCompactComponentRecord(CompactComponentRecord& record, const char* name,
                                                   const UnitSettings* units, const Vector3D& size);
