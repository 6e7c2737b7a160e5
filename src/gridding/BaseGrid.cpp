/*
 * Builds a fine grid in two stages, because the key point lists take only a limited number of
 * cells. The run is first prepared with its objects, inflation spaces, constraints and the faces
 * of its spaces. Each direction then gets as much of the wanted refinement as its list can hold,
 * and hands back the rest as a number of parts. After smoothing, the lists become a grid space
 * whose cells are divided into these parts, and run.keySpace points to it.
 */
#include "gridding/BaseGrid.h"

#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "base/TaskPool.h"
#include "gridding/GridRun.h"
#include "gridding/GridSmoothing.h"
#include "gridding/LinesBySettings.h"
#include "gridding/LocalizedGridSnapping.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RefinementStrategy.h"
#include "gridding/RootLines.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceWalks.h"
#include "records/GridSmoothRecord.h"

namespace {

constexpr double mostCells = 1e6;

void addFacesOfSpaces(GridRun& run) {
  for (GridSpace& space : breadthFirst(*run.root)) {
    // The root is left out, since it is the faces of the spaces inside it that are wanted as
    // lines.
    if (&space != run.root) snapToLines(run, space, true);
  }
}

}  // namespace

double findRefinement(double extent, double largest, double smallest, double full, int ratio) {
  if (!(largest > 0)) return 1;
  // Goes down from the full factor until the cells are large enough and few enough. With extent
  // 10, largest 1, smallest 0.3, full 16 and ratio 2, the sizes at 16, 8 and 4 are 0.0625, 0.125
  // and 0.25, all too small; 2 gives 0.5 and is returned. The ratio must be above 1, or the factor
  // never shrinks.
  for (double factor = full;; factor /= ratio) {
    const double size = largest / factor;
    // Below a factor of 1 only near equality counts as too small, so the search ends there. If
    // largest and smallest are both 1, a factor of 1 is refused and, with ratio 2, the answer is
    // 0.5.
    const bool tooSmall = (factor >= 1 && smallest > size) || nearlyEqual(smallest, size);
    const bool tooMany = factor > 1 && extent / size > mostCells;
    if (!tooSmall && !tooMany) return factor;
  }
}

namespace {

// What is left of a factor when a direction gets no more cells than a list spaces well: it sums up their positions, and
// with them what each one loses by rounding.
int takeExcess(double& factor, double cells, int ratio) {
  constexpr double mostInLists = 1e4;
  int excess = 1;
  // The factor left times the excess is the factor that came in. For 100 cells, a factor of 256
  // and ratio 2, it stops at 64 with 6400 cells and an excess of 4.
  for (; factor > 1 && cells * factor > mostInLists; factor /= ratio) excess *= ratio;
  return excess;
}

// Answers into how many parts each cell is still to be divided.
int refineDirection(GridRun& run, int index, int ratio, double full) {
  const GridSmoothRecord::Direction& asked = run.smoothing.directions[index];
  const int direction = indexToAxis(index);
  // Here the direction is set by a number of cells, which is multiplied by the factor; otherwise
  // it is set by a largest size, which is divided by it.
  if (asked.minNoMaxSize == 0) {
    const double number = asked.minimumNumber;
    double factor = full;
    while (factor > 1 && number * factor > mostCells) factor /= ratio;
    const int excess = takeExcess(factor, number, ratio);
    const double cells = std::min<double>(number * factor, PRJKeyPointList::mostCells);
    run.rootLines.distribute(direction, static_cast<int>(cells), asked.minimumSize);
    return excess;
  }
  const float percent = run.thermalSmoothing.directions[index].maximumSize;
  const float largest = run.rootLines.percentOfExtent(percent, direction);
  if (!(largest > 0)) return 1;
  const double extent = run.root->box.size()[index];
  double factor = findRefinement(extent, largest, asked.minimumSize, full, ratio);
  const int excess = takeExcess(factor, extent / largest, ratio);
  // The size is a percentage of the extent, so dividing it makes the cells finer: 10 percent with
  // a factor of 4 becomes 2.5 percent.
  run.rootLines.refine(direction, static_cast<float>(percent / factor), asked.minimumSize);
  return excess;
}

void divideCells(GridRun& run, GridSpaceAxis& axis, int parts, float smallest) {
  // New lines are gathered on an axis of their own and merged at the end, so the indices of the
  // loop stay valid.
  GridSpaceAxis between(LineInterval{axis.getLow(), axis.getHigh()});
  for (int i = 0; parts > 1 && i + 1 < axis.getNumPoints(); ++i) {
    const double low = axis.getPosition(i), width = axis.getPosition(i + 1) - low;
    // A cell is never divided below the smallest size: with a width of 1, 4 parts and a smallest
    // size of 0.3 only 3 fit, which gives two new lines.
    const int fitting = std::max(static_cast<int>(std::min<double>(parts, width / smallest)), 1);
    for (int part = 1; part < fitting; ++part) {
      between.addKeyPoint(run.makeLine(PRJBasePoint::create(static_cast<float>(low + part * width / fitting))), 0);
    }
  }
  axis.mergePoints(between);
}

}  // namespace

void layBaseGrid(GridRun& run, const RefinementStrategy& strategy, int layers) {
  recordObjects(run);
  findLimitingSpaces(run);
  insertInflationSpaces(run);
  propagateMinimumCellSizes(run);
  addFacesOfSpaces(run);
  startInflationBoxes(run);
  addObjectBoxes(run);
  applyDomainConstraints(run);
  if (run.input.switchedOff) applyDeactivatedKeypoints(run.rootLines, *run.input.switchedOff);
  reactivateGridSpaceBounds(run, false);  // the run that uses the refinement tells the user
  const double full = std::pow(strategy.refinementRatio, layers);
  const std::vector<int> parts = inParallel(3, [&](std::size_t index) {
    return refineDirection(run, static_cast<int>(index), strategy.refinementRatio, full);
  });
  // Smoothing works on the lists before divideCells adds its lines, so the cells within a divided
  // cell stay equal.
  smoothKeyPointList(run.rootLines, smoothingOf(run));
  GridSpace& lines = run.makeSpace(run.rootLines);
  for (int i = 0; i < 3; ++i) divideCells(run, lines.axes[i], parts[i], run.smoothing.directions[i].minimumSize);
  run.keySpace = &lines;
}
