/*
 * Divides cells that are too wide, either beside a narrow neighbour or against the finest cell of
 * another direction. The passes are templates over two adapters with the same functions: ListLines
 * puts a line into a key point list at the middle of a cell, and AxisLines picks one from a space
 * of candidates. Both refer to the caller's lines, so a division shows at once in the sizes and
 * positions that the passes read next. Lines are added here, and none is moved or removed.
 */
#include "gridding/GridSmoothing.h"

#include <algorithm>
#include <utility>

#include "gridding/GridRun.h"
#include "records/GridSmoothRecord.h"

namespace {

struct Level {
  double ratioLimit;     // of the widths of two neighbouring cells
  double aspectLimit;    // of a width and the smallest one of another direction
  double splitFraction;  // of the domain's extent; cells have to be wider to be divided
};

// The older table and the present one.
constexpr std::array<Level, 2> levels[] = {
    {{{50, 1000, 0.2}, {50, 1000, 0.2}}},     {{{20, 300, 0.15}, {20, 300, 0.15}}},
    {{{10, 200, 0.13}, {10, 200, 0.13}}},     {{{9.4, 150, 0.1}, {9.4, 150, 0.1}}},
    {{{9.2, 100, 0.05}, {9.2, 100, 0.05}}},   {{{9, 92, 0.01}, {9, 92, 0.01}}},
    {{{8.9, 90, 0.01}, {8.9, 90, 0.01}}},     {{{8.8, 88, 0.01}, {8.8, 88, 0.01}}},
    {{{8.6, 86, 0.01}, {8.6, 86, 0.01}}},     {{{8.4, 84, 0.01}, {8.4, 84, 0.01}}},
    {{{8.2, 82, 0.01}, {8.2, 82, 0.01}}},     {{{8, 80, 0.008}, {8, 80, 0.008}}},
    {{{7.6, 78, 0.008}, {7.6, 78, 0.008}}},   {{{7.4, 76, 0.008}, {7.4, 76, 0.008}}},
    {{{7, 74, 0.005}, {7, 74, 0.007}}},       {{{6.8, 72, 0.005}, {6.8, 72, 0.007}}},
    {{{6.6, 70, 0.005}, {6.6, 70, 0.007}}},   {{{6.3, 68, 0.003}, {6.3, 68, 0.0065}}},
    {{{6, 66, 0.003}, {6, 66, 0.0065}}},      {{{5.8, 64, 0.003}, {5.8, 64, 0.0065}}},
    {{{5.6, 62, 0.003}, {5.6, 62, 0.0065}}},  {{{5.4, 60, 0.003}, {5.4, 60, 0.006}}},
    {{{5.2, 58, 0.003}, {5.2, 58, 0.006}}},   {{{5, 56, 0.001}, {5, 56, 0.006}}},
    {{{4.8, 54, 0.001}, {4.8, 54, 0.0055}}},  {{{4.5, 52, 0.001}, {4.5, 52, 0.0055}}},
    {{{4.3, 50, 0.001}, {4.3, 50, 0.0055}}},  {{{4, 48, 0.001}, {4, 48, 0.0055}}},
    {{{3.9, 46, 0.001}, {3.9, 46, 0.0055}}},  {{{3.8, 44, 0.001}, {3.8, 44, 0.0055}}},
    {{{3.7, 42, 0.0005}, {3.7, 42, 0.005}}},  {{{3.6, 40, 0.0005}, {3.6, 40, 0.005}}},
    {{{3.5, 38, 0.0005}, {3.5, 38, 0.005}}},  {{{3.4, 36, 0.0005}, {3.4, 36, 0.005}}},
    {{{3.2, 34, 0.0005}, {3.2, 34, 0.005}}},  {{{3.1, 32, 0.0005}, {3.1, 32, 0.005}}},
    {{{3, 30, 0.0005}, {3, 30, 0.005}}},      {{{2.9, 28, 0.0005}, {2.9, 28, 0.005}}},
    {{{2.8, 26, 0.0005}, {2.9, 26, 0.005}}},  {{{2.7, 24, 0.0004}, {2.8, 24, 0.005}}},
    {{{2.6, 22, 0.0004}, {2.8, 22, 0.005}}},  {{{2.5, 20, 0.0004}, {2.7, 20, 0.005}}},
    {{{2.45, 18, 0.0004}, {2.7, 18, 0.005}}}, {{{2.4, 16, 0.0004}, {2.7, 16, 0.005}}},
    {{{2.35, 14, 0.0004}, {2.6, 14, 0.005}}}, {{{2.3, 12, 0.0004}, {2.6, 13, 0.005}}},
    {{{2.25, 10, 0.0004}, {2.6, 12, 0.005}}}, {{{2.2, 8, 0.0003}, {2.6, 11, 0.005}}},
    {{{2.15, 7, 0.0003}, {2.5, 10, 0.005}}},  {{{2.1, 6, 0.0003}, {2.5, 9, 0.005}}},
    {{{2.1, 5, 0.0003}, {2.5, 8, 0.005}}}};

// Values past the table use its last row, number 50. There a record of version 0 gets a ratio
// limit of 2.1 and an aspect limit of 5, and one of another version gets 2.5 and 8.
const Level& levelOf(const GridSmoothRecord& settings, int index) {
  const std::size_t level = std::min<std::size_t>(settings.directions[index].smoothingValue, std::size(levels) - 1);
  return levels[level][settings.version != 0];
}

// The lines of one direction. `splitNear` adds one between line i and the next, and answers whether it did.

class ListLines {
 public:
  explicit ListLines(PRJGridList& list) : list_(list) {}

