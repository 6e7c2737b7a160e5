/*
 * Measures a rectangle and finds its normal from its two unit edges, turned and stretched into the
 * parent's frame, by way of their cross product.
 */
#include "geometry/PRJRectangle.h"

#include "model/PRJComposite.h"

float PRJRectangle::getArea() const {
  if (getParent() && getParent()->state.deactivated == 1) return 0;
  const Transform3D& place = getRelativeTransform();
  return static_cast<float>(place.transformDirection({1, 0, 0}).cross(place.transformDirection({0, 1, 0})).length());
}

Vector3D PRJRectangle::getRelativeNormal() const {
  return toParentDirection({1, 0, 0}).cross(toParentDirection({0, 1, 0})).normalized();
}
