/*
 * Keeps the grid lines of one direction as an ascending row of positions, each with a pointer to
 * its point, and adds, merges, searches and measures them. Single lines pass through `findPlace`,
 * which refuses those outside the extent, on another line or too close to one; `merge` takes many
 * in one pass without a gap. Halo lines are placed beyond the ends and widen the extent
 * afterwards. The searches rely on the ascending order, which every insertion has to keep. Points
 * are not owned here, so they must outlive the axis.
 */
#include "gridding/GridSpaceAxis.h"

#include <array>
#include <cmath>
#include <ostream>
#include <utility>

#include "base/NearlyEqual.h"
#include "grid/PRJGridList.h"
#include "gridding/GridEnvironment.h"
#include "gridding/GridRun.h"
#include "settings/PatchRule.h"

// The environment is asked once, on construction, so the kind of model has to be known before axes
// are made.
GridSpaceAxis::GridSpaceAxis() : tolerance_(GridEnvironment::instance().isTinyModel() ? 1e-9f : 1e-7f) {}

GridSpaceAxis::GridSpaceAxis(const LineInterval& extent) : GridSpaceAxis() { setExtent(extent.low, extent.high); }

GridSpaceAxis::GridSpaceAxis(const PRJGridList& list) : GridSpaceAxis() {
  // The list must have at least one point. The extent is set before the lines, since `setExtent`
  // refuses once there are any.
  setExtent(list.getPointPosition(0), list.getPointPosition(list.getNumPoints() - 1));
  for (int i = 0; i < list.getNumPoints(); ++i) {
    const PRJBasePoint& point = list.getPoint(i);
    // Only a point above the last one is taken, so 0, 1, 1, 2 gives three lines. The axis points
    // into the list, which has to outlive it.
    if (lines_.empty() || lines_.back().position < point.getPosition()) lines_.push_back({point.getPosition(), &point});
  }
}

PRJGridList GridSpaceAxis::makeList(int direction, bool carriesBoundaryFlags) const {
  std::vector<PRJBasePoint> lines;
  lines.reserve(lines_.size());
  // The list gets copies of the points, so it does not depend on the lifetime of those that the
  // axis points to.
  for (const Line& line : lines_) lines.push_back(line.point->copyOfOwn());
  return {{low_, high_, tolerance_, hasLowHalo_, hasHighHalo_}, std::move(lines), direction, carriesBoundaryFlags};
}

bool GridSpaceAxis::setExtent(float low, float high) {
  // Moving the extent under existing lines could leave some outside it. `clear` has to come first.
  if (!lines_.empty()) return false;
  low_ = low, high_ = high;
  return true;
}

// Either test is enough. With a tolerance of 1e-7, 0 and 5e-8 are one line by the first.
bool GridSpaceAxis::isOneLine(float a, float b) const { return std::abs(a - b) <= tolerance_ || nearlyEqual(a, b); }

bool GridSpaceAxis::isInExtent(float position) const {
  return (position >= low_ || isOneLine(position, low_)) && (position <= high_ || isOneLine(position, high_));
}

bool GridSpaceAxis::containsPatch(const PatchRule& patch) const {
  return atLeastNearly(patch.start, low_) && atLeastNearly(high_, patch.end);
}

// --- Lines come in

bool GridSpaceAxis::hasLineAt(float position, int above) const {
  // `above` must be the index of the first line not below the position. As the lines ascend, no
  // other line can be closer than the two checked here.
  return (above > 0 && isOneLine(getPosition(above - 1), position)) ||
         (above < getNumPoints() && isOneLine(getPosition(above), position));
}

// Where a new line would stand, or none when it is refused.
int GridSpaceAxis::findPlace(float position, float minimumGap) const {
  if (!isInExtent(position)) return none;
  const int above = partitionPoint([=](float line) { return line < position; });
  if (hasLineAt(position, above)) return none;
  const bool hasAbove = above < getNumPoints();
  // Stands in for the distance on a side without a neighbour, so that only the other side limits
  // the gap and an empty axis takes its first line.
  constexpr float nothingThere = 1e30f;
  const float gap = std::min(above > 0 ? position - getPosition(above - 1) : nothingThere,
                             hasAbove ? getPosition(above) - position : nothingThere);
  // With lines at 0, 1 and 2, position 1.25 has gaps of 0.25 and 0.75. A minimum of 0.3 refuses
  // it, and one of 0.2 gives index 2.
  return atLeastNearly(gap, minimumGap) ? above : none;
}

