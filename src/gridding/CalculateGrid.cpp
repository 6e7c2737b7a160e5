/*
 * Takes a model through the whole generator: clustering, insertion and nesting of spaces, root
 * lines, local lines and finally the grids. All steps work on one GridRun and change it in place,
 * so their order matters. Failure is handled at two levels: a GridBuildError in the local lines
 * costs only the local grids, while any other exception ends the normal course and the grids are
 * made from what the run holds by then. In both cases an empty run.keySpace says that there are no
 * local grids.
 */
#include "gridding/CalculateGrid.h"

#include <tbb/task_arena.h>

#include <string>
#include <utility>

#include "base/ModelMessageSink.h"
#include "files/NumberText.h"
#include "grid/PRJGrid.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridClustering.h"
#include "gridding/GridDecomposer.h"
#include "gridding/GridRun.h"
#include "gridding/GridsFromSpaces.h"
#include "gridding/LocalizedGridSnapping.h"
#include "gridding/NetworkGridMarking.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RootLines.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceLines.h"
#include "model/GridBuildError.h"
#include "model/PRJAssembly.h"

namespace {

// Without them the grid of the domain still stands.
void layLocalGrids(GridRun& run) {
  // Only GridBuildError is caught here; anything else goes up to the handler in runOnce.
  try {
    buildSpaceLines(run);
  } catch (const GridBuildError&) {
    run.keySpace = nullptr;
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, 5,
                           "Localizing Grid: NONE of the grid has been localized!");
  }
}

std::unique_ptr<PRJGrid> layGrid(GridRun& run) {
  // Lives until the end of the function, so the time includes makeGrids.
  const StepTime time("Gridding time: <", "s >\n");
  std::unique_ptr<PRJAssembly> clusters = clusterGrid(run);
  recordObjects(run);
  findLimitingSpaces(run);
  // The clusters pass into the run before overlaps are resolved, so that resolveOverlaps finds
  // them among the other spaces.
  insertClusters(run, std::move(clusters));
  if (run.snapshots) run.snapshots->addStage("pre_postGridSpacesGeneration", *run.root);
  resolveOverlaps(run);
  if (run.snapshots) run.snapshots->addStage("postGridSpacesGeneration", *run.root);
  markCutNetworks(*run.input.root, *run.root);
  insertInflationSpaces(run);
  if (run.snapshots) run.snapshots->addSpaces("localizedFlatList", run.gridSpaces);
  propagateMinimumCellSizes(run);
  if (run.snapshots) run.snapshots->addStage("nest_subspaces", *run.root);
  nestObjects(run);
  snapLocalizedGrids(run);
  layRootLines(run);
  layLocalGrids(run);
  return makeGrids(run);
}

void report(const PRJGrid& grid) {
  reportClusteringInfo(std::string(44, '-') + '\n');
  reportClusteringInfo("Total number of grids: <" + toString(grid.countGrids()) + ">\n");
  reportClusteringInfo("Max aspect ratio: <" + toString(grid.getMaxAspectRatio()) + ">\n");
}

// Does nothing unless the run keeps snapshots. Each call writes the snapshot, so a run without
// local grids writes it twice, first under the error name.
void keepSnapshot(const GridRun& run, const char* name, const PRJGrid& grid) {
  if (!run.snapshots) return;
  run.snapshots->addGrids(name, grid);
  run.snapshots->writeSnapshot("calculateGrid", 0);
}

std::unique_ptr<PRJGrid> runOnce(const GridInput& input) {
  // Declared outside the try block because the handler below still makes grids from it.
  GridRun run(input);
  try {
    std::unique_ptr<PRJGrid> grid = layGrid(run);
    if (!run.keySpace) keepSnapshot(run, "final_prjgrid_error", *grid);  // without local grids, for whatever reason
    keepSnapshot(run, "final_prjgrid", *grid);
    report(*grid);
    // The clusters are taken out of the run only if the caller wants them; the callback then
    // becomes their owner.
    if (auto clusters = input.keepClusters ? run.takeFromModel() : nullptr) input.keepClusters(std::move(clusters));
    return grid;
  } catch (...) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                           "Localizing Grid: Unknown exception. The software state is now compromised; Please exit and "
                           "start again.");
    // Cleared before makeGrids, as after a failure in layLocalGrids, so that lines left half done
    // aren't taken for local grids.
    run.keySpace = nullptr;
    std::unique_ptr<PRJGrid> grid = makeGrids(run);
    keepSnapshot(run, "final_prjgrid_error", *grid);
    return grid;
  }
}

}  // namespace

// Threads that wait in a run help with its tasks alone: those of the program around may work on other projects. The run
// is over when the packages learn which grids they have got.
std::unique_ptr<PRJGrid> calculateGrid(const GridInput& input) {
  if (!input.root || !input.domain) return nullptr;
  std::unique_ptr<PRJGrid> grid = tbb::this_task_arena::isolate([&] { return runOnce(input); });
  if (grid) markCutNetworks(*input.root, *grid);
  return grid;
}
