#include <gmock/gmock.h>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/GridsFromSpaces.h"
#include "gridding/LocalGrids.h"
#include "gridding/NetworkGridMarking.h"
#include "records/GridSmoothRecord.h"
#include "smartparts/electronics/GONetwork.h"
#include "support/EnvironmentVariable.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;

TEST(CalculateGrid, LaysTheLinesOfAModel) {
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  const ModelMessages messages;
  const auto grid = calculateGrid(model.input());
  EXPECT_THAT(positionsOf(*grid->getGridList(1)), ElementsAre(0, 1, 3, 10));
  EXPECT_EQ(grid->getNumCellsTotal(), 27);
  EXPECT_THAT(grid->getSubgrids(), IsEmpty());
  EXPECT_EQ(grid->gridId, 0);
  EXPECT_EQ(block.grid.space, nullptr);
  EXPECT_THAT(messages.all, IsEmpty());

  GridInput without = model.input();
  without.root = nullptr;
  EXPECT_EQ(calculateGrid(without), nullptr);
}

TEST(CalculateGrid, GivesTheSolverOneLayerOfAFlatModel) {
  GridModel model;
  model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  GridInput input = model.input();
  input.twoDimensional = true;
  const auto grid = calculateGrid(input);
  const std::array<float, 2> ends{0, 10};
  EXPECT_TRUE(grid->matchSolverGrid(
      PRJGrid({grid->getLines().getGridList(1), grid->getLines().getGridList(2), PRJGridList(ends, 3)})));
}

// Where local grids must not touch, one of two goes without. What reaches out of it keeps its lines all the way.
TEST(CalculateGrid, KeepsTheLinesOfWhatReachesOutOfAGridThatIsGivenUp) {
  const EnvironmentVariable on("ABUTTING_DISALLOWED", "true");
  LocalGridModel model;
  model.addBlock("Outer", {1, 1, 1}, {6, 6, 6}).state.localizedGrid = 1;
  for (const double x : {2, 4}) {
    PRJSolidCuboid& grid = model.addBlock("Inner", {x, 2, 2}, {2, 2, 2});
    grid.state.localizedGrid = 1;
    model.constrain(grid, 4);
  }
  model.addBlock("Bar", {5, 3, 3}, {4.5, 0.5, 0.5});
  const auto grid = calculateGrid(model.input());
  ASSERT_THAT(grid->getSubgrids(), SizeIs(1));
  EXPECT_THAT(grid->getSubgrids()[0]->getSubgrids(), SizeIs(1));
  EXPECT_THAT(grid->getLinePositions(2), testing::IsSupersetOf({3.f, 3.5f}));
  EXPECT_THAT(grid->getSubgrids()[0]->getLinePositions(2), testing::IsSupersetOf({3.f, 3.5f}));
}

// Where two grids almost meet, the one around them has the line of either, or both and a cell that nobody asked for.
TEST(CalculateGrid, DividesWhatEndsWhereLocalGridsAlmostMeet) {
  for (const auto& [end, keepsBoth] : {std::pair(8.999994, false), std::pair(9., true)}) {
    LocalGridModel model;
    PRJSolidCuboid& far = model.addBlock("Far", {9, 5, 1}, {1, 1, 1});
    PRJSolidCuboid& near = model.addBlock("Near", {8.999997, 3, 1}, {1, 1, 1});
    far.state.localizedGrid = near.state.localizedGrid = 1;
    model.constrain(far, 4);
    if (keepsBoth) model.constrain(near, 4);  // a grid that adds no lines goes
    model.constrain(model.addBlock("Divided", {1, 1, 1}, {end - 1, 1, 1}), 4);
    EXPECT_NEAR(calculateGrid(model.input())->getLargestCellSize(1).size, 2, 1e-5) << end;
  }
}

// Single precision has only so many places between two faces, and between a face and the wall.
TEST(CalculateGrid, KeepsLocalGridsWhoseFacesAlmostMeet) {
  float face = 32, wall = 40;
  for (int steps = 0; steps < 12; ++steps, face = std::nextafter(face, 0.f), wall = std::nextafter(wall, 0.f)) {
    LocalGridModel model;
    model.domain = makeCuboid<PRJRegionCuboid>("Domain", {0, 0, 0}, {40, 40, 40});
    for (const auto& [low, high] : {std::pair(20.f, face), std::pair(32.f, wall)}) {
      PRJSolidCuboid& block = model.addBlock("Grid", {low, 1, 1}, {high - low, 2, 2});
      block.state.localizedGrid = 1;
      model.constrain(block, 4);
    }
    for (const int version : {1, 2, 3, 4, 5, 6, 888}) {
      GridInput input = model.input();
      input.griddingVersion = version;
      const ModelMessages messages;
      EXPECT_THAT(calculateGrid(input)->getSubgrids(), SizeIs(2)) << steps << " steps apart in version " << version;
      EXPECT_THAT(messages.all, IsEmpty());
    }
  }
}

