#include "geometry/SlopedShape.h"

CGPlane SlopedShape::getSlopePlane() const {
  CGPlane::Points points = getSlopePoints();
  for (Vector3D& point : points) point = toGlobalPoint(point);
  return CGPlane(points);
}

Vector3D SlopedShape::normalAfter(const Transform3D& place) const {
  const auto [a, b, c] = getSlopePoints();
  // Each edge is normalized before, or the face of a very small solid would count as none.
  const Vector3D one = place.transformDirection(b - a).normalized(),
                 other = place.transformDirection(c - a).normalized();
  const bool isMirrored = CGPlane::determinant3(place.row(0), place.row(1), place.row(2)) * place.scale() < 0;
  return one.cross(other).normalized() * (isMirrored ? -1 : 1);
}
