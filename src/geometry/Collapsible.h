// A shape that notes a collapse to one of its faces or to its middle. What the collapse does to the shape is its own
// matter. A new one starts with the values given here.
#pragma once

#include "geometry/UnitShape.h"

template <int initialSide, int initialDirection>
class Collapsible : public UnitShape {
 public:
  using UnitShape::UnitShape;
  Collapsible() = default;
  explicit Collapsible(const ObjectRecord& record)
      : UnitShape(record),
        collapsedTo_(static_cast<int>(record.collapsedTo)),
        collapseDirection_(static_cast<int>(record.collapseDirection)) {}

  bool canCollapse() const override { return true; }
  void setCollapse(int to, int direction) override { collapsedTo_ = to, collapseDirection_ = direction; }
  void clearCollapse() override { collapsedTo_ = 0; }
  int getCollapsedTo() const override { return collapsedTo_; }
  int getCollapseDirection() const override { return collapseDirection_; }

 private:
  int collapsedTo_ = initialSide;  // 0 not collapsed, 1 to the low face, 2 to the middle, 3 to the high face
  int collapseDirection_ = initialDirection;
};
