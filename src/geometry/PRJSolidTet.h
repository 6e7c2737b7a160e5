// The solid tetrahedron: the corner of a box.
#pragma once

#include "geometry/PRJTet.h"
#include "geometry/Primitive.h"
#include "geometry/SolidBody.h"

// Gives the tetrahedron its attachment rules and the names of its faces: 1, 3 and 5 take no
// attributes and are called Null, and face 7 is the slope.
class PRJSolidTet
    : public SlopedSolid<Primitive<PRJSolidTet, PRJTet, TypeCode::solidTet, &ZYNVisitor::visitPRJSolidTet>> {
 public:
  static constexpr auto attachRules = solidRules(notOn(1) | notOn(3) | notOn(5));
  using SlopedSolid::SlopedSolid;

 protected:
  AttachFace faceKey(int face) const override {
    return faceKeyFrom({"AllFaces", "Null", "XLow", "Null", "YLow", "Null", "ZLow", "SlopeFace"}, face);
  }
};
