/*
 * Runs the whole gridding with clustering switched on and checks the subgrids that come out. Most
 * tests share a fixture with two small parts and call calculateGrid, which builds temporary
 * regions around small objects, makes subgrids from them and has to leave the model as it found
 * it, even if the run fails. Others look at the regions from clusterGrid, or at single steps:
 * GridLayer, which refines one level and passes records down, and findRefinement. Environment
 * variables, each held by a local object or a member, switch the developer options.
 */
#include <gmock/gmock.h>
#include <tbb/global_control.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "grid/PRJGrid.h"
#include "gridding/AdaptiveSpaces.h"
#include "gridding/BaseGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/GridClustering.h"
#include "gridding/GridLayer.h"
#include "settings/PRJDeactiveKeypoints.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;

// Two small parts far apart, in a domain of 10 metres with cells of one metre.
struct GridClusteringTest : testing::Test, LocalGridModel {
  // A quarter of a metre takes two halvings of the metre cells, so both parts need subgrids while
  // the wide gap between them does not.
  GridClusteringTest() {
    addBlock("Chip", {2, 2, 2}, {0.25, 0.25, 0.25});
    addBlock("Other", {7.5, 7, 7}, {0.25, 0.5, 0.5});
  }
  std::unique_ptr<PRJGrid> makeGrid() { return calculateGrid(withMetreCells(input())); }
  std::vector<ZYNDoubleBox> subgridBoxes() {
    std::vector<ZYNDoubleBox> boxes;
    const auto root = makeGrid();
    for (const PRJGrid& grid : grids(*root)) {
      // The walk over the grids starts from the root and includes it, so it is left out here.
      if (&grid != root.get()) boxes.push_back(grid.getBox());
    }
    return boxes;
  }
  // A snapshot of what a run could leave behind: the objects and their order, their serials, the
  // switch for local grids and whether a space is still attached. Tests compare the text before
  // and after a run.
  std::string describe() {
    std::ostringstream text;
    std::vector<PRJTransfObj*> objects{&root};
    root.appendDescendants(objects);
    for (const PRJTransfObj* object : objects) {
      text << object->getPathName() << object->getSerial().makeString() << object->state.localizedGrid
           << (object->grid.space || object->grid.localizedSpace) << '\n';
    }
    return text.str();
  }

  const EnvironmentVariable on{"ZYNTEST_GRIDDING_USE_CLUSTERING", "true"};
};

TEST_F(GridClusteringTest, RefinesAroundSmallPartsAlone) {
  const std::string before = describe();
  const auto grid = makeGrid();
  EXPECT_EQ(describe(), before);
  const PRJGrid* finest = nullptr;
  for (const PRJGrid& each : grids(*grid)) {
    const ZYNDoubleBox box = each.getBox();
    if (&each == grid.get()) continue;
    // A box that fails this reaches from 4 to 6 in x and so bridges the empty gap between the two
    // parts.
    EXPECT_TRUE(box.hi[0] < 6 || box.lo[0] > 4) << box;
    // Several nested grids can hold the chip; the last one of the walk is kept.
    if (box.contains(ZYNDoubleBox(2, 2.25, 2, 2.25, 2, 2.25))) finest = &each;
  }
  ASSERT_NE(finest, nullptr);
  EXPECT_LE(finest->getGridList(1)->getLargestCellSize().size, 0.2501);
  // Cells of 0.25 everywhere would make 40 along each axis, 64000 in all. Local refinement has to
  // stay below a quarter of that.
  EXPECT_LT(grid->getNumCellsTotal(), 40 * 40 * 40 / 4);

  const EnvironmentVariable off("ZYNTEST_GRIDDING_USE_CLUSTERING", "false");
  EXPECT_THAT(subgridBoxes(), IsEmpty());
}

