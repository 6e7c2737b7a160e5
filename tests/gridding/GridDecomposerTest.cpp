/*
 * Checks how overlapping local grids are split, from the comparison of two boxes up to the lines
 * of a finished grid. Blocks and fans go into a model, a run turns the localized ones into spaces,
 * and the tests read the resulting tree, often asking that no two spaces overlap partially. A
 * run's spaces are read by the position of their object in the list given to it. The links from
 * objects to spaces sit in the model, so a test that reads them lets one run end before it starts
 * the next. Many tests repeat under several gridding versions, because some expected results
 * differ between them.
 */
#include <gmock/gmock.h>

#include <random>
#include <sstream>

#include "data/TypeCode.h"
#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/GridDecomposer.h"
#include "gridding/LocalGrids.h"
#include "gridding/NonDecomposableCollector.h"
#include "gridding/SpaceOverlap.h"
#include "gridding/SpaceTree.h"
#include "gridding/SpaceWalks.h"
#include "smartparts/GORack.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/ModelMessages.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

// A block that answers like a fan: it takes the constraints of its space, and cannot be cut.
struct Fan final : PRJSolidCuboid {
  using PRJSolidCuboid::PRJSolidCuboid;
  uint32_t getTypeCode() const override { return TypeCode::fan; }
  bool isDecomposableForGrid() const override { return false; }
  // The constraint comes from the space that the run linked to this fan, so the answer is null
  // until localizedSpace is set.
  Interface::IProperty* getOwnerGridConstraint(int axis, uint32_t mode) const override {
    return grid.localizedSpace ? grid.localizedSpace->getGridConstraintAttribute(axis, mode) : nullptr;
  }
};

// Gives one text per space in tree order, made of path and box. Comparing two such lists therefore
// notices a changed order as well as a changed box.
std::vector<std::string> gridsOf(GridRun& run) {
  std::vector<std::string> grids;
  for (const GridSpace& space : preorder(*run.root)) {
    std::ostringstream text;
    text << space.getCreatorPath() << space.box;
    grids.push_back(text.str());
  }
  return grids;
}

// Walks the pairs of spaces that meet and adds one for each partial relation. A space that lies
// wholly within another does not count, since nesting is a permitted result.
int countPartialOverlaps(GridRun& run) {
  int overlaps = 0;
  forEachMeetingPair(listPreorder(*run.root), [&](const GridSpace& a, const GridSpace& b) {
    overlaps += classifySpaces(a, b).relation == BoxRelation::partial;
  });
  return overlaps;
}

TEST(SpaceOverlap, SaysWhichPiecesShareVolume) {
  using namespace SpaceOverlap;
  LocalGridModel model;
  GridRun run(model.input());
  GridSpace& space = makeSpace(run, {0, 4, 0, 4, 0, 4});
  const struct {
    ZYNDoubleBox other;
    // The box from 1 to 2 meets the lower piece alone, so it yields one box, while the box from -1
    // to 5 meets both and yields two. A box from 4 to 5 shares just a face with the space, which
    // is no shared volume, hence zero.
    unsigned whole, split, boxes;  // the last with the first space in two pieces, of which the upper one is covered
  } cases[] = {{{0, 4, 0, 4, 0, 4}, contains, contains | firstSplit, 2},
               {{1, 2, 1, 2, 1, 2}, contains, contains | firstSplit, 1},
               {{-1, 5, -1, 5, -1, 5}, inside, inside | firstSplit, 2},
               {{3, 5, 0, 4, 0, 4}, partial | bothWhole, partial | firstSplit, 1},
               {{4, 5, 0, 4, 0, 4}, 0, 0, 0},
               {{6, 7, 6, 7, 6, 7}, 0, 0, 0}};
  std::vector<CompositeCutBox::RegionCutRecord> boxes;
  for (const auto& [box, whole, split, count] : cases) {
    const GridSpace& other = makeSpace(run, box);
    // The cut and the mark of the previous case are still in the space here, and without the reset
    // the check of the whole space would see two pieces.
    resetDecomposition(space);
    EXPECT_EQ(collectBoxes(space, other, boxes), whole) << box;
    EXPECT_EQ(classify(space, other), whole);
    space.pieces.cutByPlane({0, 2, true}, 0);
    space.pieces.markBoxesInRegion({2, 4, 0, 4, 0, 4}, CutBox::covered);
    // The partial bit is masked out on both sides, so after the cut the containment and split bits
    // alone are compared.
    EXPECT_EQ(collectBoxes(space, other, boxes) & ~partial, split & ~partial) << box;
    EXPECT_THAT(boxes, SizeIs(count));
  }
  GridSpace& other = makeSpace(run, {3, 5, 0, 4, 0, 4});
  collectBoxes(space, other, boxes);
  // The last case left the space cut at 2 with its upper piece covered. A box from 3 to 5 meets
  // that upper piece alone, so the one record returned is already marked.
  EXPECT_FALSE(boxes[0].unmarked);

  EXPECT_TRUE(shouldCut(space, other));
  EXPECT_FALSE(shouldCut(other, space));
  addCutterSpace(space, other);
  // Adding the same pair again must not list the cutter twice, and the reverse pair must be
  // refused. Otherwise two spaces could each be told to cut the other.
  addCutterSpace(space, other);
  addCutterSpace(other, space);
  EXPECT_THAT(space.cutters, ElementsAre(&other));
  EXPECT_THAT(other.cutters, IsEmpty());
  EXPECT_FALSE(shouldCut(space, other));

  run.root->addChild(space);
  run.root->addChild(other);
  EXPECT_EQ(findCommonAncestor(space, other), run.root);
  // A space counts as its own ancestor here, so the root and its child have the root in common. A
  // space that hangs in no tree shares nothing with the others and gives null.
  EXPECT_EQ(findCommonAncestor(*run.root, other), run.root);
  EXPECT_EQ(findCommonAncestor(space, makeSpace(run, {0, 1, 0, 1, 0, 1})), nullptr);
  EXPECT_TRUE(isSubtreeUncut(*run.root));
  // The mismatch flag on a single child is enough to make the whole subtree count as cut.
  other.boundaryMismatch = true;
  EXPECT_FALSE(isSubtreeUncut(*run.root));
}

