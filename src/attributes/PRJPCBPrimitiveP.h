// What stands out of the two sides of a printed circuit board. The board hangs it on the cuboid that it makes, where
// the grid reads it.
#pragma once

#include <array>
#include <iosfwd>

#include "attributes/VisitedAttribute.h"

class PRJPCBPrimitiveP : public VisitedAttribute<PRJPCBPrimitiveP, &ZYNVisitor::visitPRJPCBPrimitiveP> {
 public:
  struct SideHeights {  // metres
    float roughness = 0, components = 0;
  };

  PRJPCBPrimitiveP(const EntityRecord& identity, SideHeights top, SideHeights bottom)
      : VisitedAttribute(identity), sides_{top, bottom} {}

  void setHeights(SideHeights top, SideHeights bottom) { sides_ = {top, bottom}; }
  // Side 0 is the top, any other the bottom.
  float getRoughnessHeight(int side) const { return sides_[side != 0].roughness; }
  float getComponentHeight(int side) const { return sides_[side != 0].components; }

  std::ostream& print(std::ostream& stream) const override;

 private:
  std::array<SideHeights, 2> sides_;
};
