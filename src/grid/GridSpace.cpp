/*
 * Builds the working regions of the grid generator and links them into a tree. A space starts from
 * a box, or from line lists whose extents give the box, and its axes cover the bounds that the
 * run's rules make of it.
 */
#include "grid/GridSpace.h"

#include "grid/GridRun.h"

GridSpace::GridSpace(GridRun& run, const ZYNDoubleBox& box, PRJTransfObj* creator, Kind kind)
    : run(run), creator(creator), kind(kind), box(box), pieces(box) {
  grid.bounds = boundsOf(box, run.rules);
  for (int i = 0; i < 3; ++i) axes[i].setExtent(grid.bounds[i][0], grid.bounds[i][1]);
}

namespace {

ZYNDoubleBox boxOf(const std::array<GridSpaceAxis, 3>& axes) {
  const auto& [x, y, z] = axes;
  return {x.getLow(), x.getHigh(), y.getLow(), y.getHigh(), z.getLow(), z.getHigh(), false, 3};
}

std::array<GridSpaceAxis, 3> axesOf(const PRJKeyPointList& lines) {
  return {GridSpaceAxis(lines.getGridList(1)), GridSpaceAxis(lines.getGridList(2)),
          GridSpaceAxis(lines.getGridList(3))};
}

}  // namespace

GridSpace::GridSpace(GridRun& run, const PRJKeyPointList& lines)
    : GridSpace(run, boxOf(axesOf(lines)), nullptr, auxiliary) {
  // The delegated constructor set extents alone; this brings in the lines themselves.
  axes = axesOf(lines);
}

void GridSpace::addChild(GridSpace& child) {
  child.enclosing = this;
  children.push_back(&child);
}

void GridSpace::attachObject(PRJTransfObj& object, GridSpace& owner) {
  owner.objects.push_back(&object);
  object.grid.space = &owner;
  object.grid.axisSpaces.fill(this);
  // The level is that of this space, not of the owner, so it has to be set before objects are
  // attached.
  object.grid.level = grid.level;
}
