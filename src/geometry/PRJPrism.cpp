/*
 * Derives the direction of the sloping face and the whole surface of a prism from the extents of
 * its box.
 */
#include "geometry/PRJPrism.h"

#include <cmath>

Vector3D PRJPrism::getScaledSlopeNormal() const {
  const Vector3D legs = getGlobalTransform().getScaleFactors();
  // The longer leg gets the smaller component: legs of 3 along x and 4 along y give (0.8, 0.6, 0).
  return Vector3D{legs.y, legs.x, 0} / std::hypot(legs.x, legs.y);
}

double PRJPrism::getSurfaceArea() {
  const Vector3D size = getGlobalBox().size(), normal = getGlobalSlopeNormal();
  for (int i = 0; i < 3; ++i) {
    if (std::abs(normal[i]) >= 1e-14) continue;  // not the axis along which the prism runs
    const double one = size[cyclicIndex(i, 1)], other = size[cyclicIndex(i, 2)];
    return (std::hypot(one, other) + one + other) * size[i] + one * other;
  }
  return 0;
}
