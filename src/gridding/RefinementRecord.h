// How finely one object, or one local grid of the user, wants the grid around it. Level 0 are the cells of the system
// grid; each further level divides them once more. The tagging makes and owns the records, which never change; whoever
// uses them holds pointers.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "base/ZYNBox.h"
#include "gridding/TaggedCells.h"

class PRJTransfObj;

struct RefinementRecord {
  PRJTransfObj* key = nullptr;  // an object, or the space of a user's grid
  ZYNDoubleBox box;
  std::array<int, 3> levels{};
  std::array<double, 3> cellSizes{};  // metres; 0 along an axis in which it is flat
  bool staysWhole = false;            // no box of the clustering ends inside it
  std::size_t number = 0;             // in the order in which the tagging made those of its kind

  int highestLevel() const { return *std::ranges::max_element(levels); }
  // What the cells around it ask for where they are of this level.
  std::uint8_t tagsAt(int level) const {
    std::uint8_t tags = staysWhole ? keepUncut : 0;
    for (int i = 0; i < 3; ++i) {
      if (level < levels[i]) tags |= tagBitOfAxis(i);
    }
    return tags;
  }
};

// In the order of their numbers, each once.
using RefinementRecords = std::vector<const RefinementRecord*>;
inline void settleRecords(RefinementRecords& records) {
  std::ranges::sort(records, {}, &RefinementRecord::number);
  const auto repeated = std::ranges::unique(records);
  records.erase(repeated.begin(), repeated.end());
}
