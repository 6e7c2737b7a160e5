// The base of all flat primitives: a unit square in its own x-y plane, which the relative transform stretches and
// places. Smart parts make most of them, as the faces through which air enters, leaves or is moved. A collapse is only
// noted: a rectangle is flat whatever it says.
#pragma once

#include "geometry/Collapsible.h"

class PRJRectangle : public Collapsible<1, 0> {
 public:
  using Collapsible::Collapsible;
  PRJRectangle() = default;
  PRJRectangle(const EntityRecord& record, const Vector3D& position, const Vector3D& size)  // of which x and y count
      : Collapsible(record, position, {size.x, size.y, 1}) {}

  float getArea() const;               // square metres in the parent's frame; 0 while the parent is deactivated
  Vector3D getRelativeNormal() const;  // of unit length, in the parent's frame

 protected:
  bool isFlat() const final { return true; }
};
