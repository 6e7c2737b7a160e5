/*
 * Keeps the lines of one direction as points in ascending order and decides which new ones may
 * join them. Searches are binary and rely on that order. An insertion clamps the position to the
 * working range, finds its place and compares the distance to both neighbours with the current
 * tolerance; if it is refused, the nearer line can be credited to the creator instead. Bounds,
 * working range and two end points have to be there before a line is accepted. toText and read
 * share one layout and must change together.
 */
#include "grid/PRJGridList.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <ostream>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "datasets/TransientOverallDataSet.h"
#include "files/OSFile.h"

namespace {

float middle(float a, float b) { return (a + b) * 0.5f; }

bool keeps(GridFilePoints points, const PRJBasePoint& point) {
  switch (points) {
    case GridFilePoints::active:
      return point.isActive();
    case GridFilePoints::keyPoints:
      return point.isKeyPoint();
    case GridFilePoints::none:
      return false;
    default:
      return true;
  }
}

}  // namespace

// A tolerance below 1e-15, so also 0 or a negative one, is replaced by 1e-9.
PRJGridList::PRJGridList(float low, float high, float tolerance, int direction)
    : PRJGridList(low, high, nullptr, tolerance < 1e-15f ? 1e-9f : tolerance, direction) {}

PRJGridList::PRJGridList(float low, float high, const KeyPointCreator* creator, float tolerance, int direction,
                         bool carriesBoundaryFlags)
    : lowerBound_(low), upperBound_(high), direction_(direction), carriesBoundaryFlags_(carriesBoundaryFlags) {
  setTolerance(tolerance);
  resetWorkingRange();
  // Without a positive extent the list stays empty, and insertPoint then refuses every line
  // because it needs two to stand between.
  if (high > low) addEnds(creator);
}

PRJGridList::PRJGridList(std::span<const float> positions, int direction, bool carriesBoundaryFlags,
                         bool lowBoundaryFlag, bool highBoundaryFlag)
    : direction_(direction),
      lowBoundaryFlag_(lowBoundaryFlag),
      highBoundaryFlag_(highBoundaryFlag),
      carriesBoundaryFlags_(carriesBoundaryFlags) {
  setTolerance(1e-6f);
  // Positions are taken as they come, so they must be ascending already; the first and last become
  // the bounds.
  for (const float position : positions) points_.append(PRJBasePoint::createKeyPoint(position));
  if (!positions.empty()) lowerBound_ = positions.front(), upperBound_ = positions.back();
  resetWorkingRange();
}

PRJGridList::PRJGridList(const Extent& extent, std::vector<PRJBasePoint> lines, int direction,
                         bool carriesBoundaryFlags)
    : lowerBound_(extent.low),
      upperBound_(extent.high),
      direction_(direction),
      lowBoundaryFlag_(extent.lowBoundaryFlag),
      highBoundaryFlag_(extent.highBoundaryFlag),
      carriesBoundaryFlags_(carriesBoundaryFlags) {
  setTolerance(extent.tolerance);
  resetWorkingRange();
  // Neither order nor distance is checked here, and the bounds come from `extent` rather than from
  // the lines.
  for (PRJBasePoint& line : lines) points_.append(std::move(line));
}

PRJGridList::PRJGridList(const LineSource& lines, int direction, GridFilePoints points, bool carriesBoundaryFlags)
    : direction_(direction), carriesBoundaryFlags_(carriesBoundaryFlags) {
  read(lines, points);
}

PRJGridList::PRJGridList(OSFile* file, int direction, GridFilePoints points, bool carriesBoundaryFlags)
    : direction_(direction), carriesBoundaryFlags_(carriesBoundaryFlags) {
  // A null file leaves the list without lines, whereas a source that has nothing to give still
  // gets two end points from read.
  if (file) read(linesOf(*file), points);
}

// The working range is not copied: the copy starts with its full bounds, even if the other list
// was narrowed.
PRJGridList::PRJGridList(const PRJGridList& other)
    : defaultTolerance_(other.defaultTolerance_),
      currentTolerance_(other.currentTolerance_),
      points_(other.points_),
      lowerBound_(other.lowerBound_),
      upperBound_(other.upperBound_),
      direction_(other.direction_),
      tolerance_(other.tolerance_),
      lowBoundaryFlag_(other.lowBoundaryFlag_),
      highBoundaryFlag_(other.highBoundaryFlag_),
      carriesBoundaryFlags_(other.carriesBoundaryFlags_),
      workingLow_(lowerBound_),
      workingHigh_(upperBound_) {}

