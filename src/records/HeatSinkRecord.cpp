/*
 * Answers geometric questions about a heat sink from its stored lengths and switches, and fills in
 * the record of a new one. Answers are worked out on each call, but mean thicknesses are stored,
 * so updateMeanThicknesses has to run after a change of thickness, tip, style or pin shape, before
 * gaps, overlap or groove fit are asked. getEndFin picks the end fin settings that count, and the
 * width, height, bracket and count questions go through it.
 */
#include "records/HeatSinkRecord.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

// A NaN fails the first comparison, so it is refused along with zero and negative lengths.
bool isAboveZero(double length) { return length > 0 && !nearlyZero(length); }

double meanOf(double base, double tip, uint32_t style) { return style == 1 ? (base + tip) / 2 : base; }

// Between the fins of a row, without the lane in its middle.
double countGaps(double fins, bool hasLane) { return std::max(1., fins - (hasLane ? 2 : 1)); }

// What the fins leave of the width of the base, by their thickness there or by their mean thickness.
double widthLeft(const HeatSinkRecord& sink, double thickness, double EndFinSettings::*endThickness) {
  // The result is not clamped: below zero, the fins need more width than the base has.
  double rest = sink.baseWidth - thickness * sink.finCount;
  if (!sink.hasPins()) {
    rest -= sink.firstFinOffset + sink.lastFinOffset;
    for (const Side side : {Side::low, Side::high}) {
      // A null end fin is like the inner ones and takes their thickness; either way plates lose
      // two more thicknesses than finCount says.
      const EndFinSettings* const end = sink.getEndFin(side);
      rest -= end ? end->*endThickness : thickness;
    }
  }
  return sink.hasLaneAlongY() ? rest - sink.centreGapY : rest;
}

}  // namespace

bool FinSettings::isPlausible(double baseThickness) const {
  if (!isAboveZero(finHeight) || !isAboveZero(finThickness)) return false;
  if (finStyle == 1 && !((finTipThickness >= 0 || nearlyZero(finTipThickness)) && finTipThickness <= finThickness)) {
    return false;
  }
  // The groove must leave some of the base beneath it and admit the fin at its mean thickness,
  // which therefore has to be up to date here.
  return fabrication != 1 ||
         (isAboveZero(grooveDepth) && grooveDepth < baseThickness && meanFinThickness <= grooveWidth);
}

bool EndFinSettings::isPlausible(double baseThickness) const {
  if (!isAboveZero(thickness) || !isAboveZero(height)) return false;
  // A bracket may reach from the top of the fin down to the bottom of the base, but no further.
  if (hasBracket() &&
      !(isAboveZero(bracketWidth) && isAboveZero(bracketThickness) && bracketThickness <= height + baseThickness)) {
    return false;
  }
  return style != 1 || ((tipThickness >= 0 || nearlyZero(tipThickness)) && tipThickness <= thickness);
}

const EndFinSettings* HeatSinkRecord::getEndFin(Side side) const {
  if (hasPins()) return nullptr;
  // Shared settings win over both individual ones, even where those are marked special. The
  // pointer leads into this record, so it lives no longer than the record does.
  if (sharedEndFins == 1) return &bothEndFins;
  if (side == Side::low) return leftEndFinSpecial == 1 ? &leftEndFin : nullptr;
  return rightEndFinSpecial == 1 ? &rightEndFin : nullptr;
}

void HeatSinkRecord::updateMeanThicknesses() {
  const double tip = hasRoundPins() ? fins.pinTipDiameter : fins.finTipThickness;
  fins.meanFinThickness = meanOf(getThicknessAtBase(), tip, fins.finStyle);
  // Settings not in use are updated too, so switching between shared and separate end fins needs
  // no new calculation.
  for (EndFinSettings* end : {&leftEndFin, &rightEndFin, &bothEndFins}) {
    end->meanThickness = meanOf(end->thickness, end->tipThickness, end->style);
  }
}

void HeatSinkRecord::splitSharedEndFins() {
  if (sharedEndFins != 1) return;
  // The copy includes the mean thickness, so the derived widths and gaps stay as they were.
  leftEndFin = rightEndFin = bothEndFins;
  leftEndFinSpecial = rightEndFinSpecial = 1;
  sharedEndFins = 0;
}

double HeatSinkRecord::getThicknessAtBase() const { return hasRoundPins() ? fins.pinDiameter : fins.finThickness; }

double HeatSinkRecord::getPinDepth() const {
  if (!hasPins()) return 0;
  return hasRoundPins() ? fins.meanFinThickness : fins.pinDepth;
}

double HeatSinkRecord::getFreeWidth() const {
  return widthLeft(*this, getThicknessAtBase(), &EndFinSettings::thickness);
}

// Plates add the two end fins to finCount: with 3 inner ones, all 0.005 thick, on a base 0.1 wide
// without offsets or lane, 0.075 is left for 4 gaps of 0.01875. A lane replaces one gap, and its
// width is already taken off.
double HeatSinkRecord::getFinGapY() const {
  const double left = widthLeft(*this, fins.meanFinThickness, &EndFinSettings::meanThickness);
  return left / countGaps(hasPins() ? finCount : finCount + 2., hasLaneAlongY());
}

double HeatSinkRecord::getPinGapX() const {
  if (!hasPins()) return 0;
  const bool hasLane = hasLaneAlongX();
  const double left = baseLength - pinRowCount * getPinDepth() - (hasLane ? centreGapX : 0);
  return left / countGaps(pinRowCount, hasLane);
}

