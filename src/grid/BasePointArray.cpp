#include "grid/BasePointArray.h"

#include <algorithm>
#include <utility>

const PRJBasePoint& BasePointArray::invalidPoint() {
  static const PRJBasePoint point(PRJBasePoint::gridPoint, 1e15f, {}, "INVALID BASE POINT");
  return point;
}

BasePointArray::BasePointArray(const BasePointArray& other) {
  points_.reserve(other.points_.size());
  for (const PRJBasePoint* point : other.points_) append(*point);
}

BasePointArray& BasePointArray::operator=(BasePointArray&& other) noexcept {
  store_.swap(other.store_);
  points_.swap(other.points_);
  return *this;
}

void BasePointArray::append(PRJBasePoint point) { points_.push_back(keep(std::move(point))); }

void BasePointArray::insertAt(PRJBasePoint point, int index) {
  if (holds(index)) points_.insert(points_.begin() + index, keep(std::move(point)));
}

void BasePointArray::removeAt(int index) {
  if (holds(index)) points_.erase(points_.begin() + index);
}

void BasePointArray::removePoint(const PRJBasePoint& point) {
  const auto same = [&](const PRJBasePoint* other) { return other->isSamePoint(point); };
  const auto found = std::ranges::find_if(points_, same);
  if (found != points_.end()) points_.erase(found);
}