// Expects an empty list and the bounds already set. Without a creator the ends have no serial and
// no name.
void PRJGridList::addEnds(const KeyPointCreator* creator) {
  const auto origin = creator ? creator->getKeyPointOrigin() : KeyPointCreator::Origin{{}, {}, PRJBasePoint::unset};
  points_.append(PRJBasePoint::createKeyPoint(lowerBound_, origin.source, origin.name));
  points_.append(PRJBasePoint::createKeyPoint(upperBound_, origin.source, origin.name));
}

// --- The lines

float PRJGridList::getPosition(int index) const {
  if (points_.isEmpty()) return BasePointArray::invalidPoint().getPosition();
  // An index outside the list falls back to the last line, while getPointPosition gives 0 for it.
  // Cell arithmetic that runs past the end thus gets cells of no width.
  return points_.getPosition(points_.holds(index) ? index : getNumPoints() - 1);
}

float PRJGridList::getPointPosition(int index) const {
  return points_.holds(index) ? points_.getPosition(index) : 0.0f;
}

std::string_view PRJGridList::getPointName(int index) const {
  return points_.holds(index) ? std::string_view(points_[index].getName()) : std::string_view();
}

ZYNSerial PRJGridList::getPointSerial(int index) const {
  return points_.holds(index) ? points_[index].getSerial() : ZYNSerial();
}

const PRJBasePoint& PRJGridList::getPointOrNullBasePoint(int index) const {
  static const PRJBasePoint nullPoint = PRJBasePoint::createKeyPoint(0, {}, "NullBasePoint");
  return points_.holds(index) ? points_[index] : nullPoint;
}

void PRJGridList::getInteriorPositions(std::vector<float>& positions) const {
  // Appends to what the vector holds already; it is not emptied first.
  for (int i = getFirstInteriorIndex(); i <= getLastInteriorIndex(); ++i) positions.push_back(getPosition(i));
}

std::vector<PRJBasePoint> PRJGridList::getInteriorPoints() const {
  std::vector<PRJBasePoint> points;
  for (int i = getFirstInteriorIndex(); i <= getLastInteriorIndex(); ++i) points.push_back(getPoint(i));
  return points;
}

// Compares the points alone: bounds, tolerances and boundary flags may differ between equal lists.
bool operator==(const PRJGridList& a, const PRJGridList& b) {
  if (a.getNumPoints() != b.getNumPoints()) return false;
  for (int i = 0; i < a.getNumPoints(); ++i) {
    if (a.getPoint(i) != b.getPoint(i)) return false;
  }
  return true;
}

// --- Insertion

// Whether a new line is far enough from one that is there. Far from the origin, positions that differ in their last
// bits alone are one line, whatever the tolerance.
bool PRJGridList::isApart(float lower, float upper, float tolerance) {
  const float distance = upper - lower;
  // A distance that equals the tolerance is not enough: with 0.25 for both, the first test passes
  // and the second one refuses.
  return tolerance <= distance && !nearlyZero(distance - tolerance) && !nearlyEqual(lower, upper);
}

// Where a line may stand that is asked for at a position.
std::optional<float> PRJGridList::findAllowedPosition(float position) const {
  const auto isInExtent = [&](float value) { return lowerBound_ <= value && value <= upperBound_; };
  // With bounds 0 to 10 and a working range of 2 to 8, a line asked for at 1 is moved to 2, while
  // one at 11 is refused and not moved to 8. NaN fails the comparisons and is refused as well.
  const float allowed = std::min(workingHigh_, std::max(workingLow_, position));
  if (getNumPoints() < 2 || !isInExtent(position) || !isInExtent(allowed)) return {};
  return allowed;
}

