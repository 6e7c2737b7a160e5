// What the objects of a model ask of its grid.
#include <gmock/gmock.h>

#include <algorithm>

#include "files/CompositeFile.h"
#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/LocalGrids.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GORack.h"
#include "smartparts/GORecircDev.h"
#include "smartparts/GOSlopingPlate.h"
#include "support/EnvironmentVariable.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// Every question to the grid runs the whole calculation on the model as it stands, so a test
// changes an object and simply asks again. The domain reaches from 0 to 10, hence the outer lines
// in the expected lists.
struct GridOfModel : testing::Test {
  // Cells along one axis of an object, and in a region of a metre beside its low face.
  void constrain(PRJTransfObj& object, int axis, uint32_t cells, uint32_t beside = 0) {
    GridConstraintAttributeRecord record;
    record.minimumNumber = cells;
    record.lowSide.inflationMode = 1;
    // Without cells beside the object the region has no size, and just the cells inside the object
    // are asked for.
    record.lowSide.size = beside > 0 ? 1 : 0;
    record.lowSide.minimumNumber = beside;
    model.constraints.emplace_back(record);
    object.attachGridConstraint(model.constraints.back(), axis);
  }
  std::vector<float> lines(int direction) { return positionsOf(*calculateGrid(model.input())->getGridList(direction)); }
  // The line at low is left out and the one at high is counted, so this is the number of cells as
  // long as both ends have a line. With lines at 0, 2, 4 and 10, the range from 2 to 4 gives 1.
  std::ptrdiff_t cells(int direction, float low, float high) {
    return std::ranges::count_if(lines(direction), [=](float line) { return low < line && line <= high; });
  }

  LocalGridModel model;
};

TEST_F(GridOfModel, ConstraintsHoldAlongTheAxisOfATurnedObject) {
  PRJSolidCuboid& block = model.addBlock("Block", {2, 2, 2}, {2, 2, 2});
  constrain(block, 1, 10, 4);
  EXPECT_EQ(cells(1, 2, 4), 10);
  EXPECT_EQ(cells(1, 1, 2), 4);
  EXPECT_THAT(lines(2), ElementsAre(0, 2, 4, 10));

  // A quarter turn about its own centre leaves the block in the same space, but its axis 1 now
  // runs along direction 2 of the grid and takes the constraint with it.
  block.rotateAboutLine({0, 0, 1}, {3, 3, 3}, 90);
  EXPECT_THAT(lines(1), ElementsAre(0, 2, 4, 10));
  EXPECT_EQ(cells(2, 2, 4), 10);
  EXPECT_EQ(cells(2, 1, 2), 4);
  block.rotateAboutLine({0, 0, 1}, {3, 3, 3}, 90);
  EXPECT_EQ(cells(1, 4, 5), 4);  // its low side is the high one now
}

TEST_F(GridOfModel, ARegionBesideAnObjectEndsAtTheWall) {
  // The region would reach from -0.5 to 0.5. It is cut at 0, and the four cells share the half
  // metre that is left.
  constrain(model.addBlock("Block", {0.5, 2, 2}, {2, 2, 2}), 1, 1, 4);
  EXPECT_EQ(cells(1, 0, 0.5f), 4);
}

TEST_F(GridOfModel, WhatTheProductDoesNotHaveLeavesNoLines) {
  PRJSolidCuboid& block = model.addBlock("Block", {2, 2, 2}, {2, 2, 2});
  constrain(block, 1, 10);
  block.setAvailabilityMask(emAnalysis);
  EXPECT_THAT(lines(1), ElementsAre(0, 10));
  block.setAvailabilityMask(availabilityUnset);
  block.state.deactivated = 1;  // the walk still goes there
  EXPECT_EQ(cells(1, 2, 4), 10);
}

TEST_F(GridOfModel, AnAssemblyLaysOutCellsOverItsContent) {
  auto& assembly = *model.root.addChild(std::make_unique<PRJAssembly>());
  assembly.addChild(makeCuboid<PRJSolidCuboid>("Low", {1, 1, 1}, {1, 1, 1}));
  assembly.addChild(makeCuboid<PRJSolidCuboid>("High", {4, 1, 1}, {1, 1, 1}));
  constrain(assembly, 1, 8);
  // The content spans 1 to 5. Eight equal cells are 0.5 wide, so the inner faces at 2 and 4 fall
  // on their lines and add none.
  EXPECT_EQ(cells(1, 1, 5), 8);
  constrain(assembly, 2, 1, 3);
  EXPECT_EQ(cells(2, 0, 1), 3);
}

