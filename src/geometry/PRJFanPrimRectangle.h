// The face through which a fan moves the air. It can be tilted within the fan.
#pragma once

#include "geometry/PRJRectangle.h"
#include "geometry/Primitive.h"
#include "geometry/TiltedPlate.h"

class PRJFanP;

class PRJFanPrimRectangle : public TiltedPlate<Primitive<PRJFanPrimRectangle, PRJRectangle, TypeCode::fanPrimRectangle,
                                                         &ZYNVisitor::visitPRJFanPrimRectangle>> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "fan"}};
  using TiltedPlate::TiltedPlate;

  template <class A = PRJFanP>
  void setFanAttribute(A& fan) {
    attachments().attach(&fan, "fan", "object");
  }
  void removeFanAttribute() { attachments().detach("fan", "object"); }
  template <class A = PRJFanP>
  A* getFanAttribute() const {
    return dynamic_cast<A*>(attachments().find("fan", "object"));
  }
};
