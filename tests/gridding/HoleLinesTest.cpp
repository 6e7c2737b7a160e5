// What the holes of a block ask of the grid.
#include <gmock/gmock.h>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/LocalGrids.h"
#include "records/GridSmoothRecord.h"
#include "smartparts/GOBlockWithHoles.h"
#include "support/GridLineSupport.h"

namespace {

using testing::ElementsAre;

// A wall of 8 by 8 in a domain of 10, so the lines at 8 and 10 are there before any hole is cut.
struct GridOfAWall : testing::Test {
  PRJHole& cut(std::array<double, 2> low, std::array<double, 2> size, uint32_t kind = 0) {
    HoleRecord hole;
    hole.planePosition = low;
    hole.planeSize = size;
    hole.holeKind = kind;
    return *wall.addHoleFromRecord(hole, nullptr, nullptr);
  }
  std::vector<float> lines(int direction, int version = 6) {
    GridInput input = model.input();
    input.griddingVersion = version;
    return positionsOf(*calculateGrid(input)->getGridList(direction));
  }

  static BlockWithHolesRecord panel() {
    BlockWithHolesRecord record;
    record.size = {8, 8, 1};
    return record;
  }
  LocalGridModel model;
  // Has to stay below the model, since members are made in this order and the wall is added to the
  // model's root.
  GOBlockWithHoles& wall = *model.root.addChild(std::make_unique<GOBlockWithHoles>(panel()));
};

TEST_F(GridOfAWall, HasLinesAtTheEdgesOfItsHoles) {
  PRJHole& hole = cut({2, 3}, {1, 2});
  EXPECT_THAT(lines(1), ElementsAre(0, 2, 3, 8, 10));
  EXPECT_THAT(lines(2), ElementsAre(0, 3, 5, 8, 10));
  model.constrain(hole, 4);
  EXPECT_THAT(lines(1), ElementsAre(0, 2, 2.25f, 2.5f, 2.75f, 3, 8, 10));
}

TEST_F(GridOfAWall, HasLinesAtTheOuterEndsOfCrossingSlots) {
  // The slots cover 1 to 6 by 2 to 2.5 and 3 to 3.5 by 1 to 4. Just their far ends leave lines;
  // the long sides at 2, 2.5, 3 and 3.5 do not.
  cut({1, 2}, {5, 0.5}, 1);
  cut({3, 1}, {0.5, 3}, 1);
  EXPECT_THAT(lines(1), ElementsAre(0, 1, 6, 8, 10));
  EXPECT_THAT(lines(2), ElementsAre(0, 1, 4, 8, 10));
  cut({5, 2.25}, {0.5, 5}, 1);  // ends in the first one
  EXPECT_THAT(lines(2), ElementsAre(0, 1, 4, 7.25f, 8, 8.25f, 10));
}

TEST_F(GridOfAWall, HasALineWhereSlotsSideBySideEndTogether) {
  for (const double y : {2.0, 2.5, 3.0}) cut({1, y}, {5, 0.5}, 1);
  EXPECT_THAT(lines(1), ElementsAre(0, 1, 6, 8, 10));
  EXPECT_THAT(lines(1, 5), ElementsAre(0, 8, 10));  // old projects keep their grids
  // Both slots stay in the wall, so the second round checks the line at 6 with the two ends
  // crossed at once.
  for (const double y : {0.0, 3.3}) {
    cut({5.5, y}, {1, 2.2}, 1);  // crosses the end of the first one, then that of the last one
    EXPECT_THAT(lines(1), testing::Contains(6)) << y;
  }
}

TEST_F(GridOfAWall, GivesNarrowSlotsCellsOfTheirOwnWhenAsked) {
  cut({1, 2}, {5, 0.01}, 1);
  cut({1, 6}, {5, 0.01}, 1).state.deactivated = 1;
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.minimumSize = 0.1f;
  GridInput input = model.input();
  input.smoothing = &smoothing;
  GridRun run(input);
  // Runs this one pass alone, so even the wall's edge at 8 is missing. The slot from 2 to 2.01
  // gets a cell about its middle, 2.005, that is 0.1008 wide and so just above the smallest size
  // of 0.1. The deactivated slot at 6 gets none.
  recordObjects(run, GenSolGridVisitor::slotWidths);
  EXPECT_THAT(positionsOf(run.rootLines.getGridList(2)),
              ElementsAre(0, testing::FloatEq(1.954601f), testing::FloatEq(2.055399f), 10));
  EXPECT_THAT(run.root->objects, testing::IsEmpty());
}

}  // namespace
