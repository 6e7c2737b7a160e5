/*
 * Changes the tree of grid spaces after it has been built. Single spaces leave through
 * `removeDescendant`, which lets their children move up. `rebuildSpaceTree` works in bulk: it
 * decides from the cutting state who goes and who returns, detaches them all, inserts the
 * returning ones from the root, and only then clears that state. The parts made by `makePart` are
 * linked with their origin in both directions.
 */
#include "gridding/SpaceTree.h"

#include <algorithm>
#include <iterator>
#include <unordered_set>

#include "data/TypeCode.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridDecomposer.h"
#include "gridding/GridRun.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceOverlap.h"
#include "gridding/SpaceWalks.h"

// --- Out of the tree

bool removeDescendant(GridSpace& space) {
  // Kept aside because it is needed after the space has been detached. The root has none and is
  // left untouched.
  GridSpace* const around = space.enclosing;
  if (!around) return false;
  space.handOverLinks();
  around->removeChild(space);
  around->takeChildrenOf(space);
  return true;
}

void discardDescendants(GridSpace& root) {
  // The list is copied because `removeChildren` would otherwise change the very list it is
  // reading.
  for (GridSpace& space : preorder(root)) space.removeChildren(std::vector(space.children));
}

// --- Grids that add nothing

namespace {

bool isRemovable(const GridSpace& space, const GridSpace& around) {
  const bool partsAlone = !space.run.rules.row().removesAllGrids;
  // Unless the rules remove all grids, only parts may go, and not those directly below the root.
  if (partsAlone && (space.part == GridSpace::whole || &around == space.run.root)) return false;
  if (classifySpaces(space, around).relation == BoxRelation::same) return true;
  // A single axis with a line that the space around lacks is enough to keep the grid.
  for (int i = 0; i < 3; ++i) {
    if (!around.axes[i].hasLinesOf(space.axes[i])) return false;
  }
  return true;
}

bool removeRemovableGridsIn(GridSpace& space) {
  std::vector<const GridSpace*> removed;
  bool removedBelow = false;
  for (std::size_t i = 0; i < space.children.size();) {
    GridSpace& child = *space.children[i];
    removedBelow |= removeRemovableGridsIn(child);
    if (isRemovable(child, space)) {
      // The lines have to be taken over while the child is still in place. On removal `i` stays,
      // because the list has changed and another child may now stand there.
      space.distributeAxesAgainst(child);
      if (space.run.snapshots) space.run.snapshots->collectCopy("removable_grids", child);
      removeDescendant(child);  // the grids in it are looked at again, now against this one
      removed.push_back(&child);
    } else {
      ++i;
    }
  }
  if (space.run.rules.row().removesAllGrids) space.adoptObjectsOf(removed);
  return removedBelow || !removed.empty();
}

}  // namespace

bool removeRemovableGrids(GridRun& run) { return removeRemovableGridsIn(*run.root); }

// --- The tree anew

namespace {

bool wasCut(const GridSpace& space) { return space.cut == GridSpace::wasCut; }

bool isInCutSpace(const GridSpace& space) {
  const GridSpace* around = space.enclosing;
  while (around && !wasCut(*around)) around = around->enclosing;
  return around;
}

}  // namespace

bool rebuildSpaceTree(GridRun& run) {
  GridSpace& root = *run.root;
  const GridRuleRow& rules = run.rules.row();
  if (run.snapshots) run.snapshots->addStage("pre", root, "overlap_cleanup");
  reportPartialOverlaps(run, PartialOverlaps::quiet);
  std::vector<GridSpace*> moving, leaving;
  // Nothing is detached in this loop, since `isInCutSpace` climbs through `enclosing`. The walk
  // puts inner spaces before outer ones in `moving`, and they are inserted in that order.
  for (GridSpace& space : postorder(root)) {
    if (&space == &root) continue;
    if (wasCut(space)) {
      // Others take over what it covered. Its objects follow the parts, if there are any.
      if (!space.pieces.isSplit() || space.pieces.hasState(CompositeCutBox::allCovered)) space.reattachObjects();
      leaving.push_back(&space);
    } else if (rules.rebuildsWholeTree || isInCutSpace(space)) {
      moving.push_back(&space);
      leaving.push_back(&space);
    }
  }
  const std::unordered_set<const GridSpace*> gone(leaving.begin(), leaving.end());
  // What lies below a leaving space leaves as well, so the detached spaces come apart one by one
  // and return without children. The walk still reaches them, as it was listed before the first
  // removal.
  for (GridSpace& space : preorder(root)) {
    std::vector<GridSpace*> going;
    std::ranges::copy_if(space.children, std::back_inserter(going), [&](auto* child) { return gone.contains(child); });
    space.removeChildren(going);
  }

  const PlaceRules placing{.refuseSameBox = rules.refusesSameBox, .requireDecomposable = rules.keepsUncuttablesEmpty};
  for (GridSpace* space : moving) {
    // A space that finds no place stays out of the tree; it is reported, and the rebuild goes on.
    if (insertSpace(root, *space, placing)) continue;
    reportClusteringInfo("The grid of <" + space->getCreatorPath() + "> found no place when the tree was rebuilt.");
  }
  if (run.snapshots) run.snapshots->addStage("post", root, "overlap_cleanup");
  reportPartialOverlaps(run, PartialOverlaps::reported);
  // Comes last, because the choice above and the reports need the pieces. Only spaces in the tree
  // are reset, so the cut ones outside it stay marked.
  for (GridSpace& space : preorder(root)) resetDecomposition(space);
  return !moving.empty();
}

// --- Parts

GridSpace& makePart(GridSpace& space, const ZYNDoubleBox& box, GridSpace::Part part) {
  GridSpace& made = space.makeAnother(box);
  made.part = part;
  made.origin = &space;
  made.objects = space.objects;
  space.parts.push_back(&made);
  return made;
}

void takeOverAbuttingRegionKeyPoints(GridRun& run) {
  for (GridSpace& space : postorder(*run.root)) {
    if (!space.isLocalized()) continue;
    // `cutTargets` survives `resetDecomposition`, so this still works after the tree has been
    // rebuilt.
    for (GridSpace* target : space.cutTargets) {
      for (const GridSpace& part : preorder(*target)) {
        if (part.part == GridSpace::whole || !part.isLocalized() || !classifySpaces(part, space).touches()) continue;
        for (const PRJTransfObj* object : part.objects) {
          if (object->getTypeCode() == TypeCode::regionCuboid) space.addConstraintKeyPointsAll(*object);
        }
      }
    }
  }
}
