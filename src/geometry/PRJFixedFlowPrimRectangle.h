// The face of a fixed flow: air enters or leaves the model through it at a given rate.
#pragma once

#include "geometry/PRJRectangle.h"
#include "geometry/Primitive.h"

class PRJFixedFlowP;

class PRJFixedFlowPrimRectangle
    : public Primitive<PRJFixedFlowPrimRectangle, PRJRectangle, TypeCode::fixedFlowPrimRectangle,
                       &ZYNVisitor::visitPRJFixedFlowPrimRectangle> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "fixedflow"}};
  using Primitive::Primitive;

  template <class A = PRJFixedFlowP>
  void setFixedFlowAttribute(A& flow) {
    attachments().attach(&flow, "fixedflow", "object");
  }
  void removeFixedFlowAttribute() { attachments().detach("fixedflow", "object"); }
  template <class A = PRJFixedFlowP>
  A* getFixedFlowAttribute() const {
    return dynamic_cast<A*>(attachments().find("fixedflow", "object"));
  }

  std::ostream& print(std::ostream& stream) const override;
};
