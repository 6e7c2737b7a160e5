// The grid lines of one direction, in ascending order, or the steps of a transient solution along the time axis.
//
// Key points come from the faces of objects; a position within the tolerance of a line that is there joins it.
// Refinement, distribution and patches add lines between key points, and keep those that are not key points evenly
// spaced.
//
// Cell k, counted from 1, lies between points k - 1 and k. An end whose boundary flag is set holds two extra points
// outside the interior. Positions are single precision; indices past the end are answered, not refused; an index of -1
// is "not found". A list has no lock: one task works on it at a time.
#pragma once

#include <iosfwd>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "grid/BasePointArray.h"
#include "grid/GridRecordTokenizer.h"
#include "model/GridCollector.h"
#include "settings/PatchRule.h"

class OSFile;

namespace zyndata {
class DataSet;
}

// Which points between the first and the last one are taken from a file.
enum class GridFilePoints { all, active, keyPoints, none };

class PRJGridList final : public TimeCollector {
 public:
  // Directions: 1 x, 2 y, 3 z, 0 for times. Key points at both ends; no points when `high` is not above `low`.
  PRJGridList(float low, float high, float tolerance, int direction);  // a tolerance of nothing becomes 1e-9
  PRJGridList(float low, float high, const KeyPointCreator* creator, float tolerance, int direction,
              bool carriesBoundaryFlags = false);
  // A key point at each position.
  PRJGridList(std::span<const float> positions, int direction, bool carriesBoundaryFlags = false,
              bool lowBoundaryFlag = false, bool highBoundaryFlag = false);
  // These lines as they are, in ascending order.
  struct Extent {
    float low, high, tolerance;
    bool lowBoundaryFlag = false, highBoundaryFlag = false;
  };
  PRJGridList(const Extent& extent, std::vector<PRJBasePoint> lines, int direction, bool carriesBoundaryFlags);
  // As `read`.
  PRJGridList(const LineSource& lines, int direction, GridFilePoints points, bool carriesBoundaryFlags = false);
  PRJGridList(OSFile* file, int direction, GridFilePoints points, bool carriesBoundaryFlags = false);
  // A copy's working range is its whole extent.
  PRJGridList(const PRJGridList& other);
  PRJGridList(PRJGridList&&) = default;
  PRJGridList& operator=(PRJGridList&&) = default;
  PRJGridList& operator=(const PRJGridList& other) { return *this = PRJGridList(other); }

  // How close to an end lines are taken for it where cells are divided: a part of the domain's size.
  void setDomainSize(float size) { tolerance_ = size * 1e-5f; }
  float getTolerance() const { return tolerance_; }
  float getDefaultTolerance() const { return defaultTolerance_; }
  float getCurrentTolerance() const { return currentTolerance_; }  // of the last insertion; merging and patches use it

  // --- The lines

  int getNumPoints() const { return points_.size(); }
  const PRJBasePoint& getPoint(int index) const { return points_.at(index); }
  float getPosition(int index) const;       // past the end that of the last point
  float getPointPosition(int index) const;  // past the end 0
  bool isPointActive(int index) const { return points_.holds(index) && points_[index].isActive(); }
  bool isKeyPointAt(int index) const { return points_.holds(index) && points_[index].isKeyPoint(); }
  std::string_view getPointName(int index) const;
  ZYNSerial getPointSerial(int index) const;
  const PRJBasePoint& getPointOrNullBasePoint(int index) const;

  int getDirection() const { return direction_; }
  void setDirection(int direction) { direction_ = direction; }
  bool getLowBoundaryFlag() const { return lowBoundaryFlag_; }
  bool getHighBoundaryFlag() const { return highBoundaryFlag_; }

  int getFirstInteriorIndex() const { return lowBoundaryFlag_ ? 2 : 0; }
  int getLastInteriorIndex() const { return getNumPoints() - (highBoundaryFlag_ ? 3 : 1); }
  float getFirstInteriorPosition() const { return getPosition(getFirstInteriorIndex()); }
  float getLastInteriorPosition() const { return getPosition(getLastInteriorIndex()); }
  void getInteriorPositions(std::vector<float>& positions) const;  // appends
  std::vector<PRJBasePoint> getInteriorPoints() const;

