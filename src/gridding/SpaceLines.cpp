/*
 * Lays the grid lines of every space, working from the domain inward. `startSpaceLines` freezes
 * the root's lines as the candidates in `run.keySpace`, so it must run before anything that
 * chooses a line. `generateKeyPoints` and `generateLines` then go down the tree along `lineOrder`:
 * a space begins with the lines of the one around it, adds what its children, objects and touching
 * siblings need, and is finished before the spaces in it start. `orderChildren` can change that
 * order by cost, and `addTransitionPoints` softens the step from a fine grid to the coarser one
 * around it.
 */
#include "gridding/SpaceLines.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "data/TypeCode.h"
#include "gridding/GridEnvironment.h"
#include "gridding/GridRun.h"
#include "gridding/GridSmoothing.h"
#include "gridding/KeyLines.h"
#include "gridding/LineAgreement.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceHalos.h"
#include "gridding/SpaceWalks.h"
#include "model/GridBuildError.h"
#include "records/GridSmoothRecord.h"
#include "settings/PRJGridPatchList.h"

void buildSpaceLines(GridRun& run) {
  GridSpace& root = *run.root;
  const auto isLocalGrid = [&](const GridSpace* space) { return space != &root && space->isLocalized(); };
  // The root never counts as a local grid here, even if it is localized. Without another one the
  // function leaves before anything changes, so `run.keySpace` is not set by it.
  if (std::ranges::none_of(listPreorder(root), isLocalGrid)) return;
  const GridSpace& ends = startSpaceLines(run);
  if (run.snapshots) run.snapshots->addStage("pre_embedding", root);
  agreeOnLines(run, ends);
  if (run.snapshots) run.snapshots->addStage("post_embedding", root);
  buildHalos(run);
}

const GridSpace& startSpaceLines(GridRun& run) {
  GridSpace& root = *run.root;
  // Must come before the line order is set: `lineOrder` is a copy of `children`, and would
  // otherwise name spaces that have been dissolved and miss those that moved up.
  dissolveAuxiliarySpaces(root);
  resetLineOrder(root);
  run.keySpace = &run.makeSpace(run.rootLines);
  GridSpace& ends = run.makeSpace(root.box, nullptr, GridSpace::auxiliary);
  // Reads `run.keySpace`, so the candidates have to be in place by now.
  ends.addAxisPoints(*run.keySpace);
  return ends;
}

void dissolveAuxiliarySpaces(GridSpace& root) {
  for (GridSpace& space : preorder(root)) {
    // The walk was listed before the first change, so dissolved spaces still turn up in it. They
    // are passed over, because the root or local grid above them has already taken their children.
    if (!space.isLocalized() && &space != &root) continue;
    // One round is not enough, since a child that moves up may be auxiliary itself. With root > A
    // > B > L, where only L is local, the first round removes A, the second removes B, and the
    // third finds nothing left to remove.
    for (;;) {
      std::vector<GridSpace*> gone;
      std::ranges::copy_if(space.children, std::back_inserter(gone), std::not_fn(&GridSpace::isLocalized));
      if (gone.empty()) break;
      space.removeChildren(gone);
      // The spaces leave the tree but are still needed: `generateKeyPoints` takes lines from them
      // through this list.
      space.dissolved.insert(space.dissolved.end(), gone.begin(), gone.end());
      for (GridSpace* child : gone) space.takeChildrenOf(*child);
    }
  }
}

// --- Key points

namespace {

// What ends at the face of a local grid ends there for the grid around it, too.
void addLinesOfFacesIn(GridSpace& space, GridSpace& child) {
  // The walk begins with the child itself, so the objects that stand directly in it are asked,
  // too.
  for (const GridSpace& inner : preorder(child)) {
    if (!inner.isLocalized()) continue;
    if (sharesInnerFace(child, inner.grid.bounds)) space.addNeighbourKeyPoints(inner);
    for (const PRJTransfObj* object : inner.objects) {
      if (object->getTypeCode() == TypeCode::regionCuboid) continue;
      if (sharesInnerFace(child, object->grid.bounds)) space.addConstraintKeyPointsAll(*object);
    }
  }
}

// The lines of local grids that touch this one, and have theirs already: those before it in `around`, and all in them.
void addAbuttingSiblingKeyPoints(GridSpace& space, const GridSpace& around) {
  for (const GridSpace* sibling : around.lineOrder) {
    // Siblings from here on have no lines yet in this pass. In the order A, B, C, grid C takes
    // lines from A and B, and A takes none. In the nested calls `space` does not stand in the
    // list, so the loop runs to its end.
    if (sibling == &space) return;
    if (!sibling->isLocalized() || !classifySpaces(space, *sibling).touches()) continue;
    space.distributeAxesAgainst(*sibling);
    space.addNetKeyPoints(*sibling);
    if (space.run.rules.row().asksInsideSiblings) addAbuttingSiblingKeyPoints(space, *sibling);
  }
}

}  // namespace

