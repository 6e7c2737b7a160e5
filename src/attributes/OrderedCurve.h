// A curve of the model: finite points in ascending x. Two x within 1e-9 are the same.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "data/CurvePoint.h"

class RecordExchange;

// What becomes of a new point whose x is there already.
enum class SameX { putInFront, replace, keepOld };

class OrderedCurve {
 public:
  bool add(CurvePoint point, SameX rule);  // false when the old point stays, or this one is none
  // In any order. Each point takes the place of those at its x, and a later one of an earlier one.
  void addAll(std::span<const CurvePoint> points);
  void assign(std::span<const CurvePoint> points);  // in any order; those of equal x keep theirs
  void addNew(std::span<const CurvePoint> points);  // in any order, but none whose x is there already
  void clear() { points_.clear(); }

  std::span<const CurvePoint> points() const { return points_; }
  std::size_t size() const { return points_.size(); }
  bool empty() const { return points_.empty(); }

  // (0, 0) where there is none.
  CurvePoint at(std::size_t index) const { return index < points_.size() ? points_[index] : CurvePoint(); }
  CurvePoint find(float x) const;
  // On the line through the two neighbours, which goes on beyond the ends; there, two points of one x have none, and
  // the outer one holds. 0 for an empty curve.
  float valueAt(float x) const;
  // The first point that is not before x; the number of points when all are.
  std::size_t positionOf(float x) const;

  void removeAt(std::size_t index);  // throws std::range_error when there is none
  std::size_t removeAtX(float x);    // how many there were

  void exchangeRecords(RecordExchange& x, std::string_view name);

  friend bool operator==(const OrderedCurve&, const OrderedCurve&) = default;

 private:
  // The points with this x, from and to.
  std::pair<std::size_t, std::size_t> same(float x) const;

  std::vector<CurvePoint> points_;
};