// True means that a new line was made. On false a creator may still have been given an existing
// line, so false does not mean that its request went unanswered.
bool PRJGridList::insertPoint(PRJBasePoint point, KeyPointCreator* creator, std::optional<Side> side) {
  const std::optional<float> allowed = findAllowedPosition(point.getPosition());
  if (!allowed) return false;
  const float position = *allowed;

  const BasePointArray::Place place = points_.findPlace(position);
  const float lower = points_.lowerPosition(place), upper = points_.upperPosition(place);
  if (isApart(lower, position, currentTolerance_) && isApart(position, upper, currentTolerance_)) {
    // The point still carries the position asked for. If that was clamped, it has to be moved
    // before it is stored, or the order of the list would break.
    if (position != point.getPosition()) point = point.copyAt(position);
    points_.insert(std::move(point), place);
    if (creator) creator->addKeyPoints(position, direction_, side);
    return true;
  }

  if (creator) {
    const float fromLower = position - lower, fromUpper = upper - position, distance = std::min(fromLower, fromUpper);
    // The index of the place is that of the upper neighbour, and the comparison takes off 1 when
    // the lower one is as near or nearer. With lines at 4 and 10 and a request at 4.25, the
    // distances are 0.25 and 5.75, so the line at 4 is credited.
    PRJBasePoint& line = points_[points_.indexOf(place) - (fromLower <= fromUpper)];
    // A line that coincides with the request leaves no thin cell, so only a real offset is marked.
    if (!nearlyEqual(line.getPosition(), position)) creator->markThin(direction_, side, distance);
    creator->addKeyPoints(line.getPosition(), direction_, side);
    const ZYNSerial own = creator->getKeyPointOrigin().own;
    // Keeps a creator that asks again from being entered twice in a row on the same line.
    if (line.getSerial() != own) line.addSerial(own);
  }
  return false;
}

bool PRJGridList::insert(float position, const NewLine& line) {
  // Strict at both ends: a position exactly on a face does not count as inside.
  const auto isInside = [&] { return getFirstInteriorPosition() < position && position < getLastInteriorPosition(); };
  if (line.onlyInside && !isInside()) return false;
  // insertPoint reads the tolerance from this member, so it has to be set before the call.
  currentTolerance_ = line.tolerance.value_or(defaultTolerance_);
  if (!line.isKeyPoint) return insertPoint(PRJBasePoint::create(position));

  PRJBasePoint point = PRJBasePoint::createKeyPoint(position);
  if (line.creator) {
    const auto origin = line.creator->getKeyPointOrigin();
    point = PRJBasePoint::createKeyPoint(position, origin.source, origin.name);
  }
  const bool inserted = insertPoint(std::move(point), line.creator, line.side);
  currentTolerance_ = defaultTolerance_;
  return inserted;
}

bool PRJGridList::mergePoints(const PRJGridList& other) {
  const auto [begin, end] = other.pointsWithin(lowerBound_, upperBound_);
  bool inserted = false;
  for (int i = begin; i < end; ++i) {
    PRJBasePoint copy = other.getPoint(i);
    // Lines that are switched off in the other list arrive here switched on; that list itself is
    // not changed.
    copy.activate();
    // The call stands on the right of |=, so the remaining lines are tried even after one has gone
    // in.
    inserted |= insertPoint(std::move(copy));
  }
  return inserted;
}

void PRJGridList::extendExtent(float low, float high) {
  lowerBound_ = std::min(low, lowerBound_);
  upperBound_ = std::max(high, upperBound_);
  // Positions are clamped to the working range, so without the reset a line in the new part would
  // land at the old limit. No end points are added or moved here.
  resetWorkingRange();
}

// --- Changes to single points

PRJGridList::IndexRange PRJGridList::pointsAt(float position) const {
  // Two searches on the sorted positions give a half-open range of indices, empty when no line
  // lies within samePosition. Several lines can share a position, which is why callers get a
  // range.
  const int begin = points_.partitionPoint([=](float p) { return position - p > PRJBasePoint::samePosition; });
  return {begin, points_.partitionPoint([=](float p) { return p - position <= PRJBasePoint::samePosition; }, begin)};
}

PRJGridList::IndexRange PRJGridList::pointsWithin(float low, float high) const {
  // Both limits belong to the interval, but the end index does not: lines at 0, 2, 4 and 6 with
  // the limits 2 and 4 give the range 1 to 3.
  const int begin = points_.partitionPoint([=](float position) { return position < low; });
  return {begin, points_.partitionPoint([=](float position) { return position <= high; }, begin)};
}

