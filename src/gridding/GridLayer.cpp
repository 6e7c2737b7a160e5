/*
 * Refines one level of the grid: the cells over a layer's members are tagged and cut into boxes,
 * and an open box that gets cells of its own becomes a refined space. Control runs through refine,
 * which fills `pieces` from the cells, reads them to make the spaces and empties them again. The
 * run owns the spaces, and `refined` only points to them. passResolvedRecords hands records on to
 * those spaces, so it has to follow refine.
 */
#include "gridding/GridLayer.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

#include "files/NumberText.h"
#include "gridding/GeometryTagging.h"
#include "gridding/GridRun.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RefinementStrategy.h"

namespace {

// The box starts inside out, so the first space sets all six faces. Gaps are taken in: spaces from
// 0 to 2 and from 5 to 6 give 0 to 6. Without spaces the box stays inside out.
ZYNDoubleBox boxAround(const std::vector<GridSpaceAdaptive*>& spaces) {
  constexpr double largest = std::numeric_limits<float>::max();
  Vector3D low(largest, largest, largest), high(-largest, -largest, -largest);
  for (const GridSpaceAdaptive* space : spaces) {
    for (int i = 0; i < 3; ++i) {
      low[i] = std::min(low[i], space->box.lo[i]);
      high[i] = std::max(high[i], space->box.hi[i]);
    }
  }
  return ZYNDoubleBox::fromCorners(low, high, false, 3);
}

}  // namespace

GridLayer::GridLayer(GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy,
                     const std::vector<GridSpaceAdaptive*>& members, int level)
    : GridSpaceAdaptive(run, args, strategy, boxAround(members)) {
  setName("grid_layer");
  takeMembers(members, level);
}

bool GridLayer::refine(const GeometryTagging& tagging, bool isLast, std::ostream* statistics) {
  if (run.snapshots) snapshot = run.snapshots->addLayer();
  TaggedCells cells = makeCells();
  tagging.tagCells(*this, cells);
  cutCells(cells, statistics);
  if (strategy.doSimplify) pieces.mergePieces(false);
  makeRefinedSpaces(isLast);
  pieces.clear();  // before the cells
  return !refined.empty();
}

std::vector<ZYNDoubleBox> GridLayer::boxesOfMembers() const {
  std::vector<ZYNDoubleBox> boxes;
  for (const GridSpaceAdaptive* member : members) boxes.push_back(member->box);
  return boxes;
}

void GridLayer::cutCells(const TaggedCells& cells, std::ostream* statistics) {
  const std::vector<ZYNDoubleBox> whole{box};
  CutWatcher watch;
  if (run.snapshots) watch = [this](const SettledCut& cut) { run.snapshots->addCut(cut, snapshot); };
  // With generator grids each member's box is cut on its own; otherwise cutting starts from the
  // single box over all of them.
  LayerCut cut = cutBoxes(makeCutBoxes(cells, strategy.useGeneratorGrids ? boxesOfMembers() : whole), strategy,
                          layerLevel, statistics, watch);
  for (auto& box : cut.boxes) pieces.addCutBox(std::move(box));
  boxCount = cut.boxCount;
  globalFillRatio = cut.globalFillRatio;
  splitInterrupted = cut.splitInterrupted;
}

void GridLayer::makeRefinedSpaces(bool isLast) {
  for (const auto& piece : pieces.getCutBoxes()) {
    if (!piece->hasMark(CutBox::open)) continue;
    auto& space = run.makeSpace<GridSpaceAdaptive>(*this, *piece, isLast);
    // A space without cells is not listed in `refined`, but the run has it already and keeps it
    // until the run ends.
    if (!space.hasCells()) {
      if (run.snapshots) run.snapshots->addBoxCuboid(space.box, snapshot.invalid, "BAD");
      continue;
    }
    const double fillRatio = static_cast<const GridCutBox&>(*piece).getFillRatio();
    // The last number is the space's place in `refined`. Rejected spaces take none, so the numbers
    // have no gaps.
    space.setName((space.getName() + ("_f" + toString(fillRatio)) + '_' + toString(refined.size())).c_str());
    if (run.snapshots) run.snapshots->addBoxCuboid(space.box, snapshot.cuts, space.getName());
    refined.push_back(&space);
  }
}