bool GridSpaceAxis::addKeyPoint(const PRJBasePoint& point, float minimumGap) {
  const int place = findPlace(point.getPosition(), minimumGap);
  if (place == none) return false;
  lines_.insert(lines_.begin() + place, {point.getPosition(), &point});
  return true;
}

bool GridSpaceAxis::addPointCopies(GridRun& run, std::span<const PRJBasePoint> points, float minimumGap) {
  bool all = true;
  for (const PRJBasePoint& point : points) {
    // Asked before `makeLine`, so that the run makes no line that would then be refused. Points
    // taken earlier in the span count as neighbours of later ones. False means that some were
    // refused, not that none were added.
    if (findPlace(point.getPosition(), minimumGap) == none) {
      all = false;
    } else {
      addKeyPoint(run.makeLine(point), minimumGap);
    }
  }
  return all;
}

void GridSpaceAxis::addListPointCopies(GridRun& run, const PRJGridList& list) {
  for (int i = 0; i < list.getNumPoints(); ++i) addPointCopies(run, {&list.getPoint(i), 1}, 0);
}

std::span<const GridSpaceAxis::Line> GridSpaceAxis::linesInExtentOf(const GridSpaceAxis& other) const {
  // Lines that coincide with an end of the other extent within the tolerance are included. The
  // span looks into `lines_` and is void once these change.
  const int begin = partitionPoint([&](float line) { return line < other.low_ && !isOneLine(line, other.low_); });
  const int end =
      partitionPoint([&](float line) { return line <= other.high_ || isOneLine(line, other.high_); }, begin);
  return {lines_.data() + begin, lines_.data() + end};
}

int GridSpaceAxis::mergePoints(const GridSpaceAxis& other) { return merge(other.linesInExtentOf(*this)); }

bool GridSpaceAxis::hasLinesOf(const GridSpaceAxis& other) const {
  int near = 0;
  return std::ranges::all_of(other.linesInExtentOf(*this), [&](const Line& line) {
    // The lines to look for ascend, so each search goes on from where the last one ended.
    near = partitionPoint([&](float position) { return position < line.position; }, near);
    return hasLineAt(line.position, near);
  });
}

// As adding them one by one, without a gap, but in one pass.
int GridSpaceAxis::merge(std::span<const Line> lines) {
  // The lines must ascend and lie within the extent, which is not checked here; `linesInExtentOf`
  // sees to both.
  Lines taken;
  int near = 0;
  for (const Line& line : lines) {
    near = partitionPoint([&](float position) { return position < line.position; }, near);
    if (hasLineAt(line.position, near)) continue;
    // Also compared with the last one taken, which is not in `lines_` yet. With tolerance 1e-7 and
    // lines at 0 and 1, merging 0, 0.5, 0.50000006 and 1 adds only 0.5 and returns 1.
    if (taken.empty() || !isOneLine(taken.back().position, line.position)) taken.push_back(line);
  }
  insertSorted(taken);
  return static_cast<int>(taken.size());
}

// Lines in ascending order that are known to have a place.
void GridSpaceAxis::insertSorted(const Lines& lines) {
  if (lines.empty()) return;
  // Lines before this index lie below all new ones and need no merging: for 1.5 and 2.5 into 0, 1,
  // 2, 3 it is 2. It is kept as an index because the insertion may move the storage and void
  // iterators.
  const int first = partitionPoint([&](float position) { return position < lines.front().position; });
  const auto middle = lines_.insert(lines_.end(), lines.begin(), lines.end());
  std::inplace_merge(lines_.begin() + first, middle, lines_.end(),
                     [](const Line& a, const Line& b) { return a.position < b.position; });
}

void GridSpaceAxis::addNearestReferencePoints(std::span<const float> positions, const GridSpaceAxis& reference) {
  if (reference.lines_.empty()) return;
  const float first = reference.lines_.front().position, last = reference.lines_.back().position;
  for (const float position : positions) {
    const int found = reference.findPointInRange(position, 0, first, last, Ends::included);
    if (found == none) return;
    // The line of the reference is added, not the position asked for, so both axes point to the
    // same point. Two positions that find the same line add it once.
    addKeyPoint(reference.getPoint(found), 0);
  }
}

