#include <gmock/gmock.h>

#include <algorithm>
#include <random>

#include "base/NearlyEqual.h"
#include "support/GridLineSupport.h"

namespace {

using testing::ElementsAre;

PRJGridList listWith(float end, std::vector<float> keyPoints, std::vector<float> gridPoints = {}) {
  PRJGridList list(0, end, 1e-6f, 1);
  for (const float position : keyPoints) list.insertKeyPointDefault(nullptr, position);
  for (const float position : gridPoints) list.insertGridPointDefault(position);
  return list;
}

TEST(GridSpacing, SmoothingSpreadsGridPointsBetweenKeyPoints) {
  PRJGridList list = listWith(10, {4}, {1, 5, 9});
  list.smoothAll();
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 2, 4, 6, 8, 10));

  list = listWith(10, {}, {1, 2, 6});
  list.smoothRange(-1, -1);
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 2.5f, 5, 7.5f, 10));
}

TEST(GridSpacing, ARunWithoutAKeyPointAtItsEndStays) {
  PRJGridList list(0, 10, 1e-6f, 1);
  list.insertGridPointDefault(2);
  list.insertPointAt(3, PRJBasePoint::create(11));
  list.insertPointAt(4, PRJBasePoint::create(15));
  list.smoothAll();
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 5, 10, 11, 15));
}

TEST(GridSpacing, RefinesUntilNoCellIsTooLarge) {
  PRJGridList list = listWith(1, {});
  EXPECT_FALSE(list.refineToMaxSize(0, 1, 0.3f, 0.4f));
  EXPECT_FALSE(list.refineToMaxSize(0, 1, -2, -9));  // of a senseless record
  EXPECT_EQ(list.getNumPoints(), 2);
  EXPECT_TRUE(list.refineToMaxSize(0, 1, 0.3f, 0.01f));
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));

  list = listWith(3, {1, 1.5f});
  EXPECT_TRUE(list.refineToMaxSize(1, 3, 0.4f, 0.01f));
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 1, 1.25f, 1.5f, 1.875f, 2.25f, 2.625f, 3));
}

