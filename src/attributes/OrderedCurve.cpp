/*
 * Keeps the points sorted by x and free of NaN and infinity, which the binary search in positionOf
 * relies on. Bulk changes gather their points in a separate list and end in assign, which filters
 * and sorts; single ones find their place with positionOf and same.
 */
#include "attributes/OrderedCurve.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "records/RecordExchange.h"

namespace {

bool isSame(float a, float b) { return std::abs(a - b) < 1e-9f; }
bool isNone(const CurvePoint& point) { return !std::isfinite(point.x) || !std::isfinite(point.y); }
bool isLess(const CurvePoint& a, const CurvePoint& b) { return a.x < b.x; }

}  // namespace

bool OrderedCurve::add(CurvePoint point, SameX rule) {
  if (isNone(point)) return false;
  if (rule != SameX::putInFront) {
    if (const auto [from, to] = same(point.x); from != to) {
      // Only the first of several points at this x is overwritten.
      if (rule == SameX::replace) points_[from] = point;
      return rule == SameX::replace;
    }
  }
  points_.insert(points_.begin() + static_cast<std::ptrdiff_t>(positionOf(point.x)), point);
  return true;
}

void OrderedCurve::addAll(std::span<const CurvePoint> points) {
  OrderedCurve added;
  added.assign(points);
  std::vector<CurvePoint>& all = added.points_;
  const auto isAtSameX = [](const CurvePoint& a, const CurvePoint& b) { return isSame(a.x, b.x); };
  // Going backwards, unique keeps the last point of a run: of (1, 5) and (1, 7), given in this
  // order, the second stays. The kept points gather at the back, and base() marks where they
  // begin.
  all.erase(all.begin(), std::unique(all.rbegin(), all.rend(), isAtSameX).base());  // the later one stays
  std::erase_if(points_, [&](const CurvePoint& old) {
    const auto [from, to] = added.same(old.x);
    return from != to;
  });
  all.insert(all.end(), points_.begin(), points_.end());
  assign(all);
}

void OrderedCurve::assign(std::span<const CurvePoint> points) {
  std::vector<CurvePoint> sorted(points.begin(), points.end());
  std::erase_if(sorted, isNone);
  // Must be stable: the "later one stays" rule of addAll and the two ends of a vertical drop
  // depend on the given order.
  std::stable_sort(sorted.begin(), sorted.end(), isLess);
  points_ = std::move(sorted);
}

void OrderedCurve::addNew(std::span<const CurvePoint> points) {
  OrderedCurve added;
  added.assign(points);
  std::vector<CurvePoint>& all = added.points_;
  // Forwards here, so of several new points at one x the earliest stays.
  all.erase(std::unique(all.begin(), all.end(), [](auto& a, auto& b) { return isSame(a.x, b.x); }), all.end());
  std::erase_if(all, [this](const CurvePoint& point) {
    const auto [from, to] = same(point.x);
    return from != to;
  });
  all.insert(all.end(), points_.begin(), points_.end());
  assign(all);
}

CurvePoint OrderedCurve::find(float x) const {
  const auto [from, to] = same(x);
  return from != to ? points_[from] : CurvePoint();
}

float OrderedCurve::valueAt(float x) const {
  if (points_.size() < 2) return at(0).y;
  // The clamp picks the end segment for an x outside the curve. With (0, 10) and (4, 2), x = 6 has
  // place 2, clamped to 1; the slope is -2 and the result -2 * 6 + 10 = -2.
  const std::size_t place = positionOf(x), next = std::clamp<std::size_t>(place, 1, points_.size() - 1);
  const CurvePoint a = points_[next - 1], b = points_[next];
  // Keeps the division below from a width of almost zero.
  if (isSame(a.x, b.x)) return place == 0 ? a.y : b.y;
  const float slope = (b.y - a.y) / (b.x - a.x);
  return slope * x + (a.y - a.x * slope);
}

std::size_t OrderedCurve::positionOf(float x) const {
  return static_cast<std::size_t>(std::lower_bound(points_.begin(), points_.end(), CurvePoint{x}, isLess) -
                                  points_.begin());
}

void OrderedCurve::removeAt(std::size_t index) {
  if (index >= points_.size()) throw std::range_error("removeAt invalid index");
  points_.erase(points_.begin() + static_cast<std::ptrdiff_t>(index));
}

std::size_t OrderedCurve::removeAtX(float x) {
  const auto [from, to] = same(x);
  points_.erase(points_.begin() + static_cast<std::ptrdiff_t>(from), points_.begin() + static_cast<std::ptrdiff_t>(to));
  return to - from;
}

std::pair<std::size_t, std::size_t> OrderedCurve::same(float x) const {
  // The tolerance reaches both ways, so points that count as equal can lie on either side of the
  // place found. Equal ends mean that there is none.
  std::size_t from = positionOf(x), to = from;
  while (from > 0 && isSame(points_[from - 1].x, x)) --from;
  while (to < points_.size() && isSame(points_[to].x, x)) ++to;
  return {from, to};
}

void OrderedCurve::exchangeRecords(RecordExchange& x, std::string_view name) {
  x(
      name, [this] { return points(); }, [this](const std::vector<CurvePoint>& points) { assign(points); });
}
