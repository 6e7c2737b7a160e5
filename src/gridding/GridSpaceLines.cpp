// How a grid space comes to its lines: from the spaces around and beside it, and from all candidates of the run.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "gridding/GridRun.h"
#include "gridding/PartGrids.h"
#include "gridding/RootLines.h"
#include "model/GridBuildError.h"
#include "model/GridConstIF.h"
#include "settings/PRJGridPatch.h"

namespace {

// Whether the first and the last line stand where the extent ends.
bool reachesItsEnds(const GridSpaceAxis& axis, float tolerance) {
  // The tolerance is the minimum cell size of the space. `isOneLine` also accepts positions so far
  // from the origin that only their last bits differ, where that tolerance alone could be too
  // strict.
  const auto isAt = [&](int line, float end) {
    return std::abs(axis.getPosition(line) - end) <= tolerance || axis.isOneLine(axis.getPosition(line), end);
  };
  const int last = axis.getNumPoints() - 1;
  // Fewer than two lines count as not reaching the ends. Testing `last > 0` first also keeps
  // `isAt` from indexing an empty axis.
  return last > 0 && isAt(0, axis.getLow()) && isAt(last, axis.getHigh());
}

// Hands over both limits as they are. Where both are set, `distributeAxis` lets the maximum size
// win.
GridSpace::Cells cellsOf(const GridConstIF& constraint) {
  return {constraint.getMaximumSize(), constraint.getMinimumNumber()};
}

}  // namespace

// --- Lines of other spaces

bool GridSpace::mergeAxesFrom(const GridSpace& other) {
  // Counts over all three axes before it answers, so a direction that gains nothing does not stop
  // the ones after it.
  int added = 0;
  for (int i = 0; i < 3; ++i) added += axes[i].mergePoints(other.axes[i]);
  return added > 0;
}

// The lenient counterpart of `distributeAxesAgainst`: an axis that misses an end sets a flag and
// the merged lines stay. The flag is sticky, as a later call can set it but not clear it, and
// without `marks` the ends are not looked at.
bool GridSpace::mergeAxesAndCheckBounds(const GridSpace& other, bool marks) {
  const bool added = mergeAxesFrom(other);
  for (int i = 0; i < 3; ++i) boundaryMismatch |= marks && !reachesItsEnds(axes[i], minimumCellSize[i]);
  return added;
}

// Merges first, since the other space may supply the very lines that are missing at the ends. An
// axis that still falls short ends the call with an exception, and the lines merged until then are
// not taken back.
bool GridSpace::distributeAxesAgainst(const GridSpace& other) {
  const bool added = mergeAxesFrom(other);
  for (int i = 0; i < 3; ++i) {
    if (reachesItsEnds(axes[i], minimumCellSize[i])) continue;
    const std::string text = std::string(1, "XYZ"[i]) + " direction of grid " + getCreatorPath() + ' ' +
                             (creator ? creator->getSerial() : getSerial()).makeString();
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 17, text.c_str());
    throw GridBuildError("subgrid keypointing error: " + text);
  }
  return added;
}

// Takes over the outermost lines of each axis, not those between them. The extent can be set only
// while an axis has no line, so the first space that brings lines fixes it, and end lines of later
// spaces that lie outside are refused.
void GridSpace::addAxisPoints(const GridSpace& other) {
  for (int i = 0; i < 3; ++i) {
    const GridSpaceAxis& from = other.axes[i];
    if (from.getNumPoints() == 0) continue;
    const int last = from.getNumPoints() - 1;
    axes[i].setExtent(from.getPosition(0), from.getPosition(last));
    axes[i].addKeyPoint(from.getPoint(0), 0);
    axes[i].addKeyPoint(from.getPoint(last), 0);
  }
}

// --- Lines at faces

namespace {

// Looks for the very position first, then for the nearest line, which counts only if it nearly
// equals the position. The second search wants the position strictly inside the extent, so a face
// on an end of it is found by the first search or not at all.
const PRJBasePoint* findLineAt(const GridSpaceAxis& axis, float position) {
  int found = axis.findExactPoint(position);
  if (found == GridSpaceAxis::none) {
    found = axis.findPointInRange(position, 0, axis.getLow(), axis.getHigh());
    if (found == GridSpaceAxis::none || !nearlyEqual(axis.getPosition(found), position)) return nullptr;
  }
  return &axis.getPoint(found);
}

}  // namespace

