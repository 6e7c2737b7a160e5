/*
 * Turns overlapping tagged boxes into a tree of cuts whose leaves are boxes that no longer
 * overlap, each with the tags of all that cover it. `add` only collects; `divide` splits the cells
 * until a block is uniform or small enough to be drawn cell by cell. One number refers to a part
 * of the tree: 0 is empty, `n` above 0 is cut `n - 1`, and `-n` is the leaf that starts at box `n
 * - 1`.
 */
#include "gridding/TagTree.h"

#include <optional>

#include "model/GridBuildError.h"

void TagTree::add(const TagBlock& tagged) {
  if (root_ != 0) isDivided_ = std::make_unique<std::once_flag>();
  added_.push_back(tagged);
}

void TagTree::divide() const {
  cuts_.clear();
  boxes_.clear();
  Boxes all;
  all.reserve(added_.size());
  // These pointers lead into `added_`, which must not change until the division is done.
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

std::int64_t countCells(const TagBlock& box) {
  std::int64_t cells = 1;
  for (int axis = 0; axis < 3; ++axis) cells *= box.hi[axis] - box.lo[axis];
  return cells;
}

struct Division {
  int axis, line;
};

// The middle one of the faces across the axis that cuts the fewest boxes. Of many boxes some are looked at.
Division choosePlace(const TagBlock& cells, const std::vector<const TagBlock*>& boxes) {
  constexpr std::size_t enough = 256;
  // With 1000 boxes the step is 3 and 334 of them are looked at; below 512 it is 1 and none is
  // left out.
  const std::size_t step = std::max<std::size_t>(boxes.size() / enough, 1);
  std::optional<Division> best;
  std::size_t fewest = 0;
  for (int axis = 0; axis < 3; ++axis) {
    std::vector<int> faces;
    for (std::size_t i = 0; i < boxes.size(); i += step) {
      for (const int face : {boxes[i]->lo[axis], boxes[i]->hi[axis]}) {
        // Only faces strictly inside count, so both parts are smaller than the whole and the
        // division comes to an end.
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
    // A box across the line counts on both sides. With 4 boxes below, 3 above and 3 across, the
    // counts are 7 and 6, and 7 is compared. The smallest such number wins, and the earlier axis
    // on a tie.
    const std::size_t most = std::max(lower, upper);
    if (!best || most < fewest) best = {axis, *middle}, fewest = most;
  }
  // There is a place because `divide` has dropped the boxes that cover all cells; one that meets
  // the cells without covering them has a face inside.
  return *best;
}

// A few cells with a byte of tags each, x fastest.
class Drawing {
 public:
  static constexpr std::int64_t mostCells = 4096;

  // The block must have no more than `mostCells` cells, which `divide` checks before it calls
  // `draw`. Only the part of `tags_` that the block needs is filled.
  explicit Drawing(const TagBlock& cells) : cells_(cells) {
    for (int axis = 0; axis < 3; ++axis) size_[axis] = cells.hi[axis] - cells.lo[axis];
    std::fill_n(tags_.begin(), countCells(cells), cells.tags);
  }

  void add(const TagBlock& box) {
    std::array<int, 3> lo, hi;
    for (int axis = 0; axis < 3; ++axis) {
      // Clips the box to the block and counts from its corner: with a block from 10 on, a box from
      // 7 on starts at 0.
      lo[axis] = std::max(box.lo[axis] - cells_.lo[axis], 0);
      hi[axis] = std::min(box.hi[axis] - cells_.lo[axis], size_[axis]);
    }
    for (int z = lo[2]; z < hi[2]; ++z) {
      for (int y = lo[1]; y < hi[1]; ++y) {
        for (int x = lo[0]; x < hi[0]; ++x) at(x, y, z) |= box.tags;
      }
    }
  }

  // With boxes of cells that have the same tags, as large as they are from their lowest cell on. Wipes the cells out.
  template <class Take>
  void takeBoxes(const Take& take) {
    for (int z = 0; z < size_[2]; ++z) {
      for (int y = 0; y < size_[1]; ++y) {
        for (int x = 0; x < size_[0]; ++x) {
          if (at(x, y, z) != 0) take(takeBox(x, y, z));
        }
      }
    }
  }

 private:
  std::uint8_t& at(int x, int y, int z) { return tags_[(z * size_[1] + y) * size_[0] + x]; }

  // Grows along x first, then by whole rows, then by whole planes. If a row of three equal cells
  // is followed by a row of two, the boxes are 3 x 1 and 2 x 1. Wiping the cells keeps the scan
  // from taking them twice.
  TagBlock takeBox(int x, int y, int z) {
    const std::uint8_t tags = at(x, y, z);
    const auto isRow = [&](int end, int row, int plane) {
      return std::all_of(&at(x, row, plane), &at(x, row, plane) + (end - x), [=](auto own) { return own == tags; });
    };
    int endX = x + 1, endY = y + 1, endZ = z + 1;
    while (endX < size_[0] && at(endX, y, z) == tags) ++endX;
    while (endY < size_[1] && isRow(endX, endY, z)) ++endY;
    const auto isPlane = [&](int plane) {
      for (int row = y; row < endY; ++row) {
        if (!isRow(endX, row, plane)) return false;
      }
      return true;
    };
    while (endZ < size_[2] && isPlane(endZ)) ++endZ;
    for (int plane = z; plane < endZ; ++plane) {
      for (int row = y; row < endY; ++row) std::fill_n(&at(x, row, plane), endX - x, 0);
    }
    const auto& lo = cells_.lo;
    return {{lo[0] + x, lo[1] + y, lo[2] + z}, {lo[0] + endX, lo[1] + endY, lo[2] + endZ}, tags};
  }

  const TagBlock& cells_;
  std::array<int, 3> size_;
  std::array<std::uint8_t, mostCells> tags_;
};

}  // namespace

void TagTree::addBox(const TagBlock& box) const {
  constexpr std::size_t most = 8'000'000;  // with less than a gigabyte of memory
  if (boxes_.size() == most) throw GridBuildError("too many objects overlap each other");
  boxes_.push_back(box);
}

int TagTree::draw(const TagBlock& cells, const Boxes& added) const {
  Drawing drawing(cells);
  for (const TagBlock* const box : added) drawing.add(*box);
  const std::size_t first = boxes_.size();
  drawing.takeBoxes([this](TagBlock box) { box.isLast = false, addBox(box); });
  if (boxes_.size() == first) return 0;
  boxes_.back().isLast = true;
  // The leaf begins at `first` and runs to the box with `isLast`. The extra 1 keeps box 0 apart
  // from the empty answer: it becomes -1, and box 5 becomes -6.
  return -static_cast<int>(first) - 1;
}

int TagTree::divide(TagBlock cells, Boxes added) const {
  if (countCells(cells) <= Drawing::mostCells) return draw(cells, added);
  for (const TagBlock* const box : added) {
    if (covers(*box, cells)) cells.tags |= box->tags;
  }
  // Drops the boxes just merged into the block and any others that bring no new tag. If the block
  // has tags 3, a box with 2 goes and one with 4 stays.
  std::erase_if(added, [&](const TagBlock* box) { return (box->tags & ~cells.tags) == 0; });
  if (added.empty()) {
    if (cells.tags == 0) return 0;
    addBox(cells);
    return -static_cast<int>(boxes_.size());
  }
  const auto [axis, line] = choosePlace(cells, added);
  Boxes upper;
  // Copied before `added` is reduced to the lower part. With the line at 8, a box 5..8 goes below,
  // 8..12 above, and 6..10 into both.
  std::ranges::copy_if(added, std::back_inserter(upper), [=](const TagBlock* box) { return box->hi[axis] > line; });
  std::erase_if(added, [=](const TagBlock* box) { return box->lo[axis] >= line; });
  TagBlock below = cells, above = cells;
  below.hi[axis] = above.lo[axis] = line;
  // An index rather than a reference, because the calls below append to `cuts_` and may move its
  // contents. The two parts are filled in afterwards for the same reason.
  const std::size_t cut = cuts_.size();
  cuts_.push_back({axis, line, 0, 0});
  const int lowerPart = divide(below, std::move(added)), upperPart = divide(above, std::move(upper));
  cuts_[cut].lower = lowerPart;
  cuts_[cut].upper = upperPart;
  return static_cast<int>(cut) + 1;
}
