#include "gridding/HeatSinkFins.h"

#include <algorithm>

#include "attributes/PRJGridConstraintP.h"
#include "gridding/GridRun.h"
#include "gridding/ObjectNesting.h"
#include "smartparts/GOHeatSink.h"

namespace {

// As the grid has moved its faces.
ZYNDoubleBox boxOf(const PRJTransfObj& fin) { return fin.getInflationBox(3).box; }

// Fins behind a wall of the domain have no place in the grid: the gap to the last one before it ends at the wall.
void endGapAtWall(ZYNDoubleBox& first, ZYNDoubleBox& second, const Transform3D::AxisImage& across,
                  const ZYNDoubleBox& domain) {
  const int i = axisToIndex(across.axis);
  const auto isBehind = [&](const ZYNDoubleBox& fin) { return fin.lo[i] >= domain.hi[i]; };
  if (isBehind(first) == isBehind(second)) return;
  const bool isAtHighWall = isBehind(second) != across.reversed;
  ZYNDoubleBox& hidden = isBehind(first) ? first : second;
  hidden = isBehind(first) ? second : first;
  hidden.lo[i] = hidden.hi[i] = isAtHighWall ? domain.hi[i] : domain.lo[i];
}

// Between two fins, in the frame of the sink: across the gap from face to face, otherwise as the first one.
ZYNDoubleBox regionOf(const FinCells::Gap& gap, const Transform3D::AxisImage& across, const Transform3D& toSink,
                      const GridRun& run) {
  const int i = axisToIndex(gap.axis);
  ZYNDoubleBox first = boxOf(*gap.before), second = boxOf(*gap.after);
  if (!run.rules.row().knowsThinFins && (!first.valid || !second.valid)) return {};
  if (run.rules.row().endsRegionsAtWalls) endGapAtWall(first, second, across, run.root->box);
  ZYNDoubleBox region = first.transformed(toSink);
  const ZYNDoubleBox after = second.transformed(toSink);
  region.lo[i] = region.hi[i];
  region.hi[i] = after.lo[i];
  return ZYNDoubleBox::fromCorners(region.lowerCorner(), region.upperCorner(), false, 3);
}

// Calls `lay(region, index of the axis, least number of cells, index of the axis whose space says how close lines may
// come)`, all in global coordinates.
template <class Lay>
void forEachRegion(const PRJTransfObj& sink, const FinCells& cells, const GridRun& run, Lay lay) {
  const auto layIfAny = [&](const ZYNDoubleBox& region, int i, uint32_t number, int limiting) {
    if (region.valid) lay(region, i, number, limiting);
  };
  const Transform3D toRoom = sink.getGlobalTransform(), toSink = toRoom.inverse();
  if (cells.inGap > 1) {
    for (const FinCells::Gap& gap : cells.gaps) {
      const auto across = sink.toGlobalAxis(gap.axis);
      const int i = axisToIndex(across.axis);
      layIfAny(regionOf(gap, across, toSink, run).transformed(toRoom), i, cells.inGap, i);
    }
  }
  if (cells.inFin < 2) return;
  const int across = axisToIndex(sink.toGlobalAxis(2).axis), along = axisToIndex(sink.toGlobalAxis(1).axis);
  for (const PRJTransfObj* fin : cells.fins) {
    layIfAny(boxOf(*fin), across, cells.inFin, across);
    if (cells.pins) layIfAny(boxOf(*fin), along, cells.inFin, across);
  }
}

}  // namespace

FinCells finCellsOf(GOHeatSink& sink) {
  const HeatSinkRecord record = sink.getRecord();
  const auto atLeastOne = [](int32_t cells) { return static_cast<uint32_t>(std::max(cells, 1)); };
  FinCells cells{.gaps = {},
                 .fins = sink.getFins(),
                 .inGap = atLeastOne(record.gapCellCount),
                 .inFin = atLeastOne(record.finCellCount),
                 .pins = record.hasPins()};
  for (const GOHeatSink::Gap& gap : sink.getGaps()) cells.gaps.push_back({gap.axis, gap.before, gap.after});
  return cells;
}

void layFinCells(GridSpace& space, const PRJTransfObj& sink, const FinCells& cells) {
  forEachRegion(sink, cells, space.run, [&](const ZYNDoubleBox& region, int i, uint32_t number, int limiting) {
    const SpaceLimits limits = limitsOf(sink.grid.axisSpaces[limiting]);
    space.distributeAxis(region, i, {.minimumNumber = number},
                         PRJKeyPointList::constraintTolerance(limits, indexToAxis(limiting), nullptr));
  });
}

void layFinCells(GridRun& run, const PRJTransfObj& sink, const FinCells& cells) {
  forEachRegion(sink, cells, run, [&](const ZYNDoubleBox& region, int i, uint32_t number, int limiting) {
    GridConstraintAttributeRecord record;
    record.minimumNumber = number;
    PRJGridConstraintP constraint(record);
    run.rootLines.addConstraintInDirection(region, indexToAxis(i), &constraint,
                                           limitsOf(sink.grid.axisSpaces[limiting]));
  });
}

void GOHeatSink::applyGridConstraintsToSpace(GridSpace& space) { layFinCells(space, *this, finCellsOf(*this)); }

void insertFinsIntoGridSpaces(PRJComposite& sink) {
  GridSpace* const own = sink.grid.axisSpaces[0];
  if (!own) return;
  GridRun& run = own->run;
  std::vector<GridSpace*> reached;
  for (const auto& piece : sink.children()) {
    const Coverage coverage = coverBySpaces(*run.root, sink, piece->getCachedGlobalBox(run.boxes), Root::counts);
    reached.insert(reached.end(), coverage.spaces.begin(), coverage.spaces.end());
    piece->grid.space = sink.grid.space;
    piece->grid.level = sink.grid.level;
    piece->grid.axisSpaces = sink.grid.axisSpaces;
  }
  std::ranges::sort(reached, {}, &GridSpace::number);
  const auto [repeated, end] = std::ranges::unique(reached);
  reached.erase(repeated, end);
  for (GridSpace* space : reached) {
    if (std::ranges::count(space->objects, &sink) == 0) space->objects.push_back(&sink);
  }
}