void PRJGridList::removeKeyPoint(float position, const KeyPointCreator& creator) {
  // A longer name is compared by its first longestName characters only.
  const std::string_view name = creator.getKeyPointOrigin().name.substr(0, PRJBasePoint::longestName);
  const auto [begin, end] = pointsAt(position);
  for (int i = begin; i < end; ++i) {
    if (std::abs(points_.getPosition(i) - position) < PRJBasePoint::samePosition && points_[i].getName() == name) {
      // Returns at once, as removal shifts the indices behind it. Of several points with that name
      // here, one goes.
      return points_.removeAt(i);
    }
  }
}

void PRJGridList::deactivatePoints(std::optional<float> position) {
  const auto [begin, end] = position ? pointsAt(*position) : IndexRange{0, getNumPoints()};
  // The first and last line stay active whatever was asked for, since they bound the list. With
  // fewer than three lines the loop does not run.
  for (int i = std::max(begin, 1); i < std::min(end, getNumPoints() - 1); ++i) points_[i].deactivate();
}

void PRJGridList::reactivateKeyPoint(float position, bool report) {
  if (!hasKeyPointAt(position)) return;
  const int index = findCellIndex(position);
  // findCellIndex can answer -1, so the index is checked before use.
  if (!points_.holds(index) || points_[index].isActive()) return;
  points_[index].activate();
  if (report) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, 7, points_[index].getName().c_str());
  }
}

void PRJGridList::nameEndsDomain() {
  if (getNumPoints() < 2) return;
  points_[0].setName("Domain");
  points_[getNumPoints() - 1].setName("Domain");
}

// Checks neither position nor distance. The caller has to choose an index that keeps the lines
// ascending, or the binary searches go wrong.
bool PRJGridList::insertPointAt(int index, PRJBasePoint point) {
  if (index < 0 || index > getNumPoints()) return false;
  if (index == getNumPoints()) {
    points_.append(std::move(point));
  } else {
    points_.insertAt(std::move(point), index);
  }
  return true;
}

void PRJGridList::setGridPointPosition(int index, float position) {
  // The new position must stay between those of the neighbours, for the same reason as in
  // insertPointAt.
  if (points_.holds(index)) points_.setPosition(index, position);
}

// --- Where a position lies

int PRJGridList::findNearestIndexInRange(float position, int low, int high) const {
  if (low >= high) return low == high ? low : -1;
  // The search starts at low + 1, so there is a line below to compare with even for a position
  // under the first one.
  int above = std::min(points_.partitionPoint([=](float line) { return line <= position; }, low + 1), high);
  while (above < high && nearlyEqual(getPosition(above), position)) ++above;
  return position > middle(getPosition(above - 1), getPosition(above)) ? above : above - 1;
}

// Despite its name this returns the number of the nearest line, or -1. Positions up to half a cell
// outside still count: with lines at 0, 2, 8 and 10, everything from -1 to 11 finds one.
int PRJGridList::findCellIndex(float position) const {
  const int last = getNumPoints() - 1;
  if (last < 1) return -1;
  const float belowFirst = middle(getPosition(0), getPosition(1)) - lowerBound_;
  const float aboveLast = upperBound_ - middle(getPosition(last - 1), getPosition(last));
  if (position < lowerBound_ - belowFirst || position > aboveLast + upperBound_) return -1;
  return findNearestIndexInRange(position, 0, last);
}

int PRJGridList::findPointIndexAbove(float position) const {
  const int count = getNumPoints();
  // At or past the upper bound the last line is the answer although it is not above; for an empty
  // list this comes to -1.
  if (position >= upperBound_) return count - 1;
  if (count < 2) return -1;
  // Starting at 1 means that a position below the first line gives 1 and not 0. With lines at 0, 2
  // and 4, position 2 gives 2, as the line has to lie strictly above.
  const int above = points_.partitionPoint([=](float line) { return line <= position; }, 1);
  return above < count ? above : -1;
}

// Gives the position of the nearest line, which may lie above the one asked for, and 0 outside the
// list.
float PRJGridList::getCellStart(float position) const { return getPointPosition(findCellIndex(position)); }

const PRJBasePoint* PRJGridList::findPointAt(float position) const {
  const auto [begin, end] = pointsAt(position);
  // Points into the list, so do not keep it across an insertion or removal.
  return begin < end ? &points_[begin] : nullptr;
}

bool PRJGridList::hasKeyPointAt(float position) const {
  // Looks at all points at this position, whereas getKeyPointSerialAt judges by the first one.
  auto [i, end] = pointsAt(position);
  while (i < end && !points_[i].isKeyPoint()) ++i;
  return i < end;
}

