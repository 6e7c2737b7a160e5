// The solid prism, with which smart parts follow the edge of a round body.
#pragma once

#include "geometry/PRJPrism.h"
#include "geometry/Primitive.h"
#include "geometry/SolidBody.h"

class PRJSolidPrism
    : public SlopedSolid<Primitive<PRJSolidPrism, PRJPrism, TypeCode::solidPrism, &ZYNVisitor::visitPRJSolidPrism>> {
 public:
  static constexpr auto attachRules = solidRules(notOn(1) | notOn(3));
  using SlopedSolid::SlopedSolid;

 protected:
  AttachFace faceKey(int face) const override {
    return faceKeyFrom({"AllFaces", "SlopeFace", "XLow", "Null", "YLow", "ZHigh", "ZLow", "SlopeFace"}, face);
  }
};
