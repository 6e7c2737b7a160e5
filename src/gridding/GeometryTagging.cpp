/*
 * Turns the objects of the model and the user's local grids into refinement records, from which
 * the cells of a layer are tagged. The constructor builds a tree of spaces in a run of its own,
 * measures objects and local grids, and drops what this tree covers. Layers are then seeded with
 * pointers into the two record vectors, so these must not change afterwards.
 */
#include "gridding/GeometryTagging.h"

#include <algorithm>
#include <unordered_set>

#include "gridding/ClusteringArgs.h"
#include "gridding/GridSpaceAdaptive.h"
#include "gridding/NonDecomposableCollector.h"
#include "gridding/ObjectCollector.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RefinementLevels.h"
#include "gridding/RefinementStrategy.h"
#include "gridding/RootLines.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceWalks.h"
#include "model/PRJComposite.h"

GeometryTagging::GeometryTagging(const GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy)
    : run_(run.input, run.rules) {
  // Without a model both lists stay empty, and neither seeding nor tagging adds anything.
  if (!run_.input.root) return;
  ObjectCollector collector(strategy);
  run_.input.root->accept(collector);
  recordObjects(run_, GenSolGridVisitor::tagging);
  findLimitingSpaces(run_, collector.objects, InDomain::unplaced);
  insertInflationSpaces(run_);
  objects_ = collector.makeRecords();
  recordUserGrids(args, strategy);
  if (run_.snapshots) run_.snapshots->addStage("clustering_usr_grids", *run_.root);
  // Waits until recordUserGrids has inserted the uncuttable spaces, since the tree that is asked
  // for cover must hold these too.
  dropCovered(grids_);
  dropCovered(objects_);
  run_.unlinkObjects();
}

// The uncuttable spaces are inserted first, so that the walk over the tree below meets them along
// with all others.
void GeometryTagging::recordUserGrids(const ClusteringArgs& args, const RefinementStrategy& strategy) {
  NonDecomposableCollector uncuttable(run_, NonDecomposableCollector::clustering);
  run_.input.root->accept(uncuttable);
  for (GridSpace* space : uncuttable.spaces) insertSpace(*run_.root, *space);
  const std::unordered_set<const GridSpace*> staying(uncuttable.spaces.begin(), uncuttable.spaces.end());

  for (GridSpace& space : breadthFirst(*run_.root)) {
    if (&space == run_.root || !space.box.valid) continue;
    RefinementRecord record{.key = &space, .box = space.box};
    const PRJTransfObj& creator = *space.creator;
    const bool isUncuttable = creator.state.localizedGrid == 0 && !creator.isDecomposableForGrid();
    for (int i = 0; i < 3; ++i) {
      const bool isFlat = nearlyEqual(space.box.lo[i], space.box.hi[i]);
      // Refers to the entry in the record, so the next line can still replace it. A space 12 long
      // whose constraint yields 3 gets 3; a localized one that can be cut keeps 12.
      double& size = record.cellSizes[i] = isFlat ? 0 : space.box.size()[i];
      if (!space.isLocalized() || isUncuttable) size = spaceConstraintCellSize(space, i).value_or(size);
      record.levels[i] = levelForCellSize(strategy.maxCellSize[i], size, strategy.refinementRatio);
    }
    // An uncuttable space stays whole whatever cutUserGrids says; other local grids only while it
    // is off.
    record.staysWhole = staying.contains(&space) || (space.isLocalized() && !args.cutUserGrids);
    grids_.push_back(std::move(record));
  }
}

// What local grids cover is as fine as these.
void GeometryTagging::dropCovered(std::vector<RefinementRecord>& records) {
  // A record that is covered only in part is kept with its full box. The root does not count, as
  // it would cover whatever lies in the domain.
  std::erase_if(records, [&](const RefinementRecord& record) {
    return coverBySpaces(*run_.root, *record.key, record.box, Root::leftOut).complete;
  });
  // Numbers are positions in the shortened list: if the second of five goes, the others are 0 to
  // 3.
  for (std::size_t i = 0; i < records.size(); ++i) records[i].number = i;
}

namespace {

RefinementRecords pointersTo(const std::vector<RefinementRecord>& records) {
  RefinementRecords pointers;
  pointers.reserve(records.size());
  for (const RefinementRecord& record : records) pointers.push_back(&record);
  return pointers;
}

}  // namespace

void GeometryTagging::seedSpace(GridSpaceAdaptive& space) const {
  space.addObjectRecords(pointersTo(objects_));
  if (space.args.useUserGrids) space.addGridRecords(pointersTo(grids_));
}

void GeometryTagging::tagCells(const GridSpaceAdaptive& layer, TaggedCells& cells) const {
  const RefinementStrategy& strategy = layer.strategy;
  for (const RefinementRecord* record : layer.objectRecords) {
    tagCellsAround(record->box, strategy.haloCells, layer.tagsOf(*record), cells);
  }
  for (const RefinementRecord* record : layer.gridRecords) {
    tagCellsAround(record->box, strategy.gridHaloCells, layer.tagsOf(*record), cells);
  }
  if (strategy.kind != RefinementStrategy::cutoff || !layer.args.useUserGrids) return;
  // Taken from the full list and not from the layer's records, so that a cutoff layer knows about
  // each grid that must not be cut.
  for (const RefinementRecord& grid : grids_) {  // also those that ask for nothing there
    if (grid.staysWhole) tagCellsAround(grid.box, strategy.gridHaloCells, keepUncut, cells);
  }
}
