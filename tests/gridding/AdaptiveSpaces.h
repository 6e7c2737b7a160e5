// The spaces of the clustering over a model from 0 to 10 metres: level 0 has cells of one metre, and the base grid a
// line at each 32nd of them.
#pragma once

#include <vector>

#include "gridding/ClusteringArgs.h"
#include "gridding/GeometryTagging.h"
#include "gridding/GridSpaceAdaptive.h"
#include "gridding/LocalGrids.h"
#include "gridding/RefinementStrategy.h"
#include "records/GridSmoothRecord.h"

inline GridInput withMetreCells(GridInput input) {
  // Static, since the input that is returned keeps pointing to it. 10 percent of the 10 metre
  // model gives the cells of one metre.
  static const GridSmoothRecord smoothing = [] {
    GridSmoothRecord record;
    for (auto& direction : record.directions) direction.maximumSize = 10;  // percent
    return record;
  }();
  input.smoothing = input.thermalSmoothing = &smoothing;
  return input;
}

// Sets up a run and makes the spaces of a test in it. `run` must be declared before `strategy` and
// `tagging`, which are built from it, as members are initialised in the order of their
// declaration.
struct AdaptiveSpaces {
  explicit AdaptiveSpaces(const GridInput& input, int haloCells = 2) : run(withMetreCells(input)) {
    strategy.haloCells = haloCells;
    // 1 / 32 is exact in binary, so the sum meets whole metres without rounding and the last line
    // is at 9.96875. The key space is made from these lines, so they come first.
    for (double line = 0; line < 10; line += 1.0 / 32) run.rootLines.insertPoint({line, line, line});
    run.keySpace = &run.makeSpace(run.rootLines);
  }

  GridSpaceAdaptive& makeRoot() {
    auto& root = run.makeSpace<GridSpaceAdaptive>(args, strategy, run.root->box);
    tagging.seedSpace(root);
    root.buildRootLines();
    return root;
  }
  GridSpaceAdaptive& makeLayer(const std::vector<GridSpaceAdaptive*>& members, int level = 1) {
    auto& layer = run.makeSpace<GridSpaceAdaptive>(args, strategy, run.root->box);
    layer.takeMembers(members, level);
    return layer;
  }
  GridSpaceAdaptive& makePiece(const GridSpaceAdaptive& layer, const ZYNDoubleBox& box) {
    return run.makeSpace<GridSpaceAdaptive>(layer, box, false);
  }
  TaggedCells tag(const GridSpaceAdaptive& layer) const {
    TaggedCells cells = layer.makeCells();
    tagging.tagCells(layer, cells);
    return cells;
  }

  GridRun run;
  ClusteringArgs args;
  RefinementStrategy strategy{run};
  GeometryTagging tagging{run, args, strategy};
};

// The tags that the cells in a range have together.
inline int tagsIn(const TaggedCells& cells, const ZYNIntBox& range) {
  int tags = 0;
  for (const TaggedCells::Region& region : cells.taggedRegionsIn(range)) {
    const GridSignatures slabs = cells.signatureOf(region.cells, {{region}});
    // Each cell of a region lies in just one slab of the first axis, so this axis alone finds the
    // tags of them all.
    for (const SlabCount& slab : slabs[0]) tags |= slab.mask();
  }
  return tags;
}