void GridLayer::passResolvedRecords() {
  RefinementRecords resolved;
  for (const GridSpaceAdaptive* member : members) {
    resolved.insert(resolved.end(), member->resolvedObjectRecords.begin(), member->resolvedObjectRecords.end());
  }
  settleRecords(resolved);

  std::vector<ZYNDoubleBox> boxes;
  for (const GridSpaceAdaptive* space : refined) boxes.push_back(space->box);
  const BoxIndex index(boxes);
  std::unordered_set<const RefinementRecord*> covered;
  std::vector<RefinementRecords> taken(refined.size());
  for (const RefinementRecord* record : resolved) {
    // The boxes were collected in the order of `refined`, so a number from the index is also a
    // place in `refined` and in `taken`.
    const std::vector<std::size_t> meeting = index.findMeeting(record->box);
    std::vector<GridSpace*> candidates;
    for (const std::size_t number : meeting) candidates.push_back(refined[number]);
    // A record that is covered only in part stays with the members. One that is covered goes to
    // each space it meets, not just to the first.
    if (!coverBySpaces(candidates, record->box).complete) continue;
    covered.insert(record);
    for (const std::size_t number : meeting) taken[number].push_back(record);
  }
  for (GridSpaceAdaptive* member : members) {
    std::erase_if(member->resolvedObjectRecords, [&](const auto* record) { return covered.contains(record); });
  }
  for (std::size_t i = 0; i < refined.size(); ++i) refined[i]->addResolvedObjectRecords(taken[i]);
}

bool GridLayer::isEmpty() const {
  // Without refined spaces the first condition holds, and the layer's own state decides.
  return std::ranges::all_of(refined, [](const GridSpaceAdaptive* space) { return space->isEmpty(); }) &&
         GridSpaceAdaptive::isEmpty();
}

// --- Other ways to cut

std::vector<GridSpaceAdaptive*> GridLayer::findRefinedMeeting(const ZYNDoubleBox& box) const {
  std::vector<GridSpaceAdaptive*> found;
  std::ranges::copy_if(refined, std::back_inserter(found),
                       [&](const GridSpaceAdaptive* space) { return sharesVolume(space->box, box); });
  return found;
}

bool GridLayer::cutBoxesByMemberFaces(unsigned mark) {
  const std::size_t before = pieces.getCutBoxes().size();
  for (const GridSpaceAdaptive* member : members) {
    // addCutBox lengthens the list during the loop, so the size is read anew and no iterator is
    // held. `piece` refers to the box itself, not to its place in the list.
    for (std::size_t i = 0; i < pieces.getCutBoxes().size(); ++i) {  // also those that come in here
      CutBox& piece = *pieces.getCutBoxes()[i];
      ZYNDoubleBox shared;
      if (!piece.hasMark(mark) || !member->box.intersectPartially(shared, piece)) continue;
      for (const CutPlane& plane : getBoxFacePlanes(member->box)) {
        if (auto made = piece.cutByPlane(plane, CutBox::joinable)) pieces.addCutBox(std::move(made));
      }
    }
  }
  return pieces.getCutBoxes().size() > before;
}

GridCutBoxes GridLayer::makeMemberCutBoxesLinked(const TaggedCells& cells) const {
  const std::vector<ZYNDoubleBox> boxes = boxesOfMembers();
  GridCutBoxes made = makeCutBoxes(cells, boxes);
  const BoxIndex index(boxes);
  for (std::size_t i = 0; i < made.size(); ++i) {
    for (const std::size_t other : index.findMeeting(boxes[i])) {
      // Of each pair only the lower number makes the link: boxes 2 and 5 are linked when i is 2
      // and passed over when i is 5. A box is not linked to itself either.
      if (other > i) made[i]->linkIfTouching(*made[other]);
    }
  }
  return made;
}
