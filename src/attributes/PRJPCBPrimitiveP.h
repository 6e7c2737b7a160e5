// What stands out of the two sides of a printed circuit board. The board hangs it on the cuboid that it makes, where
// the grid reads it.
#pragma once

#include <array>
#include <iosfwd>
#include <memory>

#include "attributes/PRJProperty.h"

class PRJPCBPrimitiveP : public PRJProperty {
 public:
  struct SideHeights {  // metres
    float roughness = 0, components = 0;
  };

  PRJPCBPrimitiveP(const EntityRecord& identity, SideHeights top, SideHeights bottom)
      : PRJProperty(identity), sides_{top, bottom} {}

  void accept(ZYNVisitor& visitor) override;
  std::unique_ptr<PRJPCBPrimitiveP> copy() const;
  std::unique_ptr<Interface::IProperty> clone() const override { return copy(); }

  void setHeights(SideHeights top, SideHeights bottom) { sides_ = {top, bottom}; }
  // Side 0 is the top, any other the bottom.
  float getRoughnessHeight(int side) const { return sides_[side != 0].roughness; }
  float getComponentHeight(int side) const { return sides_[side != 0].components; }

  std::ostream& print(std::ostream& stream) const override;

 private:
  std::array<SideHeights, 2> sides_;
};
