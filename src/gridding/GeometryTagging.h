// Knows how finely each object of the model, and each local grid of the user, wants the grid around it, and marks the
// cells of a layer that are too coarse for one of them. It looks at the model when it is made; afterwards the objects
// are free for the next grid run.
#pragma once

#include <vector>

#include "gridding/GridRun.h"
#include "gridding/RefinementRecord.h"

class GridSpaceAdaptive;
struct ClusteringArgs;
struct RefinementStrategy;

class GeometryTagging {
 public:
  // No run may have links to the objects. The answers hold for the sizes of the strategy.
  GeometryTagging(const GridRun& run, const ClusteringArgs& args, const RefinementStrategy& strategy);

  void seedSpace(GridSpaceAdaptive& space) const;  // with the records that meet it
  void tagCells(const GridSpaceAdaptive& layer, TaggedCells& cells) const;

  const std::vector<RefinementRecord>& getObjectRecords() const { return objects_; }
  const std::vector<RefinementRecord>& getGridRecords() const { return grids_; }

 private:
  void recordUserGrids(const ClusteringArgs& args, const RefinementStrategy& strategy);
  void dropCovered(std::vector<RefinementRecord>& records);

  GridRun run_;  // with the tree of the user's local grids, to which records refer
  std::vector<RefinementRecord> objects_, grids_;
};
