/*
 * Divides a block of cells into boxes of uniform tags, held as a binary tree of cuts. add only
 * collects tagged blocks; divide then rebuilds cuts_ and boxes_ from all of them, splitting at
 * faces of the blocks until no block changes the tags of part of a box.
 */
#include "grid/TagTree.h"

#include <optional>

#include "grid/GridBuildError.h"

void TagTree::add(const TagBlock& tagged) {
  // A std::once_flag cannot be set back, so a tree that has been built gets a new one.
  if (root_ != 0) isDivided_ = std::make_unique<std::once_flag>();
  added_.push_back(tagged);
}

void TagTree::divide() const {
  cuts_.clear();
  boxes_.clear();
  Boxes all;
  all.reserve(added_.size());
  for (const TagBlock& box : added_) all.push_back(&box);
  root_ = divide(cells_, std::move(all));
}

namespace {

bool covers(const TagBlock& box, const TagBlock& other) {
  for (int axis = 0; axis < 3; ++axis) {
    if (box.lo[axis] > other.lo[axis] || box.hi[axis] < other.hi[axis]) return false;
  }
  return true;
}

struct Place {
  int axis, line;
};

// The middle one of the faces across the axis that cuts the fewest boxes. Of many boxes some are looked at.
Place choosePlace(const TagBlock& cells, const std::vector<const TagBlock*>& boxes) {
  constexpr std::size_t enough = 256;
  // With 1000 boxes the step is 3, so 334 are looked at.
  const std::size_t step = std::max<std::size_t>(boxes.size() / enough, 1);
  std::optional<Place> best;
  std::size_t fewest = 0;
  for (int axis = 0; axis < 3; ++axis) {
    std::vector<int> faces;
    for (std::size_t i = 0; i < boxes.size(); i += step) {
      for (const int face : {boxes[i]->lo[axis], boxes[i]->hi[axis]}) {
        if (cells.lo[axis] < face && face < cells.hi[axis]) faces.push_back(face);
      }
    }
    if (faces.empty()) continue;
    const auto middle = faces.begin() + static_cast<std::ptrdiff_t>(faces.size() / 2);
    std::ranges::nth_element(faces, middle);
    std::size_t lower = 0, upper = 0;
    for (std::size_t i = 0; i < boxes.size(); i += step) {
      lower += boxes[i]->lo[axis] < *middle;
      upper += boxes[i]->hi[axis] > *middle;
    }
    // A box across the line counts on both sides, so the larger count favours even halves as well
    // as few cuts.
    const std::size_t most = std::max(lower, upper);
    if (!best || most < fewest) best = {axis, *middle}, fewest = most;
  }
  return *best;
}

}  // namespace

// Answers 0 for untagged cells, -n for the nth box and n for the nth cut.
int TagTree::divide(TagBlock cells, Boxes added) const {
  for (const TagBlock* const box : added) {
    if (covers(*box, cells)) cells.tags |= box->tags;
  }
  // Boxes that bring no new tag go, among them those that cover the cells, whose tags were just
  // taken over.
  std::erase_if(added, [&](const TagBlock* box) { return (box->tags & ~cells.tags) == 0; });
  if (added.empty()) {
    if (cells.tags == 0) return 0;
    constexpr std::size_t most = 20'000'000;
    if (boxes_.size() == most) throw GridBuildError("too many objects overlap each other");
    boxes_.push_back(cells);
    return -static_cast<int>(boxes_.size());
  }
  const auto [axis, line] = choosePlace(cells, added);
  Boxes upper;
  // A box across the line goes to both parts, so the upper ones are copied before the lower list
  // is thinned out.
  std::ranges::copy_if(added, std::back_inserter(upper), [=](const TagBlock* box) { return box->hi[axis] > line; });
  std::erase_if(added, [=](const TagBlock* box) { return box->lo[axis] >= line; });
  TagBlock below = cells, above = cells;
  below.hi[axis] = above.lo[axis] = line;
  // An index, because the recursion appends to cuts_ and can move its elements.
  const std::size_t cut = cuts_.size();
  cuts_.push_back({axis, line, 0, 0});
  const int lowerPart = divide(below, std::move(added)), upperPart = divide(above, std::move(upper));
  cuts_[cut].lower = lowerPart;
  cuts_[cut].upper = upperPart;
  return static_cast<int>(cut) + 1;
}
