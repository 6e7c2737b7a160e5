/*
 * Holds a via in metres, worked out from the inches of the file, with the areas of its hole and
 * its outline. The constructor puts the two layers in order by their `z`. The box depends on the
 * layers' final heights, so computeBox runs later, and getFootprint reads what it leaves; the hole
 * box is worked out anew at each call.
 */
#include "board/powermap/via.h"

#include <algorithm>
#include <numbers>
#include <ostream>

#include "board/powermap/layer.h"

namespace qx {

namespace {

constexpr double metresPerInchExact = 0.0254;

// Square metres of a circle whose diameter is given in inches.
double circleArea(double diameter) {
  const double metres = diameter * metresPerInchExact;
  return std::numbers::pi / 4 * metres * metres;
}

}  // namespace

via::via(const layer& start, const layer& end, float x, float y, float diameter, float power, float plating)
    : startLayer_(&end),
      endLayer_(&start),
      centreX_(x * metresPerInch),
      centreY_(y * metresPerInch),
      diameter_(diameter * metresPerInch),
      power_(power),
      plating_(plating * metresPerInchExact),
      filled_(2 * plating >= diameter) {
  orderLayers();
  // A filled via keeps a hole of two nanometres, so that its area is never zero.
  if (filled_) plating_ = diameter / 2 * metresPerInchExact - 1e-9;
  // `plating_` may just have been changed, so the hole is derived from it, back in inches:
  // diameter 0.02 with plating 0.002 leaves 0.016.
  holeArea_ = circleArea(diameter - 2 * plating_ / metresPerInchExact);
  outerArea_ = circleArea(diameter);
}

void via::orderLayers() {
  if (startLayer_->z() > endLayer_->z()) std::swap(startLayer_, endLayer_);
}

float via::getStartLayerTop() const { return startLayer_->z() + startLayer_->thickness(); }

float via::getEndLayerBottom() const { return endLayer_->z(); }

std::pair<double, double> via::getZRange() const {
  const float end = endLayer_->z() + endLayer_->thickness() * (endLayer_->carriesCells() ? 1.0f : 0.5f);
  const float start = startLayer_->z() + startLayer_->thickness() * (startLayer_->carriesCells() ? 0.0f : 0.5f);
  // Given a list, minmax returns values, so nothing refers to the two locals afterwards.
  return std::minmax<double>({start, end});
}

// A diameter of 0.001 gives a half side of about 0.000443.
void via::computeBox() { box_ = boxAround(diameter_ * halfSideOfDiameter); }

corners<2> via::getFootprint() const { return {{box_.lower[0], box_.lower[1]}, {box_.upper[0], box_.upper[1]}}; }

corners<3> via::getHoleBox() const {
  // `diameter_` is rounded to a float and `plating_` is not, so the difference for a nearly closed
  // hole could fall below zero.
  const double hole = plating_ > 0 ? std::max(0.0, diameter_ - 2 * plating_) : 0;
  return boxAround(hole * halfSideOfDiameter);
}

corners<3> via::boxAround(double halfSide) const {
  const auto [low, high] = getZRange();
  return {{centreX_ - halfSide, centreY_ - halfSide, low}, {centreX_ + halfSide, centreY_ + halfSide, high}};
}

void via::print(std::ostream& out) const {
  out << "Via : startLayer=" << startLayer_->getName() << '(' << getStartLayerTop()
      << ") endLayer=" << endLayer_->getName() << '(' << getEndLayerBottom() << ") centreX=" << centreX_
      << " centreY=" << centreY_ << " diameter=" << diameter_ << " power=" << power_;
}

}  // namespace qx