  int size() const { return list_.getNumPoints(); }
  float position(int i) const { return list_.getPosition(i); }
  double smallestCell() const { return list_.getSmallestCellSize().size; }
  // The place comes from `middle` alone. When the list refuses the line, the answer is false and
  // the passes go on to the next cell instead of trying again.
  bool splitNear(int /*i*/, double middle) { return list_.insert(static_cast<float>(middle), {}); }

 private:
  PRJGridList& list_;
};

class AxisLines {
 public:
  AxisLines(GridSpaceAxis& axis, const GridSpaceAxis& candidates, float smallest)
      : axis_(axis), candidates_(candidates), smallest_(smallest) {}

  int size() const { return axis_.getNumPoints(); }
  float position(int i) const { return axis_.getPosition(i); }
  // The finest cell counts as no smaller than `smallest_`. With a cell of 0.0001, a `smallest_` of
  // 0.001 and an aspect limit of 100, cells across are divided above 0.1 and not already above
  // 0.01.
  double smallestCell() const { return std::max(axis_.smallestCell().width, smallest_); }
  bool splitNear(int i, double middle) {
    // The search is bounded by the two lines of the cell. Where no candidate lies between them,
    // the cell stays whole, however wide it is.
    const int found = candidates_.findPointInRange(static_cast<float>(middle), 0, position(i), position(i + 1));
    return found != GridSpaceAxis::none && axis_.addKeyPoint(candidates_.getPoint(found), 0);
  }

