/*
 * Refines the domain layer by layer and turns the spaces that pay off into an assembly for the
 * model. The base grid and the tagging come first; then each layer is refined, passes on its
 * resolved records and yields the spaces from which the next one is made. The hand-over takes the
 * creating objects out of these spaces, so it needs the clustering and its run alive. A failed
 * build only costs the refinement: the user gets a warning and the caller null.
 */
#include "gridding/GridClustering.h"

#include <algorithm>
#include <fstream>
#include <string>
#include <utility>

#include "base/ModelMessageSink.h"
#include "gridding/BaseGrid.h"
#include "gridding/ClusteringReports.h"
#include "gridding/GridLayer.h"
#include "gridding/RootLines.h"
#include "gridding/SnapshotTree.h"
#include "model/GridBuildError.h"
#include "model/PRJAssembly.h"
#include "records/GridSmoothRecord.h"

namespace {

// A switch that is set wins in both directions; only without one does the setting of the model
// decide.
bool isOn(const GridRun& run) { return run.switches.clusters.value_or(run.thermalSmoothing.automaticGridding == 1); }

// The main run tells the user what there is to tell.
GridInput quietly(GridInput input) {
  input.quiet = true;
  return input;
}

}  // namespace

GridClustering::GridClustering(const GridRun& run) : run_(quietly(run.input), run.rules) {}

// The smaller limit counts: records up to level 3 end at layer 3 even if 5 layers are allowed.
bool GridClustering::isLastLayer(const GridLayer& layer) const {
  return layer.layerLevel >= std::min(layer.getMaxRecordLevel(), args_.layers);
}

// Levels start at 1, so level 1 reads the first fill ratio. The deque keeps references to earlier
// strategies valid while later ones are appended.
const RefinementStrategy& GridClustering::makeStrategy(RefinementStrategy::Kind kind, int level) {
  RefinementStrategy& strategy = strategies_.emplace_back(run_, kind);
  strategy.fillRatio = args_.layerFillRatios[level - 1];
  return strategy;
}

// Relies on refine having made the strategy for level 1. The space gets its records before its
// lines are built.
GridLayer* GridClustering::makeFirstLayer() {
  const RefinementStrategy& strategy = strategies_.front();
  auto& root = run_.makeSpace<GridSpaceAdaptive>(args_, strategy, run_.root->box);
  tagging_->seedSpace(root);
  root.buildRootLines();
  if (root.isEmpty() || !root.hasCells()) return nullptr;
  reportClustering(root);
  return &run_.makeSpace<GridLayer>(args_, strategy, std::vector{&root}, 1);
}

// With cutoff on, layers go on after the last regular one: if that is layer 3, layer 4 gets the
// cutoff strategy. An empty layer or mostLayers ends this.
GridLayer* GridClustering::makeNextLayer(const GridLayer& layer) {
  const bool isLast = isLastLayer(layer);
  const int level = layer.layerLevel + 1;
  if (layer.isEmpty() || (isLast && !args_.cutoff) || level > ClusteringArgs::mostLayers) return nullptr;
  const RefinementStrategy& strategy =
      makeStrategy(isLast ? RefinementStrategy::cutoff : RefinementStrategy::geometric, level);
  return &run_.makeSpace<GridLayer>(args_, strategy, layer.refined, level);
}

void GridClustering::refine() {
  const RefinementStrategy& strategy = makeStrategy(RefinementStrategy::geometric, 1);
  layBaseGrid(run_, strategy, args_.layers);
  // The tagging links the objects to its own run, so the links of this one have to go first.
  run_.unlinkObjects();
  tagging_.emplace(run_, args_, strategy);
  std::ofstream statistics;
  GridLayer* layer = makeFirstLayer();
  if (layer && run_.switches.writesStatistics) {
    statistics.open("grid_cluster_stats.csv");
    writeStatisticsHeader(statistics);
  }
  while (layer && args_.layers > 0) {
    // Entered before it is refined, so handOver also looks at a layer whose refinement ends the
    // loop.
    layers_.push_back(layer);
    if (!layer->refine(*tagging_, isLastLayer(*layer), statistics.is_open() ? &statistics : nullptr)) break;
    reportLayer(*layer, isLastLayer(*layer));
    layer->passResolvedRecords();
    layer = makeNextLayer(*layer);
  }
}

// Where ineffective spaces are to be removed, the last layer still keeps those that have records.
bool GridClustering::paysOff(const GridLayer& layer, const GridSpaceAdaptive& space) const {
  return !layer.strategy.removeIneffective || space.isEffective() || (isLastLayer(layer) && !space.hasNoRecords());
}

void GridClustering::showHandOver(SnapshotTree& snapshots) const {
  snapshots.addAssembly("clustering_end");
  for (const GridLayer* layer : layers_) {
    PRJAssembly* const all = snapshots.addAssembly("layer_asm", "clustering_end", SnapshotTree::numbered);
    PRJAssembly* const ineffective = snapshots.addAssemblyUnder("ineffective", all, SnapshotTree::numbered);
    for (const GridSpaceAdaptive* space : layer->refined) {
      snapshots.addBoxCuboid(space->box, paysOff(*layer, *space) ? all : ineffective, space->getName());
    }
  }
}

std::unique_ptr<PRJAssembly> GridClustering::handOver() {
  if (run_.snapshots) showHandOver(*run_.snapshots);
  auto clusters = std::make_unique<PRJAssembly>();
  clusters->setName("GRID_CLUSTER");
  // Cancels the transform of the root: if that shifts by 5, this shifts by -5, and a region at 2
  // stays at 2.
  clusters->setRelativeTransform(run_.input.root->getRelativeTransform().inverse());  // its content is placed globally
  const PRJComposite::KeepNames keepNames;
  for (const GridLayer* layer : layers_) {
    for (GridSpaceAdaptive* space : layer->refined) {
      if (paysOff(*layer, *space)) clusters->addChild(space->releaseCreatingObject());
    }
  }
  // The move has to be written out, because a conditional expression would otherwise copy the
  // pointer, which cannot be copied.
  return clusters->hasNoChildren() ? nullptr : std::move(clusters);
}

std::unique_ptr<PRJAssembly> clusterGrid(const GridRun& run) {
  if (!run.input.root || !isOn(run)) return nullptr;
  CutBox::resetIds();
  GridClustering clustering(run);
  try {
    const StepTime time("Clustering time: <", "s >");
    clustering.refine();
  } catch (const GridBuildError& error) {
    const std::string text = std::string("The grid is not refined automatically: ") + error.what();
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText,
                           text.c_str());
    return nullptr;
  }
  return clustering.handOver();
}

void insertClusters(GridRun& run, std::unique_ptr<PRJAssembly> clusters) {
  if (!clusters) return;
  PRJAssembly& inModel = run.addToModel(std::move(clusters));
  // The objects of the model have been recorded by now, so the new assembly needs a walk of its
  // own.
  GenSolGridVisitor visitor(run, GenSolGridVisitor::recording);
  inModel.resetInflationBox(run.boxes);
  inModel.accept(visitor);
}
