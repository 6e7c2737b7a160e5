// How a grid constraint takes lines from a reference axis. It makes none, so that a local grid fits into the one around
// it. Every step rounds to single precision where the same model has to give the same grid.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <queue>

#include "base/NearlyEqual.h"
#include "gridding/GridRun.h"
#include "gridding/GridSpaceAxis.h"
#include "model/GridBuildError.h"

// --- A minimum number of cells

namespace {

// Between two lines of the axis.
struct Interval {
  float low, high;
  int available;  // lines of the reference
  int wanted = 0;
  int selected = 0;

  float length() const { return high - low; }
  int spare() const { return available - wanted; }
};

// For each line the place it takes among `cells` equal cells, so that every interval between two lines is left with at
// least one of them.
std::vector<int> placesAmongCells(const std::vector<GridSpaceAxis::Line>& lines, int cells) {
  const int last = static_cast<int>(lines.size()) - 1;
  const float first = lines.front().position, extent = lines.back().position - first;
  const auto ideal = [=](int j) { return static_cast<float>(j) * extent / static_cast<float>(cells) + first; };

  std::vector<int> places(last + 1);
  places[last] = cells;
  for (int k = 1; k < last; ++k) {
    const float line = lines[k].position;
    const int from = std::max(places[k - 1], 1);
    int j = from;
    while (j < cells && !(ideal(j) - line > 0)) ++j;
    if (j == cells) {
      places[k] = cells - 1;
    } else {
      places[k] = j > from && ideal(j) - line > std::abs(ideal(j - 1) - line) ? j - 1 : j;
    }
  }

  for (std::vector<int> before; before != places;) {
    before = places;
    for (int k = last - 1; k > 0; --k) places[k] = std::min(places[k], std::max(places[k + 1] - 1, 1));
    for (int k = 1; k < last; ++k) places[k] = std::max(places[k], std::min(places[k - 1] + 1, cells - 1));
  }
  return places;
}

[[noreturn]] void invalidate(const char* why) {
  throw GridBuildError("Localizing MinNum constraint: " + std::string(why) + " - the grid will be invalidated.");
}

// Intervals whose lines run short hand what they lack to those with spare lines, in proportion to their lengths.
void shareLines(std::vector<Interval>& intervals) {
  std::int64_t missing = 0, spare = 0;
  float length = 0;
  std::vector<Interval*> givers;
  for (Interval& interval : intervals) {
    if (interval.spare() > 0) {
      givers.push_back(&interval);
      spare += interval.spare();
      length += interval.length();
    } else {
      interval.selected = interval.available;
      missing -= interval.spare();
    }
  }
  missing = std::min(missing, spare);

  for (bool capped = missing > 0; capped;) {  // those that can give no more than they have
    capped = false;
    const float all = length;
    const auto toShare = static_cast<float>(missing);
    std::erase_if(givers, [&](Interval* giver) {
      const auto share = static_cast<std::int64_t>(giver->length() / all * toShare);
      if (share == 0 || share < giver->spare()) return false;
      giver->selected = giver->available;
      missing -= giver->spare();
      length -= giver->length();
      capped = true;
      return true;
    });
  }

  std::int64_t rest = missing;
  std::vector<std::pair<float, Interval*>> byShare;
  for (Interval* giver : givers) {
    const float part = giver->length() / length;
    const auto share = static_cast<std::int64_t>(static_cast<float>(missing) * part);
    if (share >= giver->spare()) invalidate("insufficient single grid lines");
    rest -= share;
    if (rest < 0) invalidate("a (totalPositiveDeficit<0) checksum error has happened");
    giver->selected = giver->wanted + static_cast<int>(share);
    byShare.emplace_back(part, giver);
  }
  std::ranges::sort(byShare, std::greater());  // of equal shares the interval that stands higher
  for (auto giver = byShare.begin(); rest > 0 && giver != byShare.end(); ++giver, --rest) ++giver->second->selected;
  if (rest > 0) invalidate("a (totalPositiveDeficit>0) checksum error has happened");
}

}  // namespace

