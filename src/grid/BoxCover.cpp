#include "grid/BoxCover.h"

#include <algorithm>

#include "base/NearlyEqual.h"

namespace {

bool reaches(const ZYNDoubleBox& region, const ZYNDoubleBox& box) {
  for (int i = 0; i < 3; ++i) {
    const double low = std::max(region.lo[i], box.lo[i]), high = std::min(region.hi[i], box.hi[i]);
    const bool isFlat = nearlyEqual(box.lo[i], box.hi[i]);
    if (isFlat ? !atLeastNearly(high, low) : low >= high || nearlyEqual(low, high)) return false;
  }
  return true;
}

}  // namespace

bool BoxCover::take(const ZYNDoubleBox& region) {
  std::vector<ZYNDoubleBox> rest;
  bool taken = false;
  for (ZYNDoubleBox& box : left) {
    if (!reaches(region, box)) {
      rest.push_back(box);
      continue;
    }
    taken = true;
    for (int i = 0; i < 3; ++i) {  // what stands out on each side; the box shrinks to what is taken
      if (!atLeastNearly(box.lo[i], region.lo[i])) {
        rest.push_back(box);
        rest.back().hi[i] = box.lo[i] = region.lo[i];
      }
      if (!atLeastNearly(region.hi[i], box.hi[i])) {
        rest.push_back(box);
        rest.back().lo[i] = box.hi[i] = region.hi[i];
      }
    }
  }
  if (taken) left = std::move(rest);
  return taken;
}
