// The plate that a printed circuit board makes for itself. It knows how high the components on its two sides stand, and
// asks the grid for lines there. Side 1 is the bottom, any other the top.
#pragma once

#include <array>

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"

class PRJPCBPrimitiveP;

class PRJPCBPrimitiveCuboid : public Primitive<PRJPCBPrimitiveCuboid, PRJCuboid, TypeCode::boardPrimitive,
                                               &ZYNVisitor::visitPRJPCBPrimitiveCuboid> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "pcbprimitive"}};
  using Primitive::Primitive;

  void attachPCBPrimitive(PRJPCBPrimitiveP& heights);
  void detachPCBPrimitive() { attachments().detach("pcbprimitive", "object"); }
  PRJPCBPrimitiveP* getPCBPrimitive() const;

  void setComponentSide(int side) { hasComponents_[side == 1] = true; }
  void clearComponentSide(int side) { hasComponents_[side == 1] = false; }
  bool hasComponentSide(int side) const { return hasComponents_[side == 1]; }

  uint32_t getSolidRegionCode() const override { return 10; }
  void addToGridCollector(GridCollector* boxes, TimeCollector* times) override;
  std::ostream& print(std::ostream& stream) const override;

 private:
  std::array<bool, 2> hasComponents_{};
};