void GridSpaceAxis::applyMinimumNumber(const GridSpaceAxis& reference, int number, float minimumGap,
                                       bool fillsEndCells) {
  if (number < 2 || !(low_ < high_) || getNumPoints() < 2) return;
  const float first = lines_.front().position, last = lines_.back().position;
  if (atLeastNearly(first, high_) || atLeastNearly(low_, last)) return;

  std::vector<Interval> intervals;
  std::int64_t available = 0;
  for (int i = 0; i + 1 < getNumPoints(); ++i) {
    const float low = getPosition(i), high = getPosition(i + 1);
    intervals.push_back({low, high, reference.countPointsBetween(low, high)});
    available += intervals.back().available;
  }

  const float overlap = std::min(high_, last) - std::max(low_, first);
  const double cells = static_cast<float>(number) * overlap * 1.0001 / (static_cast<double>(high_) - low_);
  const auto missing = static_cast<std::int64_t>(cells) - static_cast<std::int64_t>(intervals.size());
  if (missing <= 0) return;
  if (missing >= available) {
    for (Interval& interval : intervals) interval.selected = interval.available;
  } else {
    const std::vector<int> places = placesAmongCells(lines_, static_cast<int>(cells));
    for (std::size_t i = 0; i < intervals.size(); ++i) intervals[i].wanted = places[i + 1] - places[i] - 1;
    shareLines(intervals);
  }

  Lines selected;
  for (const Interval& interval : intervals) {
    const Lines lines =
        reference.selectLines(interval.selected, interval.low, interval.high, minimumGap, fillsEndCells);
    selected.insert(selected.end(), lines.begin(), lines.end());
  }
  merge(selected);
}

// Lines strictly between two positions, as near as possible to `count` equal distances. What finds no line of its own
// there gets one in the middle of the widest cell that has room for it.
GridSpaceAxis::Lines GridSpaceAxis::selectLines(int count, float low, float high, float minimumGap,
                                                bool fillsEndCells) const {
  GridSpaceAxis offered(LineInterval{low, high});
  offered.mergePoints(*this);
  const auto hasRoom = [&](int line, float below, float above) {
    return offered.getPosition(line) - below >= minimumGap && above - offered.getPosition(line) >= minimumGap;
  };

  Lines selected;
  int previous = 0, misses = 0;
  for (int i = 1; i <= count; ++i) {
    const float target = static_cast<float>(i) / static_cast<float>(count + 1) * (high - low) + low;
    const int found = offered.findPointInRange(target, previous, low, high);
    if (found == none) return selected;
    if (found != previous && hasRoom(found, offered.getPosition(previous), high)) {
      selected.push_back(offered.lines_[found]);
      previous = found;
    } else {
      ++misses;
    }
  }
  if (misses == 0) return selected;

  struct Gap {
    float width;
    int number;  // of equal widths the one made last comes first
    float low, high;
    bool operator<(const Gap& other) const {
      return width < other.width || (width == other.width && number < other.number);
    }
  };
  std::priority_queue<Gap> gaps;
  int made = 0;
  const auto addGap = [&](float from, float to) { gaps.push({to - from, made++, from, to}); };
  for (std::size_t i = 1; i < selected.size(); ++i) addGap(selected[i - 1].position, selected[i].position);
  if (fillsEndCells) {
    addGap(low, selected.empty() ? high : selected.front().position);
    if (!selected.empty()) addGap(selected.back().position, high);
  }
  while (misses > 0 && !gaps.empty()) {
    const Gap gap = gaps.top();
    gaps.pop();
    const int found = offered.findPointInRange((gap.low + gap.high) * 0.5f, 0, gap.low, gap.high);
    if (found == none || !hasRoom(found, gap.low, gap.high)) continue;
    selected.push_back(offered.lines_[found]);
    addGap(offered.getPosition(found), gap.high);
    addGap(gap.low, offered.getPosition(found));
    --misses;
  }
  std::ranges::sort(selected, {}, &Line::position);
  return selected;
}

