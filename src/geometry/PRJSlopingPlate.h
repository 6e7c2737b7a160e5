// A thin inclined plate: it lies in its box from the low edge along x to the high one. Its two sides, the high one
// (face 5) and the low one (face 6), have surface attributes of their own.
#pragma once

#include "geometry/Primitive.h"
#include "geometry/SlopedShape.h"
#include "geometry/SolidBody.h"

class PRJSlopingPlate
    : public SolidBody<
          Primitive<PRJSlopingPlate, SlopedShape, TypeCode::slopingPlate, &ZYNVisitor::visitPRJSlopingPlate>> {
 public:
  static constexpr auto attachRules = solidRules(0);
  using SolidBody::SolidBody;
  PRJSlopingPlate(const PRJSlopingPlate& other) : SolidBody(other) {}  // whoever made the copy writes its thickness
  PRJSlopingPlate& operator=(const PRJSlopingPlate&) = default;

  // Of the high side, and of unit length.
  Vector3D getRelativeNormal() const { return getSlopeNormal(); }
  Vector3D getGlobalNormal() const { return getGlobalSlopeNormal(); }

  bool offersAttribute(uint32_t type, int face = 0) const override {
    return (face == 0 || face == 5 || face == 6) && SolidBody::offersAttribute(type, face);
  }

  double thickness = 0;  // metres; for the part that owns the plate

 protected:
  AttachFace faceKey(int face) const override {
    return faceKeyFrom({"AllFaces", "", "", "", "", "ZHigh", "ZLow", ""}, face);
  }
  CGPlane::Points getSlopePoints() const override { return {{{0, 0, 0}, {1, 1, 1}, {0, 1, 1}}}; }
};
