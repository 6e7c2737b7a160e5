// A heat sink as a plain record: a base with plate fins along its x axis, or with rows of pins. What follows from its
// values, such as the gaps between the fins, is asked here, whatever a file says; in lengths that make no sense the
// answers make none either.
#pragma once

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "base/Vector3D.h"
#include "records/AttributeRecord.h"

// Lengths in metres. A tapered fin has its thickness at the base, and another one at its tip.
struct FinSettings {
  uint32_t pinShape = 0;                         // 1: round
  uint32_t finStyle = 0;                         // 1: tapered
  uint32_t fabrication = 0;                      // 1: bonded, each fin glued into a groove of the base
  double finHeight = 0;                          // above the base, as all heights here
  double finThickness = 0, finTipThickness = 0;  // of rectangular pins the width
  double pinDepth = 0;
  double pinDiameter = 0, pinTipDiameter = 0;
  int32_t pinSegments = 0;  // the steps of a round pin, as CylinderRecord has them
  double grooveDepth = 0, grooveWidth = 0;
  double meanFinThickness = 0;  // follows from the others

  bool isPlausible(double baseThickness) const;  // as a user would give them; new ones are all 0
  friend bool operator==(const FinSettings&, const FinSettings&) = default;
};

// The first or the last plate fin, with a bracket at its top that leads outwards.
struct EndFinSettings {
  uint32_t style = 0;  // 1: tapered
  double height = 0, thickness = 0, tipThickness = 0;
  uint32_t bracket = 0;  // 1: has one
  double bracketWidth = 0, bracketThickness = 0;
  double meanThickness = 0;  // follows from the others

  bool hasBracket() const { return bracket == 1; }
  bool isPlausible(double baseThickness) const;
  friend bool operator==(const EndFinSettings&, const EndFinSettings&) = default;
};

struct HeatSinkRecord {
  EntityRecord identity;
  EntityRecord adhesive, finMaterial;                          // of bonded fins
  double baseWidth = 1, baseLength = 1, baseThickness = 0.1f;  // along y, x and z
  uint32_t lengthUnit = 0;
  uint32_t modelingMethod = 0;  // 1: compact, a porous block in place of the fins
  uint32_t reserved = 0;
  uint32_t heatSinkType = 0;                     // 1: pins
  int32_t pinRowCount = 0;                       // along x
  int32_t finCount = 0;                          // plates between the first and the last one, or the pins of a row
  double firstFinOffset = 0, lastFinOffset = 0;  // of plates from the edges of the base
  double centreGapX = 0, centreGapY = 0;         // lanes without fins in the middle, that along x for pins alone
  int32_t gapCellCount = 1, finCellCount = 1;    // the least number of grid cells
  uint32_t pinArrangement = 0;                   // 1: staggered
  uint32_t reserved2 = 0;
  FinSettings fins;
  uint32_t leftEndFinSpecial = 0;  // 1: the fin at low y has settings of its own
  EndFinSettings leftEndFin;
  uint32_t rightEndFinSpecial = 0;
  EndFinSettings rightEndFin;
  uint32_t sharedEndFins = 1;  // 1: these count for both in place of the two above
  EndFinSettings bothEndFins;
  double finSetbackHighX = 0, finSetbackLowX = 0;  // of plates from the ends of the base

  static constexpr UnitField<HeatSinkRecord> units[] = {{&HeatSinkRecord::lengthUnit, 0}};
  friend bool operator==(const HeatSinkRecord&, const HeatSinkRecord&) = default;

  bool isCompact() const { return modelingMethod == 1; }
  bool isBonded() const { return fins.fabrication == 1; }
  bool hasPins() const { return heatSinkType == 1; }
  bool hasRoundPins() const { return hasPins() && fins.pinShape == 1; }
  bool isStaggered() const { return hasPins() && pinArrangement == 1; }
  bool hasLaneAlongX() const { return hasPins() && pinRowCount > 0 && !nearlyZero(centreGapX); }
  bool hasLaneAlongY() const { return finCount > 0 && !nearlyZero(centreGapY); }
  // At low or high y. Null for one that is as all others.
  const EndFinSettings* getEndFin(Side side) const;

  void updateMeanThicknesses();
  void splitSharedEndFins();  // the same fins, each with settings of its own

  // Fins as they stand in the grid have the same thickness from the base to the tip: the mean one. The free width tells
  // whether they fit at the base, where they are thickest.
  double getThicknessAtBase() const;
  double getPinDepth() const;  // 0 for plates
  double getFreeWidth() const;
  double getFinGapY() const;
  double getPinGapX() const;            // 0 for plates
  bool pinsOverlap() const;             // those of neighbouring staggered rows
  double getTop() const;                // of the highest fin, above the bottom of the base
  double getOverhang(Side side) const;  // of a bracket, beyond the edge of the base
  uint64_t countFins() const;           // with their brackets
  // Below zero, without end or no number, among those that count.
  bool hasImpossibleLength() const;
};
static_assert(sizeof(HeatSinkRecord) == 584);  // the host exchanges it as it lies in memory

// The record of a new heat sink for a place of that size: three plates, of which it keeps the values for pins and for
// bonded fins ready.
HeatSinkRecord& initHeatSinkRecord(HeatSinkRecord& record, const char* name, const UnitSettings* units,
                                   const Vector3D& size);
