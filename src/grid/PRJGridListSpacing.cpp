// The lines that a list gets between two positions: refinement, distribution and patches, and the even spacing between
// key points.
//
// Every step rounds to single precision, so the order of the operations is part of the result: the same model has to
// give the same grid.
#include <algorithm>
#include <cmath>
#include <queue>

#include "base/NearlyEqual.h"
#include "grid/PRJGridList.h"

// --- Even spacing

// Spaces the grid points from `index` up to the next key point evenly between that and the point before `index`.
// Returns the index after the key point. A run without an end on either side stays as it is.
int PRJGridList::spaceRun(int index) {
  int upper = index;
  while (upper < getNumPoints() && points_[upper].isGridPoint()) ++upper;
  const int lower = index - 1;
  if (lower < 0 || upper == getNumPoints()) return upper + 1;
  float position = points_[lower].getPosition();
  const float step = (points_[upper].getPosition() - position) / static_cast<float>(upper - lower);
  for (int i = index; i < upper; ++i) points_[i].setPosition(position += step);
  return upper + 1;
}

void PRJGridList::smoothRange(int from, int to) {
  const int end = to < 0 ? getNumPoints() : std::min(to, getNumPoints());
  for (int i = std::max(from, 0); i < end;) i = spaceRun(i);
}

// --- Filling an interval

// A list of the interval alone: key points at both ends, and where the lines between stand. It knows no objects.
PRJGridList PRJGridList::copyPlaces(float low, float high, float tolerance) const {
  PRJGridList interval(low, high, tolerance, direction_);
  const auto [begin, end] = pointsWithin(low, high);
  for (int i = begin; i < end; ++i) {
    interval.insertPoint({isKeyPointAt(i) ? PRJBasePoint::keyPoint : PRJBasePoint::gridPoint, getPosition(i)});
  }
  return interval;
}

// Adds lines to a list between two positions, one at a time. Where the next one goes is decided on a list of the
// interval alone, which has key points at both ends; the list itself need not have a line there.
//
// The first line evens out all runs between key points. A run that is even stays as it is until it gets a line, so
// after that only this run is spaced anew and searched for its widest cell.
class PRJGridList::Filling {
 public:
  struct Gap {
    float width, lower, upper;
    float middle() const { return (lower + upper) * 0.5f; }
    // The widest comes first, of equal ones the lowest.
    friend bool operator<(const Gap& a, const Gap& b) {
      return a.width < b.width || (a.width == b.width && a.lower > b.lower);
    }
  };

  Filling(PRJGridList& list, float low, float high, float tolerance)
      : list_(list), interval_(list.copyPlaces(low, high, tolerance)), low_(low), high_(high) {
    findGaps();
  }

  const PRJGridList& interval() const { return interval_; }
  int cells() const { return interval_.getNumPoints() - 1; }
  void setTolerance(float tolerance) { interval_.setTolerance(tolerance); }
  Gap widest() const { return gaps_.empty() ? Gap{} : gaps_.top(); }

  // A line in the widest cell. False when nothing has changed.
  bool add(float position) {
    const int inInterval = interval_.place(PRJBasePoint::create(position));
    if (!even_) {
      from_ = list_.findCellIndex(low_);
      interval_.smoothAll();
      list_.place(PRJBasePoint::create(position));
      list_.smoothRange(from_, list_.findCellIndex(high_));
      findGaps();
      return even_ = true;
    }
    if (inInterval >= 0) {
      gaps_.pop();
      const int start = interval_.runStart(inInterval, 0);
      interval_.spaceRun(start);
      findGap(start - 1);
    }
    const int inList = list_.place(PRJBasePoint::create(position));
    if (inList >= 0) {
      const int start = list_.runStart(inList, from_), to = list_.findCellIndex(high_);
      if (to < 0 || start < to) list_.spaceRun(start);
    }
    return inInterval >= 0 || inList >= 0;
  }

 private:
  void findGaps() {
    gaps_ = {};
    for (int i = 0; i < cells();) i = findGap(i);
  }

  // Notes the widest cell between a key point and the next one, whose index it returns.
  int findGap(int keyPoint) {
    const BasePointArray& points = interval_.points_;
    Gap widest{};
    float lower = points[keyPoint].getPosition();
    int i = keyPoint;
    do {
      const float upper = points[++i].getPosition();
      if (i == keyPoint + 1 || upper - lower > widest.width) widest = {upper - lower, lower, upper};
      lower = upper;
    } while (i < cells() && points[i].isGridPoint());
    gaps_.push(widest);
    return i;
  }

  PRJGridList& list_;
  PRJGridList interval_;
  float low_, high_;
  int from_ = 0;                   // the first index of the list that may move
  bool even_ = false;              // whether all runs of the interval are
  std::priority_queue<Gap> gaps_;  // the widest cell of each run
};

// The first grid point of the run that holds `index`, not before `from`.
int PRJGridList::runStart(int index, int from) const {
  while (index > std::max(from, 0) && points_[index - 1].isGridPoint()) --index;
  return index;
}

bool PRJGridList::refineToMaxSize(float low, float high, float maximumSize, float tolerance) {
  if (tolerance > maximumSize || nearlyEqual(maximumSize, tolerance)) return false;
  Filling filling(*this, low, high, getTolerance());
  currentTolerance_ = tolerance;
  if (filling.cells() < 1) return false;
  filling.setTolerance(tolerance);

  auto gap = filling.widest();
  if (gap.width <= maximumSize) smoothBetween(low, high);
  while (gap.width > maximumSize && !nearlyEqual(maximumSize, gap.width)) {
    const int cells = filling.cells();
    filling.add(2.0 * maximumSize > gap.width ? gap.middle() : gap.lower + maximumSize);
    if (filling.cells() == cells) break;
    gap = filling.widest();
  }
  return true;
}

