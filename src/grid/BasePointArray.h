// The points of a line list, in ascending order of their positions. Each keeps its address while the array grows.
// Reading past either end gives an invalid point, which stands beyond any model.
//
// The order is kept in blocks, so that a point comes in anywhere at nearly the same cost, however many there are.
#pragma once

#include <algorithm>
#include <span>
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

  int size() const { return size_; }
  bool isEmpty() const { return size_ == 0; }
  bool holds(int index) const { return index >= 0 && index < size_; }

  const PRJBasePoint& at(int index) const { return holds(index) ? (*this)[index] : invalidPoint(); }
  // Of a point that is there. Only the array itself moves and replaces points: it looks for positions in its blocks.
  PRJBasePoint& operator[](int index) { return pointAt(find(index)); }
  const PRJBasePoint& operator[](int index) const { return pointAt(find(index)); }
  float getPosition(int index) const { return entryAt(find(index)).position; }

  void append(PRJBasePoint point);
  void insertAt(PRJBasePoint point, int index);  // before that point; nothing where there is none
  void insertGridPoints(int index, int count);   // between two points; they are still to get their positions
  void replaceAt(PRJBasePoint point, int index);
  void setPosition(int index, float position);  // a key point stays
  void removeAt(int index);
  void removePoint(const PRJBasePoint& point);  // the first that is the same by position and name

  // The first index from `from` on whose position does not satisfy `below`.
  template <class Below>
  int partitionPoint(Below below, int from = 0) const {
    return isEmpty() ? from : std::max(from, indexOf(findPlace(below)));
  }

  // Where a new line would stand: above the last point that is not above the position.
  struct Place {
    int block, offset;
  };
  Place findPlace(float position) const {
    return findPlace([=](float other) { return other <= position; });
  }
  int indexOf(Place place) const { return begins_[place.block] + place.offset; }
  // The positions on either side; an end of the array is infinitely far away.
  float lowerPosition(Place place) const;
  float upperPosition(Place place) const;
  void insert(PRJBasePoint&& point, Place place) {
    const float position = point.getPosition();
    const Entry entry{position, keep(std::move(point))};
    insert(place, {&entry, 1});
  }

 private:
  static constexpr int blockSize = 512;  // at most
  struct Entry {
    float position;
    int number;  // of the point, in the order of their arrival
  };
  using Block = std::vector<Entry>;

  template <class Below>
  Place findPlace(Below below) const {
    const int block = std::max(countBelow(firsts_, below) - 1, 0);
    return {block, countBelow(blocks_[block], [&](const Entry& entry) { return below(entry.position); })};
  }
  // As std::partition_point, but by eighths: their ends are read at once, and there is no branch to guess.
  template <class T, class Below>
  static int countBelow(const std::vector<T>& values, Below below) {
    const T* first = values.data();
    int left = static_cast<int>(values.size());
    for (int part = left / 8; part > 0; part = left / 8) {
      int passed = 0;
      for (int i = 1; i < 8; ++i) passed += below(first[i * part - 1]);
      first += passed * part;
      left = passed == 7 ? left - 7 * part : part;
    }
    const auto passed = std::count_if(first, first + left, below);
    return static_cast<int>(first - values.data() + passed);
  }
  Place find(int index) const;
  const Entry& entryAt(Place place) const { return blocks_[place.block][place.offset]; }
  const PRJBasePoint& pointAt(Place place) const;
  PRJBasePoint& pointAt(Place place) { return const_cast<PRJBasePoint&>(std::as_const(*this).pointAt(place)); }
  int keep(PRJBasePoint&& point);
  void insert(Place place, std::span<const Entry> entries);
  void divide(int block);
  void moveTo(Place place, float position);

  // Parts for 2, 4, 8 points and so on, so that none ever moves. A removed point stays.
  std::vector<std::vector<PRJBasePoint>> store_;
  int kept_ = 0;
  std::vector<Block> blocks_;  // none is empty
  std::vector<int> begins_;    // the index of each block's first point,
  std::vector<float> firsts_;  // and its position
  int size_ = 0;
};