TEST_F(GridOfModel, ADeviceLeavesTheLinesOfItsOpenings) {
  // The openings are placed relative to the device: 1 + 1 gives their low edge at 2, and the size
  // of 2 by 3 gives the high ones at 4 and 5. The device itself leaves no line at 1.
  const auto lineUp = [this](auto device) {
    auto& placed = *model.root.addChild(std::move(device));
    placed.setPosition({1, 1, 1});
    auto& extract = *placed.addChild(std::make_unique<GOExtractRectangle>(ObjectRecord()));
    auto& supply = *placed.addChild(std::make_unique<GOSupplyRectangle>(ObjectRecord()));
    extract.setSize(2, 3, 0), extract.setPosition({1, 1, 1});
    supply.setSize(2, 3, 0), supply.setPosition({1, 1, 2});
    EXPECT_THAT(lines(1), ElementsAre(0, 2, 4, 10));
    EXPECT_THAT(lines(2), ElementsAre(0, 2, 5, 10));
    EXPECT_THAT(lines(3), ElementsAre(0, 2, 3, 10));
    constrain(placed, 1, 7);
    placed.state.localizedGrid = 1;
    EXPECT_THAT(calculateGrid(model.input())->getSubgrids(), SizeIs(1));
    // The next device has to find the model empty, or the lines of both would mix.
    model.root.removeChild(placed);
  };
  lineUp(std::make_unique<GORack>(ObjectRecord()));
  lineUp(std::make_unique<GORecircDev>(ObjectRecord()));
}

TEST_F(GridOfModel, ACylinderLeavesTheLinesOfItsSteps) {
  CylinderRecord record;
  record.keptMeasure = KeptMeasure::width;
  record.stepCount = 1;
  model.root.addChild(std::make_unique<GOCylinder>(record))->translate({5, 5, 5});
  const auto near = [](float line) { return testing::FloatNear(line, 1e-4f); };
  // The outer lines are 1 away from the centre at 5. The step adds two that are sqrt(2) - 1 =
  // 0.4142 away from it.
  EXPECT_THAT(lines(1), ElementsAre(0, near(4), near(4.5858f), near(5.4142f), near(6), 10));
  EXPECT_THAT(lines(3), ElementsAre(0, 5, 6, 10));
}

TEST_F(GridOfModel, AHeatSinkHasCellsBetweenAndAcrossItsFins) {
  HeatSinkRecord record;  // four plates of half a metre, a metre apart
  // Across the width of 5 the plates repeat every (5 - 0.5) / 3 = 1.5, so after the move by 2 they
  // start at 2, 3.5, 5 and 6.5.
  record.baseLength = 4, record.baseWidth = 5, record.baseThickness = 1;
  record.sharedEndFins = 0;
  record.finCount = 2;
  record.fins.finHeight = 2, record.fins.finThickness = 0.5;
  record.gapCellCount = 3, record.finCellCount = 2;
  GOHeatSink& sink = *model.root.addChild(std::make_unique<GOHeatSink>(record));
  sink.translate({2, 2, 2});
  for (const float fin : {2.f, 3.5f, 5.f, 6.5f}) EXPECT_EQ(cells(2, fin, fin + 0.5f), 2);
  for (const float gap : {2.5f, 4.f, 5.5f}) EXPECT_EQ(cells(2, gap, gap + 1), 3);
  EXPECT_THAT(lines(1), ElementsAre(0, 2, 6, 10));
  EXPECT_THAT(lines(3), ElementsAre(0, 2, 3, 5, 10));

  sink.state.localizedGrid = 1;
  const auto grid = calculateGrid(model.input());
  ASSERT_THAT(grid->getSubgrids(), SizeIs(1));
  // Four fins of 2 cells and three gaps of 3 make 17 cells, which have 18 lines.
  EXPECT_THAT(grid->getSubgrids()[0]->getLinePositions(2), SizeIs(18));
  sink.state.localizedGrid = 0;

  // With pins, a count of 2 means two in all, without further ones at the ends. They fill 2 to 3
  // and 5 to 6 along axis 1, and 2 to 2.5 and 6.5 to 7 across.
  record.heatSinkType = 1, record.pinRowCount = 2;
  record.fins.pinDepth = 1;
  sink.setFromRecord(record);
  EXPECT_EQ(cells(1, 2, 3), 2);
  EXPECT_EQ(cells(1, 3, 5), 3);
  EXPECT_EQ(cells(2, 2.5f, 6.5f), 3);
  sink.rotateAboutLine({0, 0, 1}, {5, 5, 0}, 90);
  EXPECT_EQ(cells(2, 3, 5), 3);

  record.modelingMethod = 1;
  sink.setFromRecord(record);
  EXPECT_THAT(lines(2), ElementsAre(0, 2, 6, 10));
  record.finCount = 1;  // too few to be built
  sink.setFromRecord(record);
  EXPECT_THAT(lines(2), ElementsAre(0, 10));
}