bool PRJGridList::distributeCells(float low, float high, int cells, float minimumGap) {
  if (cells < 1 || low > high || nearlyEqual(low, high)) return false;
  Filling filling(*this, low, high, getTolerance());
  currentTolerance_ = minimumGap;
  filling.setTolerance(minimumGap);

  int missing = cells - filling.cells();
  if (missing <= 0) smoothBetween(low, high);
  for (; missing > 0; --missing) {
    const auto gap = filling.widest();
    if (!(gap.width > 2.0 * minimumGap) || !filling.add(gap.middle())) break;
  }
  return true;
}

// --- Patches

bool PRJGridList::canApplyPatch(const PatchRule& rule) const {
  const CellRange cells = getCellRange(rule.start, rule.end);
  const float first = getPosition(0), last = getPosition(getNumPoints() - 1);
  return cells.first > 0 && cells.last > 0 && (rule.start >= first || nearlyEqual(rule.start, first)) &&
         (rule.end <= last || nearlyEqual(rule.end, last));
}

void PRJGridList::applyPatchDistribution(const PatchRule& rule, AppliedPatch& applied) {
  if (!canApplyPatch(rule)) return;
  applied.positions.clear();
  if (rule.start >= rule.end) return;
  const bool uniform = rule.distribution == PatchDistribution::uniform;
  const bool sized = rule.stepType == PatchStepType::maximumSize;
  if (sized && (!uniform || !(rule.maximumSize > 0) || currentTolerance_ > rule.maximumSize)) return;

  if (uniform) {
    applyUniformPatch(rule, applied);
  } else if (rule.distribution == PatchDistribution::symmetricalPower) {
    applySymmetricalPatch(rule, applied);
  } else {
    applyPowerPatch(rule, applied);
  }
  applied.count = sized ? 0 : rule.count;
}

namespace {

int cellsToAdd(const PatchRule& rule, int cells) {
  return rule.stepType == PatchStepType::minimumNumber ? std::max(rule.count - cells, 0) : rule.count;
}

}  // namespace

// The lines are grid points, which later smoothing keeps evenly spread.
void PRJGridList::applyUniformPatch(const PatchRule& rule, AppliedPatch& applied) {
  Filling filling(*this, rule.start, rule.end, defaultTolerance_);
  mergePoints(filling.interval());
  applied.start = getCellStart(rule.start);
  applied.end = getCellStart(rule.end);

  bool added = false;
  if (rule.stepType == PatchStepType::maximumSize) {
    for (auto gap = filling.widest(); gap.width - rule.maximumSize > currentTolerance_; gap = filling.widest()) {
      const int cells = filling.cells();
      filling.add(gap.lower + rule.maximumSize);
      added = true;
      if (filling.cells() == cells) break;
    }
  } else {
    for (int i = cellsToAdd(rule, filling.cells()); i > 0; --i) {
      added = true;
      if (!filling.add(filling.widest().middle())) break;
    }
  }
  if (!added) smoothBetween(rule.start, rule.end);
}

// The lines of a power distribution are key points, so smoothing leaves them where they are.
void PRJGridList::applyPowerPatch(const PatchRule& rule, AppliedPatch& applied) {
  PRJGridList interval = copyPlaces(rule.start, rule.end, defaultTolerance_);
  mergePoints(interval);
  applied.start = getCellStart(rule.start);
  applied.end = getCellStart(rule.end);

  const float size = rule.end - rule.start;
  const int lines = cellsToAdd(rule, interval.getNumPoints() - 1);
  for (int i = 1; i <= lines; ++i) {
    float part;
    if (rule.distribution == PatchDistribution::increasingPower) {
      part = static_cast<float>(std::pow(i / (lines + 1.0), rule.power));
    } else {
      const double left = 1.0 - static_cast<float>(i) / static_cast<float>(lines + 1.0);
      part = 1.0f - static_cast<float>(std::pow(left, rule.power));
    }
    applied.positions.push_back(rule.start + part * size);
    interval.insertKeyPointDefault(nullptr, applied.positions.back());
  }
  mergePoints(interval);
}

// Two halves that mirror each other. Their number of cells is decided on the lower one.
void PRJGridList::applySymmetricalPatch(const PatchRule& rule, AppliedPatch& applied) {
  const float half = (rule.end - rule.start) * 0.5f, centre = rule.start + half;
  PRJGridList lower = copyPlaces(rule.start, centre, defaultTolerance_);
  PRJGridList upper = copyPlaces(centre, rule.end, defaultTolerance_);

  const auto add = [&](PRJGridList& list, float position) {
    list.insertKeyPointDefault(nullptr, position);
    applied.positions.push_back(position);
  };
  const int lines = cellsToAdd(rule, lower.getNumPoints() - 1) / 2;
  for (int i = 1; i <= lines; ++i) {
    const double part = static_cast<float>(i) / static_cast<float>(lines + 1.0);
    add(upper, centre + static_cast<float>(1.0 - std::pow(1.0 - i / (lines + 1.0), rule.power)) * half);
    add(lower, rule.start + static_cast<float>(std::pow(part, rule.power)) * half);
  }
  mergePoints(lower);
  mergePoints(upper);
  applied.start = getCellStart(rule.start);
  applied.end = getCellStart(rule.end);
}
