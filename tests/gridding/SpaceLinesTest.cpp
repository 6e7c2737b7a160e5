/*
 * Lays the lines of local grids and checks their positions: those asked for by constraints,
 * patches and smoothing, those shared with grids around and beside, and those that step from fine
 * to coarse. Most tests insert the spaces through LocalGridRun, may offer extra lines on the root,
 * and then let layLines choose. Others call single steps by hand to reach states that a whole run
 * would not show, such as a face without a line. The last ones look at faces that are snapped to
 * lines and at the numbering of cells.
 */
#include <gmock/gmock.h>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/GridSpaceAdaptive.h"
#include "gridding/LocalGrids.h"
#include "model/GridBuildError.h"
#include "records/GridSmoothRecord.h"
#include "settings/PRJGridPatchList.h"
#include "support/ModelMessages.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::SizeIs;

// Lines at every tenth of a metre, from which the local grids can choose.
void offerLines(GridRun& run) {
  // Offers 0.1 to 9.9. The ends of the domain at 0 and 10 are not among them.
  for (int i = 1; i < 100; ++i) run.rootLines.insertPoint({i * 0.1, i * 0.1, i * 0.1});
}

TEST(SpaceLines, GoOnIntoTheGridAroundByTwoHaloLinesASide) {
  LocalGridModel model;
  PRJTransfObj& outer = model.addBlock("Outer", {0, 2, 2}, {6, 6, 6});
  PRJTransfObj& inner = model.addBlock("Inner", {3, 3, 3}, {1, 1, 1});
  model.constrain(outer, 6);
  model.constrain(inner, 4);
  LocalGridRun run(model.input(), {&outer, &inner});
  offerLines(run);
  run.layLines();
  const GridSpaceAxis &around = run.spaces[0]->axes[0], &fine = run.spaces[1]->axes[0];
  EXPECT_THAT(positionsOf(around), testing::IsSupersetOf({0.7f, 1.5f, 3.0f, 4.0f, 5.0f, 6.0f}));
  // Four cells between 3 and 4 would put lines at 3.25 and 3.75, but only tenths are on offer, so
  // they lie at 3.2 and 3.7. The two lines on either side, 0.7 and 1.5 as well as 5 and 6, are
  // lines of Outer.
  EXPECT_THAT(positionsOf(fine), ElementsAre(0.7f, 1.5f, 3, 3.2f, 3.5f, 3.7f, 4, 5, 6));
  EXPECT_TRUE(fine.hasLowHalo() && fine.hasHighHalo());
  EXPECT_FALSE(around.hasLowHalo());  // there the domain ends
  EXPECT_TRUE(around.hasHighHalo());
}

TEST(SpaceLines, MeetOnTheFaceOfTwoGridsThatTouch) {
  LocalGridModel model;
  PRJTransfObj& coarse = model.addBlock("Coarse", {1, 1, 1}, {2, 2, 2});
  PRJTransfObj& fine = model.addBlock("Fine", {3, 1, 1}, {2, 2, 2});
  model.constrain(coarse, 3);
  model.constrain(fine, 10);
  GridInput input = model.input();
  input.griddingVersion = 1;  // later ones let them exchange lines
  // Whichever block comes first, the fine grid has to lead the order of lines.
  for (const std::vector<PRJTransfObj*>& order : {std::vector{&coarse, &fine}, std::vector{&fine, &coarse}}) {
    LocalGridRun run(input, order);
    offerLines(run);
    run.layLines();
    // The grids get their lines in this order, so the second has to take over what the first one
    // has on their common face.
    const std::vector<GridSpace*>& taking = run.root->lineOrder;
    ASSERT_THAT(taking, SizeIs(2));
    // The grids touch at 3 on the first axis, so it is the other two directions that span the face
    // and have to match.
    for (int i : {1, 2}) {
      EXPECT_THAT(positionsOf(taking[1]->axes[i]), IsSupersetOf(positionsOf(taking[0]->axes[i])));
    }
    EXPECT_EQ(taking[0]->creator, &fine);  // whose lines cost the other one less
  }
}

