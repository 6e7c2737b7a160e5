#include <gmock/gmock.h>

#include <cmath>

#include "grid/BoxCover.h"
#include "grid/BoxIndex.h"
#include "grid/BoxOverlap.h"

namespace {

using testing::ElementsAre;
using enum BoxRelation;

const ZYNDoubleBox cube(0, 2, 0, 2, 0, 2);

TEST(BoxOverlap, TellsHowTwoBoxesLie) {
  const struct {
    ZYNDoubleBox other;
    BoxRelation relation, reverse;
    IntervalRelation alongX;
  } cases[] = {
      {cube, same, same, IntervalRelation::same},
      {{0, 2.0000002, 0, 2, 0, 2}, same, same, IntervalRelation::same},
      {{0, 1, 0, 2, 0, 2}, contains, inside, IntervalRelation::contains},
      {{1, 3, 0, 2, 0, 2}, partial, partial, IntervalRelation::overHigh},
      {{-1, 1, 0, 2, 0, 2}, partial, partial, IntervalRelation::overLow},
      {{-1, 3, 0.5, 1, 0, 2}, partial, partial, IntervalRelation::inside},
      {{2, 3, 0, 2, 0, 2}, touching, touching, IntervalRelation::touchesHigh},
      {{-1, 0, 1, 3, 0, 2}, touching, touching, IntervalRelation::touchesLow},
      {{2, 3, 2, 3, 0, 2}, apart, apart, IntervalRelation::touchesHigh},  // along an edge
      {{3, 4, 0, 2, 0, 2}, apart, apart, IntervalRelation::apartHigh},
      {{-2, -1, 0, 2, 0, 2}, apart, apart, IntervalRelation::apartLow},
  };
  for (const auto& [other, relation, reverse, alongX] : cases) {
    const BoxOverlap overlap = classifyBoxOverlap(cube, other, GridRules());
    EXPECT_EQ(overlap.relation, relation) << other;
    EXPECT_EQ(overlap.along[0], alongX) << other;
    EXPECT_EQ(classifyBoxOverlap(other, cube, GridRules()).relation, reverse) << other;
  }
  EXPECT_TRUE(classifyBoxOverlap(cube, cube, GridRules()).contains());
  const BoxOverlap beside = classifyBoxOverlap(cube, {2, 3, 0, 2, 0, 2}, GridRules());
  EXPECT_TRUE(beside.touches(0, Side::high));
  EXPECT_FALSE(beside.touches(0, Side::low) || beside.touches(1, Side::high));
  EXPECT_TRUE(shareFacePlane(cube, {1, 2, 5, 6, 5, 6}));
  EXPECT_FALSE(shareFacePlane(cube, {2, 3, 2, 3, 2, 3}));
}

TEST(BoxCover, KeepsWhatNoRegionTakes) {
  BoxCover cover(cube);
  EXPECT_FALSE(cover.take({2, 3, 0, 2, 0, 2}));  // it only touches
  EXPECT_TRUE(cover.take({0.5, 1, 0.5, 1, 0.5, 1}));
  double volume = 0;
  for (const ZYNDoubleBox& box : cover.left) volume += box.volume();
  EXPECT_DOUBLE_EQ(volume, 8 - 0.125);
  EXPECT_FALSE(cover.take({0.5, 1, 0.5, 1, 0.5, 1}));
  EXPECT_TRUE(cover.take({-1, 3, -1, 3, -1, 1}));
  EXPECT_TRUE(cover.take({-1, 3, -1, 3, 1, 3}));
  EXPECT_TRUE(cover.left.empty());
}

// As local grids in each other. Two towers of them come level by level.
TEST(BoxCover, WhatLiesInALaterRegionLeavesNoPieces) {
  BoxCover cover({0, 10, 0, 10, 0, 10});
  constexpr int depth = 50;
  for (int level = 1; level <= depth; ++level) {
    const double half = 2.0 * level / depth;
    for (const double middle : {2.5, 7.5}) {
      EXPECT_TRUE(cover.take({middle - half, middle + half, 5 - half, 5 + half, 5 - half, 5 + half}));
    }
    double volume = 0;
    for (const ZYNDoubleBox& box : cover.left) volume += box.volume();
    EXPECT_NEAR(volume, 1000 - 2 * std::pow(2 * half, 3), 1e-9);
    EXPECT_LE(cover.left.size(), 40u);
  }
}

TEST(BoxCover, IsCutThroughAFace) {
  BoxCover cover({0, 2, 0, 2, 0, 2});
  EXPECT_FALSE(cover.cutThroughFace({0, 1, 0, 2, 0, 1}, 3, Side::high));
  EXPECT_TRUE(cover.cutThroughFace({0, 1, 0, 2, 2, 3}, 3, Side::high));
  std::vector<ZYNDoubleBox> taken;
  cover.collectMarkedPieces(taken);
  ASSERT_EQ(taken.size(), 1u);
  ASSERT_EQ(cover.left.size(), 1u);
  EXPECT_TRUE(taken[0].equals(ZYNDoubleBox(0, 1, 0, 2, 0, 2))) << taken[0];
  EXPECT_TRUE(cover.left[0].equals(ZYNDoubleBox(1, 2, 0, 2, 0, 2))) << cover.left[0];
  EXPECT_FALSE(cover.left[0].planar);
}

TEST(BoxCover, AFaceIsTakenByWhatLiesOnIt) {
  BoxCover face(cube.crossSection(3, 1));
  EXPECT_FALSE(face.take({2.5, 3, 0, 2, 0, 2}));
  EXPECT_FALSE(face.take({2, 3, 2, 3, 0, 2}));  // along an edge
  EXPECT_TRUE(face.take({2, 3, 0, 1, 0, 2}));
  ASSERT_EQ(face.left.size(), 1u);
  EXPECT_TRUE(face.left[0].planar && face.left[0].equals(ZYNDoubleBox(2, 2, 1, 2, 0, 2, true, 1)));
  EXPECT_TRUE(face.take({0, 3, 0, 2, 0, 2}));
  EXPECT_TRUE(face.left.empty());
}

TEST(BoxIndex, FindsBoxesThatMeet) {
  std::vector<ZYNDoubleBox> boxes;
  for (int i = 0; i < 100; ++i) boxes.emplace_back(i, i + 1, 0, 1, 0, 1);
  BoxIndex index(boxes);
  EXPECT_THAT(index.findMeeting({10, 11, 0, 1, 0, 1}), ElementsAre(9, 10, 11));
  EXPECT_THAT(index.findMeeting({50.5, 50.6, 1 + 1e-12, 2, 0, 1}), ElementsAre(50));
  EXPECT_THAT(index.findMeeting({50.5, 50.6, 1.1, 2, 0, 1}), ElementsAre());
  index.add({10, 11, 0.5, 0.5, 0, 1, true, 2});
  EXPECT_THAT(index.findMeeting({10.5, 10.6, 0, 1, 0, 1}), ElementsAre(10, 100));
}

}  // namespace
