/*
 * Checks how the place of the next cut is found from counts of tagged cells per slab, a slab being
 * one layer of cells across an axis. The single searches get hand-made counts and return an index,
 * the last slab below the cut, or -1 if there is nothing to cut. The later tests build tagged
 * layers and go through a finder or chooseCut, which asks a list of finders and turns the proposal
 * into a plane. Settings come from FinderSettings, which also takes numbers from environment
 * variables.
 */
#include <gmock/gmock.h>

#include "gridding/CutPositionFinder.h"
#include "gridding/GeomBoxCutting.h"
#include "support/EnvironmentVariable.h"
#include "support/UniformLines.h"

namespace {

// Slabs with these numbers of refined cells; a negative one stays uncut and has no other tags.
std::vector<SlabCount> slabsOf(const std::vector<int>& counts) {
  std::vector<SlabCount> slabs;
  for (const int count : counts) {
    SlabCount& slab = slabs.emplace_back();
    if (count < 0) slab.withBit[3] = 1;
    if (count > 0) slab.refined = slab.withBit[0] = count;
  }
  return slabs;
}

std::vector<SlabCount> slabsWithTags(const std::vector<int>& masks) {
  std::vector<SlabCount> slabs;
  for (const int mask : masks) {
    SlabCount& slab = slabs.emplace_back();
    slab.refined = mask & refineAny;
    // Each slab stands for a single cell, so a bit counts 0 or 1. The mask 9 sets bits 0 and 3:
    // refined, and to stay uncut.
    for (int bit = 0; bit < 5; ++bit) slab.withBit[bit] = mask >> bit & 1;
  }
  return slabs;
}

struct Case {
  std::vector<int> slabs;
  int index, side, weight;
};

void expectCut(const SlabCut& cut, const Case& expected) {
  SCOPED_TRACE(testing::PrintToString(expected.slabs));
  EXPECT_EQ(cut.index, expected.index);
  EXPECT_EQ(cut.weight, expected.weight);
  // Without a cut the side has no meaning, so it is not compared.
  if (expected.index >= 0) {
    EXPECT_EQ(cut.side, expected.side);
  }
}

TEST(CutPositionFinder, EndsAreTheLongestEmptyRuns) {
  // In {3, 4, 0, 0, 0} the cut goes after slab 1 and its weight is the run of three empty slabs.
  // Runs of equal length, as in {0, 0, 5, 0, 0}, are decided for the upper end. Slabs that are all
  // empty give no cut, as nothing would be left to separate.
  const Case cases[] = {{{0, 0, 3, 4}, 1, 0, 2},    {{3, 4, 0, 0, 0}, 1, 1, 3}, {{0, 0, 5, 0, 0}, 2, 1, 2},
                        {{0, -1, 3, 4}, -1, 0, -1}, {{0, 0, 0}, -1, 0, -1},     {{3, 0}, 1, 0, 1},
                        {{0, 3}, -1, 0, -1},        {{0}, -1, 0, -1},           {{}, -1, 0, -1}};
  for (const Case& each : cases) expectCut(findEnd(slabsOf(each.slabs)), each);
}

TEST(CutPositionFinder, HolesAreLookedForFromTheMiddle) {
  FinderSettings settings;
  // The cut goes along the end of the hole that is nearer to the middle. In {5, 5, 5, 5, 0, 0, 5}
  // that is its lower end, after slab 3 with side 0; in {5, 0, 5, 5, 5, 5} it is the upper end,
  // after slab 1 with side 1.
  const Case cases[] = {{{5, 0, 0, 5}, 2, 1, 2},
                        {{5, 5, 5, 5, 0, 0, 5}, 3, 0, 2},
                        {{5, 0, 5, 5, 5, 5}, 1, 1, 1},
                        {{5, -1, 5, 5, 5}, -1, 0, -1},
                        {{5, 0}, 1, 0, 1},
                        {{0}, -1, 0, -1}};
  for (const Case& each : cases) expectCut(findHole(slabsOf(each.slabs), settings), each);

  const std::vector<int> narrow{5, 5, 5, 5, 0, 5, 5, 5, 5, 5};
  // One empty slab in ten is too narrow for a divisor of 2 but wide enough for 10. A division by
  // 1e-44 overflows a float and -3 turns the sign; neither may hide the hole.
  for (const auto& [divisor, index] : {std::pair{2.0f, -1}, {10.0f, 4}, {1e-44f, 4}, {-3.0f, 4}}) {
    settings.gapDivisor = divisor;
    EXPECT_EQ(findHole(slabsOf(narrow), settings).index, index) << divisor;
  }
}

TEST(CutPositionFinder, TheStrongestInflectionOrDifferenceOfAllAxesCounts) {
  const FinderSettings settings;
  const auto steep = slabsOf({9, 9, 9, 0, 0, 0}), flat = slabsOf({3, 3, 3, 0, 0, 0});
  std::int64_t strongest = -1;
  // The second differences are -9 at slab 2 and 9 at slab 3, so the change of sign between them
  // has a strength of 18. The call stores it in strongest, which the next axis has to beat: the
  // flat profile only reaches 6.
  EXPECT_EQ(findInflection(steep, settings, strongest).index, 2);
  EXPECT_EQ(strongest, 18);
  EXPECT_EQ(findInflection(flat, settings, strongest).index, -1);  // weaker than the axis before
  strongest = -1;
  EXPECT_EQ(findDifference(steep, settings, strongest).index, 2);
  EXPECT_EQ(strongest, 9);
  // The assignment hands over the variable itself, reset to -1, so this search does not compete
  // with the one before.
  EXPECT_EQ(findDifference(slabsOf({9, 0}), settings, strongest = -1).index, -1);
  for (const auto& few : {slabsOf({}), slabsOf({7}), slabsOf({7, 1})}) {
    EXPECT_EQ(findInflection(few, settings, strongest = -1).index, -1);
  }
  EXPECT_EQ(findInflection(slabsOf({1, 1, 1, 1}), settings, strongest = -1).index, -1);

  // Numbers beyond 32 bits.
  auto huge = slabsOf({1, 1, 1, 1, 1, 1});
  for (int i = 0; i < 3; ++i) huge[i].refined = std::uint64_t{1} << 40;
  EXPECT_EQ(findInflection(huge, settings, strongest = -1).index, 2);
}

TEST(CutPositionFinder, ChangesOfTagsNeverLeadIntoAPartThatStaysUncut) {
  FinderSettings settings;
  const Case cases[] = {
      {{1, 1, 2, 2}, 1, 1, 1}, {{1, 1, 1, 2}, 2, 1, 2}, {{1, 1, 9, 9}, -1, 1, -1}, {{1, 2}, 0, 1, 0}, {{1}, -1, 1, -1}};
  for (const Case& each : cases) expectCut(findMaskChange(slabsWithTags(each.slabs), settings), each);
  settings.maskChangeMargin = 1;
  EXPECT_EQ(findMaskChange(slabsWithTags({1, 2}), settings).index, -1);
  // A negative margin must not lead the search past the ends or make it report a change where all
  // masks are equal.
  settings.maskChangeMargin = -5;
  EXPECT_EQ(findMaskChange(slabsWithTags({1, 1, 1, 1}), settings).index, -1);

  const Case borders[] = {{{1, 1, 1, 9, 9, 9, 1, 1, 1, 1}, 5, 1, 5}, {{9, 1}, 0, 1, 0}, {{9}, -1, 1, -1}};
  for (const Case& each : borders) expectCut(findNoGo(slabsWithTags(each.slabs)), each);
}

TEST(CutPositionFinder, AMaskChangeHasToSaveCells) {
  TaggedCells layer({uniformLines(4), uniformLines(1), uniformLines(1)}, {{0, 4, 0, 1, 0, 1}});
  layer.addTags({0, 2, 0, 1, 0, 1}, refineX);
  const GridCutBox box(layer, ZYNDoubleBox(0, 4, 0, 1, 0, 1));
  FinderSettings settings;
  CutPosition found;
  EXPECT_TRUE(maskChangeFinder.find(box, settings, found));
  EXPECT_EQ(found.axis, 0);
  EXPECT_EQ(found.index, 1);
  const CostedCut cheapest = findCheapestMaskChange(box, 0, settings);
  EXPECT_EQ(cheapest.index, 1);
  // The two cells tagged for x become four and the other two stay, which makes 6 instead of 8 for
  // the uncut box. With a ratio of 1 both ways give 4 cells, so the same cut is refused below.
  EXPECT_EQ(cheapest.cells, 6);
  settings.refinementRatio = 1;
  EXPECT_FALSE(maskChangeFinder.find(box, settings, found));
  EXPECT_EQ(found.axis, -1);
}

TEST(CutPositionFinder, TakesTheDevelopersNumbers) {
  // These have to exist before FinderSettings is constructed, as its constructor picks the numbers
  // up. Text after the number is ignored.
  const EnvironmentVariable gap("ZYNTEST_GRIDDING_MINGAP", "2.5 slabs"), strength("ZYNTEST_GRIDDING_MINLAPL", "-7");
  EXPECT_EQ(FinderSettings().gapDivisor, 2.5f);
  EXPECT_EQ(FinderSettings().leastStrength, -7);
}

TEST(GeomBoxCutting, TheFirstProposalCountsEvenWhenItIsRefused) {
  TaggedCells layer({uniformLines(10), uniformLines(2), uniformLines(1)}, {{0, 10, 0, 2, 0, 1}});
  layer.addTags({0, 2, 0, 2, 0, 1}, refineX);
  layer.addTags({7, 9, 0, 2, 0, 1}, refineX);
  const FinderSettings settings;
  const GridCutBox box(layer, ZYNDoubleBox(0, 10, 0, 2, 0, 1));
  // Along x slabs 2 to 6 form a wide hole, but the single empty slab 9 at the end is what gets
  // proposed, hence the cut after slab 8.
  const ChosenCut chosen = chooseCut(box, allFinders, settings);
  ASSERT_TRUE(chosen.plane);
  EXPECT_EQ(chosen.finder, &endFinder);
  EXPECT_EQ(chosen.position.index, 8);
  EXPECT_FALSE(chooseCut(box, {}, settings).finder);

  // Of two slabs the upper one is proposed, which would cut along the box's own face.
  TaggedCells lower({uniformLines(3), uniformLines(2), uniformLines(1)}, {{0, 3, 0, 2, 0, 1}});
  // The counts along y are {3, 0}, for which findEnd gives index 1, already the last slab.
  lower.addTags({0, 3, 0, 1, 0, 1}, refineX);
  EXPECT_FALSE(chooseCut(GridCutBox(lower, ZYNDoubleBox(0, 3, 0, 2, 0, 1)), allFinders, settings).plane);
}

}  // namespace
