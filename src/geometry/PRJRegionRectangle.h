// A flat region: an area of the model that is no surface of anything.
#pragma once

#include "geometry/PRJRectangle.h"
#include "geometry/Primitive.h"
#include "geometry/Region.h"

class PRJRegionRectangle : public Region<Primitive<PRJRegionRectangle, PRJRectangle, TypeCode::regionRectangle,
                                                   &ZYNVisitor::visitPRJRegionRectangle>> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Region::Region;

  void fitToObject(PRJTransfObj& object) { fitTo(object.getGlobalBox()); }  // covers its face, if it is a plate
};
