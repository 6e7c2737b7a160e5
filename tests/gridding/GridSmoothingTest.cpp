/*
 * Checks how coarse cells beside fine ones are divided until neighbouring widths no longer differ
 * too much. The first tests change lists of lines directly, where new lines may stand anywhere.
 * The last one smooths a space, which can only take lines that a second, finer space already
 * holds.
 */
#include <gmock/gmock.h>

#include "gridding/GridModel.h"
#include "gridding/GridSmoothing.h"
#include "records/GridSmoothRecord.h"
#include "support/GridLineSupport.h"

namespace {

using testing::ElementsAre;
using Positions = std::vector<float>;

// The lists are built from views of the three vectors, one per direction.
PRJKeyPointList listsOf(const Positions& x, const Positions& y, const Positions& z) {
  return PRJKeyPointList(std::array<std::span<const float>, 3>{x, y, z});
}

GridSmoothRecord levels(uint32_t x, uint32_t y, uint32_t z) {
  GridSmoothRecord record;
  record.directions[0].smoothingValue = x;
  record.directions[1].smoothingValue = y;
  record.directions[2].smoothingValue = z;
  return record;
}

TEST(GridSmoothing, DividesACoarseCellBesideAFineOne) {
  const struct {
    Positions before;
    float extent;
    Positions after;
  } cases[] = {{{0, 1, 61}, 61, {0, 1, 31, 61}},
               {{0, 60, 61}, 61, {0, 30, 60, 61}},
               {{0, 1, 51}, 51, {0, 1, 51}},                     // just the limit
               {{0, 0.001f, 0.1f, 1}, 1, {0, 0.001f, 0.1f, 1}},  // too small to be divided
               {{0, 1, 401}, 401, {0, 1, 51, 101, 201, 401}}};
  for (const auto& [before, extent, after] : cases) {
    PRJKeyPointList lines = listsOf(before, {0, extent}, {0, extent});
    EXPECT_TRUE(smoothKeyPointList(lines, {levels(0, 0, 0), {extent, extent, extent}}));
    EXPECT_EQ(positionsOf(lines.getGridList(1)), after);
  }
}

TEST(GridSmoothing, DividesCellsThatAreFarWiderThanTheFinestOfAnotherDirection) {
  PRJKeyPointList lines = listsOf({0, 1}, {0, 0.0005f, 1}, {0, 1});
  const GridSmoothRecord flat = levels(0, 0, 0);
  // The finest y cell is 0.0005 wide, so an x cell of 1 is 2000 times as wide. One halving leaves
  // 0.5, or 1000 times, and that is accepted. The last flag keeps z as a single layer.
  smoothKeyPointList(lines, {flat, {1, 1, 1}, true});
  EXPECT_THAT(positionsOf(lines.getGridList(1)), ElementsAre(0, 0.5f, 1));
  EXPECT_THAT(positionsOf(lines.getGridList(3)), ElementsAre(0, 1));  // one layer of cells
  smoothKeyPointList(lines, {flat, {1, 1, 1}});
  EXPECT_GT(lines.getNumPoints(3), 2);

  GridSmoothRecord off = flat;
  off.smoothingOn = 0;
  PRJKeyPointList untouched = listsOf({0, 1}, {0, 0.0005f, 1}, {0, 1});
  EXPECT_FALSE(smoothKeyPointList(untouched, {off, {1, 1, 1}}));
  EXPECT_EQ(untouched.getNumPoints(1), 2);
}

TEST(GridSmoothing, TakesAnyLevelAndADomainWithoutHeight) {
  const GridSmoothRecord wild = levels(4'000'000'000, 0, 4'000'000'000);
  PRJKeyPointList lines = listsOf({0, 0.1f, 1}, {0, 1}, {0, 0});
  PRJKeyPointList same = listsOf({0, 0.1f, 1}, {0, 1}, {0, 0});
  smoothKeyPointList(lines, {wild, {1, 1, 0}});
  smoothKeyPointList(same, {levels(50, 0, 50), {1, 1, 0}});
  // A level far above 50 must act just like 50, and the z list, whose two lines coincide, must
  // come out unchanged.
  EXPECT_EQ(lines, same);
  EXPECT_EQ(lines.getNumPoints(3), 2);
  EXPECT_LT(lines.getNumPoints(1), 10);

  GridSmoothRecord older = levels(0, 14, 50);
  older.version = 0;
  std::array<double, 3> limits{};
  EXPECT_TRUE(getAxisLevelValues(older, limits));
  // Levels 0, 14 and 50 of a record with version 0 become the width ratios 50, 7 and 2.1, so a
  // higher level allows less difference.
  EXPECT_THAT(limits, ElementsAre(50, 7, 2.1));
  older.smoothingOn = 0;
  EXPECT_FALSE(getAxisLevelValues(older, limits));
}

TEST(GridSmoothing, ASpaceTakesTheLinesThatThereAre) {
  GridModel model;
  GridRun run(model.input());
  const PRJKeyPointList coarse = listsOf({0, 1, 61}, {0, 61}, {0, 61});
  const PRJKeyPointList fine = listsOf({0, 0.5f, 1, 20, 40, 61}, {0, 61}, {0, 61});
  GridSpace& space = run.makeSpace(coarse);
  const GridSpace& candidates = run.makeSpace(fine);
  smoothGridSpace(space, candidates, {levels(0, 0, 0), {61, 61, 61}});
  ASSERT_EQ(space.axes[0].getNumPoints(), 4);
  // The middle of the cell from 1 to 61 is 31. Of the lines on offer 40 is nearer than 20, and the
  // cells of 39 and 21 it leaves need no further division.
  EXPECT_EQ(space.axes[0].getPosition(2), 40);
  EXPECT_EQ(&space.axes[0].getPoint(2), &fine.getGridList(1).getPoint(4));

  // The coarse candidates hold no line that the space lacks, so even the strictest levels change
  // nothing.
  smoothGridSpace(space, run.makeSpace(coarse), {levels(50, 50, 50), {61, 61, 61}});  // nothing to take
  EXPECT_EQ(space.axes[0].getNumPoints(), 4);
}

}  // namespace