TEST(GridDecomposer, MakesAGridForBothAndGridsForTheRest) {
  for (const int version : {4, 6, 888}) {
    LocalGridModel model;
    // Large spans 1 to 6 in each direction, Small spans 4 to 8, 1 to 6 and 1 to 5. They share x
    // from 4 to 6, which becomes a grid below Large, and what is left of Small is x from 6 to 8.
    PRJTransfObj& large = model.addBlock("Large", {1, 1, 1}, {5, 5, 5});
    PRJTransfObj& small = model.addBlock("Small", {4, 1, 1}, {4, 5, 4});
    model.constrain(large, 10);
    model.constrain(small, 16);
    GridInput input = model.input();
    input.griddingVersion = version;
    const ModelMessages messages;
    LocalGridRun run(input, {&large, &small});
    rebuildSpaceTree(run);
    ASSERT_THAT(run.root->children, SizeIs(2)) << version;
    // The shared piece hangs below the space of Large, while the remainder of Small is a second
    // child of the root beside it.
    const GridSpace &whole = *run.spaces[0], &both = *whole.children.at(0), &rest = *run.root->children[1];
    EXPECT_EQ(run.root->children[0], &whole);
    EXPECT_TRUE(both.box.equals(ZYNDoubleBox(4, 6, 1, 6, 1, 5)));
    EXPECT_TRUE(rest.box.equals(ZYNDoubleBox(6, 8, 1, 6, 1, 5)));
    EXPECT_EQ(both.part, GridSpace::intersection);
    EXPECT_EQ(rest.part, GridSpace::atomic);
    // Which objects belong to a piece is checked from version 5 on; for version 4 just the boxes
    // and the kinds of the pieces are.
    if (version >= 5) {
      EXPECT_THAT(both.objects, UnorderedElementsAre(&large, &small));
      EXPECT_THAT(rest.objects, ElementsAre(&small));
    }
    EXPECT_THAT(messages.all, IsEmpty());
  }
}