TEST_F(GridClusteringTest, RefinesAsFarAsTheSmallestCellsAllow) {
  GridSmoothRecord smoothing;
  // Halving the metre cells gives 0.5, 0.25 and 0.125. The last is below the minimum of 0.13, so
  // refinement has to end at 0.25 although the part asks for far less.
  for (auto& direction : smoothing.directions) direction.maximumSize = 10, direction.minimumSize = 0.13f;
  addBlock("Dust", {5.25, 2, 7}, {0.05, 0.05, 0.05});  // wants cells of a sixteenth
  GridInput input = this->input();
  input.smoothing = input.thermalSmoothing = &smoothing;
  const auto grid = calculateGrid(input);
  const PRJGrid* const finest = grid->findSubgridAt(5.25f, 2, 7);
  for (int axis = 1; axis <= 3; ++axis) EXPECT_LE(finest->getGridList(axis)->getLargestCellSize().size, 0.26) << axis;
}

TEST_F(GridClusteringTest, FollowsTheProjectUnlessADeveloperDecides) {
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.maximumSize = 10;
  GridInput input = this->input();
  input.smoothing = input.thermalSmoothing = &smoothing;
  // Only the exact words true and false decide. TRUE is neither, so the choice falls back to
  // automaticGridding of the project.
  for (const char* switched : {"TRUE", "false", "true"}) {
    for (const uint32_t automatic : {0, 1}) {
      const EnvironmentVariable variable("ZYNTEST_GRIDDING_USE_CLUSTERING", switched);
      // The input holds a pointer to the record, so the change reaches the next run without a new
      // input.
      smoothing.automaticGridding = automatic;
      const bool expected = *switched == 'T' ? automatic == 1 : switched == std::string("true");
      EXPECT_EQ(!calculateGrid(input)->getSubgrids().empty(), expected) << switched << automatic;
    }
  }
}

TEST_F(GridClusteringTest, LeavesTheModelAsItWasWhenTheRunFails) {
  struct Failing : TestBlock {
    int calls = 0;
    ZYNDoubleBox getInflatedBox() override {
      // Calls are counted from 1, so with failsAt at 0 nothing is thrown and the first run just
      // counts them.
      if (++calls == failsAt) throw std::bad_alloc();
      return TestBlock::getInflatedBox();
    }
    int failsAt = 0;
  };
  Failing& failing = *root.addChild(std::make_unique<Failing>());
  const std::string before = describe();
  makeGrid();
  const int calls = failing.calls;
  // Lets every counted call fail once, so that the clean-up is tried at each point where the run
  // asks for this box. A grid still has to come back, with a single message and an unchanged
  // model.
  for (int at = 1; at <= calls; ++at) {
    failing.calls = 0;
    failing.failsAt = at;
    const ModelMessages messages;
    EXPECT_NE(makeGrid(), nullptr);
    EXPECT_THAT(messages.all, SizeIs(1)) << at;
    EXPECT_EQ(describe(), before) << at;
  }
}

TEST_F(GridClusteringTest, NoRegionEndsInsideALocalGridOfTheUser) {
  // It ends at 1.9 in y, just below the chip that starts at 2, so a region drawn around the chip
  // alone would run into it.
  PRJSolidCuboid& local = addBlock("Local", {1.3, 1.3, 1.3}, {3.3, 0.6, 1.8});
  local.state.localizedGrid = 1;
  const GridRun run(withMetreCells(input()));
  const std::unique_ptr<PRJAssembly> clusters = clusterGrid(run);
  ASSERT_NE(clusters, nullptr);
  const BoxBounds user = boundsOf(local.getGlobalBox(), run.rules);
  for (const auto& region : clusters->children()) {
    // The relation is that of the region to the user's box. A region may enclose the local grid or
    // stay clear of it, but it must neither cross its border nor lie within it. Both boxes are
    // first converted with the rules of the run, so that they are compared in the same way.
    const BoxOverlap overlap = classifyBoxOverlap(boundsOf(region->getGlobalBox(), run.rules), user);
    EXPECT_NE(overlap.relation, BoxRelation::partial) << region->getGlobalBox();
    EXPECT_NE(overlap.relation, BoxRelation::inside) << region->getGlobalBox();
  }
}

