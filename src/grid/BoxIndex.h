// Finds which of many boxes meet another one without looking at all of them. Boxes are numbered in the order in which
// they come. Searching changes nothing, so tasks may search at once.
#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "base/ZYNBox.h"

class BoxIndex {
 public:
  BoxIndex();
  explicit BoxIndex(std::span<const ZYNDoubleBox> boxes);  // quicker than one by one
  BoxIndex(BoxIndex&&) noexcept;
  BoxIndex& operator=(BoxIndex&&) noexcept;
  ~BoxIndex();

  std::size_t size() const;
  void add(const ZYNDoubleBox& box);

  // The numbers, in ascending order, of all boxes that overlap the given one or nearly touch it.
  std::vector<std::size_t> findMeeting(const ZYNDoubleBox& box) const;

 private:
  struct Tree;
  std::unique_ptr<Tree> tree_;
};
