// The lines of adaptive spaces. They are those of the base grid, which is as fine as the finest layer.
#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "gridding/ClusteringArgs.h"
#include "gridding/GridRun.h"
#include "gridding/GridSpaceAdaptive.h"
#include "gridding/RefinementStrategy.h"
#include "gridding/SpaceLines.h"

void GridSpaceAdaptive::addLinesAtOwnFaces(const GridSpace& from) {
  for (int i = 0; i < 3; ++i) addLinesAtFaces(from, *this, i, 0);
}

// Starts the count of named spaces again before setLevelsAndName runs, so the root comes first.
// With useGridConst the lines come from run.keySpace, which must be set by then; without it only
// the even lines are laid.
void GridSpaceAdaptive::buildRootLines() {
  run.namedSpaces = 0;
  if (!args.useGridConst) addEvenLines();
  setLevelsAndName(0);
  classifyRecords();
  // Emptied after the classification has filled the lists, so of the object records only those in
  // objectRecords give lines below.
  resolvedObjectRecords.clear();
  if (!args.useGridConst) return;
  addAxisPoints(*run.keySpace);
  addLinesOfRecords(objectRecords);
  addLinesOfGrids(resolvedGridRecords);
  applySystemGrid(*this);
}

// Takes over the lines of the spaces in cutFrom, then goes one of two ways: with useGridConst it
// refines with lines of run.keySpace and returns, otherwise it adds key points and divides the
// cells itself.
void GridSpaceAdaptive::buildLines(const std::vector<GridSpaceAdaptive*>& cutFrom, bool keepGridRecords) {
  for (const GridSpaceAdaptive* member : cutFrom) mergeAxesFrom(*member);
  if (args.useGridConst) {
    if (args.keylineAware) {
      addLinesOfRecords(resolvedObjectRecords);
      addLinesOfRecords(objectRecords);
      addLinesOfGrids(resolvedGridRecords);
      if (keepGridRecords) addLinesOfGrids(gridRecords);
    }
    for (int i = 0; i < 3; ++i) {
      axes[i].refineToMaximumSize(run.keySpace->axes[i], static_cast<float>(cellSizes[i]), 0);
    }
    return;
  }
  const auto addAllOf = [this](const RefinementRecords& records) {
    for (const RefinementRecord* record : records) {
      if (record->key->grid.givesKeyPoints) addConstraintKeyPointsAll(*record->key);
    }
  };
  addAllOf(resolvedObjectRecords);
  if (run.switches.takesAllKeyLines) addAllOf(objectRecords);
  addLinesOfGrids(resolvedGridRecords);
  // Comes last because it divides the cells between the lines that are there by now; key points
  // added later would fall into cells already divided.
  divideTaggedDirections();
}

// Along the axes in which the space is fine enough for them.
void GridSpaceAdaptive::addLinesOfRecords(const RefinementRecords& records) {
  for (const RefinementRecord* record : records) {
    if (!record->key->grid.givesKeyPoints) continue;
    for (int i = 0; i < 3; ++i) {
      // The level is compared axis by axis: a record with levels 2, 4, 1 in a space of layerLevel
      // 2 gives lines along the first and third axis, but not along the second.
      if (record->levels[i] <= layerLevel) addConstraintKeyPoints(*record->key, indexToAxis(i));
    }
  }
}

void GridSpaceAdaptive::addLinesOfGrids(const RefinementRecords& records) {
  for (const RefinementRecord* record : records) {
    // The cast is unchecked, so the records passed in must have grid spaces as their keys.
    addNeighbourKeyPoints(static_cast<const GridSpace&>(*record->key));
  }
}

// --- Without the base grid

void GridSpaceAdaptive::addEvenLines() {
  for (int i = 0; i < 3; ++i) {
    const double low = box.lo[i], high = box.hi[i];
    if (nearlyEqual(low, high)) continue;
    const auto add = [&](double position) {
      axes[i].addKeyPoint(run.makeLine(PRJBasePoint::create(static_cast<float>(position))), minimumCellSize[i]);
    };
    add(low);
    add(high);
    const double step = std::max(strategy.maxCellSize[i], strategy.minCellSize[i]);
    // From 0 to 10 with a step of 3 the count is 3, which gives lines at 3, 6 and 9 between the
    // two ends. A step of 0 gives none.
    const double count = step > 0 ? std::floor((high - low) / step) : 0;
    constexpr double mostLines = 1e6;
    // The cap is applied while the count is still a double, so a tiny step can't push the loop
    // variable beyond the range of int.
    for (int line = 1; line <= std::min(count, mostLines); ++line) add(low + line * step);
  }
}

void GridSpaceAdaptive::divideTaggedDirections() {
  const std::uint8_t directions = getTaggedDirections();
  for (int i = 0; i < 3; ++i) {
    if (!(directions & tagBitOfAxis(i))) continue;
    GridSpaceAxis& axis = axes[i];
    // Goes from the last cell to the first, so that lines put into one cell don't shift the
    // indices of the cells still to come. A cell 6 wide with a ratio of 2 is refined to a size of
    // 3. An axis with fewer than two lines is passed over.
    for (int line = axis.getNumPoints() - 2; line >= 0; --line) {
      const float width = axis.getPosition(line + 1) - axis.getPosition(line);
      axis.refineCellUniformly(run, width / static_cast<float>(strategy.refinementRatio), line);
    }
  }
}

// --- What others read

bool GridSpaceAdaptive::hasCells() const {
  return std::ranges::all_of(axes, [](const GridSpaceAxis& axis) { return axis.getNumPoints() > 1; });
}

std::array<std::vector<double>, 3> GridSpaceAdaptive::getLinePositions() const {
  std::array<std::vector<double>, 3> positions;
  for (int i = 0; i < 3; ++i) {
    for (const GridSpaceAxis::Line& line : axes[i].getLines()) positions[i].push_back(line.position);
  }
  return positions;
}

std::array<Vector3D, 8> GridSpaceAdaptive::getCellCorners(int i, int j, int k) const {
  std::array<Vector3D, 8> corners;
  for (int corner = 0; corner < 8; ++corner) {
    // Corners run around the bottom face and then in the same order around the top: 0 is left
    // front, 1 right front, 2 right back, 3 left back. Corner 6 has remainder 2, hence right, back
    // and top. Each flag adds 0 or 1 to the cell index, so the line after i, j and k must exist.
    const bool right = corner % 4 == 1 || corner % 4 == 2, back = corner % 4 >= 2, top = corner >= 4;
    corners[corner] = {axes[0].getPosition(i + right), axes[1].getPosition(j + back), axes[2].getPosition(k + top)};
  }
  return corners;
}