// Collects the lines that must exist, before `generateLines` fills the gaps. The space's own lines
// have to be complete before the last loop, because each child copies its start from them.
void generateKeyPoints(GridSpace& space, const GridSpace& around, Siblings siblings) {
  const bool asksNeighbours = space.run.rules.mayOverlap && space.run.rules.row().goesOnAtFaces;
  space.distributeAxesAgainst(around);
  space.addNetKeyPoints(space);
  if (siblings == Siblings::joined) addAbuttingSiblingKeyPoints(space, around);
  for (GridSpace* child : space.children) {
    space.addNeighbourKeyPoints(*child);
    if (!child->isLocalized()) continue;
    if (asksNeighbours) {
      addKeyLines(space, *child);
    } else if (!GridEnvironment::instance().isNoBleedingGrid()) {
      addLinesOfFacesIn(space, *child);
    }
  }
  // These spaces are no longer among the children, so the loop above has not met them.
  for (const GridSpace* gone : space.dissolved) space.addConstraintKeyPointsAll(*gone);
  for (const PRJTransfObj* object : space.objects) {
    if (!object->grid.givesKeyPoints) continue;
    space.addConstraintKeyPointsAll(*object);
    // The regions beside an object stay when its own grid has gone.
    const auto* const own = static_cast<const GridSpace*>(object->grid.standIn());
    // A space without `enclosing` hangs below no other, so the loop over the children cannot have
    // reached it.
    if (own && !own->enclosing && space.run.rules.row().removesAllGrids) space.addConstraintKeyPointsAll(*own);
  }
  // A loop of its own, so that the constraints of all objects are in before lines for moved faces
  // are added.
  for (PRJTransfObj* object : space.objects) {
    if (object->grid.givesKeyPoints && space.run.rules.row().sinceVersion6) space.addLinesOfMovedFaces(*object);
  }
  // Goes into the depth: a child and all grids in it are done before its next sibling begins.
  // `addAbuttingSiblingKeyPoints` relies on this when it takes lines from earlier siblings and
  // from the grids in them.
  for (GridSpace* child : space.lineOrder) {
    if (child->isLocalized()) generateKeyPoints(*child, space, siblings);
  }
}

// --- Lines between them

// Local grids take that over from the root.
void applySystemGrid(GridSpace& root) {
  for (int i = 0; i < 3; ++i) {
    const GridSmoothRecord::Direction& direction = root.run.smoothing.directions[i];
    if (direction.minNoMaxSize == 0) {
      // The limit is applied while the number is still unsigned, so a huge request cannot turn
      // negative in the cast.
      const uint32_t number = std::min(direction.minimumNumber, PRJKeyPointList::mostCells);
      root.distributeAxisByNumber(i, static_cast<int>(number), direction.minimumSize);
    } else {
      root.refineAxis(i, root.run.thermalSmoothing.directions[i].maximumSize, direction.minimumSize);
    }
  }
}

namespace {

void applyPatches(GridSpace& root) {
  PRJGridPatchList* const patches = root.run.input.patches;
  // Without a patch list the condition fails at once. Patches are counted from 1 for each axis,
  // and the first null ends the row.
  for (int i = 0; patches && i < 3; ++i) {
    const auto direction = static_cast<uint32_t>(indexToAxis(i));
    for (int number = 1; const PRJGridPatch* patch = patches->getPatch(number, direction); ++number) {
      root.applyGridPatch(*patch, root.minimumCellSize[i]);
    }
  }
}

void applyObjectConstraints(GridSpace& space) {
  for (PRJTransfObj* object : space.objects) {
    try {
      space.applyGridConstraints(*object);
    } catch (const GridBuildError& error) {
      // The path of the object is added here, where it is known. The text is both posted and
      // thrown on, so whoever catches the new error has the same words that the user has read.
      const std::string text = std::string(error.what()) + "\nEncountered with object <" + object->getPathName() +
                               ">.  See documentation for further advice.";
      ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                             text.c_str());
      throw GridBuildError(text);
    }
  }
}

// Near the middle of a cell, of the candidates if it can be: only there can a local grid divide its cells further.
const PRJBasePoint& lineInMiddle(GridRun& run, int index, float end, float face) {
  const GridSpaceAxis& candidates = run.keySpace->axes[index];
  // Only the middle half of the cell is searched. With `end` 0 and `face` 8 the middle is 4 and
  // the quarter 2, so a candidate between 2 and 6 is taken; failing that, the run makes a new line
  // at 4.
  const float middle = (end + face) / 2, quarter = std::abs(face - end) / 4;
  const int found = candidates.findPointInRange(middle, 0, middle - quarter, middle + quarter);
  return found == GridSpaceAxis::none ? run.makeLine(PRJBasePoint::create(middle)) : candidates.getPoint(found);
}