void GridSpaceAxis::clear() {
  // The widths of the outer cells are saved before the lines go, and are 0 with fewer than two
  // lines. The extent stays, but can be set again.
  const int last = getNumPoints() - 1;
  firstCellWidth_ = last > 0 ? getPosition(1) - getPosition(0) : 0;
  lastCellWidth_ = last > 0 ? getPosition(last) - getPosition(last - 1) : 0;
  lines_.clear();
}

// --- Halos

namespace {

struct Halo {
  float inner, outer;
};

// Two cells of a width, or what there is room for.
Halo haloBeyond(float end, float beyond, float width) {
  const float step = beyond < end ? -1 : 1, room = std::abs(beyond - end);
  // From 10 towards 13, a width of 1 gives 11 and 12. A width of 2 would need 4, so the room of 3
  // is halved, which gives 11.5 and 13. The outer line thus never passes `beyond`, apart from
  // rounding.
  const float cell = 2.0 * width > room ? room * 0.5f : width;
  return {end + step * cell, static_cast<float>(end + 2.0 * step * cell)};
}

}  // namespace

bool GridSpaceAxis::hasRoomForHalo(float end, float beyond) {
  // Passing the whole room as the width makes `haloBeyond` halve it, which is the widest halo
  // possible. If its lines coincide, narrower ones would too.
  const auto [inner, outer] = haloBeyond(end, beyond, std::abs(beyond - end));
  return !nearlyEqual(end, inner) && !nearlyEqual(inner, outer);
}

bool GridSpaceAxis::addHalos(GridRun& run, const GridSpaceAxis& lowReference, const GridSpaceAxis& highReference,
                             const GridSpaceAxis& bounding) {
  clearHaloFlags();
  for (const GridSpaceAxis* axis :
       std::array<const GridSpaceAxis*, 4>{this, &lowReference, &highReference, &bounding}) {
    // Without lines on one of these axes there is nothing to measure from. The flags are then
    // already cleared.
    if (axis->lines_.empty()) return false;
  }
  hasLowHalo_ = lines_.front().position > bounding.lines_.front().position;
  hasHighHalo_ = bounding.lines_.back().position > lines_.back().position;
  // Both sides are worked out before the results are combined, so that a failure on the low side
  // does not skip the high one. A side that needs no halo counts as a success.
  const bool lowApart = !hasLowHalo_ || addHalo(run, lowReference, Side::low);
  const bool highApart = !hasHighHalo_ || addHalo(run, highReference, Side::high);
  return lowApart && highApart;
}

bool GridSpaceAxis::addHalo(GridRun& run, const GridSpaceAxis& reference, Side side) {
  const bool upward = side == Side::high;
  const int step = upward ? 1 : -1, count = getNumPoints();
  const float end = getPosition(upward ? count - 1 : 0);
  const int shared = reference.findExactPoint(end), second = shared + 2 * step;
  Halo halo;
  if (shared != none && second >= 0 && second < reference.getNumPoints()) {
    halo = {reference.getPosition(shared + step), reference.getPosition(second)};
  } else {
    const float last = (upward ? reference.lines_.back() : reference.lines_.front()).position;
    // When the reference does not reach past the end, there is no room. Both halo lines then fall
    // on the end and the result is false.
    const float beyond = upward ? std::max(last, end) : std::min(last, end);
    // The halo repeats the outermost cell of this axis. A single line has no cell, so the whole
    // distance is used, which `haloBeyond` halves.
    const float cell = count < 2 ? std::abs(beyond - end) : std::abs(end - getPosition(upward ? count - 2 : 1));
    const float leastApart = std::abs(end) * 0x1p-21f;  // so that rounding leaves two lines
    halo = haloBeyond(end, beyond, std::max(cell, leastApart));
  }
  const auto [inner, outer] = halo;

  const auto place = [&](float position, std::string_view name) {
    const PRJBasePoint& point = run.makeLine(PRJBasePoint::create(position, name));
    // Placed without the checks of `findPlace`, as a halo lies beyond the lines and may lie
    // outside the extent. On an exact match the point is replaced, so that no position occurs
    // twice.
    const int at = partitionPoint([=](float line) { return line < position; });
    if (at < getNumPoints() && getPosition(at) == position) {
      lines_[at].point = &point;
    } else {
      lines_.insert(lines_.begin() + at, {position, &point});
    }
  };
  place(inner, upward ? "INNERHIGHHALO" : "INNERLOWHALO");
  place(outer, upward ? "OUTERHIGHHALO" : "OUTERLOWHALO");
  // The extent follows, so that the halo lines lie within it like the others.
  low_ = std::min(low_, outer);
  high_ = std::max(high_, outer);
  return !nearlyEqual(inner, outer);
}