TEST_F(GridOfModel, AHeatSinkHasCellsBetweenFinsThatHaveNone) {
  HeatSinkRecord record;
  record.baseLength = record.baseWidth = 4;
  record.sharedEndFins = 0;
  record.finCount = 2;
  record.fins.finHeight = 1, record.fins.finThickness = 0.01;
  record.gapCellCount = 4;
  GOHeatSink& sink = *model.root.addChild(std::make_unique<GOHeatSink>(record));
  sink.translate({2, 2, 2});
  GridSmoothRecord smoothing;
  // The fins of 0.01 are thinner than this smallest cell, so they get no cells of their own, while
  // each gap must still get its four.
  for (auto& direction : smoothing.directions) direction.minimumSize = 0.02f;
  GridInput input = model.input();
  input.smoothing = input.thermalSmoothing = &smoothing;
  EXPECT_EQ(calculateGrid(input)->getNumCells(2), 1 + 3 * 4 + 1);
  sink.state.localizedGrid = 1;
  EXPECT_EQ(calculateGrid(input)->getSubgrids().at(0)->getNumInteriorCells(2), 3 * 4);

  sink.state.localizedGrid = 0;
  record.heatSinkType = 1, record.pinRowCount = record.finCount = 3;
  record.fins.pinDepth = 0.01;
  sink.setFromRecord(record);
  // The margin of 0.02 leaves out the lines at the outer pins, and one is added because n cells
  // have n - 1 lines between them. Two gaps of 4 give 3 + 1 + 3 lines, the single one at the
  // middle pin, and so 8.
  const auto countBetweenPins = [&](int axis) {
    return std::ranges::count_if(calculateGrid(input)->getLinePositions(axis),
                                 [](float line) { return 2.02f < line && line < 5.98f; }) +
           1;
  };
  EXPECT_EQ(countBetweenPins(1), 2 * 4);
  EXPECT_EQ(countBetweenPins(2), 2 * 4);
  for (const double degrees : {0, 180}) {  // whichever row is behind the wall
    // Begins at the untouched position, so that the moves do not add up. The half turn about the
    // middle of the length swaps the end rows, and the shift then puts the rows at about -2, 0 and
    // 2, one of them outside.
    sink.resetTransform();
    sink.rotateAboutLine({0, 1, 0}, {2, 0, 0.5}, degrees);
    sink.translate({-2, 2, 2});
    EXPECT_EQ(countBetweenPins(2), 2 * 4);
  }
  sink.translate({-3, 0, 0});
  EXPECT_LT(countBetweenPins(2), 4);  // all are beside the domain
}