// --- A maximum size

namespace {

float limitOf(float maximumSize) { return static_cast<float>(maximumSize * 1.0001); }

}  // namespace

void GridSpaceAxis::refineToMaximumSize(const GridSpaceAxis& reference, float maximumSize, float minimumGap) {
  const float limit = limitOf(maximumSize);
  Lines lines;
  for (int i = 0; i + 1 < getNumPoints(); ++i) {
    const float low = getPosition(i), high = getPosition(i + 1);
    if (high - low > limit) reference.divideCell(low, high, limit, minimumGap, lines);
  }
  insertSorted(lines);
}

namespace {

// The lines of an axis that are nearest to equal parts of a cell, which begins at one of them. Parts can be so many
// that most find the line of the part before them: these are passed over by halving.
std::vector<int> linesNearestToParts(const GridSpaceAxis& axis, int first, float high, double parts, float minimumGap) {
  const float low = axis.getPosition(first);
  const double step = (static_cast<double>(high) - low) / parts;
  int previous = first;
  const auto findNearest = [&](double part) {
    return axis.findPointInRange(static_cast<float>(low + part * step), previous, low, high);
  };
  std::vector<int> nearest;
  for (double part = 1; part < parts;) {
    const int found = findNearest(part);
    if (found == GridSpaceAxis::none) break;
    if (found != previous && axis.getPosition(found) - axis.getPosition(previous) >= minimumGap) {
      nearest.push_back(found);
      previous = found;
    }
    if (found + 1 == axis.getNumPoints() || axis.getPosition(found + 1) >= high) break;
    double next = std::max(part + 1, std::ceil((axis.getPosition(found + 1) - static_cast<double>(low)) / step));
    while (next - part > 1) {
      const double between = std::floor((part + next) / 2);
      (findNearest(between) == found ? part : next) = between;
    }
    part = next;
  }
  return nearest;
}

}  // namespace

// Appends the lines at which a cell is divided: those nearest to equal parts, and as long as a part is too wide those
// nearest to its middle.
void GridSpaceAxis::divideCell(float low, float high, float limit, float minimumGap, Lines& lines) const {
  constexpr double mostParts = 1e15;  // counts exactly, and is more than there are positions
  const double parts = std::min(std::ceil((static_cast<double>(high) - low) / limit), mostParts);
  int previous = findExactPoint(low);
  if (!(parts > 1) || previous == none) return;

  std::vector<int> divisions = linesNearestToParts(*this, previous, high, parts, minimumGap);
  std::ranges::reverse(divisions);  // the next one is the last of the list
  for (float below = low;;) {
    const float above = divisions.empty() ? high : getPosition(divisions.back());
    const int found = above - below > limit ? findPointInRange((below + above) * 0.5f, previous, below, above) : none;
    if (found != none && getPosition(found) - below >= minimumGap && above - getPosition(found) >= minimumGap) {
      divisions.push_back(previous = found);
      continue;
    }
    if (divisions.empty()) return;
    lines.push_back(lines_[divisions.back()]);
    divisions.pop_back();
    below = above;
  }
}

void GridSpaceAxis::refineCellUniformly(GridRun& run, float maximumSize, int lowerLine) {
  if (lowerLine < 0 || lowerLine + 1 >= getNumPoints()) return;
  const float low = getPosition(lowerLine), width = getPosition(lowerLine + 1) - low;
  const float parts = std::min(std::ceil(width / limitOf(maximumSize)), std::floor(width / tolerance_));
  const float step = width / parts;
  Lines lines;
  for (int i = 1; static_cast<float>(i) < parts; ++i) {
    const float position = static_cast<float>(i) * step + low;
    if (findPlace(position, 0) == none || (!lines.empty() && position - lines.back().position <= tolerance_)) continue;
    lines.push_back({position, &run.makeLine(PRJBasePoint::create(position))});
  }
  insertSorted(lines);
}