TEST_F(GridClusteringTest, WithoutSmallPartsTheGridIsAsEver) {
  GridModel empty, coarse, flat;
  coarse.addBlock("Block", {2, 2, 2}, {3, 4, 5});
  flat.addBlock("Plate", {2, 2, 0}, {0.1, 4, 0});
  flat.domain = makeCuboid<PRJRegionCuboid>("Domain", {0, 0, 0}, {10, 10, 0});
  const ModelMessages messages;
  for (GridModel* model : {&empty, &coarse, &flat}) {
    const GridInput input = withMetreCells(model->input());
    const auto clustered = calculateGrid(input);
    // Declared after the clustered grid is made, so that it affects only the second calculation;
    // it ends with the round.
    const EnvironmentVariable off("ZYNTEST_GRIDDING_USE_CLUSTERING", "false");
    EXPECT_TRUE(clustered->matchSolverGrid(*calculateGrid(input)));
  }
  EXPECT_THAT(messages.all, IsEmpty());
}

TEST_F(GridClusteringTest, GivesTheSameGridOnAnyNumberOfCores) {
  const EnvironmentVariable statistics("ZYNTEST_GRIDDING_STATS_DUMP", "true");
  // As 7 and 20 have no common factor, i * 7 % 20 takes each value from 0 to 19 once, which
  // scatters the parts over the plane.
  for (int i = 0; i < 20; ++i) addBlock("Part", {i * 0.47, (i * 7 % 20) * 0.45, 4}, {0.2, 0.1 + i * 0.02, 0.3});
  const TemporaryDirectory directory;
  const auto before = std::filesystem::current_path();
  // The statistics go to a file in the working directory, so the runs take place in a temporary
  // one.
  std::filesystem::current_path(directory.path);
  const auto run = [&](std::size_t cores) {
    // Limits the threads for as long as the object lives, that is for one run.
    const tbb::global_control control(tbb::global_control::max_allowed_parallelism, cores);
    std::ostringstream text;
    for (const ZYNDoubleBox& box : subgridBoxes()) text << box << '\n';
    // Read after the boxes, since the run that makes them also writes the file. The statistics
    // make the comparison cover the cuts on the way, not just the final boxes. If a run added to
    // an old file, the second text would differ from the first.
    text << std::ifstream("grid_cluster_stats.csv").rdbuf();
    return text.str();
  };
  const std::string once = run(1), again = run(1), parallel = run(8);
  // Has to come before the temporary directory goes out of scope, as it must not be the current
  // one then.
  std::filesystem::current_path(before);
  EXPECT_THAT(once, testing::HasSubstr("level,cutNum"));
  EXPECT_EQ(again, once);
  EXPECT_EQ(parallel, once);
}

TEST_F(GridClusteringTest, TellsOnceOfLinesThatComeBack) {
  addBlock("Local", {4, 4, 4}, {1, 1, 1}).state.localizedGrid = 1;
  PRJDeactiveKeypoints switchedOff;
  // Switches off the line at x = 4, where the local grid begins, so the grid has to bring it back.
  // The message must not be repeated by the further grids of the run.
  switchedOff.addKeypoints(1, std::array{4.0f});
  GridInput input = withMetreCells(this->input());
  input.switchedOff = &switchedOff;
  const ModelMessages messages;
  calculateGrid(input);
  EXPECT_THAT(messages.all, SizeIs(1));
}

TEST_F(GridClusteringTest, RegionsCanStayInTheModel) {
  std::unique_ptr<PRJAssembly> kept;
  GridInput input = withMetreCells(this->input());
  // The callback takes ownership of the regions, which otherwise go away with the run.
  input.keepClusters = [&](std::unique_ptr<PRJAssembly> clusters) { kept = std::move(clusters); };
  const auto grid = calculateGrid(input);
  ASSERT_NE(kept, nullptr);
  // Still just the two parts of the fixture: the regions are handed over and not left under the
  // root.
  EXPECT_EQ(root.getNumberOfChildren(), 2u);
  ASSERT_FALSE(kept->hasNoChildren());
  for (const auto& region : kept->children()) {
    EXPECT_EQ(region->grid.localizedSpace, nullptr);
    EXPECT_NE(grid->findGridByName(region->getName()), nullptr) << region->getName();
  }
  // This empties kept, so the regions are checked before. The snapshot is taken afterwards, as the
  // next run has to respect the regions like any other objects.
  root.addChild(std::move(kept));
  const std::string before = describe();
  makeGrid();
  EXPECT_EQ(describe(), before);
}

