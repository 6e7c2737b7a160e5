// The base of the shapes with a sloping face: a box that a plane cuts in two, or a plate laid through it.
#pragma once

#include "geometry/CGPlane.h"
#include "geometry/UnitShape.h"

class SlopedShape : public UnitShape {
 public:
  using UnitShape::UnitShape;

  // Out of the solid and of unit length, in the parent's frame and in the global one.
  Vector3D getSlopeNormal() const { return normalAfter(getRelativeTransform()); }
  Vector3D getGlobalSlopeNormal() const { return normalAfter(getGlobalTransform()); }
  // In global metres. Its own normal goes by the order of the points, and so leads into a mirrored solid.
  CGPlane getSlopePlane() const;

 protected:
  // Three points of the face in the shape's own frame, counter-clockwise seen from outside.
  virtual CGPlane::Points getSlopePoints() const = 0;

 private:
  Vector3D normalAfter(const Transform3D& place) const;
};