TEST(GridDecomposer, CutsAGridAroundAFan) {
  for (const int version : {6, 888}) {
    LocalGridModel model;
    PRJTransfObj& block = model.addBlock("Block", {1, 1, 1}, {5, 5, 5});
    // The fan reaches from 5 to 8 in x and the block ends at 6, so the fan stands partly in the
    // block and sticks out of it.
    Fan& fan = *model.root.addChild(makeCuboid<Fan>("Fan", {5, 2, 2}, {3, 3, 1}));
    GridInput input = model.input();
    input.griddingVersion = version;
    {
      // The braces end this run before the next one starts. A link that it left in the fan would
      // otherwise answer the check of localizedSpace below.
      fan.state.localizedGrid = 1;
      LocalGridRun run(input, {&block, &fan});
      EXPECT_EQ(countPartialOverlaps(run), 0);
      EXPECT_NE(run.spaces[1]->enclosing, nullptr) << version;
      EXPECT_EQ(run.spaces[0]->enclosing, nullptr) << version;
    }
    // Without a grid of its own it does so by the latest rules alone.
    fan.state.localizedGrid = 0;
    LocalGridRun run(input, {&block});
    EXPECT_EQ(countPartialOverlaps(run), 0);
    EXPECT_EQ(run.spaces[0]->enclosing != nullptr, version == 6);
    // Under version 888 the fan receives a space although it asks for no grid, and the block's
    // grid needs no enclosing one. Under version 6 it is the other way round.
    EXPECT_EQ(fan.grid.localizedSpace != nullptr, version == 888);
  }
}

TEST(GridDecomposer, CutsNoFanWithAGridAroundIt) {
  for (const bool turned : {false, true}) {  // whichever of its two planes goes through the grid that is cut
    // Swapping x and y mirrors the whole arrangement. Unturned, Other begins at x = 4 and y = 6:
    // the plane at 4 would pass through the fan, which spans 3 to 5, and the plane at 6 would miss
    // it.
    const auto at = [=](double x, double y) { return turned ? Vector3D(y, x, 2) : Vector3D(x, y, 2); };
    LocalGridModel model;
    Fan& fan = *model.root.addChild(makeCuboid<Fan>("Fan", at(3, 3), {2, 2, 2}));
    fan.state.localizedGrid = 1;
    PRJTransfObj& outer = model.addBlock("Outer", at(1, 1), {6, 6, 4});
    PRJTransfObj& inner = model.addBlock("Inner", at(2, 2), {3.5, 3.5, 3});
    PRJTransfObj& other = model.addBlock("Other", at(4, 6), turned ? Vector3D(4, 6, 8) : Vector3D(6, 4, 8));
    GridInput input = model.input();
    input.griddingVersion = 6;
    LocalGridRun run(input, {&fan, &outer, &inner, &other});
    EXPECT_EQ(countPartialOverlaps(run), 0);
    // The fan comes first in the list, so spaces[0] is its space. Everything found below it must
    // still have the full box, since a smaller one would mean that a plane went through the fan.
    for (const GridSpace& space : preorder(*run.spaces[0])) {
      EXPECT_TRUE(space.box.equals(run.spaces[0]->box)) << space.getCreatorPath() << space.box;
    }
  }
}

TEST(NonDecomposableCollector, GivesThinObjectsRoomForCells) {
  LocalGridModel model;
  Fan& flat = *model.root.addChild(makeCuboid<Fan>("Flat", {1, 1, 1}, {3, 4, 0}));
  Fan& deep = *model.root.addChild(makeCuboid<Fan>("Deep", {1, 1, 5}, {3, 4, 2}));
  Fan& localized = *model.root.addChild(makeCuboid<Fan>("Localized", {5, 5, 5}, {1, 1, 1}));
  localized.state.localizedGrid = 1;
  // This fan begins at x = 15, outside the domain that ends at 10, and Localized has a grid of its
  // own. Neither is collected, which leaves two of the four.
  model.root.addChild(makeCuboid<Fan>("Outside", {15, 5, 5}, {1, 1, 1}));
  GridRun run(model.input());
  recordObjects(run);
  NonDecomposableCollector collector(run, NonDecomposableCollector::decomposition);
  model.root.accept(collector);
  ASSERT_THAT(collector.spaces, SizeIs(2));
  // Flat has no thickness at z = 1 and gets 0.25 on either side. Deep spans 5 to 7 and gets 0.1 on
  // either side. In x and y both keep their own faces.
  EXPECT_TRUE(collector.spaces[0]->box.equals(ZYNDoubleBox(1, 4, 1, 5, 0.75, 1.25))) << collector.spaces[0]->box;
  EXPECT_TRUE(collector.spaces[1]->box.equals(ZYNDoubleBox(1, 4, 1, 5, 4.9, 7.1))) << collector.spaces[1]->box;
  EXPECT_EQ(flat.grid.localizedSpace, collector.spaces[0]);
  // The collector links a space to its object in two ways, through localizedSpace and through one
  // entry per axis. A reader of either must find the same space.
  EXPECT_EQ(deep.grid.axisSpaces[2], collector.spaces[1]);
  EXPECT_STREQ(collector.spaces[0]->getName(), "Flat:GRIDSPACE");
}

