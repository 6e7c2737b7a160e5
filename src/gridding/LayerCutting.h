// Cuts the cells of a layer into boxes in which most cells ask for refinement. Each box is cut at the best place that
// the finders propose, and its parts again, until no cut is worth it. What pays depends on how full the box is, how
// full all boxes are together, how large it is, and whether the last cuts still left out many cells.
#pragma once

#include <cstdint>
#include <functional>
#include <iosfwd>
#include <vector>

#include "base/TaskPool.h"
#include "gridding/GridCutBox.h"

struct RefinementStrategy;

using GridCutBoxes = MadeByTasks<GridCutBox>;

// Uncut boxes to begin with. They are made in parallel and have numbers in this order.
GridCutBoxes makeCutBoxes(const TaggedCells& cells, const std::vector<ZYNDoubleBox>& boxes);

struct LayerCut {
  GridCutBoxes boxes;  // those without a cell that asks for refinement are marked as covered
  std::int64_t boxCount = 0;
  double globalFillRatio = 0;     // of all boxes that are not covered, by volume
  bool splitInterrupted = false;  // boxes were full enough as a whole, so that full ones were cut less
};
struct SettledCut {
  const ZYNDoubleBox& piece;  // the part that was cut off; the other one lies beside it
  const char* finder;         // its letter
  double fillRatio;           // of the box before the cut
  double relativeVolume;      // of that box, to the mean of all boxes
};
using CutWatcher = std::function<void(const SettledCut&)>;

// Takes boxes as `makeCutBoxes` makes them. What comes out does not depend on the number of cores; the pieces of each
// box know their neighbours. Writes a line for each cut when there are statistics, and shows each to `watch`, on this
// thread and in their order.
LayerCut cutBoxes(GridCutBoxes boxes, const RefinementStrategy& strategy, int layerLevel = 1,
                  std::ostream* statistics = nullptr, const CutWatcher& watch = {});
void writeStatisticsHeader(std::ostream& statistics);