std::optional<ZYNSerial> PRJGridList::getKeyPointSerialAt(float position) const {
  const PRJBasePoint* point = findPointAt(position);
  if (!point || !point->isKeyPoint()) return {};
  // A key point without a creator gives an invalid serial here, which is not the same as no
  // result.
  return point->getSerial();
}

bool PRJGridList::hasKeyPointWithoutCreator() const {
  for (int i = 0; i < getNumPoints(); ++i) {
    if (points_[i].isKeyPoint() && points_[i].getSerial().isInvalid()) return true;
  }
  return false;
}

PRJGridList::CellRange PRJGridList::getCellRange(float low, float high) const {
  const CellRange none(-1, -1);
  const int last = getNumPoints() - 1;
  if (last < 1 || low > high) return none;

  int i = findCellIndex(low), j = findCellIndex(high);
  // The interval ends at the first line. It still gets cell 1, unless it starts below the grid by
  // more than the default tolerance; the next line does the same at the high end.
  if (j == 0) return low < lowerBound_ && lowerBound_ - low > defaultTolerance_ ? none : CellRange(1, 1);
  if (i == last) return high > upperBound_ && high - upperBound_ > defaultTolerance_ ? none : CellRange(last, last);
  // With both limits far outside, the interval either spans the whole grid or misses it.
  if (i < 0 && j < 0) return high >= upperBound_ && low <= lowerBound_ ? CellRange(1, last) : none;
  if (i < 0) i = 0;
  if (j < 0) j = last;
  if (i != j) return {i + 1, j};
  return middle(low, high) > getPosition(i) ? CellRange(i + 1, i + 1) : CellRange(i, i);  // the cell above or below
}

int PRJGridList::countCellsBelow(float width, float low, float high) const {
  const auto [begin, end] = pointsWithin(low, high);
  int count = 0;
  // Runs one step past the last line to take in the rest up to `high`, and `low` moves along as
  // the start of the next gap.
  for (int i = begin; i <= end; ++i) {
    const float above = i < end ? getPosition(i) : high;
    // Gaps within the tolerance are no cells, and one that nearly has the width is not below it.
    // For width 1 from 0 to 4 with lines at 0, 0.5, 2 and 4, only the gap of 0.5 counts.
    count += isApart(low, above, tolerance_) && !atLeastNearly(above - low, width);
    low = above;
  }
  return count;
}

bool PRJGridList::locateInList(float& position, PRJGridList& other, float reference, Side side) {
  const int index = other.findCellIndex(position);
  if (index < 0) return false;
  const bool atEnd = index == (side == Side::low ? 0 : other.getNumPoints() - 1);
  const float line = other.getPosition(index);
  // Moves the caller's position onto the nearest line of the other list, except where that is its
  // end on this side or coincides with `reference`. Then the position stays and the other list is
  // asked to take a line there.
  if (!atEnd && !nearlyEqual(line, reference)) {
    position = line;
  } else {
    other.insertGridPointInside(position, 1e-9f);
  }
  return true;
}

template <class Wider>
PRJGridList::Cell PRJGridList::findCell(int first, int last, Wider wider) const {
  Cell found;
  for (int i = first; i < last; ++i) {
    const float size = getPosition(i + 1) - getPosition(i);
    // The first cell is taken without comparing. Comparisons are strict, so among equal cells the
    // lowest one stays; without cells the result is a default Cell.
    if (i == first || wider(size, found.size)) found = {size, getPosition(i)};
  }
  return found;
}

PRJGridList::Cell PRJGridList::getSmallestCellSize() const {
  return findCell(getFirstInteriorIndex(), getLastInteriorIndex(), std::less());
}

PRJGridList::Cell PRJGridList::getLargestCellSize() const {
  return findCell(getFirstInteriorIndex(), getLastInteriorIndex(), std::greater());
}

// Unlike the two methods above, this includes the cells beyond the faces.
PRJGridList::Cell PRJGridList::getLargestGap() const { return findCell(0, getNumPoints() - 1, std::greater()); }