  // The same number of points, each at the same position.
  friend bool operator==(const PRJGridList& a, const PRJGridList& b);

  // --- Insertion. Nothing happens outside the extent, or in a list of fewer than two points. Within the tolerance of a
  // line the new one joins it, and its object is told where it now stands. True: there is a new line.
  //
  //   list.insert(0.02f, {.isKeyPoint = true, .creator = &block, .side = Side::low});
  struct NewLine {
    bool isKeyPoint = false;              // else a grid point
    KeyPointCreator* creator = nullptr;   // the object whose face becomes a key point
    std::optional<Side> side = {};        // of that face; without one the nearer face
    std::optional<float> tolerance = {};  // without one the list's default
    bool onlyInside = false;              // between the ends of the interior
  };
  bool insert(float position, const NewLine& line);
  // A point as it is, with the current tolerance.
  bool insertPoint(PRJBasePoint point, KeyPointCreator* creator = nullptr, std::optional<Side> side = {});
  bool mergePoints(const PRJGridList& other);

  // A line asked for outside the working range is placed at the end of the range.
  void setWorkingRange(float low, float high) { workingLow_ = low, workingHigh_ = high; }
  void resetWorkingRange() { setWorkingRange(lowerBound_, upperBound_); }
  void extendExtent(float low, float high);

  // --- Changes to single points. A position means the points within 1e-6 of it.

  void removeKeyPoint(float position, const KeyPointCreator& creator);  // that has the creator's name
  void deactivatePoints(std::optional<float> position = {});            // all without one; never the first and the last
  void reactivateKeyPoint(float position, bool report);                 // the report goes to the model's message sink
  void nameEndsDomain();
  bool insertPointAt(int index, PRJBasePoint point);     // as it is, without looking at positions
  void setGridPointPosition(int index, float position);  // key points stay

  // --- Where a position lies

  // The index of the nearest line, in spite of the name. -1 where the position lies outside the extent by more than
  // half the cell at that end, and in a list of fewer than two points.
  int findCellIndex(float position) const;
  int findPointIndexAbove(float position) const;  // the first line above; the last one from the upper bound on
  int findNearestIndexInRange(float position, int low, int high) const;
  float getCellStart(float position) const;  // the position of the nearest line, else 0
  const PRJBasePoint* findPointAt(float position) const;
  bool hasKeyPointAt(float position) const;
  std::optional<ZYNSerial> getKeyPointSerialAt(float position) const;
  bool hasKeyPointWithoutCreator() const;

  struct CellRange {  // both ends inclusive, counted from 1; -1 and -1 for no cell
    int first = 0, last = 0;
    CellRange() = default;
    CellRange(int first, int last) : first(first), last(last < first ? first : last) {}
    friend bool operator==(const CellRange&, const CellRange&) = default;
  };
  CellRange getCellRange(float low, float high) const;
  int countCellsBelow(float width, float low, float high) const;  // of those into which lines divide an interval

  // Moves `position` onto the nearest line of `other`. Where that line is the reference, or the end of the list on that
  // side, the position becomes a new line of `other` instead. With lines at 0, 1 and 2:
  //
  //   float x = 0.8f;   locateInList(x, other, 0.7f, Side::low);   // x is 1
  //   float y = 0.25f;  locateInList(y, other, 0.7f, Side::low);   // y stays, `other` has a line there
  //
  // False outside the list.
  static bool locateInList(float& position, PRJGridList& other, float reference, Side side);

  struct Cell {
    float size = 0, lower = 0;
  };
  Cell getSmallestCellSize() const;  // of the interior, the first of equal ones; 0 at 0 without a cell
  Cell getLargestCellSize() const;
  Cell getLargestGap() const;  // boundary points included

  // Of time steps: shows how many there are, and the smallest one, in the timing of a transient solution.
  void fillDataSet(zyndata::DataSet& set) const;

  // --- Lines between two positions. False: nothing was asked for that could be done.

