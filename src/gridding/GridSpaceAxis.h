// The lines that a grid space has so far in one direction, in ascending order. Key points come first, then constraints
// take further lines from a reference: an axis of the same direction that holds all lines there are. At the end the
// axis becomes a line list of the finished grid.
//
// An axis owns no line. The lines belong to the line lists or to the run, and several axes may hold the same one. Lines
// are named by their index; -1 stands for none. Positions are single precision.
#pragma once

#include <algorithm>
#include <iosfwd>
#include <span>
#include <vector>

#include "base/Axis.h"
#include "grid/GridRules.h"
#include "grid/PRJBasePoint.h"

class GridRun;
class PRJGridList;
struct PatchRule;

class GridSpaceAxis {
 public:
  struct Line {
    float position;
    const PRJBasePoint* point;
  };
  static constexpr int none = -1;

  GridSpaceAxis();  // takes no line before it has an extent
  explicit GridSpaceAxis(const LineInterval& extent);
  explicit GridSpaceAxis(const PRJGridList& list);  // with the list's own lines, from its first to its last

  bool setExtent(float low, float high);  // refused once there are lines
  float getLow() const { return low_; }
  float getHigh() const { return high_; }
  bool isInExtent(float position) const;  // also if it is one line with an end of it
  bool containsPatch(const PatchRule& patch) const;
  float getTolerance() const { return tolerance_; }
  // Two positions are one line if they are closer than the tolerance, or so far from the origin that only their last
  // bits differ. The axis takes only one of them.
  bool isOneLine(float a, float b) const;

  int getNumPoints() const { return static_cast<int>(lines_.size()); }
  const std::vector<Line>& getLines() const { return lines_; }
  float getPosition(int index) const { return lines_[index].position; }
  const PRJBasePoint& getPoint(int index) const { return *lines_[index].point; }

  PRJGridList makeList(int direction, bool carriesBoundaryFlags) const;  // of copies; the halos are its boundary points

  // --- Lines come in

  // Refused outside the extent, within the tolerance of a line, or closer than the gap to one.
  bool addKeyPoint(const PRJBasePoint& point, float minimumGap);
  bool hasRoomFor(float position, float minimumGap) const { return findPlace(position, minimumGap) != none; }
  // Adds copies of the points, which belong to the run. True when all were taken.
  bool addPointCopies(GridRun& run, std::span<const PRJBasePoint> points, float minimumGap);
  void addListPointCopies(GridRun& run, const PRJGridList& list);
  int mergePoints(const GridSpaceAxis& other);  // how many were taken
  // For each position the nearest line that the reference has between its first and its last one.
  void addNearestReferencePoints(std::span<const float> positions, const GridSpaceAxis& reference);
  // Extent and halos stay, and so do the widths of the end cells.
  void clear();

  // --- Constraints take lines from a reference

  // Adds lines until the extent has so many cells, or the reference no more lines for them. They are spread over the
  // whole length. Throws GridBuildError, and changes nothing, when the numbers do not add up.
  void applyMinimumNumber(const GridSpaceAxis& reference, int number, float minimumGap, bool fillsEndCells = true);
  // Divides cells that are larger at the lines nearest to equal parts. A cell whose lower line the reference does not
  // have stays whole.
  void refineToMaximumSize(const GridSpaceAxis& reference, float maximumSize, float minimumGap);
  // Divides one cell by new lines.
  void refineCellUniformly(GridRun& run, float maximumSize, int lowerLine);

  // --- Halos: two lines beyond an end that lies inside a larger grid. They go on like the neighbour's lines, or repeat
  // the end cell.

  // A side gets them where `bounding` reaches further. False when two of them fell together.
  bool addHalos(GridRun& run, const GridSpaceAxis& lowReference, const GridSpaceAxis& highReference,
                const GridSpaceAxis& bounding);
  void clearHaloFlags() { hasLowHalo_ = hasHighHalo_ = false; }
  bool hasLowHalo() const { return hasLowHalo_; }
  bool hasHighHalo() const { return hasHighHalo_; }
  // Whether both lines can stand between an end and the last line beyond it.
  static bool hasRoomForHalo(float end, float beyond);

  // --- Searches

  int findExactPoint(float position) const;
  // The line nearest to the target, of two the lower one, strictly between `low` and `high`; none when the target
  // itself lies outside. `Ends::included` lets the target lie on an end. Lines below the hint are not looked at: 0
  // searches all, the line found last goes on upwards.
  enum class Ends { excluded, included };
  int findPointInRange(float target, int hint, float low, float high, Ends ends = Ends::excluded) const;
  int countPointsBetween(float low, float high) const;  // without those at the ends
  bool hasLinesOf(const GridSpaceAxis& other) const;    // within its extent: merging would add none

  struct Cell {
    float width = 0;
    int lowerLine = none;
  };
  int countCellsBelow(float width) const;
  Cell smallestCell() const;  // the first of equal ones; none without cells
  Cell largestCell() const;
  // The cell above or below the line nearest to a position; 1e15 where there is none.
  float adjacentCellWidth(float position, Side side) const;
  // The widths that the end cells had before the last `clear`.
  float getFirstCellWidth() const { return firstCellWidth_; }
  float getLastCellWidth() const { return lastCellWidth_; }

 private:
  using Lines = std::vector<Line>;

  template <class Below>  // the first line from `from` on whose position does not satisfy `below`
  int partitionPoint(Below below, int from = 0) const {
    const auto found = std::partition_point(lines_.begin() + from, lines_.end(),
                                            [&](const Line& line) { return below(line.position); });
    return static_cast<int>(found - lines_.begin());
  }
  std::span<const Line> linesInExtentOf(const GridSpaceAxis& other) const;
  bool hasLineAt(float position, int above) const;  // `above` is the first line that is not below the position
  int findPlace(float position, float minimumGap) const;
  int merge(std::span<const Line> lines);
  void insertSorted(const Lines& lines);
  bool addHalo(GridRun& run, const GridSpaceAxis& reference, Side side);

  // As a reference:
  Lines selectLines(int count, float low, float high, float minimumGap, bool fillsEndCells) const;
  void divideCell(float low, float high, float limit, float minimumGap, Lines& lines) const;

  float low_ = 999999, high_ = 0;
  float tolerance_;
  Lines lines_;
  bool hasLowHalo_ = false, hasHighHalo_ = false;
  float firstCellWidth_ = 0, lastCellWidth_ = 0;
};

// A line of text for each grid line: its index and its position.
std::ostream& operator<<(std::ostream& out, const GridSpaceAxis& axis);
