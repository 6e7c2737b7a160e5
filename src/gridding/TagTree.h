// Which tags the cells of a box have, however many cells that are. The box is divided where tags begin or end, until
// all cells of a part have the same ones or are so few that they are drawn one by one. So what this takes grows with
// the number of tagged boxes.
//
//   TagTree tree(box);
//   tree.add({first, last, refineX});
//   tree.visit(part, [&](const TagBlock& cells) { ... });   // those of the part that have tags
//
// One thread adds the tags. The first one that reads them divides the box, also when others wait for it.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "base/ZYNBox.h"

struct TagBlock {
  std::array<int, 3> lo, hi;  // the lines around the cells
  std::uint8_t tags = 0;
  bool isLast = true;  // in its part of the tree
};

class TagTree {
 public:
  explicit TagTree(const ZYNIntBox& cells) : cells_{cells.lo, cells.hi} {}

  void add(const TagBlock& tagged);  // within the box

  // With each tagged box of a part that lies in the box, cut down to it. None overlaps another one.
  template <class Take>
  void visit(const ZYNIntBox& part, const Take& take) const {
    std::call_once(*isDivided_, [this] { divide(); });
    visit(root_, part, take);
  }

 private:
  // A cut across an axis, and what lies on its sides: 0 nothing, above it a cut, below it tagged boxes up to the last
  // one of the part, by their numbers from 1.
  struct Cut {
    int axis, line, lower, upper;
  };
  using Boxes = std::vector<const TagBlock*>;

  template <class Take>
  void visit(int node, const ZYNIntBox& part, const Take& take) const {
    if (node == 0) return;
    if (node > 0) {
      const auto& [axis, line, lower, upper] = cuts_[node - 1];
      if (part.lo[axis] < line) visit(lower, part, take);
      if (part.hi[axis] > line) visit(upper, part, take);
      return;
    }
    for (const TagBlock* next = &boxes_[-node - 1];; ++next) {
      TagBlock box = *next;
      bool isInside = true;
      for (int axis = 0; axis < 3; ++axis) {
        box.lo[axis] = std::max(box.lo[axis], part.lo[axis]);
        box.hi[axis] = std::min(box.hi[axis], part.hi[axis]);
        isInside = isInside && box.lo[axis] < box.hi[axis];
      }
      if (isInside) take(box);
      if (next->isLast) return;
    }
  }
  void divide() const;
  int divide(TagBlock cells, Boxes added) const;
  int draw(const TagBlock& cells, const Boxes& added) const;
  void addBox(const TagBlock& box) const;

  const TagBlock cells_;
  std::vector<TagBlock> added_;
  std::unique_ptr<std::once_flag> isDivided_ = std::make_unique<std::once_flag>();
  mutable int root_ = 0;
  mutable std::vector<Cut> cuts_;
  mutable std::vector<TagBlock> boxes_;
};
