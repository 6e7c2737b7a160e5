/*
 * Places grid lines in the gaps between the fins of a heat sink and within the fins, and enters
 * the sink into the grid spaces that its pieces reach. The boxes of the fins are global, while a
 * gap is measured in the frame of the sink, so each region goes there and back before its axis is
 * divided. The pieces share the space, level and axis spaces of the sink.
 */
#include "grid/HeatSinkFins.h"

#include <algorithm>

#include "grid/GridRun.h"
#include "grid/ObjectNesting.h"
#include "model/PRJComposite.h"

namespace {

// As the grid has moved its faces.
ZYNDoubleBox boxOf(const PRJTransfObj& fin) { return fin.getInflationBox(3).box; }

// Between two fins, in the frame of the sink: across the gap from face to face, otherwise as the first one.
ZYNDoubleBox regionOf(const FinCells::Gap& gap, const Transform3D& toSink) {
  const int i = axisToIndex(gap.axis);
  ZYNDoubleBox region = boxOf(*gap.before).transformed(toSink);
  const ZYNDoubleBox after = boxOf(*gap.after).transformed(toSink);
  // The upper face of the first fin must be taken before it is overwritten: fins from 0 to 2 and
  // from 10 to 12 leave the region from 2 to 10.
  region.lo[i] = region.hi[i];
  region.hi[i] = after.lo[i];
  return ZYNDoubleBox::fromCorners(region.lowerCorner(), region.upperCorner(), false, 3);
}

}  // namespace

void layFinCells(GridSpace& space, const PRJTransfObj& sink, const FinCells& cells) {
  const Transform3D toRoom = sink.getGlobalTransform(), toSink = toRoom.inverse();
  const auto gapAlong = [&](int axis) {
    const int i = axisToIndex(axis);
    return PRJKeyPointList::constraintTolerance(limitsOf(sink.grid.axisSpaces[i]), axis, nullptr);
  };
  if (cells.inGap > 1) {
    for (const FinCells::Gap& gap : cells.gaps) {
      const int axis = sink.toGlobalAxis(gap.axis).axis;
      const ZYNDoubleBox region = regionOf(gap, toSink).transformed(toRoom);
      space.distributeAxis(region, axisToIndex(axis), {.minimumNumber = cells.inGap}, gapAlong(axis));
    }
  }
  if (cells.inFin < 2) return;
  const int across = sink.toGlobalAxis(2).axis, along = sink.toGlobalAxis(1).axis;
  for (const PRJTransfObj* fin : cells.fins) {
    for (const int axis : {across, along}) {
      if (axis == along && !cells.pins) continue;
      space.distributeAxis(boxOf(*fin), axisToIndex(axis), {.minimumNumber = cells.inFin}, gapAlong(across));
    }
  }
}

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
  // Only neighbours are dropped as repeated, so a space that several pieces reach must first come
  // to stand side by side. The numbers also make the order independent of addresses.
  std::ranges::sort(reached, {}, &GridSpace::number);
  const auto [repeated, end] = std::ranges::unique(reached);
  reached.erase(repeated, end);
  for (GridSpace* space : reached) {
    if (std::ranges::count(space->objects, &sink) == 0) space->objects.push_back(&sink);
  }
}
