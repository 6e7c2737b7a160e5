/*
 * Keeps the points of a chart curve sorted by x and derives the ranges for new points from its
 * ends. Model data may wait as plain SI pairs until `editable` turns them into point objects. A
 * user's step checks the shown numbers, changes the points, renews limits and then calls the
 * owner's `setModified`, which refreshes the data set. After appending, the model itself has to
 * call `sortPoints` and then `updateLimitsFromPoints`.
 */
#include "data/GraphCurve.h"

#include <algorithm>

#include "data/GraphProperty.h"

namespace zyndata {
namespace {

bool lessByX(const std::unique_ptr<GraphPoint>& a, const std::unique_ptr<GraphPoint>& b) {
  return GraphPoint::lessByX(*a, *b);
}

void setStrictLimits(ValueLimits<double>& limits, double lower, double upper) {
  limits.setMinimum(lower, LimitKind::strict);
  limits.setMaximum(upper, LimitKind::strict);
}

}  // namespace

double GraphPoint::displayed(const Number* number) {
  if (!number) return 0;
  double shown = number->value;
  number->getValue(shown);
  return shown;
}

// Both numbers are tested before either is written, or a good x with a refused y would leave the
// point half moved.
bool GraphPoint::set(double x, double y) {
  return x_ && y_ && x_->limits.accepts(x) && y_->limits.accepts(y) && setX(x) && setY(y);
}

// The second limits copy the ranges, so the ranges have to stay declared before them in the class.
GraphCurve::GraphCurve(std::string_view name, CurveStyle style, GraphProperty& owner)
    : name_(name),
      owner_(owner),
      style_(style),
      xRange_(owner.getXUnitProxy()),
      yRange_(owner.getYUnitProxy()),
      secondXLimits_(xRange_),
      secondYLimits_(yRange_) {}

std::unique_ptr<GraphPoint> GraphCurve::makePoint() const {
  const auto number = [](const UnitProxy* unit) { return std::make_unique<Number>(0, "UNSEENSTRING", unit); };
  return std::make_unique<GraphPoint>(number(xRange_.unit), number(yRange_.unit));
}

// Although const, this may rebuild the storage: `values_` is emptied as its pairs become points,
// so `getPointCount` can simply add both sizes.
GraphCurve::Points& GraphCurve::editable() const {
  if (values_.empty()) return points_;
  points_.reserve(points_.size() + values_.size());
  for (const auto& [x, y] : std::exchange(values_, {})) {
    GraphPoint& point = *points_.emplace_back(makePoint());
    point.getXProperty()->initValue(x);
    point.getYProperty()->initValue(y);
  }
  return points_;
}

std::vector<std::pair<double, double>> GraphCurve::getValues() const {
  if (points_.empty()) return values_;
  std::vector<std::pair<double, double>> values;
  values.reserve(points_.size());
  for (const auto& point : points_) values.emplace_back(point->getX(), point->getY());
  return values;
}

GraphPoint& GraphCurve::createPoint() { return *editable().emplace_back(makePoint()); }

GraphPoint& GraphCurve::appendPoint(double x, double y) {
  GraphPoint& point = createPoint();
  point.getXProperty()->initValue(x);
  point.getYProperty()->initValue(y);
  return point;
}

void GraphCurve::appendPoints(std::span<const std::pair<double, double>> points) {
  if (points_.empty()) {
    values_.insert(values_.end(), points.begin(), points.end());
  } else {
    for (const auto& [x, y] : points) appendPoint(x, y);
  }
}

GraphPoint& GraphCurve::addPoint(double x, double y) {
  GraphPoint& point = appendPoint(x, y);
  // The search leaves out the new last point and finds the first greater x; with 1, 2, 4 and a new
  // 2, it moves before the 4. The older points must already be sorted.
  std::rotate(std::upper_bound(points_.begin(), points_.end() - 1, points_.back(), lessByX), points_.end() - 1,
              points_.end());
  return point;
}

void GraphCurve::sortPoints() {
  std::ranges::stable_sort(points_, lessByX);
  std::ranges::stable_sort(values_, {}, &std::pair<double, double>::first);
}

bool GraphCurve::insertPoint(double x, double y) {
  auto point = makePoint();
  if (!isInRange({x, y}) || !point->set(x, y)) return false;
  const auto place = std::upper_bound(editable().begin(), editable().end(), point, lessByX);
  points_.insert(place, std::move(point));
  updateSecondLimits();
  owner_.setModified();
  return true;
}

bool GraphCurve::removePoint(std::size_t index) {
  if (index >= getPointCount()) return false;
  points_.erase(editable().begin() + static_cast<std::ptrdiff_t>(index));
  updateSecondLimits();
  owner_.setModified();
  return true;
}

bool GraphCurve::modifyPoint(std::size_t index, double x, double y) {
  if (index >= getPointCount() || !editable()[index]->set(x, y)) return false;
  // Sorting may give the point another index, and the limits below read the first and last point.
  sortPoints();
  updateLimitsFromPoints();
  owner_.setModified();
  return true;
}

bool GraphCurve::replacePoints(std::span<const ShownPoint> points) {
  Points old = std::exchange(editable(), {});
  const auto append = [this](const ShownPoint& shown) {
    auto point = makePoint();
    const bool accepted = point->set(shown.first, shown.second);
    if (accepted) points_.push_back(std::move(point));
    return accepted;
  };
  std::span<const ShownPoint> others = points;
  std::unique_ptr<GraphPoint> last;  // stays behind others of its x
  if (limitsFollowPoints_) {
    // The ends are tried first, before any limit changes, so restoring the old points is enough to
    // undo a refusal.
    if (points.empty() || !append(points.front()) || !append(points.back())) {
      points_ = std::move(old);
      return false;
    }
    sortPoints();
    updateLimitsFromPoints();
    others = points.size() > 2 ? points.subspan(1, points.size() - 2) : std::span<const ShownPoint>();
    last = std::move(points_.back());
    points_.pop_back();
  }
  // Such a curve may begin flat and be steep at its ends, but comes down to its last y only there.
  ValueLimits<double> xs = xRange_, ys = yRange_;
  // With ends (0, 10) and (5, 2) in SI units, (5, 6) stays and is sorted before the last point,
  // while (3, 2) is left out.
  xs.lowerKind = xs.upperKind = ys.upperKind = LimitKind::inclusive;
  for (const auto& point : others) {
    if (xs.accepts(point.first) && ys.accepts(point.second)) append(point);
  }
  if (last) points_.push_back(std::move(last));
  sortPoints();
  updateSecondLimits();
  owner_.setModified();
  return true;
}

void GraphCurve::updateLimitsFromPoints() {
  if (!limitsFollowPoints_ || editable().empty()) return;
  const GraphPoint &first = *points_.front(), &last = *points_.back();
  // A falling curve has its greatest y first, so the last y is the lower limit: from (0, 10) to
  // (5, 2), a new y must lie between 2 and 10, both excluded.
  setStrictLimits(xRange_, first.getX(), last.getX());
  setStrictLimits(yRange_, last.getY(), first.getY());
  updateSecondLimits();
}

void GraphCurve::updateSecondLimits() {
  if (!limitsFollowPoints_) return;
  // With points at x 0, 3 and 5, the second x range begins above 3; with fewer than two points its
  // minimum stays.
  if (editable().size() >= 2) secondXLimits_.setMinimum(points_[points_.size() - 2]->getX(), LimitKind::strict);
  resetSecondYLimits();
}

void GraphCurve::resetSecondYLimits() {
  if (limitsFollowPoints_) secondYLimits_.setMinimum(0, LimitKind::strict);
}

}  // namespace zyndata