// Shares the line of `from` instead of making one. A face without a line there is passed over
// silently, as is a line closer than the gap to one that this axis has.
void GridSpace::addLinesAtFaces(const GridSpace& from, const PRJTransfObj& object, int index, float minimumGap) {
  for (const float face : object.grid.bounds[index]) {
    if (const PRJBasePoint* line = findLineAt(from.axes[index], face)) {
      axes[index].addKeyPoint(*line, minimumGap);
    }
  }
}

void GridSpace::addNeighbourKeyPoints(const GridSpace& other) {
  for (int axis = 1; axis <= 3; ++axis) addNeighbourKeyPoints(other, axis);
}

void GridSpace::addNeighbourKeyPoints(const GridSpace& other, int direction) {
  const int i = axisToIndex(direction);
  // A direction that maps to no index adds nothing. Where cell sizes are not kept, the gap is a
  // mere 1e-6, so lines much closer than a cell can come in.
  if (i >= 0)
    addLinesAtFaces(*run.keySpace, other, i, run.rules.row().keepsCellSizes ? other.minimumCellSize[i] : 1e-6f);
}

namespace {

float gapOf(const PRJTransfObj& object, int index, const GridSpace* space) {
  const GridConstIF* const constraint = object.constraintAlong(indexToAxis(index)).constraint;
  return PRJKeyPointList::constraintTolerance(limitsOf(space), indexToAxis(index), constraint);
}

}  // namespace

// If the object is itself a grid space and the version rule holds, its own limits give the gap.
// Otherwise they come from the space that the object has for the axis.
void GridSpace::addConstraintKeyPointsAll(const PRJTransfObj& object) {
  // The region beside an object has cells as small as the constraint of that object allows.
  const auto* const region = run.rules.row().sinceVersion6 ? dynamic_cast<const GridSpace*>(&object) : nullptr;
  for (int i = 0; i < 3; ++i) {
    addLinesAtFaces(*run.keySpace, object, i, gapOf(object, i, region ? region : object.grid.axisSpaces[i]));
  }
}

void GridSpace::addConstraintKeyPoints(const PRJTransfObj& object, int direction) {
  const int i = axisToIndex(direction);
  if (i >= 0) addLinesAtFaces(*run.keySpace, object, i, gapOf(object, i, object.grid.axisSpaces[0]));
}

void GridSpace::addLinesOfMovedFaces(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.getCachedGlobalBox(run.boxes);
  for (int i = 0; box.valid && i < 3; ++i) {
    const float gap = gapOf(object, i, object.grid.axisSpaces[i]);
    const auto [low, high] = intervalOf(box, i, false);
    for (const auto& [face, side] : {std::pair{low, Side::low}, {high, Side::high}}) {
      // Asked before a line is made, so that a face without room leaves nothing behind in the run,
      // the key space or the object.
      if (!axes[i].hasRoomFor(face, gap)) continue;
      const auto [own, source, name] = object.getKeyPointOrigin();
      // The key space must get the line first, because the next call takes lines only from there.
      // If it refuses because it has this line already, the nearest one it has is used, so both
      // axes still share a line.
      run.keySpace->axes[i].addKeyPoint(run.makeLine(PRJBasePoint::createKeyPoint(face, source, name)), 0);
      axes[i].addNearestReferencePoints({&face, 1}, run.keySpace->axes[i]);
      object.addKeyPoints(face, indexToAxis(i), side);
    }
  }
}

// The lines are shared, not copied. As each must keep the gap to those already taken, the order of
// the objects decides which of two close lines stays.
void GridSpace::addNetKeyPoints(const GridSpace& from) {
  if (run.netLines.empty()) return;
  for (const PRJTransfObj* object : from.objects) {
    const auto net = run.netLines.find(object);
    if (net == run.netLines.end()) continue;
    for (int i = 0; i < 3; ++i) {
      const float gap = gapOf(*object, i, object->grid.space);
      for (const PRJBasePoint* line : net->second[i]) axes[i].addKeyPoint(*line, gap);
    }
  }
}

// --- Cells

