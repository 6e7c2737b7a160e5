/*
 * Cuts overlapping local grids against each other and puts what is left of them into the tree. A
 * pair goes from `decomposePair` to `decomposeOverlap`, which cuts the target's pieces along the
 * faces of the shared boxes, and then to `propagate`, which carries the cuts into what lies inside
 * the target. Grids made for both join `queue_` while it is being worked through, so they meet the
 * others in turn. Cuts live only in the pieces of a space until `rebuildFromPieces` turns open
 * pieces into spaces, so cutting has to come before it. The rules row chooses between one pass and
 * two phases.
 */
#include "gridding/GridDecomposer.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "base/ModelMessageSink.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridRun.h"
#include "gridding/NonDecomposableCollector.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceOverlap.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"
#include "model/PRJComposite.h"

namespace {

struct DecomposerRules {
  bool marksCountAsChange;     // an overlap that only marks pieces changes the space
  bool onlyDecomposableIsCut;  // otherwise an error
  bool cutterMustDecompose;    // for a grid for both to be made
  bool recordsAlways;          // who cut whom, whatever the creator
  bool pairsUncuttables;       // two of them
  bool spreadsUnchanged;       // also when nothing was cut
};
// `Decomposition` refers to one of these two objects, and `collectNonDecomposables` tells them
// apart by address. A copy of `onePass` would not be recognized as such.
constexpr DecomposerRules onePass{false, false, true, true, true, true};
constexpr DecomposerRules twoPhase{true, true, false, false, false, false};

class Decomposition {
 public:
  explicit Decomposition(GridRun& run) : run_(run), rules_(run.rules.row().cutsTwice ? twoPhase : onePass) {}

  void runOnePass();
  void runTwoPhases();

 private:
  using Spaces = std::vector<GridSpace*>;
  // `decomposePair` propagates after `changed`, after `unchanged` only where the rules say so, and
  // not after `apart`.
  enum Outcome { apart, unchanged, changed };
  // `overlap` takes the shared box out of the target and marks it as covered. `slices` only cuts
  // along the faces of the box: it covers nothing, makes no grid for both and does not record who
  // cut whom.
  enum class Cutting { overlap, slices };

  void decomposeAllPairs();
  void decomposePair(GridSpace& a, GridSpace& b);
  Outcome decomposeOverlap(GridSpace& cutter, GridSpace& target, Cutting cutting);
  bool cutOutOf(GridSpace& target, const GridSpace& cutter, const ZYNDoubleBox& box, Cutting cutting);
  GridSpace* makeSharedGrid(GridSpace& cutter, GridSpace& target, const ZYNDoubleBox& box);
  void propagate(GridSpace& target);
  void countPieces(std::size_t before, std::size_t after);
  void rebuildFromPieces();
  void rebuild(const char* snapshot);

  Spaces collectNonDecomposables();
  bool isCutThrough(const GridSpace& space) const;
  void makeRoomFor(const Spaces& uncuttables);
  Spaces listMeeting(const GridSpace& space) const;
  static bool has(const Spaces& spaces, const GridSpace& space);
  void drop(GridSpace& space);

