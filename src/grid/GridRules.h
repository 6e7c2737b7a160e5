// What the project's gridding version changes. A run decides it once, in `GridEnvironment::decideRules`.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

#include "base/ZYNBox.h"

// The rules of a version. The fields begin as the present version has them; what holds for some versions alone is a
// field here, which `gridRuleRows` sets for them.
struct GridRuleRow {
  // What version 6 has changed in many steps of a run, and no later version has changed again.
  bool sinceVersion6 = true;

  // Boxes and faces
  bool readsSizes = false;     // a box is its lower corner and its size, not its bounds
  bool knowsFaceSides = true;  // a line at the face of a space moves that face, however thin the space is
  // How close a face of a grid space may come to a line before it joins it.
  enum class SpaceTolerance { minimumCellSize, smallest, asAsked } spaceTolerance = SpaceTolerance::asAsked;

  // Where local grids may overlap: objects
  bool sharesObjects = true;  // they belong to all grids that they reach into
  bool fillsParts = false;  // they belong to the part of a cut space in which they lie; what two spaces share is a part
  // overlaps
  bool cutsTwice = true;              // what cannot be cut has its turn when the others are done
  bool rebuildsAfterCuts = true;      // the tree of spaces
  bool removesAllGrids = true;        // that add no line, not only parts of others
  bool rebuildsWholeTree = true;      // not only what was in spaces that have gone
  bool refusesSameBox = false;        // when it is rebuilt
  bool keepsUncuttablesEmpty = true;  // of a space with the same box
  // lines
  bool goesOnAtFaces = true;       // lines that end at a local grid go on in those around it
  bool coversFacesOnce = false;    // by one neighbour alone, whatever lies in it
  bool spreadsCells = true;        // constraints of parts ask for a number of cells, not for their size
  bool keepsCellSizes = false;     // lines of neighbours keep the distance of their smallest cells
  bool asksInsideSiblings = true;  // for the lines of grids that touch
  // and how neighbours agree on them before version 6
  enum class Rebuild { never, beforeLines, afterLines } rebuild = Rebuild::never;  // of the tree of spaces
  bool exchangesLines = true;                                                      // between neighbours
  bool ordersChildren = false;
  bool showsCycles = true;  // to developers
};

// Back through the versions: each says where it differs from the next one.
inline constexpr std::array gridRuleRows = [] {
  using enum GridRuleRow::SpaceTolerance;
  using enum GridRuleRow::Rebuild;
  const GridRuleRow latest{};

  GridRuleRow sixth = latest;
  sixth.cutsTwice = false;

  GridRuleRow fifth = sixth;
  fifth.spaceTolerance = smallest;
  fifth.sinceVersion6 = fifth.rebuildsWholeTree = false;
  fifth.coversFacesOnce = true;
  fifth.ordersChildren = true;

  GridRuleRow fourth = fifth;
  fourth.readsSizes = true;
  fourth.knowsFaceSides = fourth.sharesObjects = fourth.rebuildsAfterCuts = false;
  fourth.removesAllGrids = fourth.keepsUncuttablesEmpty = false;
  fourth.goesOnAtFaces = fourth.coversFacesOnce = fourth.spreadsCells = false;
  fourth.rebuild = beforeLines;
  fourth.ordersChildren = fourth.showsCycles = false;

  GridRuleRow third = fourth;
  third.fillsParts = third.rebuildsWholeTree = third.refusesSameBox = true;
  third.rebuild = afterLines;

  GridRuleRow second = third;
  second.asksInsideSiblings = second.exchangesLines = false;
  second.ordersChildren = true;

  GridRuleRow first = second;
  first.spaceTolerance = minimumCellSize;
  first.asksInsideSiblings = first.keepsCellSizes = true;

  return std::array{first, second, third, fourth, fifth, sixth, latest};
}();

struct GridRules {
  int version = 6;         // 1 to 888
  bool mayOverlap = true;  // local grids, which are then taken apart; version 1 refuses them

  constexpr const GridRuleRow& row() const {
    constexpr int alike = 6, latest = 888;  // 6 and all that follow have the same rules, up to the latest ones
    return gridRuleRows[static_cast<std::size_t>(version < latest ? std::clamp(version, 1, alike) - 1 : alike)];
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
