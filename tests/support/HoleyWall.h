// A block that holes go through, without what it would build around them.
#pragma once

#include "geometry/HoleHost.h"
#include "geometry/PRJHole.h"
#include "model/PRJComposite.h"

// A bare host for holes that answers a hole's questions about its block from public fields, which
// a test sets directly. addHole takes a record, makes the wall the owner of the new hole and fits
// all holes again. After changing size, direction or collapsedTo by hand, call refit so that the
// holes follow.
class HoleyWall : public PRJComposite, public HoleHost {
 public:
  HoleyWall(const Vector3D& size, int direction) : size(size), direction(direction) {}

  PRJHole& addHole(const HoleRecord& record) {
    PRJHole& hole = *addChild(std::make_unique<PRJHole>(record));
    refit();
    return hole;
  }
  void refit() {
    // The cast to a reference throws std::bad_cast if a user child is not a hole.
    for (const auto& child : userChildren()) dynamic_cast<PRJHole&>(*child).fitToHost();
  }

  std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
  ZYNDoubleBox getLocalBoundingBox() override { return ZYNDoubleBox::fromOriginAndSize({}, size); }
  int getCollapsedTo() const override { return collapsedTo; }
  int getCollapseDirection() const override { return direction; }

  Vector3D getBlockSize() const override { return size; }
  bool isBlockCollapsed() const override { return collapsedTo != 0; }
  PRJTransfObj* getHoleRepresentative(const PRJHole& hole) override { return &hole == represented ? this : nullptr; }
  void holeChanged() override { ++changes; }

  Vector3D size;
  int direction, collapsedTo = 0, changes = 0;
  const PRJHole* represented = nullptr;
};