TEST(SpaceLines, FollowConstraintsPatchesAndTheSystemGrid) {
  LocalGridModel model;
  PRJTransfObj& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
  model.addBlock("Inside", {3, 3, 3}, {1, 1, 1});
  model.constrain(block, 8);
  PRJGridPatchList patches;
  GridPatchRecord record;
  record.direction = 2;
  record.values.start = 3, record.values.end = 5;
  record.values.stepType = 1, record.values.cellCount = 20;
  patches.addPatch(std::make_unique<PRJGridPatch>(record));
  GridSmoothRecord smoothing;
  smoothing.directions[2].maximumSize = 1;  // per cent
  GridInput input = model.input();
  input.patches = &patches;
  input.smoothing = input.thermalSmoothing = &smoothing;

  LocalGridRun run(input, {&block});
  offerLines(run);
  PRJGridPatch& patch = *patches.getPatch(1, 2);
  // The local grids choose from the root lines, so the patch has to be in them before layLines
  // runs.
  run.rootLines.applyPatch(patch.getRule(), patch.applied, 2);
  run.layLines();
  const auto& axes = run.spaces[0]->axes;
  // Eight cells on 4 metres make steps of 0.5. The limit below allows the nine lines for that and
  // two halo lines on each side.
  EXPECT_THAT(positionsOf(axes[0]), IsSupersetOf({2.0f, 2.5f, 3.0f, 4.0f, 5.5f, 6.0f}));
  EXPECT_LE(axes[0].getNumPoints(), 9 + 4);
  // Twenty cells of the patch between 3 and 5 have 19 lines inside.
  EXPECT_EQ(axes[1].countPointsBetween(3, 5), 19);
  // One per cent of the 10 metres of the domain is 0.1, which divides the 4 metres of the block
  // into 40 cells with 39 lines between them.
  EXPECT_EQ(axes[2].countPointsBetween(2, 6), 39);
}

TEST(SpaceLines, DivideABarThatIsThinnerThanACellWhereverOthersHaveLocalGrids) {
  LocalGridModel model;
  model.constrain(model.addBlock("Bar", {2, 2, 2}, {4, 0.005, 0.005}), 10);
  PRJSolidCuboid& other = model.addBlock("Other", {7, 7, 7}, {1, 1, 1});
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.minimumSize = 0.02f;
  GridInput input = model.input();
  input.smoothing = input.thermalSmoothing = &smoothing;
  const std::vector<float> lines = calculateGrid(input)->getLinePositions(1);
  // The start of the domain, the start of the bar, ten more lines for its ten cells, then both
  // faces of Other and the end of the domain.
  EXPECT_THAT(lines, SizeIs(1 + 1 + 10 + 3));
  other.state.localizedGrid = 1;
  // A local grid for Other must not change how the bar is divided in the outermost grid.
  EXPECT_EQ(calculateGrid(input)->getLinePositions(1), lines);
}

TEST(SpaceLines, EndTheLocalizationWhenAConstraintCannotBeMet) {
  LocalGridModel model;
  PRJTransfObj& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
  LocalGridRun run(model.input(), {&block});
  layRootLines(run);
  // The root lines come from the blocks, so 1 on the second axis has none. It has to be changed
  // after layRootLines, and the box has to be brought up to date with it.
  run.spaces[0]->grid.bounds[1][0] = 1;  // where there is no line
  run.spaces[0]->updateBoxFromBounds();
  ModelMessages messages;
  try {
    buildSpaceLines(run);
    FAIL();
  } catch (const GridBuildError& error) {
    // The error names the direction, the path and the serial number of the grid, and the user gets
    // a message in addition.
    EXPECT_THAT(error.what(), HasSubstr("Y direction of grid ->Block " + block.getSerial().makeString()));
  }
  ASSERT_THAT(messages.all, SizeIs(1));
  EXPECT_EQ(messages.all[0].number, 17u);
}

// The grid around both halves its first cell beside the one that begins at 3. The other one takes that line, too.
TEST(SpaceLines, KeepTheLargestSizeBesideAHalvedCell) {
  LocalGridModel model;
  PRJTransfObj& beside = model.addBlock("Beside", {3, 6, 6}, {2, 2, 2});
  model.constrain(beside, 2);
  PRJTransfObj& atEnd = model.addBlock("AtEnd", {0, 1, 1}, {3, 2, 2});
  GridConstraintAttributeRecord record;
  record.cellMode = 2, record.maximumSize = 1;
  atEnd.attachGridConstraint(model.constraints.emplace_back(record), 1);
  LocalGridRun run(model.input(), {&beside, &atEnd});
  run.layLines();
  // With 1 as the largest size, 0 to 3 needs these three cells. A line taken over from the grid
  // around may come on top, but must not replace one of them.
  EXPECT_THAT(positionsOf(run.spaces[1]->axes[0]), IsSupersetOf({0.0f, 1.0f, 2.0f, 3.0f}));
}

