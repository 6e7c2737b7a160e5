// Cuts the cells of a layer into boxes in which most cells ask for refinement. Each box is cut at the best place that
// the finders propose, and its parts again, until no cut is worth it. What pays depends on how full the box is, how
// full all boxes are together, how large it is, and whether the last cuts still left out many cells.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <vector>

#include "grid/GridCutBox.h"

struct RefinementStrategy;

using GridCutBoxes = std::vector<std::unique_ptr<GridCutBox>>;

// Uncut boxes to begin with. They are made in parallel and have numbers in this order.
GridCutBoxes makeCutBoxes(const TaggedCells& cells, const std::vector<ZYNDoubleBox>& boxes);

struct LayerCut {
  GridCutBoxes boxes;  // those without a cell that asks for refinement are marked as covered
  std::int64_t boxCount = 0;
  double globalFillRatio = 0;     // of all boxes that are not covered, by volume
  bool splitInterrupted = false;  // that has reached the strategy's, so that full boxes were cut less
};
// Writes a line for each cut when there are statistics.
LayerCut cutBoxes(GridCutBoxes boxes, const RefinementStrategy& strategy, int layerLevel = 1,
                  std::ostream* statistics = nullptr);
void writeStatisticsHeader(std::ostream& statistics);
