// What the project's gridding version changes. A run decides it once, in
// `GridEnvironment::decideRules`.
#pragma once

#include <iterator>

#include "base/ZYNBox.h"

struct GridRules {
  int version = 6;         // 1 to 888
  bool mayOverlap = true;  // local grids, which are then taken apart; version 1 refuses them

  // How close a face of a grid space may come to a line before it joins it.
  enum class SpaceTolerance { minimumCellSize, smallest, asAsked };

  struct Row {
    int lastVersion;
    bool readsSizes;  // a box is its lower corner and its size, not its bounds
    SpaceTolerance spaceTolerance;
    bool withinHolder;  // a space's faces are kept within the space that holds it
    // Where local grids may overlap:
    bool nestsObjects;           // they belong to all grids that they reach into
    bool placesObjects;          // and before that to the smallest space around them
    bool removesAllGrids;        // that add no line, not only parts of others
    bool rebuildsWholeTree;      // not only what was in spaces that have gone
    bool refusesSameBox;         // when it is rebuilt
    bool keepsUncuttablesEmpty;  // of a space with the same box
  };
  static constexpr Row rows[] = {
      {1, true, SpaceTolerance::minimumCellSize, true, false, false, false, true, true, false},
      {3, true, SpaceTolerance::smallest, true, false, false, false, true, true, false},
      {4, true, SpaceTolerance::smallest, true, false, false, false, false, false, false},
      {5, false, SpaceTolerance::smallest, true, true, false, true, false, false, true},
      {888, false, SpaceTolerance::asAsked, false, true, true, true, true, false, true},
  };
  constexpr const Row& row() const {
    const Row* row = rows;
    while (row->lastVersion < version && row + 1 < std::end(rows)) ++row;
    return *row;
  }
};

// Where a box begins and ends along an axis, as line lists hold it.
struct LineInterval {
  float low, high;
};
inline LineInterval intervalOf(const ZYNDoubleBox& box, int index, bool readsSizes) {
  const double high = readsSizes ? box.lo[index] + box.size()[index] : box.hi[index];
  return {static_cast<float>(box.lo[index]), static_cast<float>(high)};
}
