// A shape whose plate can be tilted about one of its own axes (`setRotation`). The tilt turns the plate about the
// shape's origin, and the untilted transform then places it. The boxes that the grid generator asks for enclose the
// tilted plate, and inflations are measured against it.
//
//   class PRJFanPrimRectangle : public TiltedPlate<Primitive<PRJFanPrimRectangle, PRJRectangle, ...>> {
#pragma once

#include <algorithm>

#include "base/Axis.h"
#include "base/ZYNBox.h"
#include "records/ObjectRecord.h"

template <class Base>
class TiltedPlate : public Base {
 public:
  using Base::Base;

  bool isTilted() const {  // a box keeps the angle that it had as a plate
    const bool isPlate = this->isFlat() || this->getCollapsedTo() != 0;
    return isPlate && this->getRotation().axis != 0 && !nearlyZero(this->getRotation().degrees);
  }

  ZYNDoubleBox computeGlobalBoundingBox() override {
    if (!isTilted()) return Base::computeGlobalBoundingBox();
    Vector3D low, high = this->getRelativeTransform().getScaleFactors();
    if (const int i = axisToIndex(this->getCollapseDirection()); i >= 0) {
      const int to = this->getCollapsedTo();
      if (to == 1) high[i] = low[i];
      if (to == 2) low[i] = high[i] = high[i] / 2;
      if (to == 3) low[i] = high[i];
    }
    const Transform3D place = this->getOrientation() * this->getRelativeRotation() * this->getCumulativeRotation();
    Vector3D lower = place.transformPoint(low), upper = lower;
    for (int corner = 1; corner < 8; ++corner) {
      const auto at = [&](int i) { return (corner >> i & 1 ? high : low)[i]; };
      const Vector3D point = place.transformPoint({at(0), at(1), at(2)});
      for (int i = 0; i < 3; ++i) lower[i] = std::min(lower[i], point[i]), upper[i] = std::max(upper[i], point[i]);
    }
    return ZYNDoubleBox::fromCorners(lower, upper, false, 3);
  }
  ZYNDoubleBox getGlobalExtent() override {
    return isTilted() ? this->computeGlobalBoundingBox() : Base::getGlobalExtent();
  }
};
