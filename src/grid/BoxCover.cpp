/*
 * Splits a box into pieces that are still open and pieces that regions have covered. Both public
 * cuts run a region through `cutOut`, which moves the covered parts from `left` to `taken`, and
 * pass it to `keep` if something moved. `keep` remembers the regions and now and then rebuilds
 * `left` from the whole box, so that open space is not left in needlessly small pieces. `taken` is
 * not rebuilt and keeps its pieces as they were cut.
 */
#include "grid/BoxCover.h"

#include <algorithm>

#include "base/NearlyEqual.h"

namespace {

bool reaches(const ZYNDoubleBox& region, const ZYNDoubleBox& box) {
  for (int i = 0; i < 3; ++i) {
    const double low = std::max(region.lo[i], box.lo[i]), high = std::min(region.hi[i], box.hi[i]);
    const bool isFlat = nearlyEqual(box.lo[i], box.hi[i]);
    // A box that is flat on this axis may lie on the region's edge, a solid one must overlap by
    // more than rounding. With a region from 2 to 5, a box flat at 2 is reached, but one from 1 to
    // 2 is not, though low and high are 2 for both.
    if (isFlat ? !atLeastNearly(high, low) : low >= high || nearlyEqual(low, high)) return false;
  }
  return true;
}

bool holds(const ZYNDoubleBox& region, const ZYNDoubleBox& other) {
  for (int i = 0; i < 3; ++i) {
    if (region.lo[i] > other.lo[i] || other.hi[i] > region.hi[i]) return false;
  }
  return true;
}

// Moves what the region covers from one list to the other.
bool cutOut(const ZYNDoubleBox& region, std::vector<ZYNDoubleBox>& left, std::vector<ZYNDoubleBox>& taken) {
  const std::size_t before = taken.size();
  // `end` covers just the pieces present at the start. Remainders are pushed behind it, since they
  // lie outside the region and need no test. Erasing moves the next piece to `next`, so the index
  // stays and `end` drops.
  for (std::size_t next = 0, end = left.size(); next < end;) {
    if (!reaches(region, left[next])) {  // as nearly all of thousands
      ++next;
      continue;
    }
    // A copy, because the erasing and pushing below would invalidate a reference.
    ZYNDoubleBox box = left[next];
    left.erase(left.begin() + static_cast<std::ptrdiff_t>(next));
    --end;
    for (int i = 0; i < 3; ++i) {  // what stands out on each side; the box shrinks to what is taken
      // With a box from 0 to 10 and a region from 3 to 6, the parts 0 to 3 and 6 to 10 go back to
      // `left`, and the box goes on to the next axis as 3 to 6. Cutting the shrunken box keeps the
      // remainders from overlapping.
      if (!atLeastNearly(box.lo[i], region.lo[i])) {
        left.push_back(box);
        left.back().hi[i] = box.lo[i] = region.lo[i];
      }
      if (!atLeastNearly(region.hi[i], box.hi[i])) {
        left.push_back(box);
        left.back().lo[i] = box.hi[i] = region.hi[i];
      }
    }
    taken.push_back(box);
  }
  return taken.size() > before;
}

}  // namespace

bool BoxCover::take(const ZYNDoubleBox& region) {
  if (!cutOut(region, left, taken)) return false;
  keep(region);
  return true;
}

// Around regions that lie in each other the box would fall into ever more pieces.
void BoxCover::keep(ZYNDoubleBox region) {
  // Clipped to the box, a region is compared by what it covers here, not by how far it reaches
  // beyond.
  for (int i = 0; i < 3; ++i) {
    region.lo[i] = std::max(region.lo[i], box.lo[i]);
    region.hi[i] = std::min(region.hi[i], box.hi[i]);
  }
  needless_ += std::erase_if(regions_, [&](const ZYNDoubleBox& other) { return holds(region, other); });
  regions_.push_back(region);
  // With four regions kept, the fourth one dropped starts a rebuild, so its cost is spread over
  // many calls. `again` is thrown away because `taken` already holds those parts.
  if (needless_ < regions_.size()) return;
  needless_ = 0;
  left = {box};
  std::vector<ZYNDoubleBox> again;
  for (const ZYNDoubleBox& other : regions_) cutOut(other, left, again);
}

bool BoxCover::cutThroughFace(const ZYNDoubleBox& region, int axis, Side side) {
  const int i = axisToIndex(axis);
  if (i < 0) return false;
  const double face = side == Side::high ? box.hi[i] : box.lo[i];
  for (ZYNDoubleBox& piece : left) piece.flattenAt(axis, face);
  const auto before = static_cast<std::ptrdiff_t>(taken.size());
  const bool cut = cutOut(region, left, taken);
  const auto thicken = [&](ZYNDoubleBox& piece) {
    piece.lo[i] = box.lo[i];
    piece.hi[i] = box.hi[i];
    piece.planar = box.planar;
  };
  std::ranges::for_each(left, thicken);
  // Counted from an index, since `cutOut` may have reallocated the list.
  std::for_each(taken.begin() + before, taken.end(), thicken);
  if (cut) {
    ZYNDoubleBox through = region;
    thicken(through);
    // This comes last, as it may replace `left` by pieces cut from the solid box.
    keep(through);
  }
  return cut;
}

void BoxCover::collectMarkedPieces(std::vector<ZYNDoubleBox>& pieces) const {
  pieces.insert(pieces.end(), taken.begin(), taken.end());
}