// As in half a model. The wall can cut a gap or a fin.
TEST_F(GridOfModel, AHeatSinkHasCellsUpToTheWallThatCutsIt) {
  HeatSinkRecord record;
  record.baseLength = record.baseWidth = 4;
  record.sharedEndFins = 0;
  record.finCount = 2;
  record.fins.finHeight = 1, record.fins.finThickness = 0.2;
  record.gapCellCount = 4;
  GOHeatSink& sink = *model.root.addChild(std::make_unique<GOHeatSink>(record));
  // Four cases for each of 48 positions: the lowest bit of the step turns the sink, the next one
  // gives it a grid of its own, and the rest moves it by 0.3, from wholly before the domain (-4.25
  // to -0.25) until it starts at 9.85, just inside the far wall.
  for (int step = 0; step < 4 * 48; ++step) {
    sink.resetTransform();
    if (step % 2 == 1) sink.rotateAboutLine({0, 0, 1}, {2, 2, 0}, 180);
    sink.state.localizedGrid = step / 2 % 2;
    sink.translate({2, -4.25 + 0.3 * (step / 4), 2});
    const auto root = calculateGrid(model.input());
    // This refers into the root grid, which therefore has to live as long.
    const PRJGrid& grid = root->getSubgrids().empty() ? *root : *root->getSubgrids()[0];
    const std::vector<float> lines = grid.getLinePositions(2);
    for (const GOHeatSink::Gap& gap : sink.getGaps()) {
      // In a turned sink a gap starts above its end, so the two are put in order. The braces
      // choose the minmax that returns values; with two plain arguments it would return references
      // to temporaries that are gone by the next line.
      const auto [low, high] = std::minmax({std::clamp(sink.toGlobalPoint({0, gap.start, 0}).y, 0., 10.),
                                            std::clamp(sink.toGlobalPoint({0, gap.end, 0}).y, 0., 10.)});
      const auto isInGap = [&](float line) { return low + 1e-3 < line && line < high + 1e-3; };
      // A gap wholly outside is clamped to a single point and wants no line, while one that the
      // wall cuts keeps its full four cells.
      EXPECT_EQ(std::ranges::count_if(lines, isInGap), high > low ? 4 : 0) << low << ' ' << high << " step " << step;
    }
  }
}

// In a process of its own, since the product is read once.
TEST(GridOfProduct, KnowsWhereThePartsAreThatItDoesNotBuild) {
  const TemporaryDirectory config;
  // The file and the variable have to be in place before the model is made, because a product that
  // has been read would not change any more.
  const CompositeFile product = readCompositeText(
      "Composite P { Attribute NotRealiseCylinders True Attribute NotRealiseSlopingBlocks True }", CompositeForm::text);
  ASSERT_TRUE(writeCompositeFile(product.root.get(), config.path / "product.cfg", CompositeForm::binary));
  const EnvironmentVariable variable("ZYNPRODUCTCONFIG", config.path.string());

  LocalGridModel model;
  CylinderRecord round;
  round.keptMeasure = KeptMeasure::width;
  GOCylinder& cylinder = *model.root.addChild(std::make_unique<GOCylinder>(round));
  cylinder.translate({2, 2, 2});
  SlopingPlateRecord sloping;
  sloping.modelingLevel = 0, sloping.thickness = 0.5, sloping.length = 2, sloping.angle = 30;
  GOSlopingPlate& plate = *model.root.addChild(std::make_unique<GOSlopingPlate>(sloping));
  plate.translate({5, 5, 5});
  EXPECT_TRUE(cylinder.children().empty() && plate.children().empty());

  const auto near = [](double line) { return testing::FloatNear(static_cast<float>(line), 1e-4f); };
  // At 30 degrees a length of 2 runs 2 cos 30 = sqrt(3) along y and rises by 1. The thickness of
  // 0.5 moves the upper face by -0.25 in y and by sqrt(3) / 4 in z, hence the lines at 4.75 and
  // 5.433.
  const double run = std::sqrt(3), through = std::sqrt(3) / 4;
  const auto grid = calculateGrid(model.input());
  EXPECT_THAT(positionsOf(*grid->getGridList(1)), ElementsAre(0, 1, 3, 5, 6, 10));
  EXPECT_THAT(positionsOf(*grid->getGridList(2)), ElementsAre(0, 1, 3, 4.75, 5, near(4.75 + run), near(5 + run), 10));
  EXPECT_THAT(positionsOf(*grid->getGridList(3)), ElementsAre(0, 2, 3, 5, near(5 + through), 6, near(6 + through), 10));
  // There were five cells; four instead of one across the plate make eight.
  model.constrain(plate, 4);
  EXPECT_GE(calculateGrid(model.input())->getNumCells(1), 8);
}

TEST_F(GridOfModel, TheDomainHasConstraintsOfItsOwn) {
  constrain(*model.domain, 1, 5);
  // The same constraint twice on one axis does not add up: five cells, six lines.
  model.domain->attachGridConstraint(model.constraints.back(), 1);
  EXPECT_THAT(lines(1), SizeIs(6));
}

