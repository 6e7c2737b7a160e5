// The face of an opening through which air enters the model. How it flows in is said by the opening, which owns those
// settings and outlives the face that it made.
#pragma once

#include "geometry/PRJRectangle.h"
#include "geometry/Primitive.h"

class PRJSupplyRectangleP;

class PRJSupplyRectangle : public Primitive<PRJSupplyRectangle, PRJRectangle, TypeCode::supplyRectangle,
                                            &ZYNVisitor::visitPRJSupplyRectangle> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Primitive::Primitive;

  void setSupplyAttribute(PRJSupplyRectangleP* supply) { supply_ = supply; }
  PRJSupplyRectangleP* getSupplyAttribute() const { return supply_; }

  bool isDecomposableForGrid() const override { return false; }
  // Of the space of its own grid, if it has one.
  Interface::IProperty* getOwnerGridConstraint(int axis, uint32_t mode) const override {
    return grid.localizedSpace ? grid.localizedSpace->getGridConstraintAttribute(axis, mode) : nullptr;
  }

 private:
  PRJSupplyRectangleP* supply_ = nullptr;
};
