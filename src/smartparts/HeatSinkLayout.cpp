/*
 * Turns the record of a heat sink into boxes for its fins, pins and brackets, and into the gaps
 * between neighbours. Both layouts move a running coordinate over the base and append to `fins` as
 * they go. A gap names its two fins by position and is noted just before the later one is added,
 * while `fins.size()` is still that one's position, so the order of these steps matters.
 */
#include "smartparts/HeatSinkLayout.h"

#include <optional>

void HeatSinkLayout::layOutPlates(const HeatSinkRecord& sink) {
  // The two end columns come on top of `finCount`. With a count of 4 there are 6 columns, and a
  // lane follows column 3. Without a lane `middle` is 0, which no column has.
  const int columns = sink.finCount + 2, middle = sink.hasLaneAlongY() ? columns / 2 : 0;
  const double gap = sink.getFinGapY(), base = sink.baseThickness;
  const double x = sink.finSetbackLowX, length = sink.baseLength - sink.finSetbackHighX - sink.finSetbackLowX;
  // A bracket runs along the whole base, whatever the setbacks of the fins, and its top is level
  // with that of its end fin.
  const auto addBracket = [&](Kind kind, int column, const EndFinSettings* end, double y) {
    if (!end || !end->hasBracket()) return;
    fins.push_back({kind,
                    column,
                    {sink.baseLength, end->bracketWidth, end->bracketThickness},
                    {0, y, base + end->height - end->bracketThickness}});
  };

  fins.reserve(sink.countFins());
  double y = sink.firstFinOffset;
  std::optional<std::size_t> previous;
  for (int column = 1; column <= columns; ++column) {
    const EndFinSettings* const left = column == 1 ? sink.getEndFin(Side::low) : nullptr;
    const EndFinSettings* const right = column == columns ? sink.getEndFin(Side::high) : nullptr;
    // Brackets stand on the outer sides. This one ends at the low face of its fin; the right one
    // starts at the high face, so it is added after `y` has grown by the thickness.
    if (left) addBracket(leftBracket, column, left, y - left->bracketWidth);
    const EndFinSettings* const end = left ? left : right;
    const double thickness = end ? end->meanThickness : sink.fins.meanFinThickness;
    if (previous) gaps.push_back({2, fins[*previous].at.y + fins[*previous].size.y, y, *previous, fins.size()});
    previous = fins.size();
    fins.push_back({left    ? leftFin
                    : right ? rightFin
                            : innerFin,
                    column,
                    {length, thickness, end ? end->height : sink.fins.finHeight},
                    {x, y, base}});
    y += thickness;
    addBracket(rightBracket, column, right, y);
    y += column == middle ? sink.centreGapY : gap;
  }
}

// Between two full rows of staggered pins stands one that is shifted by half a pitch, except on the lane in the middle.
void HeatSinkLayout::layOutPins(const HeatSinkRecord& sink) {
  const bool isStaggered = sink.isStaggered(), hasLaneX = sink.hasLaneAlongX(), hasLaneY = sink.hasLaneAlongY();
  const double width = sink.fins.meanFinThickness, depth = sink.getPinDepth();
  const double gapX = sink.getPinGapX(), gapY = sink.getFinGapY();
  // With 4 pin rows, staggering makes 7 rows, or 6 with a lane, which then follows row 3. Without
  // a lane `middleRow` is the last row, so its wider step comes after all pins are placed.
  const int rows = isStaggered ? 2 * sink.pinRowCount - 1 - hasLaneX : sink.pinRowCount;
  const int half = sink.pinRowCount / 2;
  const int middleRow = !hasLaneX ? rows : isStaggered ? 2 * half - 1 : half;

  fins.reserve(sink.countFins());
  struct Row {
    double x;
    std::size_t first;
  };
  std::optional<Row> last[2];  // the full and the shifted one
  double x = 0;
  for (int row = 1; row <= rows; ++row) {
    // The rows on both sides of the lane are full, so the parity flips behind it: of those 6 rows,
    // 2 and 5 are shifted.
    const bool isShifted = isStaggered && (row % 2 == 0) == (row <= middleRow);
    std::optional<Row>& before = last[isShifted];
    // `before` refers into `last`, so the gap has to be taken from it before this row replaces the
    // entry.
    if (before) gaps.push_back({1, before->x + depth, x, before->first, fins.size()});
    before = {x, fins.size()};

    const int columns = sink.finCount - (isShifted ? 1 + hasLaneY : 0);
    const int middleColumn = hasLaneY ? sink.finCount / 2 - isShifted : 0;
    double y = isShifted ? (gapY + width) / 2 : 0;
    for (int column = 1; column <= columns; ++column) {
      const bool isFirstOfKind = row == 1 || (isStaggered && row == 2);
      if (column > 1 && isFirstOfKind) {
        const std::size_t left = fins.size() - 1;
        gaps.push_back({2, fins[left].at.y + width, y, left, left + 1});
      }
      fins.push_back({innerFin, column, {depth, width, sink.fins.finHeight}, {x, y, sink.baseThickness}});
      y += width;
      // A shifted row has no pin on the lane and steps over it by one pitch more than a full row.
      // That keeps its further pins halfway between those of the full rows.
      y += column != middleColumn ? gapY : isShifted ? sink.centreGapY + gapY + width : sink.centreGapY;
    }
    // Staggered rows follow at half a pitch: with a depth of 2 and a `gapX` of 6 they start 4
    // apart, so full rows start 8 apart and leave 6 between them.
    x += depth + (row == middleRow ? sink.centreGapX : isStaggered ? (gapX - depth) / 2 : gapX);
  }
}
