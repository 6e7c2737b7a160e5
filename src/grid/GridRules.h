// What the project's gridding version changes. A run decides it once, in `GridEnvironment::decideRules`.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

#include "base/ZYNBox.h"

// The rules of a version. Each field begins as the present version has it, and `gridRuleRows` changes it for those
// versions that do otherwise.
struct GridRuleRow {
  // Version 6 changed many steps of a run, and no later version has changed these again.
  bool sinceVersion6 = true;

  // Boxes and faces
  bool readsSizes = false;     // a box ends at its lower corner plus its size; its bounds may round otherwise
  bool knowsFaceSides = true;  // a line for the low face of a space moves the low face, however thin the space is
  // How close a face of a grid space may come to a line before it joins it.
  enum class SpaceTolerance { minimumCellSize, smallest, asAsked } spaceTolerance = SpaceTolerance::asAsked;

  // Where local grids may overlap, an object belongs
  bool sharesObjects = true;  // to all grids that it reaches into, not only to the innermost one around it
  bool fillsParts = false;    // to that part of a cut grid in which it lies; what two grids share is a part

  // How overlapping grids are taken apart
  bool cutsTwice = true;          // those of objects that cannot be cut have their turn when the others are done
  bool rebuildsAfterCuts = true;  // the tree of spaces is rebuilt after the cuts
  bool rebuildsWholeTree = true;  // then all spaces find new places, not only those that were in a space that has gone
  bool refusesSameBox = false;    // then a space that has the box of another one is left out
  bool keepsUncuttablesEmpty = true;  // then a space that has the box of an object that cannot be cut is left out
  bool removesAllGrids = true;        // a local grid without a line of its own goes, also if it is no part of another

  // Where local grids get their lines
  bool goesOnAtFaces = true;     // neighbours that cover the face of a grid take the lines of what ends there
  bool coversFacesOnce = false;  // one of them has to cover the whole face alone
  bool spreadsCells = true;      // a constraint asks a part for a number of cells, not for a largest size
  bool keepsCellSizes = false;   // a line from a neighbour keeps the width of that one's smallest cell from other lines
  bool asksInsideSiblings = true;  // a grid takes lines of those that touch it, and of the grids inside these
  bool showsCycles = true;         // developers see each round in which neighbours agree on their lines

  // How neighbours agreed on their lines before version 6
  enum class Rebuild { never, beforeLines, afterLines } rebuild = Rebuild::never;  // of the tree of spaces
  bool exchangesLines = true;   // of two neighbours one takes over the lines of the other
  bool ordersChildren = false;  // the grid whose lines cost its neighbours least has its turn first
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
  bool mayOverlap = true;  // local grids that overlap are taken apart; version 1 refuses the later one

  constexpr const GridRuleRow& row() const {
    constexpr int alike = 6, latest = 888;  // 6 and all that follow have the same rules, up to the latest ones
    return gridRuleRows[static_cast<std::size_t>(version < latest ? std::clamp(version, 1, alike) - 1 : alike)];
  }
};

// Where a box begins and ends along an axis, as line lists hold it.
struct LineInterval {
  float low, high;
};
LineInterval intervalOf(const ZYNDoubleBox& box, int index, bool readsSizes);
