/*
 * Turns points, box faces, patches and size constraints into the lines of a grid, kept as one list
 * for each direction. Faces go in first as key points; constraints then divide the space between
 * faces that are already there, so the order of calls matters. The current rules decide how faces
 * are read, which tolerances apply and how cells are refined, so they have to be set before the
 * calls that depend on them. Callers speak of directions 1 to 3, while boxes, constraints and
 * lists are indexed from 0 to 2.
 */
#include "grid/PRJKeyPointList.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "base/Axis.h"
#include "files/OSFile.h"
#include "model/GridConstIF.h"

namespace {

PRJGridList makeList(const ZYNDoubleBox& domain, float tolerance, const KeyPointCreator* creator, int index) {
  const auto [low, high] = intervalOf(domain, index, creator != nullptr);
  PRJGridList list(low, high, creator, tolerance, indexToAxis(index));
  list.setDomainSize(static_cast<float>(domain.size()[index]));
  return list;
}

// Keeps the lines of a list within a range while faces are added.
class WorkingRange {
 public:
  // Nothing is saved of an earlier range, so two of these must not be nested on one list. The list
  // has to outlive the object.
  WorkingRange(PRJGridList& list, const LineInterval& range) : list_(list) {
    list_.setWorkingRange(range.low, range.high);
  }
  // A copy would reset the range as soon as it went away, while the original still relied on it.
  WorkingRange(const WorkingRange&) = delete;
  WorkingRange& operator=(const WorkingRange&) = delete;
  ~WorkingRange() { list_.resetWorkingRange(); }

 private:
  PRJGridList& list_;
};

}  // namespace

// The lists are declared before the rules and so are built first; no rule can be asked here.
// Whether there is a creator settles how the faces of the domain are read.
PRJKeyPointList::PRJKeyPointList(const ZYNDoubleBox& domain, const std::array<float, 3>& tolerances,
                                 const KeyPointCreator* creator)
    : lists_{makeList(domain, tolerances[0], creator, 0), makeList(domain, tolerances[1], creator, 1),
             makeList(domain, tolerances[2], creator, 2)} {}

PRJKeyPointList::PRJKeyPointList(const std::array<std::span<const float>, 3>& positions, bool carriesBoundaryFlags)
    : lists_{PRJGridList(positions[0], 1, carriesBoundaryFlags), PRJGridList(positions[1], 2, carriesBoundaryFlags),
             PRJGridList(positions[2], 3, carriesBoundaryFlags)} {}

// The braces guarantee evaluation from left to right. That matters because all three lists draw on
// the same source, where x, y and z follow one another.
PRJKeyPointList::PRJKeyPointList(const LineSource& lines, GridFilePoints points, bool carriesBoundaryFlags)
    : lists_{PRJGridList(lines, 1, points, carriesBoundaryFlags), PRJGridList(lines, 2, points, carriesBoundaryFlags),
             PRJGridList(lines, 3, points, carriesBoundaryFlags)} {}

PRJKeyPointList::PRJKeyPointList(OSFile& file, GridFilePoints points, bool carriesBoundaryFlags)
    : PRJKeyPointList(linesOf(file), points, carriesBoundaryFlags) {}

int PRJKeyPointList::getNumPoints(int direction) const {
  // The test is needed because getGridList takes an unknown direction for z: direction 7 would
  // otherwise report the number of z lines.
  return axisToIndex(direction) < 0 ? 0 : getGridList(direction).getNumPoints();
}

// --- Points and faces become key points

void PRJKeyPointList::insertPoint(const Vector3D& position) { insertKeyPoint(position, nullptr, {}); }

void PRJKeyPointList::insertKeyPoint(const Vector3D& position, KeyPointCreator* creator,
                                     const AxisConstraints& constraints) {
  for (int i = 0; i < 3; ++i) {
    // A constraint without a minimum size counts as none here, and the list's own default
    // tolerance is used.
    const bool sized = constraints[i] && constraints[i]->hasMinimumSize();
    const float tolerance = sized ? constraints[i]->getMinimumSize() : lists_[i].getDefaultTolerance();
    lists_[i].insertKeyPoint(creator, static_cast<float>(position[i]), tolerance);
  }
}

// An unknown direction is refused before anything is inserted, or its faces would end up among the
// z lines.
bool PRJKeyPointList::insertKeyPointPair(KeyPointCreator* creator, float low, float high, int direction,
                                         float tolerance) {
  if (axisToIndex(direction) < 0) return false;
  PRJGridList& list = getGridList(direction);
  // Both results are stored before they are combined, so the high face is inserted even when the
  // low one did not become a new line.
  const bool lowInserted = list.insertKeyPointFlagged(creator, low, tolerance, Side::low);
  const bool highInserted = list.insertKeyPointFlagged(creator, high, tolerance, Side::high);
  return lowInserted && highInserted;
}