// Where a grid begins or ends one cell away from the domain's end, that cell is halved, so that halo lines have room.
using Sides = std::array<std::array<bool, 2>, 3>;
void addLinesBesideEnds(GridSpace& space, const Sides& wanted) {
  if (!space.run.rules.row().sinceVersion6) return;
  for (GridSpace* child : space.children) {
    const ZYNIntBox lines = space.computeCellBox(child->getWorkingBox(), false);
    Sides atEnd{};
    bool passOn = false;
    for (int i = 0; i < 3; ++i) {
      GridSpaceAxis& axis = space.axes[i];
      const int last = axis.getNumPoints() - 1;
      const float ends[] = {axis.getPosition(0), axis.getPosition(last)};
      const bool besideEnd[] = {lines.lo[i] == 1, lines.hi[i] == last - 1};
      for (int side = 0; side < 2; ++side) {
        if (!wanted[i][side] || !besideEnd[side]) continue;
        axis.addKeyPoint(lineInMiddle(space.run, i, ends[side], child->grid.bounds[i][side]), 0);
      }
      atEnd[i] = {lines.lo[i] == 0, lines.hi[i] == last};
      passOn |= atEnd[i][0] || atEnd[i][1];
    }
    if (passOn) addLinesBesideEnds(*child, atEnd);
  }
}

}  // namespace

// The order matters. Patches and object constraints fix lines first, the system grid divides what
// lies between them, and smoothing sees the result of all three. Patches and system grid are for
// the root alone; the others get their effect through the lines they inherit.
void generateLines(GridSpace& space, const GridSpace& around, Siblings siblings) {
  const bool isRoot = &space == space.run.root;
  space.distributeAxesAgainst(around);
  if (siblings == Siblings::joined) addAbuttingSiblingKeyPoints(space, around);
  if (isRoot) applyPatches(space);
  applyObjectConstraints(space);
  if (isRoot) applySystemGrid(space);
  smoothGridSpace(space, *space.run.keySpace, smoothingOf(space.run));
  // Comes after smoothing, since it goes by the cells as they finally stand, and before the
  // children, so that they start from the halved cells.
  if (isRoot) addLinesBesideEnds(space, {{{true, true}, {true, true}, {true, true}}});
  for (GridSpace* child : space.lineOrder) {
    if (child->isLocalized()) generateLines(*child, space, siblings);
  }
}

// Only lines go. The tree, `lineOrder` and `dissolved` stay, so lines can be laid again, in
// another order if need be.
void clearAxes(GridSpace& root) {
  for (GridSpace& space : preorder(root)) {
    for (GridSpaceAxis& axis : space.axes) axis.clear();
  }
}

// --- Who comes first

void resetLineOrder(GridSpace& root) {
  for (GridSpace& space : preorder(root)) space.lineOrder = space.children;
}

bool hasAbuttingChildren(GridSpace& root) {
  for (const GridSpace& space : preorder(root)) {
    for (const GridSpace* child : space.children) {
      if (!child->isLocalized()) continue;
      // The search by boxes merely narrows the choice; `classifySpaces` decides whether the two
      // really touch.
      for (const GridSpace* other : space.findChildrenMeeting(child->getWorkingBox())) {
        if (other->isLocalized() && classifySpaces(*child, *other).touches()) return true;
      }
    }
  }
  return false;
}

// Merges into copies of the axes, so the taker itself does not change. If 10 x 10 x 10 cells
// become 12 x 10 x 10, the answer is 200. The products need 64 bits: 2000 cells on each axis
// already make 8 billion.
std::int64_t countGainedCells(const GridSpace& taker, const std::vector<const GridSpace*>& givers) {
  std::int64_t before = 1, after = 1;
  for (int i = 0; i < 3; ++i) {
    GridSpaceAxis axis = taker.axes[i];
    before *= axis.getNumPoints() - 1;
    for (const GridSpace* giver : givers) axis.mergePoints(giver->axes[i]);
    after *= axis.getNumPoints() - 1;
  }
  return after - before;
}