TEST(NonDecomposableCollector, KeepsTheRegionThatAThinObjectHas) {
  LocalGridModel model;
  Fan& fan = *model.root.addChild(makeCuboid<Fan>("Flat", {1, 1, 1}, {3, 4, 0}));
  model.constrain(fan, 1, 0.125f);
  GridInput input = model.input();
  input.griddingVersion = 888;  // which adds none
  GridRun run(input);
  recordObjects(run);
  NonDecomposableCollector collector(run, NonDecomposableCollector::decomposition);
  model.root.accept(collector);
  ASSERT_THAT(collector.spaces, SizeIs(1));
  EXPECT_TRUE(collector.spaces[0]->box.equals(fan.getInflatedBox())) << collector.spaces[0]->box;
  // The fan has no thickness, so its region of 0.125 on both sides is all the depth there is: 2 *
  // 0.125 = 0.25.
  EXPECT_DOUBLE_EQ(collector.spaces[0]->box.size()[2], 0.25);
}

TEST(NonDecomposableCollector, FindsWhatStandsInSmartAssemblies) {
  LocalGridModel model;
  SmartAssembly& assembly = *model.root.addChild(std::make_unique<SmartAssembly>());
  Fan& fan = *assembly.addChild(makeCuboid<Fan>("Fan", {1, 1, 5}, {3, 4, 2}));
  GridRun run(model.input());
  recordObjects(run);
  NonDecomposableCollector collector(run, NonDecomposableCollector::decomposition);
  // The fan is a child of the assembly and not of the root, so it is found only if the visit goes
  // down into the assembly.
  model.root.accept(collector);
  ASSERT_THAT(collector.spaces, SizeIs(1));
  EXPECT_EQ(fan.grid.localizedSpace, collector.spaces[0]);
}

TEST(NonDecomposableCollector, FindsTheOpeningsOfDevices) {
  LocalGridModel model;
  GORack& rack = *model.root.addChild(std::make_unique<GORack>(ObjectRecord()));
  GOSupplyRectangle& supply = *rack.addChild(std::make_unique<GOSupplyRectangle>(ObjectRecord()));
  supply.setSize(2, 3, 0), supply.setPosition({1, 1, 2});
  GridRun run(model.input());
  NonDecomposableCollector collector(run, NonDecomposableCollector::decomposition);
  model.root.accept(collector);
  ASSERT_THAT(collector.spaces, SizeIs(1));
  // The opening is flat too, but unlike a thin fan it gets no added room: the space has exactly
  // the box of the opening.
  EXPECT_TRUE(collector.spaces[0]->box.equals(supply.getGlobalBox()));
}

// A fan is never cut, so the grid of a chip ends there, or finds no place in it. The region above the chip goes on.
TEST(GridDecomposer, KeepsRegionsWhoseGridsGiveWay) {
  const struct {
    uint32_t fanHasGrid;
    // The end is the lower face plus the height of 1.5 plus the region of 1, so 2 gives 4.5 and 5
    // gives 7.5. The fan spans z from 4 to 8, hence the first chip stands below it with its region
    // reaching in, and the second stands inside it.
    double chip, end;  // the lower face of the chip, and where its region ends
  } cases[] = {{1, 2, 4.5}, {0, 5, 7.5}};
  for (const auto& [fanHasGrid, chip, end] : cases) {
    for (const int version : {6, 888}) {
      // The outcome must not depend on which of the two objects comes first in the model.
      for (const bool fanFirst : {true, false}) {
        LocalGridModel model;
        const auto addFan = [&] {
          model.root.addChild(makeCuboid<Fan>("Fan", {2, 2, 4}, {6, 6, 4}))->state.localizedGrid = fanHasGrid;
        };
        if (fanFirst) addFan();
        PRJSolidCuboid& block = model.addBlock("Chip", {4, 4, chip}, {2, 2, 1.5});
        block.state.localizedGrid = 1;
        model.constrain(block, 1, 1);
        if (!fanFirst) addFan();
        GridInput input = model.input();
        input.griddingVersion = version;
        const auto grid = calculateGrid(input);
        // Looks just below the expected end, at z = 4.4 or 7.4. Where no local grid covers that
        // point the result is null and the lines of the base grid are checked instead.
        const PRJGrid* const local = grid->findSubgridAt(5, 5, static_cast<float>(end) - 0.1f);
        EXPECT_THAT((local ? local : grid.get())->getLinePositions(3), testing::Contains(static_cast<float>(end)))
            << version << ' ' << fanFirst;
      }
    }
  }
}