// --- Searches

int GridSpaceAxis::findExactPoint(float position) const {
  // Compares without tolerance, unlike `hasLineAt`; a line that differs in the last bit is not
  // found.
  const int index = partitionPoint([=](float line) { return line < position; });
  return index < getNumPoints() && getPosition(index) == position ? index : none;
}

int GridSpaceAxis::findPointInRange(float target, int hint, float low, float high, Ends ends) const {
  // `ends` only decides whether the target may lie on an end of the range. Searched from hint 0,
  // the line found always stands strictly between `low` and `high`.
  const bool within = ends == Ends::included ? atLeastNearly(target, low) && atLeastNearly(high, target)
                                             : !atLeastNearly(low, target) && !atLeastNearly(target, high);
  if (!within || hint < 0 || hint >= getNumPoints()) return none;

  const int first = partitionPoint([=](float line) { return line <= low; }, hint);
  const int above = partitionPoint([=](float line) { return line < high && line <= target; }, first);
  if (above == getNumPoints()) return above > first ? above - 1 : none;
  // The range ends here: its last line, though it may stand below the hint.
  if (getPosition(above) >= high) return above > 0 && getPosition(above - 1) > low ? above - 1 : none;
  // The target lies below the first line in the range, so that line is taken even if one outside
  // the range is closer.
  if (above == first) return above;
  // A tie goes to the lower line: with 0, 1, 2, 3 and the range 0 to 3, target 1.5 gives the line
  // at 1, and 1.7 the one at 2.
  return getPosition(above) - target >= target - getPosition(above - 1) ? above - 1 : above;
}

int GridSpaceAxis::countPointsBetween(float low, float high) const {
  const int first = partitionPoint([=](float line) { return line <= low; });
  return partitionPoint([=](float line) { return line < high; }, first) - first;
}

int GridSpaceAxis::countCellsBelow(float width) const {
  int count = 0;
  // A cell that nearly has the width is not counted as below it.
  for (int i = 0; i + 1 < getNumPoints(); ++i) count += !atLeastNearly(getPosition(i + 1) - getPosition(i), width);
  return count;
}

GridSpaceAxis::Cell GridSpaceAxis::smallestCell() const {
  Cell smallest;
  for (int i = 0; i + 1 < getNumPoints(); ++i) {
    const float width = getPosition(i + 1) - getPosition(i);
    // The first cell sets the start value. Among equal cells the one with the lowest index is
    // returned, as in `largestCell`.
    if (i == 0 || width < smallest.width) smallest = {width, i};
  }
  return smallest;
}

GridSpaceAxis::Cell GridSpaceAxis::largestCell() const {
  Cell largest;
  for (int i = 0; i + 1 < getNumPoints(); ++i) {
    const float width = getPosition(i + 1) - getPosition(i);
    if (width > largest.width) largest = {width, i};
  }
  return largest;
}

float GridSpaceAxis::adjacentCellWidth(float position, Side side) const {
  const bool upward = side == Side::high;
  constexpr float noCell = 1e15f;
  // The range is widened because the search finds only lines strictly inside it, and lines may
  // stand on the ends of the extent.
  const int nearest = findPointInRange(position, 0, low_ - 1.0f, high_ + 1.0f);
  if (nearest == none || nearest == (upward ? getNumPoints() - 1 : 0)) return noCell;
  return upward ? getPosition(nearest + 1) - getPosition(nearest) : getPosition(nearest) - getPosition(nearest - 1);
}

std::ostream& operator<<(std::ostream& out, const GridSpaceAxis& axis) {
  for (int i = 0; i < axis.getNumPoints(); ++i) out << "- " << i << ' ' << axis.getPosition(i) << '\n';
  return out;
}