  GridRun& run_;
  const DecomposerRules& rules_;
  Spaces queue_;             // in the order in which they were made; grids for both join at the end
  std::int64_t pieces_ = 0;  // of all spaces
};

// --- One space cuts another

// The grids in each other's way, by the order in which they were made.
Decomposition::Spaces Decomposition::listMeeting(const GridSpace& space) const {
  Spaces found{run_.root};
  // The list grows while it is walked, so this goes by index. A space that misses the box is not
  // entered, and neither is anything below it.
  for (std::size_t i = 0; i < found.size(); ++i) {
    std::ranges::copy(found[i]->findChildrenMeeting(space.getWorkingBox()), std::back_inserter(found));
  }
  // Filtered only after the walk, because the way to deeper spaces leads through the root and
  // through spaces that are not localized.
  std::erase_if(found,
                [&](const GridSpace* other) { return other == run_.root || other == &space || !other->isLocalized(); });
  std::ranges::sort(found, {}, &GridSpace::number);
  return found;
}

void Decomposition::decomposeAllPairs() {
  queue_ = listPreorder(*run_.root);
  // What is only there to be cut has its turn later.
  std::erase_if(queue_,
                [&](const GridSpace* space) { return space == run_.root || !space->isLocalized() || space->mayBeCut; });
  std::ranges::sort(queue_, {}, &GridSpace::number);
  if (run_.snapshots) run_.snapshots->addSpaces("grid_set", queue_, "overlap_calc");
  // `queue_` can grow during this loop, so its size is read anew each time, and grids for both get
  // a turn of their own.
  for (std::size_t i = 0; i < queue_.size(); ++i) {
    GridSpace& space = *queue_[i];
    Spaces partners = listMeeting(space);
    // A pair is handled once, in the turn of the space with the lower number.
    std::erase_if(partners, [&](const GridSpace* other) { return other->number < space.number || other->mayBeCut; });
    std::size_t known = queue_.size();
    for (std::size_t j = 0; j < partners.size(); ++j) {
      decomposePair(space, *partners[j]);
      // Grids that the last pair has made are met by this space too. With 5 in the queue before
      // the pair and 6 after it, the one at index 5 is appended and `known` becomes 6.
      partners.insert(partners.end(), queue_.begin() + known, queue_.end());
      known = queue_.size();
    }
  }
}

void Decomposition::decomposePair(GridSpace& a, GridSpace& b) {
  const int uncuttable = !isCreatorDecomposable(a) + !isCreatorDecomposable(b);
  // Two decomposable spaces may lie one inside the other, so only a partial overlap is resolved.
  // If one cannot be decomposed, containment has to be resolved as well.
  if (uncuttable == 0 && classifySpaces(a, b).relation != BoxRelation::partial) return;
  if (uncuttable == 2 && !rules_.pairsUncuttables) return;
  const bool inOrder = shouldCut(a, b);
  GridSpace &cutter = inOrder ? a : b, &target = inOrder ? b : a;
  const Outcome outcome = decomposeOverlap(cutter, target, Cutting::overlap);
  if (outcome == changed || (outcome == unchanged && rules_.spreadsUnchanged)) propagate(target);
}

// A grid for both, in the box that they share. Null: it found no place.
GridSpace* Decomposition::makeSharedGrid(GridSpace& cutter, GridSpace& target, const ZYNDoubleBox& box) {
  // The new space is a part of the target but goes into the tree below the cutter, which keeps its
  // box. With a target named A and the counter at 3 it is called A_INTERS_3; the counter moves on
  // even if no place is found.
  GridSpace& both = makePart(target, box, GridSpace::intersection);
  both.setName((target.getName() + std::string("_INTERS_") + std::to_string(run_.sharedSpaces++)).c_str());
  return insertSpace(cutter, both) ? &both : nullptr;
}

// Whether the pieces of the target are others now, or marked otherwise.
bool Decomposition::cutOutOf(GridSpace& target, const GridSpace& cutter, const ZYNDoubleBox& box, Cutting cutting) {
  if (rules_.onlyDecomposableIsCut && !isDecomposable(target)) {
    throw GridDecomposer::LogicError("GridDecomposer::decomposeOverlappedBox");
  }
  if (cutting == Cutting::slices) return target.pieces.cutByPlanes(getBoxFacePlanes(box), CutBox::lasting);
  const bool isCut = target.pieces.cutByPlanes(getBoxFacePlanes(box), CutBox::joinable);
  const auto marking = target.pieces.markBoxesInRegion(box, CutBox::covered);
  if (run_.snapshots && !marking.found) run_.snapshots->addMissedOverlap(cutter, target, box);
  // If the faces of the box coincide with earlier cuts, nothing is cut and only marks may change.
  // That counts as a change in two phases but not in one pass.
  return isCut || (marking.changed && rules_.marksCountAsChange);
}

Decomposition::Outcome Decomposition::decomposeOverlap(GridSpace& cutter, GridSpace& target, Cutting cutting) {
  std::vector<CompositeCutBox::RegionCutRecord> overlaps;
  const unsigned code = SpaceOverlap::collectBoxes(cutter, target, overlaps);
  if (code < SpaceOverlap::partial) return apart;
  const bool slices = cutting == Cutting::slices;
  if (run_.snapshots) run_.snapshots->addOverlaps(cutter, target, overlaps, code, slices);
  const bool sharesGrids = !slices && (!rules_.cutterMustDecompose || isCreatorDecomposable(cutter));
  // Taken before the first cut and compared after `joinPieces`, so that only the net growth counts
  // towards the limit.
  const std::size_t before = target.pieces.getCutBoxes().size();
  bool anyChange = false;
  Spaces shared;
  for (const auto& overlap : overlaps) {
    // An overlap that changes nothing gets no grid for both, even if another overlap of the same
    // pair does.
    if (!cutOutOf(target, cutter, overlap.box, cutting)) continue;
    anyChange = true;
    GridSpace* const both = sharesGrids ? makeSharedGrid(cutter, target, overlap.box) : nullptr;
    if (both) shared.push_back(both);
  }
  if (!anyChange) return unchanged;

  // Having been cut outweighs having cut: a cutter that was cut earlier keeps `wasCut`, while a
  // target loses `hasCut`.
  if (cutter.cut != GridSpace::wasCut) cutter.cut = GridSpace::hasCut;
  target.cut = GridSpace::wasCut;
  if (!slices) {
    if (rules_.recordsAlways || isCreatorDecomposable(target)) addCutterSpace(target, cutter);
    addCutTargetSpace(cutter, target);
  }
  target.pieces.joinPieces();
  if (run_.snapshots && !shared.empty()) run_.snapshots->addSpaces("intersect_grids", shared, "ol");
  // Target and shared grid refer to each other, and the queue entry is what lets
  // `decomposeAllPairs` find the new grid.
  for (GridSpace* both : shared) both->intersected.push_back(&target);
  target.intersections.insert(target.intersections.end(), shared.begin(), shared.end());
  queue_.insert(queue_.end(), shared.begin(), shared.end());
  countPieces(before, target.pieces.getCutBoxes().size());
  return changed;
}

// A space was cut, and so is what lies in it. What cannot be cut takes its room out of the space before, and afterwards
// out of each that was cut with it: their new pieces would go through it. Old projects keep their grids.
void Decomposition::propagate(GridSpace& target) {
  // Listed before any further cutting, so grids that are made for both on the way are not among
  // them.
  Spaces inside = listMeeting(target);
  std::erase_if(inside, [&](const GridSpace* space) { return !classifySpaces(target, *space).contains(); });
  // The list now starts with those that cannot be decomposed, and `firstDecomposable` is where the
  // others begin. Both loops below rely on this split.
  const auto firstDecomposable =
      std::ranges::stable_partition(inside, [](const GridSpace* space) { return !isDecomposable(*space); }).begin();
  const auto makeRoomIn = [&](GridSpace& cut) {
    std::for_each(inside.begin(), firstDecomposable, [&](GridSpace* space) {
      // Asked again for each space that is cut, since the list was made for the target and a
      // smaller space inside it need not contain the same ones.
      if (classifySpaces(cut, *space).contains()) decomposeOverlap(*space, cut, Cutting::overlap);
    });
  };
  // In two phases `cutOutOf` throws for a target that cannot be decomposed, so such a target must
  // not get here.
  if (isDecomposable(target)) makeRoomIn(target);
  std::for_each(firstDecomposable, inside.end(), [&](GridSpace* space) {
    const bool isCut = decomposeOverlap(target, *space, Cutting::slices) == changed;
    if (isCut && run_.rules.row().rebuildsAfterCuts) makeRoomIn(*space);
  });
}

void Decomposition::countPieces(std::size_t before, std::size_t after) {
  // The difference is signed because joining can leave fewer pieces than before: from 5 to 3 adds
  // -2. Reaching the limit exactly is still allowed.
  pieces_ += static_cast<std::int64_t>(after) - static_cast<std::int64_t>(before);
  if (pieces_ > run_.input.mostOverlaps) throw GridDecomposer::OverlappingGridRejected(run_.partialOverlaps, pieces_);
}

// --- What is left of a space stands in its place

void Decomposition::rebuildFromPieces() {
  // Children come before their space, so a space gets its parts only after everything below it has
  // been dealt with.
  for (GridSpace& space : postorder(*run_.root)) {
    const auto& pieces = space.pieces.getCutBoxes();
    // A single open piece as large as the box means that nothing was taken out. A single covered
    // piece gets past this test, but yields no parts below.
    if (pieces.size() == 1 && pieces[0]->hasMark(CutBox::open) && pieces[0]->equals(space.box)) continue;
    for (GridSpace* part : createMarkedAtomicSpaces(space, CutBox::open)) {
      insertSpace(space, *part, {.refuseSameCreator = true});
    }
  }
}

void Decomposition::rebuild(const char* snapshot) {
  rebuildFromPieces();
  rebuildSpaceTree(run_);
  if (run_.snapshots) run_.snapshots->addStage(snapshot, *run_.root, "overlap_calc");
}

// --- What cannot be cut

Decomposition::Spaces Decomposition::collectNonDecomposables() {
  NonDecomposableCollector collector(run_, NonDecomposableCollector::decomposition);
  if (run_.input.root) run_.input.root->accept(collector);
  for (GridSpace* space : collector.spaces) {
    // In one pass this keeps them out of `decomposeAllPairs`, both as cutters and as partners.
    // They stand in the tree all the same, so `propagate` can slice them, and `runOnePass` sees
    // from their pieces where cuts went through.
    space->mayBeCut = &rules_ == &onePass;
    insertSpace(*run_.root, *space);
  }
  return collector.spaces;
}

// The object goes without a grid. One that had its own from the user keeps the regions beside it.
void Decomposition::drop(GridSpace& space) {
  removeDescendant(space);
  if (!space.creator) return;
  // The creator must not go on pointing to a space that has left the tree. A space without a
  // creator has nothing to clear.
  GridState& grid = space.creator->grid;
  if (grid.localizedSpace == &space && space.creator->state.localizedGrid == 0) grid.localizedSpace = nullptr;
  std::ranges::replace(grid.axisSpaces, &space, static_cast<GridSpace*>(nullptr));
}

// Whether it is one of these, which are in the order in which they were made.
bool Decomposition::has(const Spaces& spaces, const GridSpace& space) {
  // A binary search by number, so the list has to be sorted. The copying and erasing in
  // `runOnePass` keep the order, and changes there must do so too.
  return std::ranges::binary_search(spaces, space.number, {}, &GridSpace::number);
}

// Whether a grid that has been cut ends in it where the grid did not end as a whole.
bool Decomposition::isCutThrough(const GridSpace& space) const {
  return std::ranges::any_of(listMeeting(space), [&](const GridSpace* other) {
    ZYNDoubleBox whole;
    return other->box.intersectSolid(whole, space.box) &&
           std::ranges::any_of(other->pieces.getCutBoxes(), [&](const auto& piece) {
             ZYNDoubleBox part;
             // Say the other grid spans 0 to 10 along x and this space 4 to 8, so they share 4 to
             // 8. A piece from 0 to 6 covers only 4 to 6 of that and ends inside; an uncut piece
             // from 0 to 10 covers it all and does not count.
             return !piece->hasMark(CutBox::covered) && piece->intersectSolid(part, whole) && !part.isFlat() &&
                    !part.equals(whole);
           });
  });
}

void Decomposition::makeRoomFor(const Spaces& uncuttables) {
  // They settle matters among themselves first, each pair once, and only then with all other
  // grids.
  for (GridSpace* space : uncuttables) {
    for (GridSpace* other : listMeeting(*space)) {
      if (has(uncuttables, *other) && other->number > space->number) decomposePair(*space, *other);
    }
  }
  for (GridSpace* space : uncuttables) {
    for (GridSpace* other : listMeeting(*space)) {
      if (!has(uncuttables, *other)) decomposePair(*space, *other);
    }
  }
}

void Decomposition::runOnePass() {
  const Spaces uncuttables = collectNonDecomposables();
  decomposeAllPairs();
  if (run_.snapshots) run_.snapshots->addUncuttables("nonDecomposables", uncuttables);
  // Those that no cut went through stand in nobody's way, until room for another one makes new cuts.
  Spaces met, unmet;
  // This has to be asked before the loop below resets their decomposition.
  std::ranges::partition_copy(uncuttables, std::back_inserter(met), std::back_inserter(unmet),
                              [](const GridSpace* space) { return space->pieces.isSplit(); });
  for (GridSpace* space : uncuttables) {
    resetDecomposition(*space);
    space->mayBeCut = false;
  }
  // `listMeeting` starts from the root, so out of the tree they can neither cut nor be cut.
  for (GridSpace* space : unmet) removeDescendant(*space);
  do {
    makeRoomFor(met);
    met.clear();
    if (!run_.rules.row().rebuildsAfterCuts) break;  // old projects keep their grids
    // The cuts just made may run through some that were set aside. These return to the tree and
    // get room in the next round, which may in turn affect others. Each round takes at least one
    // out of `unmet`, so the loop ends.
    std::ranges::copy_if(unmet, std::back_inserter(met), [&](const GridSpace* space) { return isCutThrough(*space); });
    std::erase_if(unmet, [&](const GridSpace* space) { return has(met, *space); });
    for (GridSpace* space : met) insertSpace(*run_.root, *space);
  } while (!met.empty());
  for (GridSpace* space : unmet) drop(*space);
  rebuildFromPieces();
  if (run_.rules.row().rebuildsAfterCuts) rebuildSpaceTree(run_);
}

void Decomposition::runTwoPhases() {
  decomposeAllPairs();
  rebuild("postGridSpacesGeneration_ph1");

  // The limit on pieces applies to each phase separately.
  pieces_ = 0;
  if (run_.snapshots) run_.snapshots->addUncuttables("grid_set_before_decomp", listBreadthFirst(*run_.root));
  Spaces uncuttables = collectNonDecomposables();
  if (run_.snapshots) {
    run_.snapshots->addUncuttables("nonDecomposables_before_decomp", uncuttables);
    run_.snapshots->writeSnapshot("BeforeNonDecompProcess");
  }
  for (GridSpace* space : uncuttables) {
    for (GridSpace* other : listMeeting(*space)) {
      if (!has(uncuttables, *other)) decomposePair(*space, *other);
    }
  }
  // Those that cut nothing go, and so does all that has come to lie in the others.
  Spaces staying;
  for (GridSpace* space : uncuttables) {
    // It has already left the tree, as something inside an earlier one.
    if (!space->enclosing) continue;
    // Grids for both are put below their cutter, so children show that it was of use. This must be
    // read before the loop drops them.
    const bool hadChildren = !space->children.empty();
    // The list is complete before the first `drop` changes the tree.
    for (GridSpace* inner : Spaces(listPostorder(*space))) {
      if (inner != space) drop(*inner);
    }
    resetDecomposition(*space);
    if (hadChildren) {
      staying.push_back(space);
    } else {
      drop(*space);
    }
  }
  Spaces leaving;  // two that overlap in part
  // Pairs are gathered before any space goes. If A overlaps B and B overlaps C, all three leave;
  // dropping at once would have spared C.
  forEachMeetingPair(staying, [&](GridSpace& a, GridSpace& b) {
    if (a.enclosing && b.enclosing && classifySpaces(a, b).relation == BoxRelation::partial) {
      leaving.insert(leaving.end(), {&a, &b});
    }
  });
  for (GridSpace* space : leaving) drop(*space);
  std::erase_if(staying, [](const GridSpace* space) { return !space->enclosing; });
  if (run_.snapshots) run_.snapshots->addUncuttables("final_non_decomposables", staying);
  rebuild("postGridSpacesGeneration_ph2");
}

}  // namespace

