// Automatic gridding: the grid becomes fine where the geometry asks for it, without local grids that somebody has to
// place. The domain is refined layer by layer; what pays off comes into the model as regions with grids of their own,
// for one run, and is gridded like those of the user.
//
//   std::unique_ptr<PRJAssembly> clusters = clusterGrid(run);
//   recordObjects(run);
//   insertClusters(run, std::move(clusters));
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "gridding/ClusteringArgs.h"
#include "gridding/GeometryTagging.h"
#include "gridding/GridRun.h"
#include "gridding/RefinementStrategy.h"

class GridLayer;
class PRJAssembly;

// The regions, in an assembly that fits below the root of the model. Null when automatic gridding is off, or when there
// is nothing to refine. Comes before the run has links to any object.
std::unique_ptr<PRJAssembly> clusterGrid(const GridRun& run);
// Puts them into the model until the run ends, and offers their spaces to the tree. Null does nothing.
void insertClusters(GridRun& run, std::unique_ptr<PRJAssembly> clusters);

// Lives as long as the layers are made. It has a run of its own, and leaves the model without links to it.
class GridClustering {
 public:
  explicit GridClustering(const GridRun& run);  // over the same model

  void refine();
  const std::vector<GridLayer*>& getLayers() const { return layers_; }
  std::unique_ptr<PRJAssembly> handOver();  // as `clusterGrid`; only once

 private:
  bool isLastLayer(const GridLayer& layer) const;
  const RefinementStrategy& makeStrategy(RefinementStrategy::Kind kind, int level);
  GridLayer* makeFirstLayer();                       // null when there is nothing to refine
  GridLayer* makeNextLayer(const GridLayer& layer);  // null after the last one
  bool paysOff(const GridLayer& layer, const GridSpaceAdaptive& space) const;
  void showHandOver(SnapshotTree& snapshots) const;

  const ClusteringArgs args_;
  std::deque<RefinementStrategy> strategies_;  // one for each layer
  GridRun run_;
  std::optional<GeometryTagging> tagging_;  // whose records the layers have
  std::vector<GridLayer*> layers_;
};