TEST_F(GridOfModel, AnObjectOffersAGridOfItsOwn) {
  PRJSolidCuboid& block = model.addBlock("Block", {2, 2, 2}, {2, 2, 2});
  constrain(block, 1, 10, 2);
  block.state.localizedGrid = 1;
  GridInput input = model.input();
  input.twoDimensional = true;
  for (const bool isFlat : {false, true}) {
    const auto grid = calculateGrid(isFlat ? input : model.input());
    ASSERT_THAT(grid->getSubgrids(), SizeIs(1));
    const PRJGrid& own = *grid->getSubgrids()[0];
    EXPECT_STREQ(own.getName(), "Block");
    // The box takes in the metre beside the block and so starts at 1 instead of 2. In two
    // dimensions it fills the domain from 0 to 10 along the third axis, whatever the block
    // measures there.
    EXPECT_TRUE(own.getBox().equals(isFlat ? ZYNDoubleBox(1, 4, 2, 4, 0, 10) : ZYNDoubleBox(1, 4, 2, 4, 2, 4)))
        << own.getBox();
    EXPECT_THAT(own.getLinePositions(1), Contains(1.5f));
    EXPECT_THAT(own.getLinePositions(1), SizeIs(13));
  }
  EXPECT_EQ(block.grid.localizedSpace, nullptr);
}

TEST_F(GridOfModel, WithoutAGridOfItsOwnAnObjectLeavesItsLinesLikeAnyOther) {
  PRJSolidCuboid& first = model.addBlock("First", {1, 1, 1}, {3, 3, 3});
  PRJSolidCuboid& second = model.addBlock("Second", {3, 3, 3}, {3, 3, 3});
  constrain(second, 1, 6);
  // The cubes share the space from 3 to 4. The first gets its grid; the second is marked as failed
  // but keeps its switch, and its constraint acts on the root grid.
  first.state.localizedGrid = second.state.localizedGrid = 1;
  GridInput input = model.input();
  input.griddingVersion = 1;  // in which local grids must not overlap
  const ModelMessages messages;
  const auto grid = calculateGrid(input);
  EXPECT_THAT(grid->getSubgrids(), SizeIs(1));
  EXPECT_EQ(second.state.localizationFailed, 1u);
  EXPECT_EQ(second.state.localizedGrid, 1u);
  ASSERT_THAT(messages.all, SizeIs(1));
  EXPECT_THAT(positionsOf(*grid->getGridList(1)), testing::IsSupersetOf({3.f, 6.f}));
  EXPECT_GE(grid->getNumCells(1), 8);
}

// It is switched off before anybody counts it, so the next run gives the same lines.
TEST_F(GridOfModel, WhatHasNoThicknessGetsNoGridOfItsOwn) {
  model.addBlock("Plate", {2, 2, 2}, {2, 2, 0}).state.localizedGrid = 1;
  model.root.addChild(makeCuboid<PRJRegionCuboid>("Region", {5, 5, 5}, {1, 1, 0}))->state.localizedGrid = 1;
  PRJAssembly& assembly = *model.root.addChild(std::make_unique<PRJAssembly>());
  assembly.addChild(makeCuboid<PRJSolidCuboid>("Flat", {7, 7, 7}, {1, 1, 0}));
  assembly.state.localizedGrid = 1;
  constrain(assembly, 1, 5);
  const ModelMessages messages;
  const auto grid = calculateGrid(model.input());
  EXPECT_THAT(grid->getSubgrids(), IsEmpty());
  EXPECT_FALSE(model.root.hasLocalizedGrid());
  ASSERT_THAT(messages.all, SizeIs(3));
  EXPECT_EQ(messages.all[0].number, 16u);
  EXPECT_THAT(*messages.all[0].text, HasSubstr("Plate> produced a collapsed inflation box  or bounding box"));
  EXPECT_THAT(positionsOf(*grid->getGridList(2)), ElementsAre(0, 2, 4, 7, 8, 10));
  EXPECT_TRUE(calculateGrid(model.input())->matchSolverGrid(*grid));
  // With the switches off, the second run has nothing left to complain about.
  EXPECT_THAT(messages.all, SizeIs(3));
}

}  // namespace