void PRJGridList::fillDataSet(zyndata::DataSet& set) const {
  auto* const timing = dynamic_cast<zyndata::TransientOverallDataSet*>(&set);
  if (!timing) return;
  const auto show = [](zyndata::Number& result, double value) {
    result.resetState();  // the steps are new, and no second selected object
    result.initValue(value);
  };
  const Cell smallest = getSmallestCellSize();
  // The points of such a list are points in time, so there is one step fewer than there are
  // points.
  show(timing->numberOfSteps, std::max(getNumPoints() - 1, 0));
  show(timing->smallestStepSize, smallest.size);
  show(timing->smallestStepLocation, smallest.lower);
}

// --- The text form

std::string PRJGridList::toText() const {
  std::string text;
  const auto add = [&](const std::string& line) { text += line + '\n'; };
  // Written only when the list carries flags, because read expects this line under the same
  // condition.
  if (carriesBoundaryFlags_) add({lowBoundaryFlag_ ? '1' : '0', ' ', highBoundaryFlag_ ? '1' : '0'});
  add(std::to_string(getNumPoints()));
  add(gridNumberText(defaultTolerance_));
  // An empty list ends after its tolerance, which is where read stops for a count below 1.
  if (points_.isEmpty()) return text;
  add(gridNumberText(lowerBound_));
  add(gridNumberText(upperBound_));
  for (int i = 0; i < getNumPoints(); ++i) text += points_[i].toLine();
  return text;
}

bool PRJGridList::write(OSFile& file) const { return file.putString(toText()); }

// Lines beyond a face, and the face itself, are there for the solver, whatever is switched off.
bool PRJGridList::isReadable(const PRJBasePoint& point, int index, int count, GridFilePoints points) const {
  // With a flag, two lines beyond the face and the face itself are exempt from the filter. Of 10
  // lines with both flags set, indices 3 to 6 are filtered; without flags it is 1 to 8.
  const int firstInside = lowBoundaryFlag_ ? 3 : 1, lastInside = count - (highBoundaryFlag_ ? 4 : 2);
  return index < firstInside || index > lastInside || keeps(points, point);
}

int PRJGridList::countReadable(GridFilePoints points) const {
  int readable = 0;
  for (int i = 0; i < getNumPoints(); ++i) readable += isReadable(points_[i], i, getNumPoints(), points);
  return readable;
}

void PRJGridList::read(const LineSource& lines, GridFilePoints kept) {
  GridRecordTokenizer tokenizer;
  std::string line;
  // A missing or unreadable number becomes 0, so a damaged head does not stop the reading.
  const auto readNumber = [&] { return lines(line) ? tokenizer.readValue<float>(line).value_or(0.0f) : 0.0f; };

  bool more = lines(line);
  if (more && carriesBoundaryFlags_) {
    const auto flags = tokenizer.readFlagPair(line).value_or(GridRecordTokenizer::Flags());
    lowBoundaryFlag_ = flags.first, highBoundaryFlag_ = flags.second;
    // Moves on to the count, which stands in the first line when there are no flags.
    more = lines(line);
  }
  if (!more) return addEnds(nullptr);

  const int count = tokenizer.readValue<int>(line).value_or(0);
  defaultTolerance_ = readNumber();
  currentTolerance_ = 1e-9f;
  if (count < 1) return;  // such a list has no bounds; what follows belongs to the next one
  lowerBound_ = readNumber();
  upperBound_ = readNumber();
  resetWorkingRange();
  // The ends are made from the bounds first, so the list has both even if the first or last record
  // cannot be read.
  addEnds(nullptr);

  int inner = 0;
  // A record that is unreadable or filtered out still uses up its line, so the next list starts at
  // the right place.
  for (int k = 0; k < count && lines(line); ++k) {
    PRJBasePoint point;
    if (!point.readLine(line)) continue;
    if (k == 0 || k == count - 1) {
      points_.replaceAt(std::move(point), k == 0 ? 0 : getNumPoints() - 1);
    } else if (isReadable(point, k, count, kept)) {
      // `k` counts records in the file and `inner` the lines kept. Each goes in just before the
      // high end: if the second of five records is dropped, the third lands at index 1 and the
      // fourth at 2.
      points_.insertAt(std::move(point), ++inner);
    }
  }
}

std::ostream& PRJGridList::print(std::ostream& out) const {
  out << "entries=" << getNumPoints();
  if (!points_.isEmpty()) out << " first=" << getPosition(0) << " last=" << getPosition(getNumPoints() - 1);
  return out;
}

std::ostream& operator<<(std::ostream& out, const PRJGridList& list) { return list.print(out); }
