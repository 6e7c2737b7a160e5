#include "gridding/HeatSinkFins.h"

#include <algorithm>

#include "attributes/PRJGridConstraintP.h"
#include "gridding/GridRun.h"
#include "gridding/ObjectNesting.h"
#include "smartparts/GOHeatSink.h"

namespace {

bool isWithinWalls(PRJTransfObj& fin, int i, GridRun& run) {
  const ZYNDoubleBox own = fin.getCachedGlobalBox(run.boxes), &domain = run.root->box;
  return own.lo[i] < domain.hi[i] && domain.lo[i] < own.hi[i];
}

// Whether the domain has what lies beside the fin along an axis.
bool isBesideRoom(PRJTransfObj& fin, int i, GridRun& run) {
  return isWithinWalls(fin, cyclicIndex(i, 1), run) && isWithinWalls(fin, cyclicIndex(i, 2), run);
}

// As the grid has moved its faces. A fin behind a wall of the domain has no place there: the wall stands for it.
ZYNDoubleBox boxOf(PRJTransfObj& fin, GridRun& run) {
  ZYNDoubleBox box = fin.getInflationBox(3).box;
  if (!run.rules.row().sinceVersion6) return box;
  const ZYNDoubleBox own = fin.getCachedGlobalBox(run.boxes), &domain = run.root->box;
  for (int i = 0; i < 3; ++i) {
    if (!isWithinWalls(fin, i, run)) box.lo[i] = box.hi[i] = own.lo[i] < domain.hi[i] ? domain.lo[i] : domain.hi[i];
  }
  return box;
}

// Between two fins, in the frame of the sink: across the gap from face to face, otherwise as the first one.
ZYNDoubleBox regionOf(const FinCells::Gap& gap, const Transform3D& toSink, GridRun& run) {
  const int i = axisToIndex(gap.axis);
  const ZYNDoubleBox first = boxOf(*gap.before, run), second = boxOf(*gap.after, run);
  if (!run.rules.row().sinceVersion6 && (!first.valid || !second.valid)) return {};  // beside thin fins
  ZYNDoubleBox region = first.transformed(toSink);
  const ZYNDoubleBox after = second.transformed(toSink);
  region.lo[i] = region.hi[i];
  region.hi[i] = after.lo[i];
  region = ZYNDoubleBox::fromCorners(region.lowerCorner(), region.upperCorner(), false, 3);
  region.valid = region.hi[i] > region.lo[i];  // however thin the fins are
  return region;
}

// Calls `lay(region, index of the axis, least number of cells, index of the axis whose space says how close lines may
// come)`, all in global coordinates.
template <class Lay>
void forEachRegion(const PRJTransfObj& sink, const FinCells& cells, GridRun& run, Lay lay) {
  const auto layIfAny = [&](const ZYNDoubleBox& region, int i, uint32_t number, int limiting) {
    if (region.valid) lay(region, i, number, limiting);
  };
  const Transform3D toRoom = sink.getGlobalTransform(), toSink = toRoom.inverse();
  // The gaps of pins are those of their first row, which can stand behind a wall while others do not.
  ZYNDoubleBox allFins, inRoom;
  for (PRJTransfObj* const fin : cells.fins) uniteBoxes(allFins, fin->getCachedGlobalBox(run.boxes));
  if (cells.inGap > 1 && run.root->box.intersectSolid(inRoom, allFins)) {
    for (const FinCells::Gap& gap : cells.gaps) {
      const int i = axisToIndex(sink.toGlobalAxis(gap.axis).axis);
      layIfAny(regionOf(gap, toSink, run).transformed(toRoom), i, cells.inGap, i);
    }
  }
  if (cells.inFin < 2) return;
  const int across = axisToIndex(sink.toGlobalAxis(2).axis), along = axisToIndex(sink.toGlobalAxis(1).axis);
  const auto layAcross = [&](PRJTransfObj& fin, int i) {
    ZYNDoubleBox box = boxOf(fin, run);
    if (run.rules.row().sinceVersion6) box.valid = box.hi[i] > box.lo[i] && isBesideRoom(fin, i, run);
    layIfAny(box, i, cells.inFin, across);
  };
  for (PRJTransfObj* const fin : cells.fins) {
    layAcross(*fin, across);
    if (cells.pins) layAcross(*fin, along);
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

void nestFins(PRJComposite& sink) {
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
