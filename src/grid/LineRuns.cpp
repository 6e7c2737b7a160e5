/*
 * Follows how many lines each run between two key points gets. A run without stored positions is
 * told by its two ends and its count alone; the others keep theirs in ascending order. The list is
 * filled from below, the points of a run before its end. Insertions then change the counts, the
 * places of special lines and, where spacing is refused, the stored positions.
 */
#include "grid/LineRuns.h"

#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"

void LineRuns::appendGridPoint(float position, bool isSpecial) {
  std::vector<float>& run = uneven_[getNumRuns()];
  run.push_back(position);
  const int place = static_cast<int>(run.size());
  if (isSpecial) specials_.push_back({getNumRuns(), place, place});
}

void LineRuns::appendEnd(float position) {
  const std::vector<float>* const run = findUneven(getNumRuns());
  const int count = run ? static_cast<int>(run->size()) : 0;
  runs_.push_back({count, count});
  ends_.push_back(position);
}

const std::vector<float>* LineRuns::findUneven(int run) const {
  if (uneven_.empty()) return nullptr;
  const auto found = uneven_.find(run);
  return found == uneven_.end() ? nullptr : &found->second;
}

int LineRuns::findRun(float position) const {
  // The outer ends are left out of the search, so positions beyond them fall to the first or last
  // run; there must be at least one. With ends 0, 1 and 2, position 1 belongs to run 1, and so
  // does 5.
  const auto above = std::upper_bound(ends_.begin() + 1, ends_.end() - 1, position);
  return static_cast<int>(above - ends_.begin()) - 1;
}

LineRuns::Cell LineRuns::findCell(int run, float position) const {
  const std::vector<float>* const points = findUneven(run);
  if (!points) return spacing(run).findCell(position);
  const auto above = std::ranges::upper_bound(*points, position);
  return {above == points->begin() ? ends_[run] : above[-1], above == points->end() ? ends_[run + 1] : *above,
          static_cast<int>(above - points->begin())};
}

LineRuns::Cell LineRuns::findWidestCell(int run) const {
  const std::vector<float>* const points = findUneven(run);
  if (!points) return spacing(run).widest();
  Cell widest{ends_[run], points->front()};
  for (int i = 1; i <= std::ssize(*points); ++i) {
    const Cell cell{(*points)[i - 1], i < std::ssize(*points) ? (*points)[i] : ends_[run + 1], i};
    if (cell.width() > widest.width()) widest = cell;
  }
  return widest;
}

// By the first two lines after the lower end.
bool LineRuns::isSpaced(int run, float first, float second) const {
  if (std::isinf(ends_[run]) || std::isinf(ends_[run + 1])) return false;
  // With a reach of 10, lines at 9 and 12 leave the run uneven, as their middle 10.5 lies above
  // it; 9 and 10.5 let it be spaced.
  return reach_ > (first + second) * 0.5f || nearlyEqual(second, reach_);
}

void LineRuns::insert(int run, const Cell& cell, float position) {
  for (Special& special : specials_) {
    if (special.run == run && special.place > cell.below) ++special.place;
  }
  const bool isLowest = cell.below == 0;
  if (isSpaced(run, isLowest ? position : cell.lower, isLowest ? cell.upper : position)) {
    uneven_.erase(run);
  } else {
    std::vector<float>& points = uneven_[run];
    // The run was spaced until now, so its old positions are written out first; the count may grow
    // only afterwards.
    if (points.empty()) spacing(run).forEach([&](float point) { points.push_back(point); });
    points.insert(points.begin() + cell.below, position);
  }
  ++runs_[run].count;
}

void LineRuns::spaceAll() {
  std::erase_if(uneven_, [&](const auto& entry) {
    const auto& [run, points] = entry;
    return isSpaced(run, points[0], points.size() > 1 ? points[1] : ends_[run + 1]);
  });
}

int LineRuns::countCells(int run, double width) const {
  const double cells = std::ceil((static_cast<double>(ends_[run + 1]) - ends_[run]) / width);
  // The limit keeps the conversion to int in range for an infinite end or a tiny width.
  return std::max(countCells(run), static_cast<int>(std::min(cells, 1e9)));
}

bool LineRuns::endWith(const LineRuns& part) const {
  if (!uneven_.empty() || !part.uneven_.empty() || !specials_.empty() || runs_[0].count > 0) return false;
  const auto sameCount = [](const Run& a, const Run& b) { return a.count == b.count; };
  return std::equal(ends_.begin() + 1, ends_.end(), part.ends_.begin(), part.ends_.end()) &&
         std::equal(runs_.begin() + 1, runs_.end(), part.runs_.begin(), part.runs_.end(), sameCount);
}

void LineRuns::takeEnd(const LineRuns& part) {
  // Shifted by one for the empty first run; the original counts stay.
  for (int run = 0; run < part.getNumRuns(); ++run) runs_[run + 1].count = part.runs_[run].count;
}
