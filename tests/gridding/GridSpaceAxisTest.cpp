/*
 * Checks the axis of a grid space, a sorted row of lines within an extent that refers to lines
 * owned elsewhere, by a list or by a run. Lines enter one by one, by merging another axis, or by
 * choosing from a reference axis to reach a number or a size of cells. Each way must keep to the
 * extent and to the tolerance between lines. Further tests cover searching, cell widths, halos
 * that continue the neighbouring grid, and lists made from an axis.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <random>
#include <sstream>

#include "grid/PRJGridList.h"
#include "gridding/GridModel.h"
#include "gridding/GridSpaceAxis.h"
#include "gridding/LocalGrids.h"
#include "model/GridBuildError.h"

namespace {

using testing::ElementsAre;

// An axis together with the list that owns its lines.
struct Reference {
  // The list is declared before the axis because members are initialised in that order, and the
  // axis refers to the lines in this list.
  Reference(std::vector<float> positions) : list(positions, 1), axis(list) {}
  PRJGridList list;
  GridSpaceAxis axis;
};

Reference every(float step, float to) {
  std::vector<float> positions;
  // Positions are multiplied and not summed, so rounding errors do not pile up along a long axis.
  for (int i = 0; i * step <= to; ++i) positions.push_back(i * step);
  return {positions};
}

TEST(GridSpaceAxis, RefusesLinesOutsideAndTooClose) {
  const struct {
    float position, minimumGap;
    bool taken;
  } cases[] = {{0, 0, true},       {1.0000001f, 0, true}, {1.001f, 0, false},  {0.50000006f, 0, false},
               {0.5001f, 0, true}, {0.3f, 0.3f, false},   {0.25f, 0.25f, true}};
  const Reference middle({0.5f});
  // With lines allowed from 0 to 1 and one at 0.5, a gap of 0.3 refuses 0.3, which is 0.2 away,
  // while 0.25 with a gap of 0.25 is exactly far enough. A position a rounding error beyond 1
  // still passes.
  for (const auto& [position, minimumGap, taken] : cases) {
    GridSpaceAxis axis;
    const PRJBasePoint line = PRJBasePoint::create(position);
    // An axis takes no line before it has an extent.
    EXPECT_FALSE(axis.addKeyPoint(line, 0));
    EXPECT_TRUE(axis.setExtent(0, 1));
    EXPECT_EQ(axis.mergePoints(middle.axis), 1);
    // The extent can be set once. The refusal of 1.001 below shows that it still ends at 1.
    EXPECT_FALSE(axis.setExtent(0, 2));
    EXPECT_EQ(axis.addKeyPoint(line, minimumGap), taken) << position;
  }
}

TEST(GridSpaceAxis, MergingGivesWhatAddingOneByOneGives) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(0, 60);  // some stand within the tolerance of others
  const auto some = [&] {
    std::vector<float> positions;
    // Places reach up to 3.6e-6, while the merged axis spans 1e-7 to 3e-6, so lines on both sides
    // of its extent are offered too.
    for (int i = 0; i < 20; ++i) positions.push_back(place(random) * 0.6e-7f);
    std::ranges::sort(positions);
    return Reference(positions);
  };
  for (int round = 0; round < 200; ++round) {
    const Reference first = some(), second = some();
    GridSpaceAxis merged(LineInterval{1e-7f, 3e-6f}), added = merged;
    int count = 0;
    for (const Reference* lines : {&first, &second}) {
      count += merged.mergePoints(lines->axis);
      for (const auto& line : lines->axis.getLines()) added.addKeyPoint(*line.point, 0);
    }
    EXPECT_EQ(positionsOf(merged), positionsOf(added));
    // The counts returned by the merges must add up to the lines present, so a line that was
    // refused may not be counted.
    EXPECT_EQ(count, merged.getNumPoints());
  }
}

// Line by line from the hint on, as a reader would look.
int scan(const GridSpaceAxis& axis, float target, int hint, float low, float high) {
  if (!(low < target && target < high)) return -1;
  int below = -1;
  for (int i = hint; i < axis.getNumPoints(); ++i) {
    const float line = axis.getPosition(i);
    if (line <= low) continue;
    // The first line at or past the upper end stops the search. The line before it is the answer
    // if it lies inside the range, otherwise there is none.
    if (line >= high) return i > 0 && axis.getPosition(i - 1) > low ? i - 1 : -1;
    // At equal distance the lower line wins.
    if (line > target) return below >= 0 && line - target >= target - axis.getPosition(below) ? below : i;
    below = i;
  }
  return below >= 0 ? axis.getNumPoints() - 1 : -1;
}

TEST(GridSpaceAxis, FindsTheNearestLineWithinARange) {
  const Reference lines({1, 3});
  EXPECT_EQ(lines.axis.findPointInRange(2, 0, 0, 4), 0);  // of two the lower one
  EXPECT_EQ(lines.axis.findPointInRange(2.5f, 0, 0, 4), 1);
  // The range excludes its ends, so lines exactly at 1 and 3 are not found. The same holds for a
  // target on the end of the range, unless the ends are included.
  EXPECT_EQ(lines.axis.findPointInRange(2, 0, 1, 3), -1);
  EXPECT_EQ(lines.axis.findPointInRange(0, 0, 0, 4), -1);
  EXPECT_EQ(lines.axis.findPointInRange(0, 0, 0, 4, GridSpaceAxis::Ends::included), 0);

  const Reference even = every(1, 9);
  for (int hint = 0; hint < 10; ++hint) {
    for (float low = -1; low < 9; low += 0.5f) {
      for (float high = low + 0.5f; high < 11; high += 0.5f) {
        // Steps of a quarter are exact in binary, so targets midway between two lines are true
        // ties.
        for (float target = low + 0.25f; target < high; target += 0.25f) {
          ASSERT_EQ(even.axis.findPointInRange(target, hint, low, high), scan(even.axis, target, hint, low, high))
              << target << " from " << hint << " in " << low << ' ' << high;
        }
      }
    }
  }
}

TEST(GridSpaceAxis, TakesTheLinesNearestToGivenPlaces) {
  const Reference lines({0, 0.9f, 2.2f, 4});
  GridSpaceAxis axis(LineInterval{0, 2});
  axis.addNearestReferencePoints(std::vector<float>{1, 2, 0}, lines.axis);
  // The wish for 2 leads to the line at 2.2, which is outside the extent, and the wish for 0 lies
  // on its end. Only 0.9, nearest to 1, is left.
  EXPECT_THAT(positionsOf(axis), ElementsAre(0.9f));
}

TEST(GridSpaceAxis, AnswersTheCellsBesideALine) {
  const Reference lines({0, 1, 3, 4});
  EXPECT_EQ(lines.axis.adjacentCellWidth(1.1f, Side::high), 2);
  EXPECT_EQ(lines.axis.adjacentCellWidth(1.1f, Side::low), 1);
  // Nothing follows the last line, and a huge width stands for the absent cell.
  EXPECT_EQ(lines.axis.adjacentCellWidth(4, Side::high), 1e15f);
  EXPECT_EQ(lines.axis.countPointsBetween(0, 3), 1);
  // The cells from 0 to 1 and from 3 to 4 are equally narrow; the first is reported.
  EXPECT_EQ(lines.axis.smallestCell().lowerLine, 0);
  EXPECT_EQ(lines.axis.largestCell().width, 2);
  GridSpaceAxis cleared = lines.axis;
  cleared.clear();
  // After clearing, the axis still remembers its end cells of width 1 and its upper end at 4, so
  // the sum is 1 + 1 + 4 = 6.
  EXPECT_EQ(cleared.getFirstCellWidth() + cleared.getLastCellWidth() + cleared.getHigh(), 6);
  std::ostringstream text;
  text << Reference({0, 0.5f}).axis;
  EXPECT_EQ(text.str(), "- 0 0\n- 1 0.5\n");
}

TEST(GridSpaceAxis, AMinimumNumberTakesLinesOfTheReference) {
  const struct {
    std::vector<float> lines, reference;
    int number;
    std::vector<float> expected;
  } cases[] = {
      {{0, 1}, {0, 0.125f, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 0.875f, 1}, 4, {0, 0.25f, 0.5f, 0.75f, 1}},
      {{0, 1}, {0, 0.25f, 0.5f, 0.75f, 1}, 1, {0, 1}},
      {{0, 0.5f, 1}, {0, 0.25f, 1}, 2, {0, 0.5f, 1}},
      {{0, 1}, {0, 0.25f, 0.5f, 0.75f, 1}, 2'000'000'000, {0, 0.25f, 0.5f, 0.75f, 1}},  // as many as there are
      // The lower half has no line to give, so the upper one gives its own as well.
      {{0, 1, 2}, {0, 1, 1.125f, 1.25f, 1.375f, 1.5f, 1.625f, 1.75f, 1.875f, 2}, 4, {0, 1, 1.375f, 1.625f, 2}},
      // Two wishes meet at one line. The third line stands in the middle of the widest cell.
      {{0, 8}, {0, 2, 2.5f, 4.5f, 6.5f, 8}, 5, {0, 2, 2.5f, 4.5f, 6.5f, 8}},
      // Here it stands beside the others.
      {{0, 1}, {0, 0.6f, 0.7f, 0.85f, 1}, 4, {0, 0.6f, 0.7f, 0.85f, 1}},
  };
  for (const auto& [lines, reference, number, expected] : cases) {
    const Reference own(lines), all(reference);
    GridSpaceAxis axis = own.axis;
    // The number counts cells, so 4 asks for five lines. It is a wish: the axis gets no more lines
    // than the reference can offer, and one that already has enough stays as it is.
    axis.applyMinimumNumber(all.axis, number, 1e-6f);
    EXPECT_EQ(positionsOf(axis), expected) << number;
  }
}

TEST(GridSpaceAxis, AskedForMoreCellsItSpreadsLinesOverItsLength) {
  const Reference all = every(0.001f, 1);
  for (const int number : {7, 100, 731, 999}) {
    const Reference own({0, 0.013f, 0.5f, 0.501f, 1});
    GridSpaceAxis axis = own.axis;
    axis.applyMinimumNumber(all.axis, number, 1e-6f);
    // The lines at 0.013 and 0.501 make very uneven cells to begin with. The result may miss the
    // number by one per cent, and no cell may be much wider than twice the average.
    EXPECT_GE(axis.getNumPoints() - 1, number * 0.99) << number;
    EXPECT_LE(axis.largestCell().width, 2.1 / number) << number;
  }
}

TEST(GridSpaceAxis, AMaximumSizeDividesCellsAtLinesOfTheReference) {
  const Reference quarters = every(0.25f, 2.5f), uneven({0, 0.25f, 0.5f, 0.75f, 2.25f, 2.5f});
  const struct {
    const Reference& reference;
    std::vector<float> lines;
    float maximumSize, minimumGap;
    std::vector<float> expected;
  } cases[] = {
      {quarters, {0, 2.5f}, 1, 0, {0, 0.75f, 1.75f, 2.5f}},
      {quarters, {0, 1.00005f}, 1, 0, {0, 1.00005f}},
      {quarters, {0.125f, 2.5f}, 1, 0, {0.125f, 2.5f}},  // the reference does not know its lower line
      {quarters, {0, 0.25f}, 0.1f, 0, {0, 0.25f}},
      {quarters, {0, 1}, 1e-12f, 0, {0, 0.25f, 0.5f, 0.75f, 1}},  // billions of parts, three lines
      {quarters, {0, 1}, 0, 0.3f, {0, 0.5f, 1}},
      {uneven, {0, 2.5f}, 1, 0, {0, 0.75f, 2.25f, 2.5f}},
  };
  for (const auto& [reference, lines, maximumSize, minimumGap, expected] : cases) {
    const Reference own(lines);
    GridSpaceAxis axis = own.axis;
    axis.refineToMaximumSize(reference.axis, maximumSize, minimumGap);
    EXPECT_EQ(positionsOf(axis), expected) << maximumSize;
  }
}

TEST(GridSpaceAxis, HalosGoOnLikeTheNeighbour) {
  GridModel model;
  const Reference domain({-10, 10});
  const struct {
    std::vector<float> low, high, expected;
    bool apart;
  } cases[] = {
      {{0, 0.5f, 1, 2}, {3, 3.5f, 5}, {0.5f, 1, 2, 3, 3.5f, 5}, true},  // its lines
      {{0, 2}, {3, 10}, {0, 1, 2, 3, 4, 5}, true},                      // the end cell twice
      {{1.5f, 2}, {3, 10}, {1.5f, 1.75f, 2, 3, 4, 5}, true},            // as far as there is room
      {{2, 3}, {3, 10}, {2, 3, 4, 5}, false},
  };
  for (const auto& [low, high, expected, apart] : cases) {
    GridRun run(model.input());
    const Reference own({2, 3}), below(low), above(high);
    GridSpaceAxis axis = own.axis;
    EXPECT_EQ(axis.addHalos(run, below.axis, above.axis, domain.axis), apart);
    EXPECT_EQ(positionsOf(axis), expected);
    // Both halos are reported even in the last case, where no line could be added below 2.
    EXPECT_TRUE(axis.hasLowHalo() && axis.hasHighHalo());
    EXPECT_EQ(axis.getPoint(axis.getNumPoints() - 1).getName(), "OUTERHIGHHALO");
    EXPECT_EQ(axis.getHigh(), expected.back());
    if (apart) {
      const PRJGridList lines = axis.makeList(2, true);
      EXPECT_EQ(lines.getFirstInteriorPosition(), 2);
      EXPECT_EQ(lines.getLastInteriorPosition(), 3);
    }

    // Here the domain ends where the axis does, so there is nothing to continue into and no halo
    // is made.
    GridSpaceAxis whole = own.axis;  // nothing lies beyond it
    EXPECT_TRUE(whole.addHalos(run, below.axis, above.axis, own.axis));
    EXPECT_EQ(whole.getNumPoints(), 2);
    EXPECT_FALSE(whole.hasLowHalo() || whole.hasHighHalo());
  }
}

TEST(GridSpaceAxis, CopiesAndNewLinesBelongToTheRun) {
  GridModel model;
  GridRun run(model.input());
  GridSpaceAxis axis(LineInterval{0, 1});
  {
    const std::vector<PRJBasePoint> points{PRJBasePoint::create(0), PRJBasePoint::create(1), PRJBasePoint::create(2)};
    // The line at 2 lies beyond the extent, so the call reports failure, though the two others are
    // taken. The vector dies at the brace and the axis goes on using the copies.
    EXPECT_FALSE(axis.addPointCopies(run, points, 0));
  }
  axis.refineCellUniformly(run, 0.25f, 0);
  EXPECT_THAT(positionsOf(axis), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
  EXPECT_EQ(axis.getPoint(1).getName(), PRJBasePoint::unset);
  axis.addListPointCopies(run, Reference({0.3f, 0.5f, 4}).list);
  EXPECT_THAT(positionsOf(axis), ElementsAre(0, 0.25f, 0.3f, 0.5f, 0.75f, 1));
}

// Thousands of local grids may share a line on which thousands of objects stand.
TEST(GridSpaceAxis, AListOfItsLinesKnowsWhoMadeThemAlone) {
  const ZYNSerial maker(1, 2, 3, 4), other(5, 6, 7, 8);
  PRJBasePoint line = PRJBasePoint::createKeyPoint(0.5f, maker, "Board");
  line.addSerial(other);
  line.deactivate();
  GridSpaceAxis axis(LineInterval{0, 1});
  axis.addKeyPoint(line, 0);
  const PRJGridList list = axis.makeList(1, true);
  EXPECT_EQ(list.getPoint(0).toLine(), line.toLine());
  // The list keeps what describes the line itself, but not the serials added to it later, so its
  // size does not grow with the objects on a line.
  EXPECT_FALSE(list.getPoint(0).hasSerials());
}

// Two spaces may have worked out the same place in their own ways.
TEST(GridSpaceAxis, LinesThatDifferInTheirLastBitsAreOne) {
  const float place = 6.7335858f;
  // The second line stands one representable float above the first, so an exact comparison would
  // call them different.
  const PRJBasePoint line = PRJBasePoint::create(place), again = PRJBasePoint::create(std::nextafter(place, 7.0f));
  GridSpaceAxis axis(LineInterval{0, 10}), other(LineInterval{0, 10});
  EXPECT_TRUE(axis.addKeyPoint(line, 0));
  EXPECT_FALSE(axis.addKeyPoint(again, 0));
  other.addKeyPoint(again, 0);
  // Looking for lines must use the same tolerance as adding them; otherwise an axis could refuse a
  // line as present and then report it as missing.
  EXPECT_TRUE(axis.hasLinesOf(other));
  EXPECT_EQ(axis.mergePoints(other), 0);
}

}  // namespace
