// The base of all box-shaped primitives. A cuboid holds neither size nor position: it is the unit cube, which the
// relative transform stretches and places. It can be collapsed to a plate at one of its faces or in the middle; its
// full box stays and comes back.
#pragma once

#include "data/TypeCode.h"
#include "model/PRJTransfObj.h"

class PRJCuboid : public PRJTransfObj {
 public:
  PRJCuboid() = default;
  explicit PRJCuboid(const EntityRecord& record) : PRJTransfObj(record) {}
  explicit PRJCuboid(const ObjectRecord& record);
  PRJCuboid(const EntityRecord& record, const Vector3D& position, const Vector3D& size);  // in the parent's frame

  bool canContainType(uint32_t type) const override { return type == TypeCode::hole; }
  std::ostream& print(std::ostream& stream) const override;

  // The extent boxes are those of the full cuboid and enclose it however it is turned; all others are those of the
  // plate.
  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox getRelativeExtentBox() override;
  Vector3D getRelativeExtentSize() override;  // exact, however far away the cuboid stands
  ZYNDoubleBox computeGlobalExtentBox() override;
  // Resize the extent box. Its lower corner stays, with mode 1 the cuboid's origin. An axis without an extent, or with
  // a request that is nearly nothing beside the others, stays as it is.
  void setRelativeSize(const Vector3D& size, int mode) override;
  void setGlobalSize(const Vector3D& size, int mode) override;
  bool applyAreaFactor(double& power) override;  // of the plate, or of all six faces

  bool canCollapse() const override { return true; }
  void setCollapse(int to, int direction) override { collapsedTo_ = to, collapseDirection_ = direction; }
  void clearCollapse() override { collapsedTo_ = 0; }
  int getCollapsedTo() const override { return collapsedTo_; }
  int getCollapseDirection() const override { return collapseDirection_; }
  int getGlobalCollapseDirection() const override { return toGlobalAxis(collapseDirection_).axis; }

 private:
  int collapsedTo_ = 0;  // 0 a box, 1 a plate at the low face, 2 in the middle, 3 at the high face
  int collapseDirection_ = 1;
};
