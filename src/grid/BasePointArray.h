// The points of a line list, in its order. Each keeps its address while the array grows. Reading past either end gives
// an invalid point, which stands beyond any model.
#pragma once

#include <deque>
#include <utility>
#include <vector>

#include "grid/PRJBasePoint.h"

class BasePointArray {
 public:
  static const PRJBasePoint& invalidPoint();

  BasePointArray() = default;
  BasePointArray(const BasePointArray& other);
  BasePointArray(BasePointArray&& other) noexcept { *this = std::move(other); }
  BasePointArray& operator=(BasePointArray&& other) noexcept;
  BasePointArray& operator=(const BasePointArray& other) { return *this = BasePointArray(other); }

  int size() const { return static_cast<int>(points_.size()); }
  bool isEmpty() const { return points_.empty(); }
  bool holds(int index) const { return index >= 0 && index < size(); }

  const PRJBasePoint& at(int index) const { return holds(index) ? *points_[index] : invalidPoint(); }
  PRJBasePoint& operator[](int index) { return *points_[index]; }  // of a point that is there
  const PRJBasePoint& operator[](int index) const { return *points_[index]; }

  void append(PRJBasePoint point);
  void insertAt(PRJBasePoint point, int index);  // before that point; nothing where there is none
  void removeAt(int index);
  void removePoint(const PRJBasePoint& point);  // the first that is the same by position and name

  // The first index from `from` on whose position does not satisfy `below`; the positions must ascend.
  template <class Below>
  int partitionPoint(Below below, int from = 0) const;

 private:
  PRJBasePoint* keep(PRJBasePoint&& point) { return &store_.emplace_back(std::move(point)); }

  std::deque<PRJBasePoint> store_;  // in the order of their arrival; a removed point stays until the array goes
  std::vector<PRJBasePoint*> points_;
};

template <class Below>
int BasePointArray::partitionPoint(Below below, int from) const {
  int end = size();
  while (from < end) {
    const int middle = from + (end - from) / 2;
    if (below(points_[middle]->getPosition())) {
      from = middle + 1;
    } else {
      end = middle;
    }
  }
  return from;
}
