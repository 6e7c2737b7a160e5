/*
 * Copies the lines of a finished space tree into a tree of grids, parents before children.
 * `makeGrids` builds the root, `fillGrid` descends into the local children, and then the
 * substitute is made. It has to exist before the old rules add their bleeding lines, which go from
 * the root down through the sub-grids that reach an end of it. Cells are counted last, since those
 * lines change their number.
 */
#include "gridding/GridsFromSpaces.h"

#include "grid/PRJGrid.h"
#include "gridding/GridEnvironment.h"
#include "gridding/GridRun.h"
#include "gridding/GridSpaceAdaptive.h"

namespace {

PRJKeyPointList linesOf(const GridSpace& space, bool carriesBoundaryFlags) {
  const auto list = [&](int i) { return space.axes[i].makeList(indexToAxis(i), carriesBoundaryFlags); };
  PRJKeyPointList lines(list(0), list(1), list(2));
  lines.setRules(space.run.rules);
  return lines;
}

// One counter runs through the whole recursion, so ids are unique in the tree: the first sub-grid
// gets 1, its own children come next, then its siblings. A child that is not localized is passed
// over and not descended into.
void fillGrid(PRJGrid& grid, const GridSpace& space, int& lastId) {
  grid.level = space.grid.level;
  for (const GridSpace* child : space.lineOrder) {
    if (!child->isLocalized()) continue;
    PRJGrid& subgrid = grid.addSubgrid(std::make_unique<PRJGrid>(linesOf(*child, true)));
    subgrid.gridId = ++lastId;
    if (child->creator) subgrid.setCreator(*child->creator);
    subgrid.automatic = dynamic_cast<const GridSpaceAdaptive::CreatingObject*>(child->creator) != nullptr;
    fillGrid(subgrid, *child, lastId);
  }
}

}  // namespace

std::unique_ptr<PRJGrid> makeGrids(const GridRun& run) {
  auto root = std::make_unique<PRJGrid>(run.keySpace ? linesOf(*run.root, false) : run.rootLines);
  if (run.keySpace) {
    int lastId = 0;
    fillGrid(*root, *run.root, lastId);
    root->makeSubstitute();
    if (!run.rules.row().sinceVersion6) addExtraBleedingLines(*root);
  }
  root->countCells();
  return root;
}

// --- Bleeding lines

namespace {

using Sides = std::array<std::array<bool, 2>, 3>;  // [axis][low, high]

void addExtraBleedingLines(PRJGrid& grid, PRJGrid& target, const Sides& wanted) {
  for (const auto& subgrid : grid.getSubgrids()) {
    const ZYNDoubleBox box = subgrid->getBox();
    const ZYNIntBox inTarget = target.getObjectCellRange(box, PRJGrid::FaceIndex::ofLine);
    const ZYNIntBox inGrid = grid.getObjectCellRange(box, PRJGrid::FaceIndex::ofLine);
    Sides atEnd{};
    bool passOn = false;
    for (int i = 0; i < 3; ++i) {
      const int direction = indexToAxis(i);
      atEnd[i] = {inTarget.lo[i] == 1, inTarget.hi[i] == target.getNumCells(direction)};
      passOn |= atEnd[i][0] || atEnd[i][1];
    }
    for (int i = 0; i < 3; ++i) {
      const int direction = indexToAxis(i), cells = grid.getNumCells(direction);
      // Cells count from 1: in a parent of 10 cells, a sub-grid over cells 2 to 9 leaves one cell
      // at both ends. The range is read anew for each sub-grid, so once a cell is halved, the next
      // sub-grid at the same face begins at 3 and does not halve it again.
      const bool besideEnd[] = {inGrid.lo[i] == 2, inGrid.hi[i] == cells - 1};
      for (const Side side : {Side::low, Side::high}) {
        const bool high = side == Side::high;
        if (!besideEnd[high] || !wanted[i][high]) continue;
        const auto face = static_cast<float>(high ? box.hi[i] : box.lo[i]);
        const PRJGridList& list = *grid.getGridList(direction);
        float position = (list.getPosition(high ? list.getNumPoints() - 1 : 0) + face) * 0.5f;
        PRJGridList::locateInList(position, target.getLines().getGridList(direction), face, side);
        grid.insertGridLine(direction, position);
      }
    }
    // Further down, a side is wanted only where this sub-grid itself lies at the end of the
    // target.
    if (passOn) addExtraBleedingLines(*subgrid, target, atEnd);
  }
}

}  // namespace

void addExtraBleedingLines(PRJGrid& root) {
  if (GridEnvironment::instance().isNoBleedingGridExtraLines()) return;
  addExtraBleedingLines(root, root.getSubstitute(), {{{true, true}, {true, true}, {true, true}}});
}