// A pin stands half a pitch beside the nearest one in both directions. Round pins are polygons with flats towards the
// axes, and touch where the way between their middles, seen across the nearest flat, is as long as they are wide.
bool HeatSinkRecord::pinsOverlap() const {
  if (!isStaggered()) return false;
  const double width = fins.meanFinThickness, depth = getPinDepth();
  const double x = (depth + getPinGapX()) / 2, y = (width + getFinGapY()) / 2;
  // Pins that just touch, within the tolerance, do not overlap.
  const auto isCloser = [](double distance, double size) { return distance < size && !nearlyEqual(distance, size); };
  if (!hasRoundPins()) return isCloser(x, depth) && isCloser(y, width);
  // With 0 segments a flat comes every 90 degrees, with 1 every 45. The remainder gives the signed
  // angle to the nearest flat: at 50 degrees and 1 segment it is 5. The cosine then projects the
  // distance onto that flat's normal.
  const double betweenFlats = std::numbers::pi / 2 / (std::max(fins.pinSegments, 0) + 1.);
  const double fromFlat = std::remainder(std::atan2(y, x), betweenFlats);
  return isCloser(std::hypot(x, y) * std::cos(fromFlat), width);
}

double HeatSinkRecord::getTop() const {
  double height = fins.finHeight;
  // The porous block has the height of the inner fins, so end fins do not count.
  if (isCompact()) return baseThickness + height;
  for (const Side side : {Side::low, Side::high}) {
    if (const EndFinSettings* const end = getEndFin(side)) height = std::max(height, end->height);
  }
  return baseThickness + height;
}

double HeatSinkRecord::getOverhang(Side side) const {
  const EndFinSettings* const end = getEndFin(side);
  if (isCompact() || !end || !end->hasBracket()) return 0;
  // The offset uses up part of the bracket first: 0.015 wide at an offset of 0.01, it sticks out
  // by 0.005.
  return std::max(end->bracketWidth - (side == Side::low ? firstFinOffset : lastFinOffset), 0.);
}

uint64_t HeatSinkRecord::countFins() const {
  // Each factor is clamped before multiplying, as two negative counts would otherwise give a
  // positive product. The 64-bit operands keep the subtractions below from overflowing.
  const auto countOf = [](int64_t count) { return static_cast<uint64_t>(std::max<int64_t>(count, 0)); };
  if (hasPins()) {
    const uint64_t full = countOf(pinRowCount) * countOf(finCount);
    // Shifted pins stand in the gaps between the full rows, except in a lane: 4 rows of 5 give 20
    // and 3 * 4 more, with a lane along y only 3 * 3 more.
    const uint64_t shifted =
        countOf(int64_t{pinRowCount} - 1 - hasLaneAlongX()) * countOf(int64_t{finCount} - 1 - hasLaneAlongY());
    return isStaggered() ? full + shifted : full;
  }
  uint64_t count = countOf(finCount) + 2;
  for (const Side side : {Side::low, Side::high}) {
    const EndFinSettings* const end = getEndFin(side);
    if (end && end->hasBracket()) ++count;
  }
  return count;
}

bool HeatSinkRecord::hasImpossibleLength() const {
  const auto isImpossible = [](double length) {
    // Written as a negation so that NaN, which fails both comparisons, counts as impossible.
    return !(length >= 0 && length < std::numeric_limits<double>::infinity());
  };
  const double lengths[] = {baseWidth,
                            baseLength,
                            baseThickness,
                            fins.finHeight,
                            fins.meanFinThickness,
                            getPinDepth(),
                            centreGapY,
                            hasPins() ? centreGapX : 0};
  if (std::ranges::any_of(lengths, isImpossible)) return true;
  return std::ranges::any_of(std::array{Side::low, Side::high}, [&](Side side) {
    const EndFinSettings* const end = getEndFin(side);
    return end && (isImpossible(end->height) || isImpossible(end->meanThickness) ||
                   (end->hasBracket() && (isImpossible(end->bracketWidth) || isImpossible(end->bracketThickness))));
  });
}

HeatSinkRecord& initHeatSinkRecord(HeatSinkRecord& record, const char* name, const UnitSettings* units,
                                   const Vector3D& size) {
  initRecord(record, name, units);
  // Extents may be negative, so only their magnitudes are used.
  const double width = std::abs(size.y), height = 0.95 * std::abs(size.z), thin = 0.05 * width;
  record.baseLength = std::abs(size.x);
  record.baseWidth = width;
  record.baseThickness = 0.005;
  record.pinRowCount = record.finCount = 3;
  record.gapCellCount = 3;
  record.finCellCount = 2;
  // A groove half as deep as the base and at least as wide as the fin meets the groove conditions
  // of isPlausible once the fins are bonded.
  record.fins = {.finHeight = height,
                 .finThickness = thin,
                 .finTipThickness = thin,
                 .pinDepth = thin,
                 .pinDiameter = thin,
                 .pinTipDiameter = thin,
                 .grooveDepth = record.baseThickness / 2,
                 .grooveWidth = std::max(thin, 0.05 * std::abs(size.z))};
  record.sharedEndFins = 0;
  record.leftEndFin = record.rightEndFin = record.bothEndFins = {
      .height = height, .thickness = thin, .tipThickness = thin, .bracketWidth = 3 * thin, .bracketThickness = thin};
  // Comes last, since the assignments above reset the mean thicknesses to 0.
  record.updateMeanThicknesses();
  return record;
}