void resolveOverlaps(GridRun& run) {
  if (!run.rules.mayOverlap) return;
  const StepTime time("Overlap resolution time: <", "s >");
  Decomposition decomposition(run);
  run.rules.row().cutsTwice ? decomposition.runTwoPhases() : decomposition.runOnePass();
  // Reached only if nothing was thrown; `OverlappingGridRejected` carries the count as it was.
  run.partialOverlaps = 0;
}

void reportPartialOverlaps(GridRun& run, PartialOverlaps told) {
  std::vector<GridSpace*> grids = listPreorder(*run.root);
  std::erase_if(grids, [&](const GridSpace* space) { return space == run.root || !space->isLocalized(); });
  forEachMeetingPair(grids, [&](GridSpace& a, GridSpace& b) {
    if (classifySpaces(a, b).relation != BoxRelation::partial) return;
    if (told == PartialOverlaps::reported) {
      ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                             "Partial overlap found");
    }
    // One cut space settles a pair. If B was marked because of A, the pair of B and C needs no
    // further mark, though it is still reported.
    if (a.cut == GridSpace::wasCut || b.cut == GridSpace::wasCut) return;
    if (run.snapshots) run.snapshots->addPartialOverlap(a, b);
    (shouldCut(a, b) ? b : a).cut = GridSpace::wasCut;
  });
}

std::vector<GridSpace*> createMarkedAtomicSpaces(GridSpace& space, unsigned mark) {
  std::vector<GridSpace*> made;
  if (space.pieces.hasState(CompositeCutBox::allCovered)) return made;
  for (const auto& piece : space.pieces.getCutBoxes()) {
    if (!piece->hasMark(mark)) continue;
    GridSpace& part = makePart(space, *piece, GridSpace::atomic);
    // Numbered by the spaces made, not by the pieces: if the second of three pieces lacks the
    // mark, the parts end in _0 and _1.
    part.setName((std::string(space.getName()) + "_" + std::to_string(made.size())).c_str());
    made.push_back(&part);
  }
  return made;
}