// Two faces that are closer than the smallest cell share the line of the first one, also when a region of finer cells
// lies around its grid.
TEST(CalculateGrid, TakesLocalGridsInTheirOrder) {
  LocalGridModel model;
  for (const double y : {1, 6}) model.addBlock("Grid", {1, y, 1}, {3, 3, 3}).state.localizedGrid = 1;
  model.addBlock("First", {2, 2, 2}, {1, 1, 1});
  model.addBlock("Second", {2.005, 7, 2}, {1, 1, 1});
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.minimumSize = 0.01f;
  GridInput input = model.input();
  input.smoothing = &smoothing;
  for (const bool hasRegion : {false, true}) {
    if (hasRegion) model.constrain(model.addBlock("Around", {0.9, 0.9, 0.9}, {3.2, 3.2, 3.2}), 1, 0.1f);
    const std::vector<float> lines = calculateGrid(input)->getSubstitute().getLinePositions(1);
    EXPECT_THAT(lines, Contains(2)) << hasRegion;
    EXPECT_THAT(lines, Not(Contains(2.005f))) << hasRegion;
  }
}

// The face of a block joins that of a local grid, which lies close to the wall. When the grid goes, since it adds no
// lines, the face stays where it is: it does not move on to the wall, nor is there a thin cell beside that.
TEST(CalculateGrid, MovesAFaceOntoOneLineAlone) {
  for (const bool gridFirst : {true, false}) {
    LocalGridModel model;
    const auto addGrid = [&] { model.addBlock("Grid", {9.995, 1, 1}, {1, 1, 1}).state.localizedGrid = 1; };
    if (gridFirst) addGrid();
    model.constrain(model.addBlock("Block", {1, 1, 1}, {8.988, 1, 1}), 2);
    if (!gridFirst) addGrid();
    GridSmoothRecord smoothing;
    smoothing.smoothingOn = 0;
    for (auto& direction : smoothing.directions) direction.minimumSize = 0.01f;
    GridInput input = model.input();
    input.smoothing = &smoothing;
    const auto linesOf = [&](int version) {
      input.griddingVersion = version;
      return calculateGrid(input)->getLinePositions(1);
    };
    EXPECT_THAT(linesOf(6), ElementsAre(0, 1, 5.4975f, 9.988f, 10));
    EXPECT_THAT(linesOf(5), Not(Contains(9.988f)));  // old projects keep their grids
  }
}

TEST(CalculateGrid, SaysNothingOfTheSpacesThatItCuts) {
  LocalGridModel model;
  model.addBlock("Large", {1, 1, 1}, {5, 5, 5}).state.localizedGrid = 1;
  model.addBlock("A small block with a long name", {4, 1, 1}, {4, 5, 4}).state.localizedGrid = 1;
  const ModelMessages messages;
  calculateGrid(model.input());
  EXPECT_THAT(messages.all, IsEmpty());
}

TEST(CalculateGrid, ReportsTimeAndQualityOnRequest) {
  const EnvironmentVariable on("ZYNTEST_GRIDDING_REPORT_CLUSTERING_INFO", "true");
  GridModel model;
  const ModelMessages messages;
  calculateGrid(model.input());
  ASSERT_THAT(messages.all, SizeIs(6));
  EXPECT_THAT(*messages.all[1].text, testing::MatchesRegex("Object insertion time: <.*s >"));
  EXPECT_THAT(*messages.all[2].text, testing::MatchesRegex("Gridding time: <.*s >\n"));
  EXPECT_EQ(messages.all[4].text, "Total number of grids: <1>\n");
  EXPECT_EQ(messages.all[5].text, "Max aspect ratio: <1>\n");
}

TEST(CalculateGrid, LeavesTheModelAsItWasWhenAStepFails) {
  struct Failing : TestBlock {
    void resetInflationBox(BoxCache&) override { throw std::bad_alloc(); }
  };
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 2, 3}, {2, 2, 2});
  model.root.addChild(std::make_unique<Failing>());
  const ModelMessages messages;
  const auto grid = calculateGrid(model.input());
  EXPECT_EQ(grid->getNumCellsTotal(), 1);
  ASSERT_THAT(messages.all, SizeIs(1));
  EXPECT_THAT(*messages.all[0].text, HasSubstr("Unknown exception"));
  EXPECT_EQ(block.grid.space, nullptr);
  EXPECT_EQ(model.root.getNumberOfChildren(), 2u);
}