std::vector<const GridSpace*> listTouching(GridSpace& space, const GridSpace& other) {
  std::vector<const GridSpace*> all{&space};
  // The list grows while it is read, hence the index. Spaces that do not touch are dropped only at
  // the end, so that the search still goes through them to the grids they hold.
  for (std::size_t i = 0; i < all.size(); ++i) {
    std::ranges::copy(all[i]->findChildrenMeeting(other.getWorkingBox()), std::back_inserter(all));
  }
  std::erase_if(
      all, [&](const GridSpace* inner) { return !inner->isLocalized() || !classifySpaces(*inner, other).touches(); });
  return all;
}

namespace {

std::int64_t costOfLines(const GridSpace& around, GridSpace& space) {
  std::int64_t cost = 0;
  for (const GridSpace* sibling : around.findChildrenMeeting(space.getWorkingBox())) {
    if (!sibling->isLocalized() || !classifySpaces(space, *sibling).touches()) continue;
    cost += countGainedCells(*sibling, listTouching(space, *sibling));
  }
  return cost;
}

}  // namespace

// Costs are counted from the lines on the axes, so the spaces must have lines before this is
// called. Equal costs keep the order of `children`: with costs 300, 0 and 300 for A, B and C, the
// order becomes B, A, C.
void orderChildren(GridSpace& root) {
  for (GridSpace& space : preorder(root)) {
    std::vector<std::pair<std::int64_t, GridSpace*>> byCost;
    for (GridSpace* child : space.children) {
      byCost.emplace_back(child->isLocalized() ? costOfLines(space, *child) : 0, child);
    }
    std::ranges::stable_sort(byCost, {}, &std::pair<std::int64_t, GridSpace*>::first);
    space.lineOrder.clear();
    std::ranges::copy(byCost | std::views::values, std::back_inserter(space.lineOrder));
  }
}

// --- From fine to coarse

namespace {

// One line beside a face of a child, for the child and for each grid in it that ends there.
void addTransitionBeside(GridSpace& space, GridSpace& child, int index, Side side, double ratio) {
  const bool upward = side == Side::high;
  // The sign lets one set of comparisons serve both sides: `(a - b) * outward > 0` says that `a`
  // lies further out than `b`.
  const int outward = upward ? 1 : -1;
  GridSpaceAxis& axis = space.axes[index];
  const GridSpaceAxis& candidates = space.run.keySpace->axes[index];
  const auto endOf = [=](const GridSpaceAxis& of) { return upward ? of.getHigh() : of.getLow(); };
  const float end = endOf(axis), face = endOf(child.axes[index]);
  // Where the child reaches the end of this space there is no room for a line between them.
  if ((end - face) * outward <= 0 || nearlyEqual(end, face)) return;
  const auto findNearest = [](const GridSpaceAxis& lines, float target, double one, double other) {
    return lines.findPointInRange(target, 0, static_cast<float>(std::min(one, other)),
                                  static_cast<float>(std::max(one, other)));
  };

  for (const GridSpace& inner : preorder(child)) {
    const GridSpaceAxis& fine = inner.axes[index];
    if (!nearlyEqual(endOf(fine), face)) continue;
    const double width = upward ? fine.getLastCellWidth() : fine.getFirstCellWidth();
    // A small allowance, a ten-thousandth of the cell's width, so that a line that misses the
    // wanted place by rounding still counts as being there.
    const double margin = 0.0001 * width * outward;
    auto wanted = static_cast<float>(face + outward * ratio * width);
    if ((end - wanted) * outward < 0 || nearlyEqual(end, wanted)) return;
    if (findNearest(axis, wanted, wanted + margin, face) != GridSpaceAxis::none) return;
    const int next = findNearest(axis, wanted, wanted - margin, end);
    const float outer = next == GridSpaceAxis::none ? end : axis.getPosition(next);
    // A line too close to the next one would leave a sliver, so the middle is taken instead. With
    // the face at 10, a last cell of width 1 and a ratio of 2, `wanted` is 12; if the next line is
    // at 13, it moves to 11.5.
    if ((wanted - face) * outward >= (outer - wanted) * outward) wanted = (outer + face) / 2;
    // Only lines of `run.keySpace` are used here. If none lies between the face and the next line,
    // nothing is added.
    const int line = findNearest(candidates, wanted, outer, face);
    if (line != GridSpaceAxis::none) axis.addKeyPoint(candidates.getPoint(line), 0);
  }
}

}  // namespace

// The spaces need their lines already, because the distance is measured in widths of the child's
// outermost cells.
void addTransitionPoints(GridSpace& root, const std::array<double, 3>& ratios) {
  for (GridSpace& space : preorder(root)) {
    for (int i = 0; i < 3; ++i) {
      for (GridSpace* child : space.children) {
        if (!child->isLocalized()) continue;
        for (const Side side : {Side::low, Side::high}) addTransitionBeside(space, *child, i, side, ratios[i]);
      }
    }
  }
}