 private:
  GridSpaceAxis& axis_;
  const GridSpaceAxis& candidates_;
  const float smallest_;
};

// The smallest cell that the settings and constraints allow. Faces of local grids may stand closer together: what lies
// between them asks for no finer cells across.
float findSmallestSize(const GridSpace& space, int index) {
  // Zero has no effect in AxisLines::smallestCell, so under older rules the finest cell counts as
  // it is.
  if (!space.run.rules.row().sinceVersion6) return 0;
  const int axis = indexToAxis(index);
  float size = space.minimumCellSize[index];
  for (const PRJTransfObj* object : space.objects) {
    const GridConstIF* const constraint = object->constraintAlong(axis).constraint;
    // The lowest value wins: one object with a tight constraint lowers the size for the whole
    // direction.
    size = std::min(size, PRJKeyPointList::constraintTolerance(limitsOf(&space), axis, constraint));
  }
  return size;
}

// Widths are differences in single precision, quotients are in double: the same model has to give the same grid.
template <class Lines>
double widthOf(const Lines& lines, int cell) {
  return lines.position(cell + 1) - lines.position(cell);
}

template <class Lines>
void smoothNeighbours(Lines& lines, double ratioLimit, double smallestSplit) {
  // Line i lies between cells i - 1 and i, so with fewer than three lines there is nothing to
  // compare. With a limit of 3 and exact middles, widths 8, 1 become 4, 4, 1; then 4 against 1 is
  // still too much, and they become 4, 2, 2, 1.
  for (int i = 1; i + 1 < lines.size();) {
    const double left = widthOf(lines, i - 1), right = widthOf(lines, i), ratio = left / right;
    if (ratio > ratioLimit && left > smallestSplit && lines.splitNear(i - 1, lines.position(i) - left * 0.5)) {
      i = std::max(i - 1, 1);  // the cell before has a finer neighbour now
    } else if (!(1 / ratio > ratioLimit && right > smallestSplit &&
                 lines.splitNear(i, lines.position(i) + right * 0.5))) {
      ++i;
    }
  }
}

template <class Lines>
void limitAspect(Lines& lines, double smallestCellOfOther, double aspectLimit, double smallestSplit) {
  // After a division i stays, so the left half is tested again before the walk goes on. With a
  // limit of 3 and a finest cell of 1 across, a width of 8 ends as four cells of 2. Cells no wider
  // than `smallestSplit` are left alone whatever their aspect.
  for (int i = 0; i + 1 < lines.size();) {
    const double width = widthOf(lines, i);
    const bool isTooWide = width / smallestCellOfOther > aspectLimit && width > smallestSplit;
    if (!isTooWide || !lines.splitNear(i, lines.position(i) + width * 0.5)) ++i;
  }
}

template <class Lines>
void smooth(std::array<Lines, 3> lines, const GridSmoothing& smoothing) {
  const auto takesPart = [&](int i) { return smoothing.extent[i] > 0 && !(i == 2 && smoothing.isFlat); };
  // In row 3 of the table the fraction is 0.1, so with an extent of 0.5 only cells wider than 0.05
  // are divided.
  const auto smallestSplit = [&](int i) { return levelOf(smoothing.settings, i).splitFraction * smoothing.extent[i]; };
  for (int i = 0; i < 3; ++i) {
    if (takesPart(i)) smoothNeighbours(lines[i], levelOf(smoothing.settings, i).ratioLimit, smallestSplit(i));
  }
  // The order of the pairs affects the result. The finest cell of the other direction is measured
  // just before each walk, so y against x already sees the lines that x got from its own walks.
  // Each pair is walked once.
  for (const auto& [walked, other] : {std::pair{0, 1}, {0, 2}, {1, 0}, {1, 2}, {2, 0}, {2, 1}}) {
    if (!takesPart(walked) || !takesPart(other)) continue;
    limitAspect(lines[walked], lines[other].smallestCell(), levelOf(smoothing.settings, walked).aspectLimit,
                smallestSplit(walked));
  }
}

}  // namespace

GridSmoothing smoothingOf(const GridRun& run) {
  // The result refers to the run's settings instead of copying them, so it must not outlive the
  // run.
  return {run.smoothing, run.root->box.size(), run.input.twoDimensional};
}

bool getAxisLevelValues(const GridSmoothRecord& settings, std::array<double, 3>& ratioLimits) {
  if (settings.smoothingOn == 0) return false;
  for (int i = 0; i < 3; ++i) ratioLimits[i] = levelOf(settings, i).ratioLimit;
  return true;
}

bool smoothKeyPointList(PRJKeyPointList& lines, const GridSmoothing& smoothing) {
  if (smoothing.settings.smoothingOn == 0) return false;
  // Grid lists are numbered from 1, while the settings and the extent are indexed from 0.
  smooth(std::array{ListLines(lines.getGridList(1)), ListLines(lines.getGridList(2)), ListLines(lines.getGridList(3))},
         smoothing);
  return true;
}

void smoothGridSpace(GridSpace& space, const GridSpace& candidates, const GridSmoothing& smoothing) {
  if (smoothing.settings.smoothingOn == 0) return;
  // The smallest size is worked out once for each direction, before any line is added.
  const auto lines = [&](int i) { return AxisLines(space.axes[i], candidates.axes[i], findSmallestSize(space, i)); };
  smooth(std::array{lines(0), lines(1), lines(2)}, smoothing);
}