bool PRJKeyPointList::addBoxFacesTolerance(const ZYNDoubleBox& box, KeyPointCreator* object, float tolerance) {
  bool inserted = false;
  for (int i = 0; i < 3; ++i) {
    const auto [low, high] = intervalOf(box, i, rules_.row().readsSizes);
    inserted = insertKeyPointPair(object, low, high, indexToAxis(i), tolerance);
  }
  return inserted;
}

void PRJKeyPointList::addBoxKeyPointsInSpace(const ZYNDoubleBox& box, KeyPointCreator* object,
                                             const AxisConstraints& constraints,
                                             const std::array<const SpaceLimits*, 3>& spaces) {
  const ZYNDoubleBox& range = rules_.row().readsSizes && spaces[0] ? spaces[0]->box : box;
  for (int i = 0; i < 3; ++i) {
    // Lives for one round of the loop, so each list is restricted only while its own two faces go
    // in.
    const WorkingRange within(lists_[i], intervalOf(range, i, true));
    const auto [low, high] = intervalOf(box, i, true);
    // Where the object stands in no space, default limits are used. Binding them to a const
    // reference keeps the temporary alive until the end of the round.
    const SpaceLimits& limits = spaces[i] ? *spaces[i] : SpaceLimits();
    insertKeyPointPair(object, low, high, indexToAxis(i), constraintTolerance(limits, indexToAxis(i), constraints[i]));
  }
}

void PRJKeyPointList::addGridSpaceKeyPoints(KeyPointCreator* space, const SpaceLimits& limits,
                                            const SpaceLimits* holder, bool useMinimumCellSize) {
  using enum GridRuleRow::SpaceTolerance;
  const GridRuleRow& rule = rules_.row();
  // The rule can demand the minimum cell size, leave the choice to the caller, or do neither; then
  // the caller's flag has no effect and the tolerance is 1e-6.
  const bool sized = rule.spaceTolerance == minimumCellSize || (rule.spaceTolerance == asAsked && useMinimumCellSize);
  // Before version 6 the faces of a nested space may use the range of its holder; otherwise the
  // range is that of the space itself.
  const ZYNDoubleBox& range = !rule.sinceVersion6 && holder ? holder->box : limits.box;
  for (int i = 0; i < 3; ++i) {
    const WorkingRange within(lists_[i], intervalOf(range, i, rule.readsSizes));
    const auto [low, high] = intervalOf(limits.box, i, rule.readsSizes);
    insertKeyPointPair(space, low, high, indexToAxis(i), sized ? limits.minimumCellSize[i] : 1e-6f);
  }
}

// --- The lines between two faces

float PRJKeyPointList::constraintTolerance(const SpaceLimits& limits, int direction, const GridConstIF* constraint) {
  const float finest = limits.minimumCellSize[directionToIndex(direction)];
  // A constraint can only tighten the limit: with a finest cell of 0.01, a minimum size of 0.05
  // still gives 0.01, while 0.002 gives 0.002.
  return constraint && constraint->hasMinimumSize() ? std::min(constraint->getMinimumSize(), finest) : finest;
}

int scaleCellCount(int cells, float part, float whole) {
  // 10 cells over a part of 3 in a whole of 4 make 7.5, so the part gets 8. A part as large as the
  // whole keeps the full number, which also avoids dividing by a whole of zero.
  return whole > part ? static_cast<int>(std::ceil(static_cast<float>(cells) * part / whole)) : cells;
}

// A minimum number of cells takes precedence; the maximum size is looked at only when no number is
// given. With neither, the lines stay as they are.
void PRJKeyPointList::applyConstraint(const ZYNDoubleBox& box, int index, const GridConstIF& constraint,
                                      const SpaceLimits& limits, const ZYNDoubleBox* whole) {
  PRJGridList& list = lists_[index];
  const float tolerance = constraintTolerance(limits, indexToAxis(index), &constraint);
  const float extent = static_cast<float>(box.size()[index]);
  const float low = static_cast<float>(box.lo[index]), high = low + extent;

  if (const auto number = constraint.getMinimumNumber()) {
    // The cap comes before the conversion, as a larger unsigned number might not fit an int:
    // 3000000000 becomes 1073741824.
    int cells = static_cast<int>(std::min(*number, mostCells));
    if (whole) cells = scaleCellCount(cells, extent, static_cast<float>(whole->size()[index]));
    if (limits.rejected) {
      // With rejected limits the number becomes a largest cell size instead of an even layout: 8
      // cells between 0 and 2 allow cells of up to 0.25.
      list.refineToMaxSize(low, high, static_cast<float>(box.hi[index] - box.lo[index]) / static_cast<float>(cells),
                           tolerance, rules_.row().sinceVersion6);
    } else {
      // What lies between two faces that almost meet is none of the cells that were asked for.
      if (rules_.row().sinceVersion6) cells += list.countCellsBelow(tolerance, low, high);
      list.distributeCells(low, high, cells, tolerance);
    }
  } else if (const auto size = constraint.getMaximumSize()) {
    list.refineToMaxSize(low, high, *size, tolerance, rules_.row().sinceVersion6);
  }
}

