/*
 * Builds the points that draw a via as an upright square prism, taking centre, diameter and
 * heights from the via.
 */
#include "board/powermap/via_shape.h"

#include <array>

#include "board/powermap/via.h"

namespace qx {

namespace {

std::array<point2, 4> cornersOf(const via& owner) {
  const float x = owner.getCentreX(), y = owner.getCentreY(), h = owner.getDiameter() * halfSideOfDiameter;
  return {{{x - h, y - h}, {x + h, y - h}, {x + h, y + h}, {x - h, y + h}}};
}

}  // namespace

void via_shape::buildFootprint(const via& owner) {
  const auto corners = cornersOf(owner);
  footprint_.insert(footprint_.end(), corners.begin(), corners.end());
}

void via_shape::buildWireframe(const via& owner) {
  // Round the ring at the start layer, up, round the other ring, then through the three remaining vertical edges.
  struct Stop {
    int corner, level;
  };
  // Fifteen strokes cover the twelve edges: three ring edges, such as corner 0 to corner 1 at
  // level 1, are drawn twice to reach the next vertical one.
  static constexpr Stop stops[] = {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 0}, {0, 1}, {1, 1}, {2, 1},
                                   {3, 1}, {0, 1}, {1, 1}, {1, 0}, {2, 0}, {2, 1}, {3, 1}, {3, 0}};
  const auto corners = cornersOf(owner);
  const float heights[] = {owner.getStartLayerTop(), owner.getEndLayerBottom()};
  for (const auto& [corner, level] : stops) appendPoint(corners[corner].x, corners[corner].y, heights[level]);
}

bool via_shape::ensureWireframe(const via& owner) {
  // The builders append, so a list that already has points is left alone, or it would double. It
  // also keeps the heights it was built with.
  if (footprint_.empty()) buildFootprint(owner);
  if (wireframe_.empty()) buildWireframe(owner);
  return true;
}

}  // namespace qx
