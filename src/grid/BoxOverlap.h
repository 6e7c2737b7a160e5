// How two boxes lie to each other. Everything that places grid spaces, objects and lines asks this one question, in
// single precision, so that bounds which differ in their last bits alone count as equal.
#pragma once

#include <array>

#include "base/Axis.h"
#include "base/ZYNBox.h"
#include "grid/GridRules.h"

// How an interval lies to another one. Low and high are its own ends.
enum class IntervalRelation {
  unordered = 0,  // a bound is no number
  contains = 2,   // the ends may coincide
  same = 3,
  inside = 4,
  apartLow = 7,  // the other one lies beyond the low end, with a gap
  apartHigh = 8,
  overLow = 9,  // the other one reaches over the low end
  overHigh = 10,
  touchesLow = 11,  // the other one ends at the low end
  touchesHigh = 12
};

enum class BoxRelation {
  apart = 1,  // or they touch along an edge or at a corner alone
  contains = 2,
  same = 3,
  inside = 4,
  partial = 5,  // they share volume, and neither contains the other
  touching = 6  // across a face
};

struct BoxOverlap {
  BoxRelation relation;
  std::array<IntervalRelation, 3> along;

  bool contains() const { return relation == BoxRelation::contains || relation == BoxRelation::same; }
  bool touches() const { return relation == BoxRelation::touching; }
  // Whether the other box lies on that face of this one; axis index 0 to 2.
  bool touches(int index, Side side) const {
    using enum IntervalRelation;
    return touches() && along[index] == (side == Side::low ? touchesLow : touchesHigh);
  }
};

// The bounds of a box as the grid compares them: [axis][low, high], as in `GridState::bounds`.
using BoxBounds = std::array<std::array<float, 2>, 3>;
BoxBounds boundsOf(const ZYNDoubleBox& box, const GridRules& rules);

// How `a` lies to `b`.
BoxOverlap classifyBoxOverlap(const BoxBounds& a, const BoxBounds& b);
inline BoxOverlap classifyBoxOverlap(const ZYNDoubleBox& a, const ZYNDoubleBox& b, const GridRules& rules) {
  return classifyBoxOverlap(boundsOf(a, rules), boundsOf(b, rules));
}

IntervalRelation classifyInterval(float a0, float a1, float b0, float b1);
// What the relation along one axis says of the boxes: `apart`, `touching`, `partial`, or the same code.
BoxRelation toAxisOverlapCode(IntervalRelation relation);

// Whether both low faces, or both high faces, lie in one plane on some axis.
bool shareFacePlane(const ZYNDoubleBox& a, const ZYNDoubleBox& b);