void PRJKeyPointList::applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints,
                                          const AxisLimits& limits, const ZYNDoubleBox* whole) {
  for (int i = 0; i < 3; ++i) {
    // A direction without a constraint is left untouched. Each direction goes by its own limits,
    // so they may come from different spaces.
    if (constraints[i]) applyConstraint(box, i, *constraints[i], limits[i], whole);
  }
}

void PRJKeyPointList::applyBoxConstraints(const ZYNDoubleBox& box, const AxisConstraints& constraints,
                                          const SpaceLimits& limits, const ZYNDoubleBox* whole) {
  // The same limits are copied for all three directions.
  applyBoxConstraints(box, constraints, AxisLimits{limits, limits, limits}, whole);
}

void PRJKeyPointList::addConstraintInDirection(const ZYNDoubleBox& box, int direction, GridConstIF* constraint,
                                               const SpaceLimits& limits) {
  if (constraint && axisToIndex(direction) >= 0) {
    // No whole box is passed, so the constraint's full number of cells applies to this box, even
    // if it is only part of something larger.
    applyConstraint(box, axisToIndex(direction), *constraint, limits, nullptr);
  }
}

void PRJKeyPointList::applyPatch(const PatchRule& rule, AppliedPatch& applied, int direction) {
  // Without this, a patch for an unknown direction would change the z lines.
  if (axisToIndex(direction) < 0) return;
  getGridList(direction).applyPatchDistribution(rule, applied, rules_.row().sinceVersion6);
}

float PRJKeyPointList::percentOfExtent(float percent, int direction) const {
  if (axisToIndex(direction) < 0) return 0;
  const PRJGridList& list = getGridList(direction);
  const float extent = list.getPointPosition(list.getNumPoints() - 1) - list.getPointPosition(0);
  // With lines from 2 to 10, 25 percent is a length of 2.
  return static_cast<float>(percent * (extent / 100.0));
}

// An unknown direction refines z here. The direction is mapped to 3 for the percentage as well,
// since percentOfExtent would return a cell size of 0 for the raw value.
bool PRJKeyPointList::refine(int direction, float percent, float minimumGap) {
  PRJGridList& list = getGridList(direction);
  return list.refineToMaxSize(list.getPointPosition(0), list.getPointPosition(list.getNumPoints() - 1),
                              percentOfExtent(percent, directionToIndex(direction) + 1), minimumGap,
                              rules_.row().sinceVersion6);
}

// As in refine, an unknown direction means z. The outermost lines of the list are the ends between
// which the cells are laid out.
bool PRJKeyPointList::distribute(int direction, int cells, float minimumGap) {
  PRJGridList& list = getGridList(direction);
  return list.distributeCells(list.getPointPosition(0), list.getPointPosition(list.getNumPoints() - 1), cells,
                              minimumGap);
}

void PRJKeyPointList::smoothAll() {
  for (PRJGridList& list : lists_) list.smoothAll();
}

// --- The text form

std::string PRJKeyPointList::toText() const { return lists_[0].toText() + lists_[1].toText() + lists_[2].toText(); }

bool PRJKeyPointList::write(OSFile& file) const {
  // Stops at the first list that fails, so the file may then hold only some of the directions. The
  // order x, y, z is the one in which the constructors read them back.
  return std::ranges::all_of(lists_, [&](const PRJGridList& list) { return list.write(file); });
}

std::ostream& PRJKeyPointList::print(std::ostream& out) const {
  // The letter is picked from the string by index. These headings set the output apart from
  // toText, which joins the lists without them.
  for (int i = 0; i < 3; ++i) out << "xyz"[i] << " grid \n" << lists_[i] << '\n';
  return out;
}

std::ostream& operator<<(std::ostream& out, const PRJKeyPointList& list) { return list.print(out); }