TEST(GridSpacing, DividesIntoCellsButNotBelowTheGap) {
  PRJGridList list = listWith(1, {});
  EXPECT_FALSE(list.distributeCells(0, 1, 0, 0.001f));
  EXPECT_TRUE(list.distributeCells(0, 1, 4, 0.001f));
  EXPECT_TRUE(list.distributeCells(0, 1, 1, 0.001f));
  EXPECT_THAT(positionsOf(list), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
  EXPECT_TRUE(list.distributeCells(0, 1, 2'000'000'000, 0.1f));
  EXPECT_GT(list.getSmallestCellSize().size, 0.1f);
}

// The two operations step by step: the whole interval is spaced and searched anew after each line.
struct StepByStep {
  PRJGridList& list;
  float low, high, tolerance;
  PRJGridList interval{low, high, list.getTolerance(), list.getDirection()};
  bool merged = interval.mergePoints(list);
  int from = list.findCellIndex(low), intervalFrom = interval.findCellIndex(low);

  int widest() const {
    int found = 0;
    const auto width = [&](int i) { return interval.getPosition(i + 1) - interval.getPosition(i); };
    for (int i = 1; i + 1 < interval.getNumPoints(); ++i) {
      if (width(i) > width(found)) found = i;
    }
    return found;
  }
  void add(float position) {
    interval.insertGridPoint(position, tolerance);
    interval.smoothRange(intervalFrom, interval.findCellIndex(high));
    list.insertGridPoint(position, tolerance);
    list.smoothRange(from, list.findCellIndex(high));
  }

  void refine(float maximumSize) {
    for (int count = 0; count != interval.getNumPoints();) {
      count = interval.getNumPoints();
      const float lower = interval.getPosition(widest()), upper = interval.getPosition(widest() + 1);
      if (upper - lower <= maximumSize) {
        if (!added) list.smoothRange(from, list.findCellIndex(high));
        return;
      }
      if (nearlyEqual(maximumSize, upper - lower)) return;
      add(2.0 * maximumSize > upper - lower ? (lower + upper) * 0.5f : lower + maximumSize);
      added = true;
    }
  }
  void distribute(int cells) {
    int missing = cells - (interval.getNumPoints() - 1);
    if (missing <= 0) list.smoothRange(from, list.findCellIndex(high));
    for (; missing > 0; --missing) {
      const float lower = interval.getPosition(widest()), upper = interval.getPosition(widest() + 1);
      if (upper - lower > 2.0 * tolerance) add((lower + upper) * 0.5f);
    }
  }
  bool added = false;
};

TEST(GridSpacing, GivesTheSameLinesAsStepByStep) {
  std::mt19937 random(7);
  const auto uniform = [&](float low, float high) { return low + (high - low) * (random() / 4294967296.0f); };
  for (int run = 0; run < 400; ++run) {
    PRJGridList list(0, 1, 1e-4f, 1);
    for (int i = random() % 12; i > 0; --i) list.insertKeyPointDefault(nullptr, uniform(0, 1));
    for (int i = random() % 12; i > 0; --i) list.insertGridPointDefault(uniform(0, 1));
    float low = uniform(0, 0.6f), high = uniform(low + 0.01f, 1);
    if (run % 3 == 0) low = list.getCellStart(low), high = list.getCellStart(high);
    if (!(high > low) || nearlyEqual(low, high)) continue;

    PRJGridList expected = list;
    const float tolerance = uniform(0, 0.02f);
    StepByStep steps{expected, low, high, tolerance};
    if (run % 2) {
      const float size = uniform(tolerance * 1.01f, 0.2f);
      steps.refine(size);
      ASSERT_TRUE(list.refineToMaxSize(low, high, size, tolerance));
    } else {
      const int cells = 1 + random() % 100;
      steps.distribute(cells);
      ASSERT_TRUE(list.distributeCells(low, high, cells, tolerance));
    }
    ASSERT_EQ(positionsOf(list), positionsOf(expected)) << "run " << run;
  }
}

TEST(GridSpacing, ManyLinesAreSummedUpAsLongAsTheyStayBelowTheEnd) {
  for (const float low : {0.0f, -0.75f, 0.9f}) {
    for (const int cells : {1000, 4000, 10208, 30000}) {
      PRJGridList list(low, 1, 1e-9f, 1);
      ASSERT_TRUE(list.distributeCells(low, 1, cells, 0));
      std::vector<float> summed{low};
      while (std::ssize(summed) < cells) summed.push_back(summed.back() + (1 - low) / static_cast<float>(cells));
      const bool fits = summed.back() < 1;
      summed.push_back(1);
      const std::vector<float> lines = positionsOf(list);
      ASSERT_EQ(lines.size(), summed.size());
      if (fits) {
        EXPECT_EQ(lines, summed) << low << ' ' << cells;
      } else {
        EXPECT_TRUE(std::ranges::is_sorted(lines)) << low << ' ' << cells;
        EXPECT_NEAR(list.getLargestCellSize().size, (1 - low) / cells, 1e-7) << low << ' ' << cells;
      }
    }
  }
}

TEST(GridPatch, PowerLinesCrowdTowardsTheirEndAndStay) {
  const auto apply = [](PatchDistribution distribution, int count) {
    PRJGridList list = listWith(1, {});
    AppliedPatch applied;
    list.applyPatchDistribution({0.25f, 0.75f, PatchStepType::additionalSteps, count, 0, distribution, 2}, applied);
    const auto before = positionsOf(list);
    list.smoothAll();
    EXPECT_EQ(positionsOf(list), before);
    EXPECT_EQ(applied.count, count);
    EXPECT_EQ(applied.start, 0.25f);
    EXPECT_EQ(applied.end, 0.75f);
    EXPECT_EQ(std::ssize(applied.positions), count);
    return before;
  };
  EXPECT_THAT(apply(PatchDistribution::increasingPower, 3),
              ElementsAre(0, 0.25f, 0.28125f, 0.375f, 0.53125f, 0.75f, 1));
  EXPECT_THAT(apply(PatchDistribution::decreasingPower, 3),
              ElementsAre(0, 0.25f, 0.46875f, 0.625f, 0.71875f, 0.75f, 1));
  EXPECT_THAT(apply(PatchDistribution::symmetricalPower, 2), ElementsAre(0, 0.25f, 0.3125f, 0.5f, 0.6875f, 0.75f, 1));
}

TEST(GridPatch, UniformLinesAreSpreadEvenly) {
  const struct {
    PatchStepType type;
    int count;
    float size;
    std::vector<float> lines;
  } cases[] = {
      {PatchStepType::additionalSteps, 1, 0, {0, 0.25f, 0.375f, 0.5f, 0.75f, 1}},
      {PatchStepType::minimumNumber, 2, 0, {0, 0.25f, 0.5f, 0.75f, 1}},
      {PatchStepType::minimumNumber, 4, 0, {0, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 1}},
      {PatchStepType::maximumSize, 0, 0.125f, {0, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 1}},
      {PatchStepType::maximumSize, 0, -1, {0, 0.5f, 1}},
  };
  for (const auto& [type, count, size, lines] : cases) {
    PRJGridList list = listWith(1, {0.5f});
    AppliedPatch applied;
    list.applyPatchDistribution({0.25f, 0.75f, type, count, size}, applied);
    EXPECT_EQ(positionsOf(list), lines);
  }
}

TEST(GridPatch, HasItsCellsWithinAnother) {
  for (const PatchDistribution distribution : {PatchDistribution::uniform, PatchDistribution::increasingPower}) {
    PRJGridList list = listWith(10, {});
    AppliedPatch applied;
    list.applyPatchDistribution({0, 10, PatchStepType::minimumNumber, 10}, applied);
    list.applyPatchDistribution({2, 3, PatchStepType::minimumNumber, 10, 0, distribution}, applied);
    list.smoothAll();
    const auto [first, last] = list.getCellRange(2, 3);
    EXPECT_EQ(last - first + 1, 10);
    EXPECT_EQ(list.getNumPoints(), 20);
  }
}

TEST(GridPatch, ComesToAnEndHoweverManyCellsAreAskedFor) {
  using enum PatchDistribution;
  for (const PatchDistribution distribution : {uniform, increasingPower, decreasingPower, symmetricalPower}) {
    PRJGridList list(0, 1, 0.01f, 1);
    AppliedPatch applied;
    list.applyPatchDistribution({0, 1, PatchStepType::minimumNumber, 2'000'000'000, 0, distribution, 2}, applied);
    EXPECT_GT(list.getNumPoints(), 50);
    EXPECT_GE(list.getSmallestCellSize().size, 0.00999f);
  }
}

TEST(GridPatch, OutsideTheListChangesNothing) {
  PRJGridList list = listWith(1, {});
  AppliedPatch applied{.positions = {7}};
  for (const PatchRule& rule : {PatchRule{0.5f, 1.1f, {}, 4}, PatchRule{-0.1f, 0.5f, {}, 4}}) {
    EXPECT_FALSE(list.canApplyPatch(rule));
    list.applyPatchDistribution(rule, applied);
  }
  EXPECT_THAT(applied.positions, ElementsAre(7));
  const PatchRule sizedPower{0, 1, PatchStepType::maximumSize, 0, 0.1f, PatchDistribution::increasingPower};
  list.applyPatchDistribution(sizedPower, applied);
  EXPECT_TRUE(applied.positions.empty());
  EXPECT_EQ(list.getNumPoints(), 2);
}

}  // namespace
