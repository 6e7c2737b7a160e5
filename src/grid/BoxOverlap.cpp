/*
 * Classifies how two boxes lie to each other in two stages. Bounds in single precision are first
 * compared axis by axis, which gives one interval relation each. `relationOf` then reduces these
 * to simpler codes and counts them to get one answer for the boxes. The result keeps the relations
 * along the axes too, so that a touching face can be told later.
 */
#include "grid/BoxOverlap.h"

#include <algorithm>

#include "base/NearlyEqual.h"

BoxBounds boundsOf(const ZYNDoubleBox& box, const GridRules& rules) {
  BoxBounds bounds;
  for (int i = 0; i < 3; ++i) {
    const auto [low, high] = intervalOf(box, i, rules.row().readsSizes);
    bounds[i] = {low, high};
  }
  return bounds;
}

// The order of the tests matters: near equality is settled before the plain comparisons, so ends
// that differ by rounding count as touching, not as a gap or an overlap. For 0 to 2 against 2 to 5
// the answer is `touchesHigh`, against 1 to 5 `overHigh`, against 3 to 5 `apartHigh`. A flat
// interval at 2 is still contained in 0 to 2, since containment is tested first.
IntervalRelation classifyInterval(float a0, float a1, float b0, float b1) {
  using enum IntervalRelation;
  if (nearlyEqual(a0, b0) && nearlyEqual(a1, b1)) return same;
  if (atLeastNearly(b0, a0) && atLeastNearly(a1, b1)) return contains;
  if (atLeastNearly(a0, b0) && atLeastNearly(b1, a1)) return inside;
  if (nearlyEqual(a1, b0)) return touchesHigh;
  if (nearlyEqual(a0, b1)) return touchesLow;
  if (b0 > a1) return apartHigh;
  if (a0 > b1) return apartLow;
  if (a1 > b0 && b1 > a1) return overHigh;
  if (b1 > a0 && b0 < a0) return overLow;
  return unordered;
}

BoxRelation toAxisOverlapCode(IntervalRelation relation) {
  using enum IntervalRelation;
  switch (relation) {
    case overLow:
    case overHigh:
      return BoxRelation::partial;
    case apartLow:
    case apartHigh:
      return BoxRelation::apart;
    case touchesLow:
    case touchesHigh:
      return BoxRelation::touching;
    default:
      // Relies on `contains`, `same` and `inside` having equal numbers in both enumerations.
      return static_cast<BoxRelation>(relation);
  }
}

namespace {

BoxRelation relationOf(const std::array<IntervalRelation, 3>& along) {
  using enum BoxRelation;
  std::array<BoxRelation, 3> codes;
  std::ranges::transform(along, codes.begin(), toAxisOverlapCode);
  const auto count = [&](auto... wanted) {
    return std::ranges::count_if(codes, [=](BoxRelation code) { return ((code == wanted) || ...); });
  };
  // Boxes share a face when they touch on one axis and overlap on the other two. Touching on two
  // axes is an edge, which the next line makes `apart`.
  if (count(touching) == 1 && count(contains, same, inside, partial) == 2) return touching;
  if (count(touching, apart) > 0) return apart;
  if (count(same) == 3) return same;
  if (count(contains, same) == 3) return contains;
  if (count(inside, same) == 3) return inside;
  return partial;
}

}  // namespace

BoxOverlap classifyBoxOverlap(const BoxBounds& a, const BoxBounds& b) {
  BoxOverlap overlap;
  for (int i = 0; i < 3; ++i) overlap.along[i] = classifyInterval(a[i][0], a[i][1], b[i][0], b[i][1]);
  overlap.relation = relationOf(overlap.along);
  return overlap;
}

// Low is compared with low and high with high, so 0 to 2 and 2 to 4 do not count on an axis. The
// faces themselves need not overlap.
bool shareFacePlane(const ZYNDoubleBox& a, const ZYNDoubleBox& b) {
  for (int i = 0; i < 3; ++i) {
    if (nearlyEqual(a.lo[i], b.lo[i]) || nearlyEqual(a.hi[i], b.hi[i])) return true;
  }
  return false;
}