// The run gives it a space, to cut the grids around it. What its user asks for beside it stays.
TEST(GridDecomposer, KeepsTheRegionOfAFanWithoutAGrid) {
  LocalGridModel model;
  model.root.addChild(makeCuboid<Fan>("Deep", {3, 3, 5}, {3.5, 3.5, 3.5}))->state.localizedGrid = 1;
  Fan& flat = *model.root.addChild(makeCuboid<Fan>("Flat", {7.5, 2.5, 6.5}, {2, 0.5, 0}));
  flat.state.localizedGrid = 1;
  model.constrain(flat, 2, 1.5);
  model.constrain(*model.root.addChild(makeCuboid<Fan>("Plain", {2, 2.5, 6}, {3.5, 4, 0})), 2, 0.75);
  GridInput input = model.input();
  input.griddingVersion = 6;
  // Plain lies at z = 6 with a region of 0.75, which gives 6 - 0.75 = 5.25 and 6 + 0.75 = 6.75.
  // Both lines must survive although Plain overlaps Deep and has no grid.
  EXPECT_THAT(calculateGrid(input)->getLinePositions(3), testing::IsSupersetOf({5.25f, 6.75f}));
}

TEST(GridDecomposer, EndsSoonWithTooManyOverlaps) {
  LocalGridModel model;
  PRJTransfObj& one = model.addBlock("One", {1, 1, 1}, {3, 3, 3});
  PRJTransfObj& other = model.addBlock("Other", {3, 3, 3}, {3, 3, 3});
  GridInput input = model.input();
  input.mostOverlaps = 0;
  // The blocks share the cube from 3 to 4, which is one overlap more than the limit of zero
  // allows. The exception leaves the constructor, so no run exists afterwards.
  EXPECT_THROW(LocalGridRun(input, {&one, &other}), GridDecomposer::OverlappingGridRejected);
  // From 5 on the block is clear of the other, which ends at 4. A limit of zero must not reject a
  // model without overlaps.
  other.setGlobalPosition({5, 5, 5});
  EXPECT_THAT(LocalGridRun(input, {&one, &other}).root->children, SizeIs(2));
}

TEST(GridDecomposer, LeavesNoPartialOverlapAndMakesTheSameGridsEachTime) {
  LocalGridModel model;
  // The fixed seed makes a failure repeatable. Places up to 7 and sizes up to 4 let objects reach
  // 11, past the end of the domain at 10.
  std::mt19937 random(3);
  std::uniform_int_distribution<int> place(0, 7), size(1, 4);
  std::vector<PRJTransfObj*> localized;
  for (int i = 0; i < 40; ++i) {
    const Vector3D position(place(random), place(random), place(random));
    const Vector3D extent(size(random), size(random), size(random));
    const std::string name = std::to_string(i);
    if (i % 10 == 0) {
      localized.push_back(model.root.addChild(makeCuboid<Fan>(name.c_str(), position, extent)));
      localized.back()->state.localizedGrid = 1;
    } else if (i % 10 == 5) {
      // These fans stay out of the list given to the run, so it also meets uncuttable objects that
      // did not ask for a grid.
      model.root.addChild(makeCuboid<Fan>(name.c_str(), position, extent));
    } else {
      localized.push_back(&model.addBlock(name.c_str(), position, extent));
    }
  }
  for (const int version : {2, 4, 5, 6, 888}) {
    GridInput input = model.input();
    input.griddingVersion = version;
    std::vector<std::string> grids;
    for (int round = 0; round < 2; ++round) {
      LocalGridRun run(input, localized);
      rebuildSpaceTree(run);
      EXPECT_EQ(countPartialOverlaps(run), 0) << version;
      // The exchange stores the new texts and hands back those of the previous round. In the first
      // round these are empty, which is why the comparison waits for the second.
      const std::vector<std::string> before = std::exchange(grids, gridsOf(run));
      if (round > 0) {
        EXPECT_EQ(before, grids) << version;
      }
    }
    // Guards against passing on nothing: two empty trees would also be equal and free of overlaps.
    EXPECT_GT(grids.size(), 30u) << version;
  }
}

}  // namespace
