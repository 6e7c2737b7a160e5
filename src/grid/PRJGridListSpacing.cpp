// The lines that a list gets between two positions: refinement, distribution and patches, and the even spacing between
// key points.
//
// Every step rounds to single precision, so the order of the operations is part of the result: the same model has to
// give the same grid.
#include <algorithm>
#include <cmath>
#include <optional>
#include <queue>

#include "base/NearlyEqual.h"
#include "grid/EvenSpacing.h"
#include "grid/LineRuns.h"
#include "grid/PRJGridList.h"

// --- Even spacing

// Spaces the grid points from `index` up to the next key point evenly between that and the point before `index`.
// Returns the index after the key point. A run without an end on either side stays as it is.
int PRJGridList::spaceRun(int index) {
  int upper = index;
  while (upper < getNumPoints() && points_[upper].isGridPoint()) ++upper;
  const int lower = index - 1;
  if (lower < 0 || upper == getNumPoints()) return upper + 1;
  const EvenSpacing spacing(getPosition(lower), getPosition(upper), upper - index);
  spacing.forEach([&](float position) { points_.setPosition(index++, position); });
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

// Adds lines to a list between two positions, one at a time. Where the next one goes is decided on the interval alone,
// as if it had key points at both ends; the list itself need not have a line there. The list gets its lines at the end.
class PRJGridList::Filling {
 public:
  struct Gap {
    float width = 0;
    int run = 0;
    LineRuns::Cell cell{};
    float middle() const { return (cell.lower + cell.upper) * 0.5f; }
    // The widest comes first, of equal ones the lowest.
    friend bool operator<(const Gap& a, const Gap& b) {
      return a.width < b.width || (a.width == b.width && a.cell.lower > b.cell.lower);
    }
  };

  Filling(PRJGridList& list, float low, float high, float tolerance)
      : list_(list), low_(low), high_(high), tolerance_(tolerance < 1e-15f ? 1e-9f : tolerance), interval_(low) {
    const auto [begin, end] = list.pointsWithin(low, high);
    float last = low;
    for (int i = begin; i < end; ++i) {
      const float position = list.getPosition(i);
      if (!isApart({last, high}, position, tolerance_)) continue;
      if (list.isKeyPointAt(i)) {
        interval_.appendEnd(position);
      } else {
        interval_.appendGridPoint(position);
      }
      last = position;
      ++cells_;
    }
    interval_.appendEnd(high);
    findGaps();
  }

  int cells() const { return cells_; }
  void setTolerance(float tolerance) { tolerance_ = tolerance; }
  const Gap& widest() const { return gaps_.top(); }

  // A line in the widest cell. False when nothing has changed.
  bool add(float position) {
    const Gap gap = widest();
    const bool isFirst = !lines_, fits = isApart(gap.cell, position, tolerance_);
    if (fits) {
      interval_.insert(gap.run, gap.cell, position);
      ++cells_;
    }
    if (isFirst) readLines();
    const bool fitsInList = isSame_ ? fits : addToList(position);
    if (isFirst) {  // evens out all runs
      interval_.spaceAll();
      lines_->spaceAll();
      findGaps();
      isSame_ = tolerance_ == list_.currentTolerance_ && list_.workingLow_ <= low_ && high_ <= list_.workingHigh_ &&
                lines_->endWith(interval_);
    } else if (fits) {
      gaps_.pop();
      findGap(gap.run);
    }
    return isFirst || fits || fitsInList;
  }

  // As often as asked for, while the widest cell is wider than `narrowest`.
  void halveWidest(int times, double narrowest) {
    const double all = static_cast<double>(cells_) + times;
    for (bool isFirst = true; times > 0; --times, isFirst = false) {
      if (!(widest().width > narrowest) || !add(widest().middle())) return;
      if (isFirst) times -= addCertain(std::max(narrowest, findCertainWidth(all)));
    }
  }

  // Takes in at once all lines that come in before the cells of each run are no wider than `width` on the average: as
  // long as they are, one of them is that wide, too. Answers how many. Several runs have to be left enough lines for
  // it.
  int addCertain(double width) {
    if (!isSame_) return 0;
    const int before = cells_;
    const double widest = std::max(width, 2 * (tolerance_ + 2 * rounding())) * 1.00001;
    for (int run = 0; run < interval_.getNumRuns(); ++run) {
      const int missing = interval_.countCells(run, widest) - interval_.countCells(run);
      interval_.addPoints(run, missing);
      cells_ += missing;
    }
    findGaps();
    return cells_ - before;
  }

  // So wide that all runs reach it with no more cells than these, whatever their lines lose by rounding.
  double findCertainWidth(double cells) const {
    for (double width = (static_cast<double>(high_) - low_) / cells;;) {
      double needed = 0, most = 0;
      for (int run = 0; run < interval_.getNumRuns(); ++run) {
        const int ofRun = interval_.countCells(run, width);
        needed += ofRun;
        most = std::max<double>(most, ofRun);
      }
      if (needed <= cells) return most < cells ? width + most * rounding() : width;
      width *= std::max(1.02, (needed / cells + 3) / 4);
    }
  }

  void finish() {
    if (!lines_) return;
    if (isSame_) lines_->takeEnd(interval_);
    int start = from_;  // the index of the first line in the run
    for (int run = 0; run < lines_->getNumRuns(); ++run) start += lines_->getRun(run).original + 1;
    auto special = lines_->getSpecials().rbegin();
    for (int run = lines_->getNumRuns() - 1; run >= 0; --run) {
      const auto [original, count] = lines_->getRun(run);
      start -= original + 1;
      // From the last to the first: what comes in above a special point, and then the rest.
      int above = count, left = original;
      const auto addAbove = [&](int place, int index) {
        const int added = above - place - (left - index);
        if (added > 0) list_.points_.insertGridPoints(start + index, added);
        above = place, left = index;
      };
      for (; special != lines_->getSpecials().rend() && special->run == run; ++special) {
        addAbove(special->place, special->original);
      }
      addAbove(0, 0);
      if (const std::vector<float>* const uneven = lines_->findUneven(run)) {
        for (int i = 0; i < count; ++i) list_.setGridPointPosition(start + i, (*uneven)[i]);
      } else {
        list_.spaceRun(start);
      }
    }
  }

 private:
  static bool isApart(const LineRuns::Cell& cell, float position, float tolerance) {
    return PRJGridList::isApart(cell.lower, position, tolerance) &&
           PRJGridList::isApart(position, cell.upper, tolerance);
  }

  // By how much a step can be off.
  double rounding() const { return std::max(std::abs(low_), std::abs(high_)) * 0x1p-24; }

  // The lines of the list that can move.
  void readLines() {
    from_ = std::max(list_.findCellIndex(low_), 0);
    const float reach = list_.findCellIndex(high_) < 0 ? LineRuns::endless : high_;
    lines_.emplace(from_ > 0 ? list_.getPosition(from_ - 1) : -LineRuns::endless, reach);
    for (int i = from_; i < list_.getNumPoints(); ++i) {
      const PRJBasePoint& point = list_.getPoint(i);
      if (point.isGridPoint()) {
        lines_->appendGridPoint(point.getPosition(), !point.isPlain());
      } else {
        lines_->appendEnd(point.getPosition());
        if (point.getPosition() >= reach) return;
      }
    }
    lines_->appendEnd(LineRuns::endless);
  }

  bool addToList(float position) {
    const std::optional<float> allowed = list_.findAllowedPosition(position);
    if (!allowed) return false;
    const int run = lines_->findRun(*allowed);
    const LineRuns::Cell cell = lines_->findCell(run, *allowed);
    if (!isApart(cell, *allowed, list_.currentTolerance_)) return false;
    lines_->insert(run, cell, *allowed);
    return true;
  }

  void findGaps() {
    gaps_ = {};
    for (int run = 0; run < interval_.getNumRuns(); ++run) findGap(run);
  }
  void findGap(int run) {
    const LineRuns::Cell cell = interval_.findWidestCell(run);
    gaps_.push({cell.width(), run, cell});
  }

  PRJGridList& list_;
  float low_, high_, tolerance_;
  LineRuns interval_;
  int cells_ = 1;
  std::priority_queue<Gap> gaps_;  // the widest cell of each run
  std::optional<LineRuns> lines_;  // of the list, once a line has come in
  int from_ = 0;                   // the index of the first of them
  bool isSame_ = false;            // whether the list goes on like the interval
};

bool PRJGridList::refineToMaxSize(float low, float high, float maximumSize, float tolerance, bool allowsRounding) {
  if (!(maximumSize > 0) || tolerance > maximumSize || nearlyEqual(maximumSize, tolerance)) return false;
  currentTolerance_ = tolerance;
  if (!(low < high)) return false;
  // An allowance that takes no cell away, however many there are.
  if (allowsRounding) maximumSize *= 1 + std::min(0.002F, maximumSize / (2 * (high - low)));
  Filling filling(*this, low, high, getTolerance());
  filling.setTolerance(tolerance);

  auto gap = filling.widest();
  if (gap.width <= maximumSize) smoothBetween(low, high);
  bool isFirst = true;
  while (gap.width > maximumSize && !nearlyEqual(maximumSize, gap.width)) {
    const int cells = filling.cells();
    filling.add(2.0 * maximumSize > gap.width ? gap.middle() : gap.cell.lower + maximumSize);
    if (filling.cells() == cells) break;
    if (isFirst) filling.addCertain(maximumSize);
    isFirst = false;
    gap = filling.widest();
  }
  filling.finish();
  return true;
}

bool PRJGridList::distributeCells(float low, float high, int cells, float minimumGap) {
  if (cells < 1 || low > high || nearlyEqual(low, high)) return false;
  Filling filling(*this, low, high, getTolerance());
  currentTolerance_ = minimumGap;
  filling.setTolerance(minimumGap);

  const int missing = cells - filling.cells();
  if (missing > 0) {
    filling.halveWidest(missing, 2.0 * minimumGap);
    filling.finish();
  } else {
    smoothBetween(low, high);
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

// A key point there, or the line that it would join becomes one.
void PRJGridList::fixLineAt(float position) {
  if (insertPoint(PRJBasePoint::createKeyPoint(position))) return;
  const int line = findCellIndex(position);
  if (points_.holds(line)) points_[line].makeKeyPoint();
}

void PRJGridList::applyPatchDistribution(const PatchRule& rule, AppliedPatch& applied, bool fixesEnds) {
  if (!canApplyPatch(rule)) return;
  applied.positions.clear();
  if (rule.start >= rule.end) return;
  const bool uniform = rule.distribution == PatchDistribution::uniform;
  const bool sized = rule.stepType == PatchStepType::maximumSize;
  if (sized && (!uniform || !(rule.maximumSize > 0) || currentTolerance_ > rule.maximumSize)) return;
  if (fixesEnds) fixLineAt(rule.start), fixLineAt(rule.end);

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

// Each of them is worked out, also where lines already stand too close for another one.
int powerLinesToAdd(const PatchRule& rule, int cells) {
  constexpr int most = 100'000;
  return std::min(cellsToAdd(rule, cells), most);
}

}  // namespace

// The lines are grid points, which later smoothing keeps evenly spread.
void PRJGridList::applyUniformPatch(const PatchRule& rule, AppliedPatch& applied) {
  Filling filling(*this, rule.start, rule.end, defaultTolerance_);
  for (const float end : {rule.start, rule.end}) insertPoint({PRJBasePoint::keyPoint, end});
  applied.start = getCellStart(rule.start);
  applied.end = getCellStart(rule.end);

  bool added = false;
  if (rule.stepType == PatchStepType::maximumSize) {
    for (auto gap = filling.widest(); gap.width - rule.maximumSize > currentTolerance_; gap = filling.widest()) {
      const int cells = filling.cells();
      filling.add(gap.cell.lower + rule.maximumSize);
      added = true;
      if (filling.cells() == cells) break;
    }
  } else {
    const int missing = cellsToAdd(rule, filling.cells());
    filling.halveWidest(missing, 0);
    added = missing > 0;
  }
  filling.finish();
  if (!added) smoothBetween(rule.start, rule.end);
}

// The lines of a power distribution are key points, so smoothing leaves them where they are.
void PRJGridList::applyPowerPatch(const PatchRule& rule, AppliedPatch& applied) {
  PRJGridList interval = copyPlaces(rule.start, rule.end, defaultTolerance_);
  mergePoints(interval);
  applied.start = getCellStart(rule.start);
  applied.end = getCellStart(rule.end);

  const float size = rule.end - rule.start;
  const int lines = powerLinesToAdd(rule, interval.getNumPoints() - 1);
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
  const int lines = powerLinesToAdd(rule, lower.getNumPoints() - 1) / 2;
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