TEST(GridsFromSpaces, EveryLocalGridHasItsPlaceInTheTree) {
  LocalGridModel model;
  PRJTransfObj& outer = model.addBlock("Outer", {1, 1, 1}, {4, 4, 4});
  PRJTransfObj& inner = model.addBlock("Inner", {2, 2, 2}, {1, 1, 1});
  PRJTransfObj& other = model.addBlock("Other", {6, 6, 6}, {2, 2, 2});
  model.constrain(inner, 4);
  model.constrain(other, 2);
  LocalGridRun run(model.input(), {&outer, &inner, &other});
  run.layLines();
  const auto root = makeGrids(run);
  std::vector<std::string> names;
  std::int64_t cells = 0;
  root->forEachFinestCell([&](const PRJGrid&, int, int, int) { ++cells; });
  for (const PRJGrid& grid : grids(*root)) names.push_back(std::to_string(grid.gridId) + grid.getName());
  EXPECT_THAT(names, ElementsAre("0", "1Outer", "2Inner", "3Other"));
  EXPECT_EQ(root->getNumCellsTotal(), cells);
  const PRJGrid& fine = *root->findGridByName("Inner");
  EXPECT_TRUE(fine.getBox().equals(inner.getGlobalBox()));
  EXPECT_TRUE(fine.hasBoundary(1, Side::low));
  EXPECT_EQ(fine.getSourceSerial(), inner.getSerial());
  EXPECT_EQ(fine.level, 2u);
  EXPECT_THAT(root->getSubstitute().getLinePositions(1), IsSupersetOf(fine.getLinePositions(1)));
}

// A network that lies inside a local grid is whole; one that a grid reaches into or touches is not.
TEST(NetworkGridMarking, TellsWhereLocalGridsCutANetwork) {
  LocalGridModel model;
  PRJTransfObj& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
  model.constrain(block, 8);
  LocalGridRun run(model.input(), {&block});
  for (double line = 0.5; line < 10; line += 0.5) run.rootLines.insertPoint({line, line, line});
  run.layLines();
  const auto root = makeGrids(run);
  const struct {
    double low, high;
    bool cutBySpace, cutByGrid;
  } cases[] = {{3, 4, false, false}, {5, 7, true, true}, {1, 7, true, true}, {8, 9, false, false}};
  for (const auto& [low, high, cutBySpace, cutByGrid] : cases) {
    const ZYNDoubleBox network(low, high, 3, 4, 3, 4);
    EXPECT_EQ(isNetworkCut(network, *run.root), cutBySpace) << low;
    EXPECT_EQ(isNetworkCut(network, *root), cutByGrid) << low;
  }
}

// Only where a local grid cuts a package, a tree of nodes stands for it, and follows no space of a run that is over.
TEST(NetworkGridMarking, PutsATreeInPlaceOfAPackageThatIsCut) {
  LocalGridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {2, 2, 2}, {4, 4, 4});
  model.constrain(block, 8);
  GONetwork& package = *model.root.addChild(std::make_unique<GONetwork>());
  model.constrain(package, 3);
  const auto gridOfPackageAt = [&](double place) {
    package.moveGlobalOriginTo({place, 3, 3});
    return calculateGrid(model.input());
  };
  for (const bool isLocal : {false, true}) {
    block.state.localizedGrid = isLocal;
    for (const double place : {5.5, 8.}) {
      const auto grid = gridOfPackageAt(place);
      PRJTransfObj* const tree = package.getGridObject();
      EXPECT_EQ(tree != nullptr, isLocal && place == 5.5) << place;
      EXPECT_TRUE(!tree || !tree->grid.axisSpaces[0]);
      EXPECT_THAT(grid->getSubstitute().getLinePositions(1), Contains(testing::FloatNear(place + 1, 1e-5)));
    }
  }
}

// Up to version 5 the cell between the end of the domain and a local grid is halved.
TEST(GridsFromSpaces, OlderVersionsHalveTheCellBesideTheEnd) {
  const auto makeTree = [] {
    const std::vector<float> coarse{0, 2, 4, 6, 8, 10}, fine{-1, 0, 2, 3, 4, 6, 8};
    auto root = std::make_unique<PRJGrid>(PRJKeyPointList({coarse, coarse, coarse}));
    const auto list = [&](int direction) { return PRJGridList(fine, direction, true, true, true); };
    root->addSubgrid(std::make_unique<PRJGrid>(PRJKeyPointList(list(1), list(2), list(3))));
    return root;
  };
  const auto root = makeTree();
  addExtraBleedingLines(*root);
  EXPECT_THAT(positionsOf(*root->getGridList(1)), ElementsAre(0, 1, 2, 4, 6, 8, 10));
}

}  // namespace