  // Adds lines until no cell is larger than `maximumSize`; none closer than the tolerance to another.
  // Lines are rounded: without an allowance, a part whose size is a multiple of it often gets one more.
  bool refineToMaxSize(float low, float high, float maximumSize, float tolerance, bool allowsRounding = false);
  // Adds lines until there are `cells` cells, halving the widest as long as both halves are above the gap.
  bool distributeCells(float low, float high, int cells, float minimumGap);

  bool canApplyPatch(const PatchRule& rule) const;  // whether it lies within the list
  // Its ends become key points, so that lines that come later leave it its cells; otherwise only where no line stands.
  void applyPatchDistribution(const PatchRule& rule, AppliedPatch& applied, bool fixesEnds = true);

  // Spaces the grid points evenly between the key points around them, in the runs that begin in [from, to). An index of
  // -1 stands for the beginning and for the end.
  void smoothRange(int from, int to);
  void smoothAll() { smoothRange(0, getNumPoints()); }

  // --- The text form: the boundary flags if the list carries them, the number of points, the tolerance, the bounds,
  // and a line for each point.

  std::string toText() const;
  bool write(OSFile& file) const;
  // Into a list without points. The end of the file ends the list; lines that are no points are skipped; the first and
  // the last point are taken in any case, and so are the ends of the interior with the lines beyond them.
  void read(const LineSource& lines, GridFilePoints points);
  int countReadable(GridFilePoints points) const;  // of its points that `read` takes, once they were written
  std::ostream& print(std::ostream& out) const;

  // --- `insert` under a name for each use

  void insertGridPoint(float position, float tolerance) { insert(position, {.tolerance = tolerance}); }
  void insertGridPointDefault(float position) { insert(position, {}); }
  void insertGridPointInside(float position, float tolerance) {
    insert(position, {.tolerance = tolerance, .onlyInside = true});
  }
  bool insertKeyPoint(KeyPointCreator* creator, float position, float tolerance) {
    return insert(position, {.isKeyPoint = true, .creator = creator, .tolerance = tolerance});
  }
  bool insertKeyPointDefault(KeyPointCreator* creator, float position) override {
    return insert(position, {.isKeyPoint = true, .creator = creator});
  }
  bool insertKeyPointFlagged(KeyPointCreator* creator, float position, float tolerance, Side side) {
    return insert(position, {.isKeyPoint = true, .creator = creator, .side = side, .tolerance = tolerance});
  }

 private:
  class Filling;
  bool isReadable(const PRJBasePoint& point, int index, int count, GridFilePoints points) const;

  static bool isApart(float lower, float upper, float tolerance);
  std::optional<float> findAllowedPosition(float position) const;
  void setTolerance(float tolerance) { defaultTolerance_ = currentTolerance_ = tolerance; }
  void addEnds(const KeyPointCreator* creator);
  template <class Wider>
  Cell findCell(int first, int last, Wider wider) const;

  struct IndexRange {
    int begin, end;
  };
  IndexRange pointsAt(float position) const;
  IndexRange pointsWithin(float low, float high) const;

  PRJGridList copyPlaces(float low, float high, float tolerance) const;
  int spaceRun(int index);
  void fixLineAt(float position);
  void smoothBetween(float low, float high) { smoothRange(findCellIndex(low), findCellIndex(high)); }
  void applyUniformPatch(const PatchRule& rule, AppliedPatch& applied);
  void applyPowerPatch(const PatchRule& rule, AppliedPatch& applied);
  void applySymmetricalPatch(const PatchRule& rule, AppliedPatch& applied);

  float defaultTolerance_ = 0, currentTolerance_ = 0;
  BasePointArray points_;
  float lowerBound_ = 0, upperBound_ = 0;
  int direction_ = 0;
  float tolerance_ = 1e-5f;
  bool lowBoundaryFlag_ = false, highBoundaryFlag_ = false;
  bool carriesBoundaryFlags_ = false;
  float workingLow_ = 0, workingHigh_ = 0;
};

std::ostream& operator<<(std::ostream& out, const PRJGridList& list);