// The regions of an object follow its space onto the lines, but not where that was cut or has no grid. Of lines that
// stand close together a grid may have taken another one than the region.
LineInterval GridSpace::findEnds(const ZYNDoubleBox& region, int index, float minimumGap) const {
  const GridRuleRow& rules = run.rules.row();
  const GridSpaceAxis& lines = axes[index];
  LineInterval ends = intervalOf(region, index, rules.readsSizes);
  for (float* const end : {&ends.low, &ends.high}) {
    // The window is open and reaches one gap to either side. With a gap of 0.5, an end at 10 moves
    // to a line at 10.3 but ignores one at 10.5. A gap of 0 finds nothing, and the end stays.
    const int line = lines.findPointInRange(*end, 0, *end - minimumGap, *end + minimumGap);
    if (rules.sinceVersion6 && line != GridSpaceAxis::none) *end = lines.getPosition(line);
  }
  return ends;
}

// Works on a scratch axis that covers just the box, so that the limits apply to the cells in
// there, and merges the result back. Lines already present go in first because the constraints
// divide cells between existing lines; with fewer than two lines they add nothing.
void GridSpace::distributeAxis(const ZYNDoubleBox& box, int index, const Cells& cells, float minimumGap,
                               const ZYNDoubleBox* whole) {
  if (part != GridSpace::whole) return distributeAxisOfPart(*this, box, index, cells, minimumGap, whole);
  const GridSpaceAxis& candidates = run.keySpace->axes[index];
  GridSpaceAxis inside(findEnds(box, index, minimumGap));
  inside.mergePoints(axes[index]);
  if (cells.maximumSize) {
    inside.refineToMaximumSize(candidates, *cells.maximumSize, minimumGap);
  } else if (cells.minimumNumber) {
    int number = static_cast<int>(std::min(*cells.minimumNumber, PRJKeyPointList::mostCells));
    // With `whole` the number is meant for the full length of an object, and the box may be just a
    // part of it.
    if (whole) {
      number = scaleCellCount(number, static_cast<float>(box.size()[index]), static_cast<float>(whole->size()[index]));
    }
    // What lies between two faces that almost meet is none of the cells that were asked for.
    if (run.rules.row().sinceVersion6) number += inside.countCellsBelow(minimumGap);
    // The last argument decides whether lines that found no place of their own may also go into
    // the outer cells of an interval.
    inside.applyMinimumNumber(candidates, number, minimumGap, run.rules.row().sinceVersion6);
  }
  axes[index].mergePoints(inside);
}

// The number is a total for the whole extent, and present cells count towards it. With lines at 0
// and 10 on an extent from 0 to 10, a number of 4 asks for three more lines.
void GridSpace::distributeAxisByNumber(int index, int number, float minimumGap) {
  axes[index].applyMinimumNumber(run.keySpace->axes[index], number, minimumGap, run.rules.row().sinceVersion6);
}

// The size is a share of the extent of the axis, not of the distance between its lines: 5 percent
// of an extent of 200 limits cells to 10.
void GridSpace::refineAxis(int index, double percentOfExtent, float minimumGap) {
  const double extent = axes[index].getHigh() - axes[index].getLow();
  axes[index].refineToMaximumSize(run.keySpace->axes[index], static_cast<float>(percentOfExtent * extent / 100),
                                  minimumGap);
}

void GridSpace::applyGridConstraints(PRJTransfObj& object) {
  object.applyGridConstraintsToSpace(*this);
  for (int i = 0; i < 3; ++i) {
    const auto [constraint, reversed] = object.constraintAlong(indexToAxis(i));
    if (!constraint) continue;
    const float gap = gapOf(object, i, object.grid.axisSpaces[i]);
    const ZYNDoubleBox inside = constrainedBoxOf(run, object);
    // Without the version rule this is false, and the inflation box alone decides.
    const bool hasLength = run.rules.row().sinceVersion6 && !nearlyEqual(inside.lo[i], inside.hi[i]);
    if (hasLength || object.getInflationBoxForDimension(i).usable) {  // a bar may be thinner than a cell
      const ZYNDoubleBox whole = object.getCachedGlobalBox(run.boxes);
      distributeAxis(inside, i, cellsOf(*constraint), gap, &whole);
    }
    for (const Side side : {Side::low, Side::high}) {
      const std::optional<ZYNDoubleBox> region = object.getReferenceGapBox(side, i);
      if (!region) continue;
      // A reversed constraint runs against the axis, so the region on the low side takes what it
      // prescribes for its high side. No `whole` is passed on, so a number applies to the region
      // unscaled.
      const auto regional = constraint->makeInflationConstraint(reversed ? oppositeSide(side) : side);
      distributeAxis(*region, i, cellsOf(*regional), gap);
    }
  }
}

