/*
 * Checks what a run lays down and what it cleans up again. Objects are recorded, then nested, then
 * their faces become the lines of the root, and the tests call these steps in that order. During
 * this the objects hold links to spaces of the run, which disappear when the run ends. Lines and
 * helpers belong to the run and stay valid until then, so spaces can refer to them instead of
 * copying.
 */
#include <gmock/gmock.h>

#include "gridding/GridModel.h"
#include "gridding/GridRun.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RootLines.h"
#include "records/GridSmoothRecord.h"
#include "support/GridLineSupport.h"
#include "support/ModelObjects.h"

namespace {

using testing::ElementsAre;

// True if any of the three kinds of link is set. Comparing the axis entries with a default value
// covers all axes at once.
bool knowsOfASpace(const PRJTransfObj& object) {
  const GridState& grid = object.grid;
  return grid.space || grid.standIn() || grid.axisSpaces != decltype(grid.axisSpaces){};
}

TEST(GridRun, TheFacesOfObjectsAreAmongTheLinesOfTheDomain) {
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  // Beside spans 11 to 12 in x, outside the domain, and gives no line there. In z it spans 5 to
  // 14: its lower face falls on the top of Block at 5, giving one line, and 14 is dropped.
  PRJSolidCuboid& beside = model.addBlock("Beside", {11, 8, 5}, {1, 1, 9});
  {
    GridRun run(model.input());
    recordObjects(run);
    nestObjects(run);
    layRootLines(run);
    EXPECT_THAT(positionsOf(run.rootLines.getGridList(1)), ElementsAre(0, 1, 3, 10));
    EXPECT_THAT(positionsOf(run.rootLines.getGridList(2)), ElementsAre(0, 2, 4, 8, 9, 10));
    EXPECT_THAT(positionsOf(run.rootLines.getGridList(3)), ElementsAre(0, 3, 5, 10));
    EXPECT_EQ(run.rootLines.getGridList(1).getPointName(1), "Block");
    EXPECT_EQ(run.rootLines.getGridList(1).getPointSerial(1), block.getSerial());
    EXPECT_EQ(block.grid.space, run.root);
    EXPECT_TRUE(knowsOfASpace(beside));
  }
  EXPECT_FALSE(knowsOfASpace(block));
  EXPECT_FALSE(knowsOfASpace(beside));
}

TEST(GridRun, AFlatModelHasOneLayerOfCells) {
  GridModel model;
  model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  GridInput input = model.input();
  input.twoDimensional = true;
  GridRun run(input);
  recordObjects(run);
  nestObjects(run);
  layRootLines(run);
  const PRJGridList& z = run.rootLines.getGridList(3);
  ASSERT_EQ(z.getNumPoints(), 4);
  // The faces at 3 and 5 stay in the list but are switched off, which leaves one layer of cells
  // from 0 to 10.
  for (int i = 0; i < 4; ++i) EXPECT_EQ(z.isPointActive(i), i == 0 || i == 3);
  EXPECT_TRUE(run.rootLines.getGridList(1).isPointActive(1));
}

TEST(GridRun, FacesCloserThanTheSmallestCellBecomeOneLine) {
  GridModel model;
  model.addBlock("Low", {1, 1, 1}, {1, 1, 1});
  model.addBlock("High", {2.001, 2.001, 2.001}, {1, 1, 1});
  GridSmoothRecord smoothing;
  smoothing.smoothingOn = 0;
  // Only the first direction gets a minimum. There 2 and 2.001 merge, leaving five lines, while in
  // the second direction both remain and make six.
  smoothing.directions[0].minimumSize = 0.01f;
  GridInput input = model.input();
  input.smoothing = &smoothing;
  GridRun run(input);
  recordObjects(run);
  nestObjects(run);
  layRootLines(run);
  EXPECT_EQ(run.rootLines.getNumPoints(1), 5);
  EXPECT_EQ(run.rootLines.getNumPoints(2), 6);
}

TEST(GridRun, ClearsItsOwnLinksAlone) {
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 1, 1}, {1, 1, 1});
  GridRun outer(model.input());
  {
    GridRun inner(model.input());
    block.grid.localizedSpace = &inner.makeSpace(block.getGlobalBox(), &block, GridSpace::localized);
    // This link points to the outer run's root, so the end of the inner run must leave it alone
    // while it clears the localized link and restores givesKeyPoints.
    block.grid.space = outer.root;
    block.grid.givesKeyPoints = false;
  }
  EXPECT_EQ(block.grid.localizedSpace, nullptr);
  EXPECT_EQ(block.grid.space, outer.root);
  EXPECT_TRUE(block.grid.givesKeyPoints);
  outer.unlinkObjects();
  EXPECT_FALSE(knowsOfASpace(block));
}

// What a helper does when it goes can still reach those made before it.
TEST(GridRun, KeepsHelpersAndLinesToItsEnd) {
  struct Helper : TestBlock {
    explicit Helper(std::string& log, char letter) : log(log), letter(letter) {}
    ~Helper() override { log += letter; }
    std::string& log;
    char letter;
  };
  GridModel model;
  std::string gone;
  {
    GridRun run(model.input());
    run.root->attachObject(run.keep(std::make_unique<Helper>(gone, 'a')), *run.root);
    run.keep(std::make_unique<Helper>(gone, 'b'));
    const PRJBasePoint& line = run.makeLine(PRJBasePoint::create(0.5f));
    // Adding many more lines must not move the first one, because spaces keep references to lines.
    for (int i = 0; i < 1000; ++i) run.makeLine(PRJBasePoint::create(1));
    EXPECT_EQ(line.getPosition(), 0.5f);
    EXPECT_EQ(gone, "");
  }
  // The helper kept last is destroyed first.
  EXPECT_EQ(gone, "ba");
}

TEST(GridSpace, TakesTheVeryLinesOfTheLists) {
  GridModel model;
  GridRun run(model.input());
  run.rootLines.insertPoint({1, 2, 3});
  const GridSpace& keySpace = run.makeSpace(run.rootLines);
  EXPECT_EQ(keySpace.kind, GridSpace::auxiliary);
  EXPECT_TRUE(keySpace.box.equals(run.root->box));
  ASSERT_EQ(keySpace.axes[1].getNumPoints(), 3);
  // Compares addresses and not positions: the space must share the line of the list. Axes count
  // from 0 and lists from 1, so axes[1] belongs to list 2.
  EXPECT_EQ(&keySpace.axes[1].getPoint(1), &run.rootLines.getGridList(2).getPoint(1));
}

}  // namespace