TEST_F(GridClusteringTest, ATinyPartEndsTheSearchInTime) {
  // Cells of a micrometre would take about 20 halvings of a metre, more than the 12 set below.
  addBlock("Dust", {1, 1, 9}, {1e-6, 1e-6, 1e-5});
  const EnvironmentVariable layers("ZYNTEST_GRIDDING_LAYERS", "12");
  const auto grid = makeGrid();
  EXPECT_FALSE(grid->getSubgrids().empty());
  EXPECT_LT(grid->getNumCellsTotal(), 10'000'000);
}

// Level by level the finer space takes over what it covers.
TEST(GridLayer, HandsResolvedObjectsDown) {
  GridModel model;
  model.addBlock("Part", {4, 4, 4}, {0.5, 0.5, 0.5});
  model.addBlock("Smaller", {4.5, 4.5, 4.5}, {0.25, 0.25, 0.25});
  AdaptiveSpaces spaces(model.input());
  GridSpaceAdaptive& root = spaces.makeRoot();
  auto& first = spaces.run.makeSpace<GridLayer>(spaces.args, spaces.strategy, std::vector{&root}, 1);
  // One halving gives cells of 0.5, enough for the first part but not for the smaller one, which
  // needs 0.25. So one object is resolved here and the other is left to the next layer.
  ASSERT_TRUE(first.refine(spaces.tagging, false));
  ASSERT_THAT(first.refined, SizeIs(1));
  EXPECT_THAT(first.refined[0]->getName(), testing::StartsWith("1_1_1_1_f"));
  EXPECT_THAT(first.pieces.getCutBoxes(), IsEmpty());
  first.passResolvedRecords();
  EXPECT_THAT(first.refined[0]->resolvedObjectRecords, SizeIs(1));
  EXPECT_FALSE(first.isEmpty());

  // The refined spaces of one layer are the members of the next, so refine has to run on the first
  // before the second can be made.
  auto& second = spaces.run.makeSpace<GridLayer>(spaces.args, spaces.strategy, first.refined, 2);
  ASSERT_TRUE(second.refine(spaces.tagging, true));
  second.passResolvedRecords();
  EXPECT_TRUE(second.refined[0]->isEmpty());
  EXPECT_FALSE(second.isEmpty());  // what it was made for stays with it
  EXPECT_EQ(second.findRefinedMeeting({4, 4.1, 4, 4.1, 4, 4.1}), second.refined);
  // Both objects are now held by the finest space that covers them, and the coarser one has given
  // up its record, so none is held twice.
  EXPECT_THAT(first.refined[0]->resolvedObjectRecords, IsEmpty());
  EXPECT_THAT(second.refined[0]->resolvedObjectRecords, SizeIs(2));

  auto& third = spaces.run.makeSpace<GridLayer>(spaces.args, spaces.strategy, second.refined, 3);
  EXPECT_TRUE(third.isEmpty());
  // With nothing left to resolve, refine returns false, which is how the descent ends.
  EXPECT_FALSE(third.refine(spaces.tagging, true));
}

TEST(BaseGrid, RefinesAsFarAsCellsStayLargeEnough) {
  // The largest cell divided by the factor has to stay above the smallest. For 0.05 and 0.005 a
  // factor of 8 leaves 0.00625, while 16 would leave 0.003125. If that is exactly the smallest
  // size, 8 is still the answer. The limit of 16 holds even where 0.001 would allow more.
  const struct {
    double largest, smallest, factor;
  } cases[] = {{0.05, 0.001, 16}, {0.05, 0.005, 8}, {0.05, 0.003125, 8}, {0, 0, 1}, {1, 0, 16}, {1e-5, 0, 8}};
  for (const auto& [largest, smallest, factor] : cases) {
    EXPECT_EQ(findRefinement(1, largest, smallest, 16, 2), factor) << largest;
  }
}

}  // namespace
