/*
 * Checks the walk over the cells of an integer box and the helpers that convert between axis
 * numbers, indexes and letters. The iterator hands out pointers to cells until it returns null and
 * stays there until it is reset. Ranges without cells end at once.
 */
#include <gtest/gtest.h>

#include <sstream>
#include <string>

#include "base/SSSBoxCellIterator.h"

namespace {

// Uses the iterator up, so a second call gives empty text unless reset is called in between.
std::string cellsOf(SSSBoxCellIterator& iterator) {
  std::ostringstream cells;
  while (const CellTriple* cell = iterator.advance()) cells << *cell;
  return cells.str();
}

}  // namespace

TEST(SSSBoxCellIterator, WalksEachCellOnceWithXFastest) {
  SSSBoxCellIterator iterator(ZYNIntBox(1, 2, 3, 4, 5, 6));
  const std::string all = "(1,3,5)(2,3,5)(1,4,5)(2,4,5)(1,3,6)(2,3,6)(1,4,6)(2,4,6)";
  EXPECT_EQ(cellsOf(iterator), all);
  EXPECT_EQ(iterator.next(), nullptr);
  iterator.reset();
  EXPECT_EQ(cellsOf(iterator), all);
}

TEST(SSSBoxCellIterator, FindsNoCellInARangeThatIsNone) {
  ZYNIntBox range(1, 2, 1, 2, 1, 2);
  // Set after construction, since the constructor would mark a reversed box as invalid. This one
  // is reversed and still flagged valid, so the iterator has to look at the bounds themselves.
  range.lo[1] = 3;
  SSSBoxCellIterator reversed(range), invalid{ZYNIntBox()};
  EXPECT_EQ(cellsOf(reversed), "");
  EXPECT_EQ(cellsOf(invalid), "");
  invalid.reset();
  EXPECT_EQ(cellsOf(invalid), "");
}

TEST(Axis, CodesIndexesAndLettersNameTheSameThree) {
  for (int axis = 1; axis <= 3; ++axis) {
    EXPECT_EQ(indexToAxis(axisToIndex(axis)), axis);
    EXPECT_EQ(axisOfLetter("xyz"[axis - 1]), axis);
    EXPECT_EQ(axisOfLetter("XYZ"[axis - 1]), axis);
    // Axes go round: after 3 comes 1, and a negative step goes the other way.
    EXPECT_EQ(nextAxis(axis, 1), axis % 3 + 1);
    EXPECT_EQ(nextAxis(nextAxis(axis, 2), -2), axis);
  }
  // Failure is -1 for an index, because 0 is the x axis there, but 0 for an axis number.
  EXPECT_EQ(axisToIndex(0), -1);
  EXPECT_EQ(axisToIndex(4), -1);
  EXPECT_EQ(indexToAxis(3), 0);
  EXPECT_EQ(axisOfLetter('w'), 0);
}
