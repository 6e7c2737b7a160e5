/*
 * Checks the spaces of adaptive refinement, which form layers that are cut into ever finer pieces.
 * A root takes the cells of the system grid, a layer gathers members, and a piece cut from a layer
 * halves the cells in the directions that its objects still need. Spaces carry records of the
 * objects they have yet to resolve and of those they meet, and tags tell where the next layer has
 * to be finer. At the end a piece hands over a region object that stands for it in the model.
 */
#include <gmock/gmock.h>

#include "gridding/AdaptiveSpaces.h"
#include "gridding/GridSpaceAdaptive.h"
#include "gridding/RefinementLevels.h"
#include "support/EnvironmentVariable.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

TEST(GridSpaceAdaptive, TheRootHasTheCellsOfTheSystemGrid) {
  GridModel model;
  model.addBlock("Part", {4.5, 1, 1}, {0.25, 3, 3});
  AdaptiveSpaces spaces(model.input());
  const GridSpaceAdaptive& root = spaces.makeRoot();
  EXPECT_STREQ(root.getName(), "0_0_0_0");
  // The faces of the part at 4.5 and 4.75 are not among the lines, since the root keeps the plain
  // cells of width 1.
  EXPECT_THAT(positionsOf(root.axes[0]), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
}

TEST(GridSpaceAdaptive, APieceHasLinesAtItsFacesAndCellsOfItsLevel) {
  GridModel model;
  model.addBlock("Part", {4.5, 1, 1}, {0.25, 0.5, 3});  // levels 2, 1 and 0
  AdaptiveSpaces spaces(model.input());
  const GridSpaceAdaptive& first = spaces.makeLayer({&spaces.makeRoot()});
  GridSpaceAdaptive& piece = spaces.makePiece(first, {4, 6, 1, 3, 1, 4});
  EXPECT_STREQ(piece.getName(), "1_1_0_1");
  // The first layer refines x and y by one level, so cells of 1 become 0.5. In z the part needs
  // level 0, and the width of 1 stays.
  EXPECT_THAT(positionsOf(piece.axes[0]), ElementsAre(4, 4.5, 5, 5.5, 6));
  EXPECT_THAT(positionsOf(piece.axes[2]), ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(piece.objectRecords, SizeIs(1));
  EXPECT_FALSE(piece.isEffective());
  // The part needs level 2 in x and the piece has reached 1, so x is tagged again. In y level 1
  // was enough.
  EXPECT_EQ(piece.getTaggedDirections(), refineX);

  GridSpaceAdaptive& second = spaces.makeLayer({&piece}, 2);
  EXPECT_EQ(tagsIn(spaces.tag(second), {0, 99, 0, 99, 0, 99}), refineX);
  const GridSpaceAdaptive& fine = spaces.makePiece(second, {4, 5.5, 1, 2, 1, 2});
  EXPECT_TRUE(fine.isEffective());
  // At a width of 0.25 in x the part is resolved, so this piece has nothing left to refine.
  EXPECT_TRUE(fine.isEmpty());
  EXPECT_EQ(fine.getMaxRecordLevel(), 0);
  EXPECT_THAT(positionsOf(fine.axes[0]), ElementsAre(4, 4.25, 4.5, 4.75, 5, 5.25, 5.5));
  EXPECT_THAT(positionsOf(fine.axes[1]), ElementsAre(1, 1.5, 2));
}

// It may take over objects for which these are fine enough.
TEST(GridSpaceAdaptive, APieceKeepsTheCellsOfWhatItWasCutFrom) {
  GridModel model;
  model.addBlock("Part", {4, 4, 4}, {0.25, 0.25, 0.25});
  AdaptiveSpaces spaces(model.input());
  GridSpaceAdaptive& first = spaces.makePiece(spaces.makeLayer({&spaces.makeRoot()}), {2, 7, 2, 7, 2, 7});
  GridSpaceAdaptive& beside = spaces.makePiece(spaces.makeLayer({&first}, 2), {5, 7, 2, 7, 2, 7});
  EXPECT_TRUE(beside.hasNoRecords());
  // The part ends at 4.25 and the piece begins at 5, so no object asks for fine cells here. The
  // limit of 0.5 comes from the first piece, out of which this one was cut.
  EXPECT_EQ(beside.releaseCreatingObject()->constraintAlong(1).constraint->getMaximumSize(), 0.5f);
}

// A face may lie on a line of the layer that comes from another member, and that the base grid has not.
TEST(GridSpaceAdaptive, APieceTakesMissingFacesFromItsLayer) {
  GridModel model;
  AdaptiveSpaces spaces(model.input());
  GridSpaceAdaptive& root = spaces.makeRoot();
  // The line goes into the root's axis alone. The piece can only find its lower face at 4.01
  // through the layer.
  root.axes[0].addKeyPoint(spaces.run.makeLine(PRJBasePoint::create(4.01f)), 0);
  const GridSpaceAdaptive& piece = spaces.makePiece(spaces.makeLayer({&root}), {4.01, 6, 1, 3, 1, 4});
  EXPECT_THAT(positionsOf(piece.axes[0]), ElementsAre(4.01f, 5, 6));
}

TEST(GridSpaceAdaptive, KnowsWhatMeetsIt) {
  GridModel model;
  for (double x : {0.5, 2.0, 3.5, 7.0}) model.addBlock("Part", {x, 1, 1}, {0.5, 1, 1});
  AdaptiveSpaces spaces(model.input());
  GridSpaceAdaptive& root = spaces.makeRoot();
  const GridSpaceAdaptive& layer = spaces.makeLayer({&root});
  GridSpaceAdaptive& piece = spaces.makePiece(layer, {1, 3.5, 0, 5, 0, 5});
  // The parts at 0.5 to 1 and 3.5 to 4 merely touch the piece, which spans 1 to 3.5, yet they
  // count as met. The part at 7 does not.
  EXPECT_THAT(piece.resolvedObjectRecords, ElementsAre(layer.objectRecords[0], layer.objectRecords[1],
                                                       layer.objectRecords[2]));  // two touch it
  // For members touching is not enough: a box from 10 on shares just a face with the root, while
  // one from 9 on overlaps it.
  EXPECT_THAT(layer.findMembersMeeting({10, 11, 0, 1, 0, 1}), IsEmpty());
  EXPECT_THAT(layer.findMembersMeeting({9, 11, 0, 1, 0, 1}), ElementsAre(&root));
}

// What a user's grid holds is served by it, as soon as the cells around are fine enough for the grid.
TEST(GridSpaceAdaptive, AResolvedUserGridServesItsObjects) {
  GridModel model;
  PRJSolidCuboid& part = model.addBlock("Part", {1, 1, 1}, {0.5, 0.5, 0.5});
  AdaptiveSpaces spaces(model.input());
  GridSpace& grid = spaces.run.makeSpace(ZYNDoubleBox(0, 2, 0, 2, 0, 2), &model.root, GridSpace::localized);
  grid.objects = {&part};
  for (const bool staysWhole : {false, true}) {
    const RefinementRecord record{.key = &grid, .box = grid.box, .staysWhole = staysWhole};
    auto& root = spaces.run.makeSpace<GridSpaceAdaptive>(spaces.args, spaces.strategy, spaces.run.root->box);
    spaces.tagging.seedSpace(root);
    root.addGridRecords({&record});
    EXPECT_THAT(root.objectRecords, SizeIs(1));
    root.buildRootLines();
    // Before the lines are built the part is still a record of the root. Once the grid is resolved
    // it serves the part, so that record goes.
    EXPECT_THAT(root.objectRecords, IsEmpty());
    EXPECT_THAT(root.resolvedGridRecords, ElementsAre(&record));
    // Resolving takes the grid off the open records unless it has to stay whole, in which case it
    // remains in both lists.
    EXPECT_THAT(root.gridRecords, SizeIs(staysWhole ? 1 : 0));
  }
}

TEST(GridSpaceAdaptive, ARegionStandsForThePieceInTheModel) {
  GridModel model;
  model.addBlock("Part", {4, 1, 1}, {0.25, 4, 4});
  std::unique_ptr<GridSpaceAdaptive::CreatingObject> region;
  {
    AdaptiveSpaces spaces(model.input());
    GridSpaceAdaptive& piece = spaces.makePiece(spaces.makeLayer({&spaces.makeRoot()}), {4, 5, 1, 3, 1, 4});
    EXPECT_EQ(piece.getCreatorPath(), piece.getName());
    // The region is taken out of the piece before the run ends and must answer afterwards without
    // it, for its box, name and constraints alike.
    region = piece.releaseCreatingObject();
  }
  EXPECT_TRUE(region->getGlobalBox().equals(ZYNDoubleBox(4, 5, 1, 3, 1, 4)));
  EXPECT_STREQ(region->getName(), "1_0_0_1");
  EXPECT_EQ(region->constraintAlong(1).constraint->getMaximumSize(), 0.5f);
  EXPECT_EQ(region->constraintAlong(2).constraint->getMaximumSize(), 1);
  EXPECT_TRUE(region->getInflatedBox().equals(region->getGlobalBox()));
  const std::unique_ptr<PRJTransfObj> copy = region->clone();
  // The copy is asked after its source is gone. It carries no constraints but keeps the request
  // for a local grid.
  region.reset();
  EXPECT_EQ(copy->constraintAlong(1).constraint, nullptr);
  EXPECT_EQ(copy->state.localizedGrid, 1u);
}

TEST(GridSpaceAdaptive, DividesCellsEvenlyWithoutTheBaseGrid) {
  const EnvironmentVariable off("ZYNTEST_GRIDDING_USE_GRIDCONST", "false");
  GridModel model;
  model.addBlock("Part", {4, 1, 1}, {0.25, 4, 4});
  AdaptiveSpaces spaces(model.input());
  spaces.strategy.maxCellSize = {3, 2.5, 0};
  spaces.strategy.minCellSize = {0.01, 0.01, 0};
  GridSpaceAdaptive& root = spaces.makeRoot();
  // Steps of 3 leave a last cell of 1 at the end of the domain. A maximum of 0, as in z, means
  // that the direction is not divided.
  EXPECT_THAT(positionsOf(root.axes[0]), ElementsAre(0, 3, 6, 9, 10));
  EXPECT_THAT(positionsOf(root.axes[1]), ElementsAre(0, 2.5, 5, 7.5, 10));
  EXPECT_THAT(positionsOf(root.axes[2]), ElementsAre(0, 10));
  const GridSpaceAdaptive& piece = spaces.makePiece(spaces.makeLayer({&root}), {3, 9, 0, 5, 0, 10});
  // One level further the cells of 3 are halved to 1.5.
  EXPECT_THAT(positionsOf(piece.axes[0]), ElementsAre(3, 4.5, 6, 7.5, 9));
}

TEST(GridSpaceAdaptive, SpacesThatRefineNothingLeaveTheTree) {
  GridModel model;
  AdaptiveSpaces spaces(model.input());
  const auto make = [&](const ZYNDoubleBox& box, std::array<int, 3> levels) -> GridSpaceAdaptive& {
    auto& space = spaces.run.makeSpace<GridSpaceAdaptive>(spaces.args, spaces.strategy, box);
    space.levels = levels;
    return space;
  };
  GridSpaceAdaptive &root = make({0, 10, 0, 10, 0, 10}, {1, 1, 1}), &coarse = make({0, 5, 0, 5, 0, 5}, {1, 0, 1}),
                    &fine = make({1, 2, 1, 2, 1, 2}, {0, 2, 0});
  root.addChild(coarse);
  coarse.addChild(fine);
  removeCoarseSpaces(root);
  // The middle space has levels 1, 0 and 1, no finer than its parent in any direction, and is
  // dropped. Its child has level 2 in y, so it stays and moves up to the root.
  EXPECT_THAT(root.children, ElementsAre(&fine));
  const auto& another = dynamic_cast<GridSpaceAdaptive&>(fine.makeAnother({1, 2, 1, 2, 1, 1.5}));
  EXPECT_EQ(another.levels, fine.levels);
}

TEST(RefinementLevels, AreTheNearestOnes) {
  const struct {
    double coarse, fine;
    // A width of 3 over 1 at ratio 2 lies between levels 1 and 2 and is rounded to 2, whereas the
    // truncating variant below gives 1. Sizes of zero, a ratio of 1 and a coarse size below the
    // fine one all give level 0.
    int ratio, level;
  } cases[] = {{8, 1, 2, 3}, {1, 8, 2, 0}, {3, 1, 2, 2}, {1, 0, 2, 0}, {0, 1, 2, 0}, {9, 1, 3, 2}, {8, 1, 1, 0}};
  for (const auto& [coarse, fine, ratio, level] : cases) EXPECT_EQ(levelForCellSize(coarse, fine, ratio), level);
  EXPECT_EQ(levelForCellSizeTruncated(3, 1, 2), 1);
}

}  // namespace