void GridSpace::applyGridPatch(const PRJGridPatch& patch, float minimumGap) {
  const int i = PRJKeyPointList::directionToIndex(static_cast<int>(patch.getDirection()));
  const PatchRule rule = patch.getRule();
  GridSpaceAxis& axis = axes[i];
  // A patch that the extent does not contain is left out entirely, not cut to fit.
  if (!axis.containsPatch(rule)) return;

  std::vector<float> places{rule.start, rule.end};
  if (rule.distribution == PatchDistribution::symmetricalPower) places.push_back((rule.start + rule.end) / 2);
  axis.addNearestReferencePoints(places, run.keySpace->axes[i]);
  // Uneven steps cannot be expressed as a size or number of cells, so their computed positions are
  // matched to candidates one by one. With a maximum size, just the ends and a possible middle are
  // taken.
  if (rule.distribution != PatchDistribution::uniform) {
    if (rule.stepType != PatchStepType::maximumSize) {
      axis.addNearestReferencePoints(patch.applied.positions, run.keySpace->axes[i]);
    }
    return;
  }

  Cells cells;
  if (rule.stepType == PatchStepType::maximumSize) {
    cells.maximumSize = rule.maximumSize;
  } else {
    const bool more = rule.stepType == PatchStepType::additionalSteps;
    // Lines between the ends plus one gives the cells already there. Three such lines make 4
    // cells, and 2 additional steps then ask for 6.
    const int present = more ? axis.countPointsBetween(rule.start, rule.end) + 1 : 0;
    cells.minimumNumber = static_cast<uint32_t>(patch.applied.count) + static_cast<uint32_t>(present);
  }
  const ZYNDoubleBox applied = patch.getAppliedBox(patch.getDirection());
  if (!nearlyEqual(applied.lo[i], applied.hi[i])) distributeAxis(applied, i, cells, minimumGap);
}

// Gives the lines around the box as indices, a low and a high one per axis. For lines at 0, 10, 20
// and 30, a box from 10 to 25 gives 1 and 3; one that ends at 20 gives 1 and 2, or 3 if widened.
ZYNIntBox GridSpace::computeCellBox(const ZYNDoubleBox& box, bool widened, const ZYNIntBox* within) const {
  std::array<int, 3> low, high;
  for (int i = 0; i < 3; ++i) {
    const auto& lines = axes[i].getLines();
    const int count = static_cast<int>(lines.size());
    const int first = within ? within->lo[i] : 0, last = within ? within->hi[i] : count;
    // The last line at or below a position, or the one to begin with.
    const auto findBelow = [&](double position, int from) {
      const auto begin = lines.begin() + std::min(from + 1, count), end = lines.begin() + std::min(last, count);
      // The start can lie past the end when `from` is at the limit; the larger of the two then
      // makes the range empty instead of invalid.
      const auto above = std::partition_point(begin, std::max(begin, end), [=](const GridSpaceAxis::Line& line) {
        return atLeastNearly(position, line.position);
      });
      return std::max(static_cast<int>(above - lines.begin()) - 1, from);
    };
    low[i] = findBelow(box.lo[i], first);
    // Starting at the low line keeps the high index from falling below it, even for a box beneath
    // all lines.
    high[i] = findBelow(box.hi[i], low[i]);
    const bool onLine = high[i] < count && nearlyEqual(lines[high[i]].position, box.hi[i]);
    // The search stops before `within->hi`, so that line is reached by this step up. Without
    // `within` the cap is the number of lines: a box beyond the last line gets an index one past
    // it, which must not be used to read a line.
    if (widened || !onLine) high[i] = std::min(high[i] + 1, std::max(last, low[i]));
  }
  return {low[0], high[0], low[1], high[1], low[2], high[2]};
}
