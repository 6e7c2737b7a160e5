// The base of all box-shaped primitives. A cuboid can be collapsed to a plate at one of its faces or in the middle; its
// full box stays and comes back.
#pragma once

#include <vector>

#include "data/TypeCode.h"
#include "geometry/Collapsible.h"

class PRJCuboid : public Collapsible<0, 1> {
 public:
  using Collapsible::Collapsible;

  bool canContainType(uint32_t type) const override { return type == TypeCode::hole; }
  std::ostream& print(std::ostream& stream) const override;

  // The extent boxes are those of the full cuboid, all others those of the plate.
  ZYNDoubleBox getLocalBoundingBox() override;
  bool applyAreaFactor(double& power) override;  // of the plate, or of all six faces
  int getGlobalCollapseDirection() const override { return toGlobalAxis(getCollapseDirection()).axis; }

  // In metres, as it stands in space, however it is turned: two edges of a plate, and the area between them.
  std::vector<Vector3D> getGlobalEdges();
  static double measure(const std::vector<Vector3D>& edges);  // a volume, an area or a length; 1 without any

 protected:
  // A request that is nearly nothing beside the others counts as none, too.
  Vector3D settled(const Vector3D& wanted, const Vector3D& now, bool global) const override;
};
