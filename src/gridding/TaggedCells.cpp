/*
 * Turns positions into cell indices of a grid layer and keeps tags for the cells that lie in
 * members. The constructor widens each member to whole cells, which then serve the index and the
 * member's tree alike. Tagging and reading both start from membersIn, which cuts a box down to the
 * members it meets. addTags changes trees and ranges without a lock, so it has to be done before
 * other threads read; then taggedRegionsIn gives the regions that signatureOf counts.
 */
#include "gridding/TaggedCells.h"

#include <algorithm>
#include <utility>

#include "base/NearlyEqual.h"

namespace {

ZYNDoubleBox boxOf(const ZYNIntBox& cells) {
  ZYNDoubleBox box;
  std::ranges::copy(cells.lo, box.lo.begin());
  std::ranges::copy(cells.hi, box.hi.begin());
  return box;
}

}  // namespace

TaggedCells::TaggedCells(std::array<std::vector<double>, 3> lines, const std::vector<ZYNDoubleBox>& members)
    : lines_(std::move(lines)) {
  std::vector<ZYNDoubleBox> boxes;
  for (const ZYNDoubleBox& box : members) {
    const ZYNIntBox cells = cellsOf(box);
    members_.push_back({cells, {}, TagTree(cells)});
    // In the order of members_, so that the numbers the index finds can be used there.
    boxes.push_back(boxOf(cells));
  }
  index_ = BoxIndex(boxes);
}

namespace {

struct Bracket {
  int below, above;  // the same line where the search starts at the last one
};

// The neighbouring lines around a position, from the line `first` on. A line at the position is `below`, unless it is
// the last one.
Bracket bracket(const std::vector<double>& lines, int first, double position) {
  const int last = static_cast<int>(lines.size()) - 1;
  const auto next = lines.begin() + std::min(first + 1, last);
  const auto above = std::partition_point(
      next, lines.begin() + last, [position](double line) { return line <= position || nearlyEqual(line, position); });
  const int index = static_cast<int>(above - lines.begin());
  return {std::max(index - 1, first), index};
}

}  // namespace

int TaggedCells::lineAt(int axis, double position) const {
  const std::vector<double>& lines = lines_[axis];
  if (lines.empty()) return -1;
  const auto [below, above] = bracket(lines, 0, position);
  for (const int line : {below, above}) {
    if (nearlyEqual(lines[line], position)) return line;
  }
  return -1;
}

ZYNIntBox TaggedCells::cellsOf(const ZYNDoubleBox& box) const {
  std::array<int, 3> lo{}, hi{};
  for (int axis = 0; axis < 3; ++axis) {
    const std::vector<double>& lines = lines_[axis];
    if (lines.size() < 2) continue;
    const Bracket low = bracket(lines, 0, box.lo[axis]);
    lo[axis] = nearlyEqual(lines[low.above], box.lo[axis]) ? low.above : low.below;
    const Bracket high = bracket(lines, lo[axis], box.hi[axis]);
    hi[axis] = nearlyEqual(lines[high.below], box.hi[axis]) ? high.below : high.above;
  }
  return {lo[0], hi[0], lo[1], hi[1], lo[2], hi[2], 0, 3};
}

std::vector<TaggedCells::Region> TaggedCells::membersIn(const ZYNIntBox& box) const {
  std::vector<Region> regions;
  for (const std::size_t member : index_.findMeeting(boxOf(box))) {
    Region region{member, members_[member].cells};
    if (box.clipInto(region.cells)) regions.push_back(std::move(region));
  }
  return regions;
}

void TaggedCells::addTags(const ZYNIntBox& cells, std::uint8_t tags) {
  if (tags == 0) return;
  for (const auto& [index, window] : membersIn(cells)) {
    Member& member = members_[index];
    member.tagged = member.tagged.valid ? member.tagged.unite(window) : window;
    // The window is cut to the member and so lies within the box of its tree, as add requires.
    member.tags.add({window.lo, window.hi, tags});
  }
}

std::vector<TaggedCells::Region> TaggedCells::taggedRegionsIn(const ZYNIntBox& box) const {
  std::vector<Region> regions = membersIn(box);
  std::erase_if(regions, [this](Region& region) {
    const Member& member = members_[region.member];
    return !member.tagged.valid || !member.tagged.clipInto(region.cells);
  });
  return regions;
}

// Each tagged box changes the counts where it begins and ends, and the sums of these changes are the counts.
GridSignatures TaggedCells::signatureOf(const ZYNIntBox& box, std::span<const Region> regions) const {
  const auto extents = box.getExtents();
  GridSignatures slabs;
  // The extra slab takes the change of tagged boxes that end at the upper bound; pop_back drops it
  // again.
  for (int axis = 0; axis < 3; ++axis) slabs[axis].resize(extents[axis] + 1);
  const auto add = [&](const TagBlock& tagged) {
    std::uint64_t cells = 1;
    for (int axis = 0; axis < 3; ++axis) cells *= tagged.hi[axis] - tagged.lo[axis];
    for (int axis = 0; axis < 3; ++axis) {
      const SlabCount each(tagged.tags, cells / (tagged.hi[axis] - tagged.lo[axis]));
      // With box.lo at 0 and four slabs, a tagged box from 1 to 3 with 10 cells a slab puts +10 at
      // 1 and -10 at 3, which sums to 0, 10, 10, 0. The counts are unsigned, but what wraps below
      // zero comes right in the sum.
      slabs[axis][tagged.lo[axis] - box.lo[axis]] += each;
      slabs[axis][tagged.hi[axis] - box.lo[axis]] -= each;
    }
  };
  for (const auto& [member, cells] : regions) members_[member].tags.visit(cells, add);
  for (auto& counts : slabs) {
    for (std::size_t slab = 1; slab < counts.size(); ++slab) counts[slab] += counts[slab - 1];
    counts.pop_back();
  }
  return slabs;
}
