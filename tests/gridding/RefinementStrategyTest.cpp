/*
 * Checks the numbers that steer adaptive refinement: where they come from, which texts are refused
 * and what they decide. ClusteringArgs and RefinementStrategy read the environment when they are
 * constructed, so a variable must be set before the object under test is made. The strategy also
 * takes its cell sizes from the smoothing settings of the run. The last case builds layers from a
 * root space and compares what a regular layer and a cutoff layer take from it.
 */
#include <gmock/gmock.h>

#include "gridding/AdaptiveSpaces.h"
#include "gridding/RefinementStrategy.h"
#include "support/EnvironmentVariable.h"

namespace {

using testing::ElementsAre;

TEST(ClusteringArgs, TakesWhatMakesSenseFromTheEnvironment) {
  const ClusteringArgs usual;
  EXPECT_THAT(std::vector(usual.layerFillRatios.begin(), usual.layerFillRatios.begin() + 6),
              ElementsAre(0.9, 0.8, 0.75, 0.7, 0.6, 0.6));
  // Leading blanks and text after the digits do not matter. Text without a number and negative
  // numbers give 0, and 16 is the upper limit.
  const std::pair<const char*, int> layers[] = {{"6", 6}, {" 3x", 3}, {"few", 0}, {"-1", 0}, {"99", 16}};
  for (const auto& [text, expected] : layers) {
    const EnvironmentVariable variable("ZYNTEST_GRIDDING_LAYERS", text);
    EXPECT_EQ(ClusteringArgs().layers, expected) << text;
  }
  // An empty field counts as 0, also after a trailing comma, and positions that the text does not
  // reach keep their usual ratio. Values that are not finite keep it too, and the fields after
  // them are still read.
  const std::pair<const char*, std::array<double, 4>> ratios[] = {{"0.95,0.85", {0.95, 0.85, 0.75, 0.7}},
                                                                  {"0.9,,0.5", {0.9, 0, 0.5, 0.7}},
                                                                  {"0.9,", {0.9, 0, 0.75, 0.7}},
                                                                  {"", {0, 0.8, 0.75, 0.7}},
                                                                  {"nan,inf,1e999,1", {0.9, 0.8, 0.75, 1}}};
  for (const auto& [text, expected] : ratios) {
    const EnvironmentVariable variable("ZYNTEST_GRIDDING_LAYERFILLRATIOS", text);
    const ClusteringArgs args;
    EXPECT_TRUE(std::equal(expected.begin(), expected.end(), args.layerFillRatios.begin())) << text;
  }
  const EnvironmentVariable many("ZYNTEST_GRIDDING_LAYERFILLRATIOS", "1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1");
  EXPECT_EQ(ClusteringArgs().layerFillRatios.back(), 1);
  const EnvironmentVariable loud("ZYNTEST_GRIDDING_CUTOFF", "FALSE");
  // The text FALSE does not turn the cutoff off.
  EXPECT_TRUE(ClusteringArgs().cutoff);
}

TEST(RefinementStrategy, StartsFromTheSystemGrid) {
  GridModel model;
  GridSmoothRecord smoothing, thermal;
  smoothing.directions[0].minNoMaxSize = 0;
  smoothing.directions[0].minimumNumber = 20;
  smoothing.directions[1].minimumSize = 0.5f;
  thermal.directions[1].maximumSize = 25;
  GridInput input = model.input();
  input.smoothing = &smoothing;
  input.thermalSmoothing = &thermal;
  const GridRun run(input);
  const RefinementStrategy strategy(run);
  // Twenty cells over ten metres give 0.5 in X. In Y the 25 of the thermal settings comes out as
  // 2.5, a quarter of the domain, and Z may have one cell of the whole length.
  EXPECT_THAT(strategy.maxCellSize, ElementsAre(0.5, 2.5, 10));
  EXPECT_EQ(strategy.minCellSize[1], 0.5);
  // Axis 2 starts from 10, and three halvings leave 10 / 8 = 1.25.
  EXPECT_EQ(strategy.getCellSize(2, 3), 1.25);
}

TEST(RefinementStrategy, RefusesRatiosThatRefineNothing) {
  GridModel model;
  const GridRun run(model.input());
  const struct {
    const char* text;
    int usual, cutoff;
  } cases[] = {{"3", 3, 3}, {"1", 2, 1}, {"17", 2, 1}, {"x", 2, 1}};
  for (const auto& [text, usual, cutoff] : cases) {
    const EnvironmentVariable ratio("ZYNTEST_GRIDDING_REFINEMENT_RATIO", text);
    EXPECT_EQ(RefinementStrategy(run).refinementRatio, usual) << text;
    EXPECT_EQ(RefinementStrategy(run, RefinementStrategy::cutoff).refinementRatio, cutoff) << text;
  }
  const EnvironmentVariable halo("ZYNTEST_GRIDDING_HALOCELLS", "123456"), ring("ZYNTEST_GRIDDING_PARAM1", "-4"),
      share("ZYNTEST_GRIDDING_PARAM3", "inf"), join("ZYNTEST_GRIDDING_DO_SIMPLIFY", "0");
  const RefinementStrategy strategy(run);
  // Too many halo cells are cut down to 1000, whereas -4 and inf do not get into the parameters
  // below.
  EXPECT_EQ(strategy.haloCells, 1000);
  EXPECT_THAT(std::vector(strategy.params.begin(), strategy.params.begin() + 3), ElementsAre(1, 0.01, 0.01));
  EXPECT_TRUE(strategy.doSimplify);
}

TEST(RefinementStrategy, AcceptsFullAndEmptyBoxes) {
  GridModel model;
  RefinementStrategy strategy{GridRun(model.input())};
  EXPECT_TRUE(strategy.acceptsBox(0));
  // Half full is too little by default, but enough when the limit passed is 0.5 itself, so the
  // limit is inclusive. An empty box is accepted whatever its ratio lacks.
  EXPECT_FALSE(strategy.acceptsBox(0.5));
  EXPECT_TRUE(strategy.acceptsBox(0.5, 0.5));
  EXPECT_TRUE(strategy.acceptsBox(0.6));
}

// After the last regular layer only spaces that lend their box count, and with them what cannot be cut.
TEST(RefinementStrategy, CutoffLayersLookAtLocalGridsAlone) {
  LocalGridModel model;
  model.addBlock("Part", {1, 1, 1}, {0.5, 0.5, 0.5});
  model.addBlock("Local", {6, 6, 6}, {2, 2, 2}).state.localizedGrid = 1;
  // With its region of half a metre on all sides, this block takes up 1.5 to 4.5 along each axis.
  model.constrain(model.addBlock("Constrained", {2, 2, 2}, {2, 2, 2}), 8, 0.5f);
  AdaptiveSpaces spaces(model.input());
  GridSpaceAdaptive& root = spaces.makeRoot();
  EXPECT_EQ(spaces.makeLayer({&root}).gridRecords.size(), 2u);

  const RefinementStrategy cutoff(spaces.run, RefinementStrategy::cutoff);
  // Made by hand with the cutoff strategy, but filled from the same root as the regular layer
  // above, so the difference in records comes from the strategy.
  auto& layer = spaces.run.makeSpace<GridSpaceAdaptive>(spaces.args, cutoff, spaces.run.root->box);
  layer.takeMembers({&root}, 1);
  EXPECT_TRUE(layer.objectRecords.empty());
  // Stops the test here if there is no record, since the next line reads the first one.
  ASSERT_EQ(layer.gridRecords.size(), 1u);
  EXPECT_STREQ(layer.gridRecords[0]->key->getName(), "Constrained:INFLATIONBOX");
}

}  // namespace
