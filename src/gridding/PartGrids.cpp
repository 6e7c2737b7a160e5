/*
 * Lays the lines of spaces that are parts of others. For one axis, a request for cells becomes a
 * largest size or a share of a number, and the axis takes fitting lines from the key space of the
 * run. For a whole tree, localized intersections get the lines of the space around them, then
 * those of localized spaces that touch them. Where refining or generating throws, the space is
 * marked and the work goes on.
 */
#include "gridding/PartGrids.h"

#include <algorithm>

#include "grid/PRJKeyPointList.h"
#include "gridding/GridRun.h"
#include "gridding/SpaceLines.h"
#include "gridding/SpaceWalks.h"
#include "model/GridBuildError.h"

void distributeAxisOfPart(GridSpace& part, const ZYNDoubleBox& region, int index, const GridSpace::Cells& cells,
                          float minimumGap, const ZYNDoubleBox* whole) {
  const GridRuleRow& rules = part.run.rules.row();
  ZYNDoubleBox shared;
  const ZYNDoubleBox& box = part.box.intersectSolid(shared, region) && shared.valid ? shared : region;
  const auto extentOf = [=](const ZYNDoubleBox& of) { return static_cast<float>(of.size()[index]); };

  std::optional<float> size = cells.maximumSize;
  int number = 0;
  if (!size) {
    if (!cells.minimumNumber) return;
    number = static_cast<int>(std::min(*cells.minimumNumber, PRJKeyPointList::mostCells));
    // At least one cell remains however small the part is, which also keeps zero out of the
    // division below.
    number = std::max(scaleCellCount(number, extentOf(box), extentOf(whole ? *whole : region)), 1);
    if (!rules.spreadsCells) size = extentOf(box) / static_cast<float>(number);
  }

  const GridSpaceAxis& candidates = part.run.keySpace->axes[index];
  GridSpaceAxis inside(part.findEnds(box, index, minimumGap));
  inside.mergePoints(part.axes[index]);
  // Cells narrower than the gap come on top, so that they do not use up the share of the part.
  if (rules.sinceVersion6) number += inside.countCellsBelow(minimumGap);
  GridSpaceAxis& axis = rules.spreadsCells ? inside : part.axes[index];
  try {
    if (size) {
      axis.refineToMaximumSize(candidates, *size, minimumGap);
    } else {
      axis.applyMinimumNumber(candidates, number, minimumGap, rules.sinceVersion6);
    }
  } catch (const GridBuildError&) {
    part.boundaryMismatch = true;
  }
  // Also reached after a failure, so the part gets whatever lines `inside` holds by then.
  if (rules.spreadsCells) part.axes[index].mergePoints(inside);
}

namespace {

void takeLinesOfAbutting(GridSpace& part, GridSpace& space) {
  for (GridSpace* child : space.findChildrenMeeting(part.getWorkingBox())) {
    // A child that is skipped is not descended into either, so its own children give no lines
    // here.
    if (!child->isLocalized() || !classifySpaces(part, *child).touches()) continue;
    part.mergeAxesAndCheckBounds(*child, true);
    part.addNetKeyPoints(*child);
    takeLinesOfAbutting(part, *child);
  }
}

}  // namespace

void buildIntersectionGrids(GridSpace& root) {
  for (GridSpace& space : preorder(root)) {
    if (space.part != GridSpace::intersection || !space.isLocalized() || !space.enclosing) continue;
    try {
      generateLines(space, *space.enclosing, Siblings::joined);
    } catch (const GridBuildError&) {
      space.boundaryMismatch = true;  // the tree that is built next may have a better place for it
    }
    for (GridSpace* shared : space.intersected) takeLinesOfAbutting(space, *shared);
  }
}
