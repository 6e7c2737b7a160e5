// A box of space that is neither a solid nor a source. It can carry a fluid and an output request; without them it
// serves whoever needs a plain box in the model. The grid takes no lines from it.
#pragma once

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "geometry/Region.h"

class PRJEMOutputP;
class PRJFluidP;

class PRJRegionCuboid
    : public Region<Primitive<PRJRegionCuboid, PRJCuboid, TypeCode::regionCuboid, &ZYNVisitor::visitPRJRegionCuboid>> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::fluid, "fluid"}, {AttributeType::emOutput, "emoutput"}};
  static uint32_t startMask() { return currentProductMode().analysis; }
  using Region::Region;

  template <class A = PRJFluidP>
  A* getFluid() const {
    return getAttributeAs<A>(AttributeType::fluid);
  }
  template <class A = PRJEMOutputP>
  A* getEMOutput() const {
    return getAttributeAs<A>(AttributeType::emOutput);
  }

  void fitToObject(PRJTransfObj& object) { fitTo(object.computeGlobalExtentBox()); }
};
