/*
 * Sets up the numbers for one layer of refinement and answers questions that depend on them.
 * Defaults come from the kind of layer and the extent of the domain; environment variables are
 * read afterwards and so replace them. The finished object gives the cell size of a level, judges
 * whether a box is full enough, and merges the records of a layer's members into the layer.
 */
#include "gridding/RefinementStrategy.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/NearlyEqual.h"
#include "gridding/ClusteringSwitches.h"
#include "gridding/GridRun.h"
#include "gridding/GridSpaceAdaptive.h"
#include "records/GridSmoothRecord.h"

RefinementStrategy::RefinementStrategy(const GridRun& run, Kind kind)
    : kind(kind), refinementRatio(kind == cutoff ? 1 : 2), gridHaloCells(kind == cutoff ? 0 : 2) {
  // Level 0 is a percentage of the extent, or the extent divided by a number: 2 percent of 10 m
  // and 50 cells on 10 m both give 0.2 m.
  for (int i = 0; i < 3; ++i) {
    const GridSmoothRecord::Direction& asked = run.smoothing.directions[i];
    const double extent = run.root->box.size()[i];
    minCellSize[i] = asked.minimumSize;
    maxCellSize[i] = asked.minNoMaxSize != 0 ? run.thermalSmoothing.directions[i].maximumSize * extent / 100
                                             : extent / std::max(asked.minimumNumber, 1u);
  }

  constexpr int mostHaloCells = 1000;
  readInteger("ZYNTEST_GRIDDING_REFINEMENT_RATIO", refinementRatio, 2, 16, Outside::refuse);
  readInteger("ZYNTEST_GRIDDING_HALOCELLS", haloCells, 0, mostHaloCells);
  readInteger("ZYNTEST_GRIDDING_GRIDHALOCELLS", gridHaloCells, 0, mostHaloCells);
  readNumber("ZYNTEST_GRIDDING_FILLRATIO", fillRatio);
  readFlag("ZYNTEST_GRIDDING_REMOVE_INEFFECTIVE", removeIneffective);
  readFlag("ZYNTEST_GRIDDING_DO_SIMPLIFY", doSimplify);
  readFlag("ZYNTEST_GRIDDING_USE_GENERATORGRIDS", useGeneratorGrids);
  readFlag("ZYNTEST_GRIDDING_INCLUDE_LASTLAYER_KEYPOINTS", includeLastLayerKeypoints);
  for (std::size_t i = 0; i < params.size(); ++i) {
    readNumber(("ZYNTEST_GRIDDING_PARAM" + std::to_string(i + 1)).c_str(), params[i]);
  }
  params[0] = std::clamp(params[0], 1.0, 1000.0);
}

// A constraint that asks for less than the smallest cells would be refused, and divide nothing.
double RefinementStrategy::getCellSize(int index, int level) const {
  // With 0.8 at level 0, the ratio 2 and a smallest size of 0.15, level 3 would have 0.1, so the
  // loop steps back to level 2 with 0.2. Level 0 is returned even where it is below the smallest
  // size.
  const auto sizeAt = [&](int level) { return maxCellSize[index] / std::pow(refinementRatio, level); };
  while (level > 0 && atLeastNearly(minCellSize[index], sizeAt(level))) --level;
  return sizeAt(level);
}

// A box without tagged cells is accepted too, whatever the threshold.
bool RefinementStrategy::acceptsBox(double filled, std::optional<double> threshold) const {
  return filled == 0 || atLeastNearly(filled, threshold.value_or(fillRatio));
}

void RefinementStrategy::collectRecords(GridSpaceAdaptive& layer) const {
  RefinementRecords &objects = layer.objectRecords, &grids = layer.gridRecords;
  for (const GridSpaceAdaptive* member : layer.members) {
    if (kind == geometric) objects.insert(objects.end(), member->objectRecords.begin(), member->objectRecords.end());
    grids.insert(grids.end(), member->gridRecords.begin(), member->gridRecords.end());
  }
  // Members may hold the same record, which must remain once.
  settleRecords(objects);
  settleRecords(grids);
  if (kind == geometric) return;

  // What cannot be cut counts beside spaces that lend their box, and not alone.
  const auto isAuxiliary = [](const RefinementRecord* record) { return !spaceOf(*record).isLocalized(); };
  // Has to be known before the erasing starts, as the predicate runs while the list is being
  // changed.
  const bool countsUncuttables = std::ranges::any_of(grids, isAuxiliary);
  std::erase_if(grids, [&](const RefinementRecord* record) {
    const PRJTransfObj* const creator = spaceOf(*record).creator;
    const bool isUncuttable = creator && !creator->isDecomposableForGrid();
    return !isAuxiliary(record) && !(countsUncuttables && isUncuttable);
  });
}