// The cell at the face is a tenth of a metre wide, so a line is wanted two tenths away.
TEST(SpaceLines, StepDownFromAFineGridToACoarseOne) {
  LocalGridModel model;
  GridRun run(model.input());
  // Wanted is 0.8. Of the lines on offer 0.85 is closer to it than 0.7, so that one is taken.
  // Above the fine grid nothing is on offer between 2 and 10, and no line is added there.
  for (const double line : {0.7, 0.85, 1.0, 1.1, 2.0}) run.rootLines.insertPoint({line, line, line});
  run.keySpace = &run.makeSpace(run.rootLines);
  GridSpace& fine = run.makeSpace(ZYNDoubleBox(1, 2, 1, 2, 1, 2), run.input.domain, GridSpace::localized);
  run.root->addChild(fine);
  fine.mergeAxesFrom(*run.keySpace);
  clearAxes(*run.root);
  run.root->addAxisPoints(*run.keySpace);
  // The faces of the fine grid have to be in the root before the transition, which steps away from
  // them.
  run.root->addNeighbourKeyPoints(fine);
  addTransitionPoints(*run.root, {2, 2, 2});
  EXPECT_THAT(positionsOf(run.root->axes[0]), ElementsAre(0, 0.85f, 1, 2, 10));
}

TEST(LocalizedGridSnapping, GivesUpAGridThinnerThanTheSmallestCell) {
  LocalGridModel model;
  PRJTransfObj& around = model.addBlock("Around", {1, 1, 1}, {5, 5, 5});
  PRJTransfObj& plate = model.addBlock("Plate", {2, 2, 2}, {3, 3, 0.005});
  PRJTransfObj& refined = *model.root.addChild(std::make_unique<GridSpaceAdaptive::CreatingObject>(
      "1_1_1_1", ZYNDoubleBox(7, 9, 7, 9, 7, 7.005), std::array{1.0, 1.0, 1.0}));  // of which the user knows nothing
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.minimumSize = 0.01f;
  GridInput input = model.input();
  input.smoothing = &smoothing;
  input.griddingVersion = 1;  // where the smallest cell counts for faces of spaces
  ModelMessages messages;
  LocalGridRun run(input, {&around, &plate, &refined});
  // Both thin spaces, 0.005 against a smallest cell of 0.01, lose their local grid, but just the
  // one that the user asked for causes a message.
  EXPECT_FALSE(run.spaces[2]->isLocalized());
  ASSERT_THAT(messages.all, SizeIs(1));
  EXPECT_THAT(*messages.all[0].text, HasSubstr("snapped to zero volume.Object <->Plate> has not created"));
  EXPECT_FALSE(run.spaces[1]->isLocalized());
  // The plate falls back to the space around it and is treated there like any other object: its
  // face at 2 is still a line of that grid in the end.
  EXPECT_THAT(run.spaces[0]->objects, ElementsAre(&around, &plate));
  EXPECT_EQ(plate.grid.space, run.spaces[0]);
  run.layLines();
  EXPECT_THAT(run.spaces[0]->children, IsEmpty());
  EXPECT_THAT(positionsOf(run.spaces[0]->axes[2]), Contains(2));
}

// The faces of a local grid have to be lines of the grid around it.
TEST(LocalizedGridSnapping, BringsBackLinesThatWereSwitchedOff) {
  LocalGridModel model;
  PRJTransfObj& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
  model.addBlock("Other", {7, 7, 7}, {1, 1, 1});
  LocalGridRun run(model.input(), {&block});
  layRootLines(run);
  PRJGridList& list = run.rootLines.getGridList(1);
  list.deactivatePoints();
  const ModelMessages messages;
  reactivateGridSpaceBounds(run, true);
  std::vector<float> active;
  for (int i = 0; i < list.getNumPoints(); ++i) {
    if (list.isPointActive(i)) active.push_back(list.getPosition(i));
  }
  // The lines of Other at 7 and 8 stay off, since it has no local grid whose faces would need
  // them.
  EXPECT_THAT(active, ElementsAre(0, 2, 6, 10));
  EXPECT_THAT(messages.all, SizeIs(2));
}

TEST(GridSpace, NamesTheLinesAroundABox) {
  LocalGridModel model;
  GridRun run(model.input());
  for (int i = 1; i < 10; ++i) run.rootLines.insertPoint({double(i), double(i), double(i)});
  const GridSpace& space = run.makeSpace(run.rootLines);
  const struct {
    // Lines lie at 0 to 10, so a number is also a position. The first is the last line not above
    // the low end. The last is the first line not below the high end, or, when widened, the first
    // one above it: 5 becomes 6, but 4.5 gives 5 either way. Where no such line exists, the answer
    // is 11, the number of lines.
    double low, high;
    int first, last, widened;
  } cases[] = {{2, 5, 2, 5, 6}, {2.5, 4.5, 2, 5, 5}, {0, 10, 0, 10, 11}, {3, 3, 3, 3, 4}, {9.5, 11, 9, 11, 11}};
  for (const auto& [low, high, first, last, widened] : cases) {
    const ZYNDoubleBox box(low, high, 2, 5, 2, 5);
    EXPECT_EQ(space.computeCellBox(box, false), ZYNIntBox(first, last, 2, 5, 2, 5)) << low;
    EXPECT_EQ(space.computeCellBox(box, true), ZYNIntBox(first, widened, 2, 6, 2, 6)) << low;
  }
}

}  // namespace
