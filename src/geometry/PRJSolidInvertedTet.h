// A solid box without one of its corners.
#pragma once

#include "geometry/PRJTet.h"
#include "geometry/Primitive.h"
#include "geometry/SolidBody.h"

// Gives the box without a corner its attachment rules and the names of its faces: face 7 is the
// slope, and PRJTet names the others.
class PRJSolidInvertedTet
    : public SlopedSolid<
          Primitive<PRJSolidInvertedTet, PRJTet, TypeCode::solidInvertedTet, &ZYNVisitor::visitPRJSolidInvertedTet>> {
 public:
  static constexpr auto attachRules = solidRules(0);
  using SlopedSolid::SlopedSolid;

 protected:
  AttachFace faceKey(int face) const override { return face == 7 ? AttachFace("SlopeFace") : PRJTet::faceKey(face); }
};
