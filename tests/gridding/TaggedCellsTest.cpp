/*
 * Exercises how TaggedCells turns coordinates into cell ranges and counts tagged cells slab by
 * slab. Cells are tagged with addTags, taggedRegionsIn cuts out what lies inside both the members
 * and a box, and signatureOf adds up the regions along each axis. Small cases state their counts
 * outright, while a random one compares them with a plain array that holds the tags of single
 * cells. Ranges are half open: a box ends before its upper index.
 */
#include <gmock/gmock.h>

#include <random>

#include "gridding/TaggedCells.h"
#include "support/UniformLines.h"

namespace {

using testing::ElementsAre;

ZYNDoubleBox cubeAt(double lo, double hi) { return {lo, hi, lo, hi, lo, hi}; }

// Takes each region by itself, so a cell in two overlapping members counts once for each of them.
// The counts of all regions follow one another in one list.
std::vector<std::uint64_t> refinedAlongX(const TaggedCells& cells, const ZYNIntBox& box) {
  std::vector<std::uint64_t> refined;
  for (const auto& region : cells.taggedRegionsIn(box)) {
    const GridSignatures slabs = cells.signatureOf(region.cells, {{region}});
    for (const SlabCount& slab : slabs[0]) refined.push_back(slab.refined);
  }
  return refined;
}

TEST(TaggedCells, ABoundOnALineIsThatLine) {
  const TaggedCells cells({uniformLines(10), uniformLines(10), {0}}, {});
  // Bounds between lines widen to the lines around them, as 2.5 to 5.5 becomes 2 to 6, but one
  // that misses a line by 1e-7 snaps to it. What lies outside is cut to the grid, which can leave
  // an empty range such as 10 to 10.
  const struct {
    double lo, hi;
    int first, last;
  } cases[] = {{2, 5, 2, 5},    {2.5, 5.5, 2, 6}, {1.9999999, 5.0000001, 2, 5},
               {-3, 40, 0, 10}, {4, 4, 4, 4},     {10, 12, 10, 10}};
  for (const auto& [lo, hi, first, last] : cases) {
    const ZYNIntBox range = cells.cellsOf({lo, hi, 0, 10, 0, 1});
    EXPECT_THAT(range.lo, ElementsAre(first, 0, 0)) << lo;
    EXPECT_THAT(range.hi, ElementsAre(last, 10, 0)) << hi;
  }
  EXPECT_EQ(cells.lineAt(0, 7), 7);
  EXPECT_EQ(cells.lineAt(0, 7.5), -1);
}

TEST(TaggedCells, CountsTagsInsideMembersOnly) {
  TaggedCells cells({uniformLines(10), uniformLines(10), uniformLines(10)}, {cubeAt(0, 3), cubeAt(2, 5), cubeAt(7, 9)});
  const ZYNIntBox all(0, 10, 0, 10, 0, 10);
  EXPECT_THAT(refinedAlongX(cells, all), ElementsAre());
  cells.addTags({-1, 4, 2, 4, 2, 3}, refineX | refineZ);
  cells.addTags({6, 10, 7, 8, 7, 8}, keepUncut);
  // The first tags reach x 0 to 4, y 2 to 4 and z 2 to 3. The first member holds one of these
  // cells in each of x 0, 1 and 2; the second holds y 2 and 3, so two in each of x 2 and 3. In the
  // third, keepUncut makes a region but refines nothing.
  EXPECT_THAT(refinedAlongX(cells, all), ElementsAre(1, 1, 1, 2, 2, 0, 0));
  EXPECT_THAT(refinedAlongX(cells, {3, 7, 0, 10, 0, 10}), ElementsAre(2));

  const TaggedCells::Region second = cells.taggedRegionsIn(all)[1];
  const GridSignatures slabs = cells.signatureOf(second.cells, {{second}});
  ASSERT_EQ(slabs[1].size(), 2u);
  EXPECT_EQ(slabs[1][0].refined, 2u);
  EXPECT_EQ(slabs[1][0].mask(), refineX | refineZ);
}

// A tag for each of the 8e18 cells would not fit into any memory.
TEST(TaggedCells, AHugeGridTakesLittleMemory) {
  const int size = 2'000'000;
  const std::vector<double> fine = uniformLines(size);
  TaggedCells cells({fine, fine, fine}, {cubeAt(0, size)});
  cells.addTags({0, size - 1, 0, size, 0, size}, refineX);
  cells.addTags({5, 7, 5, 8, 0, size}, refineY);
  const ZYNIntBox all(0, size, 0, size, 0, size);
  const GridSignatures slabs = cells.signatureOf(all, cells.taggedRegionsIn(all));
  const std::uint64_t plane = std::uint64_t{size} * size;
  EXPECT_EQ(slabs[0][0].refined, plane);
  EXPECT_EQ(slabs[0][size - 1].refined, 0u);
  // The first tag leaves out one x, thus one row of `size` cells. The 2 by 3 cells of the second
  // tag lie inside the first and add nothing.
  EXPECT_EQ(slabs[2][9].refined, plane - size);
  EXPECT_EQ(slabs[2][9].withBit[1], 6u);
}

// In each part of the box the slabs hold what single cells say.
TEST(TaggedCells, CountsEachCellOnceHoweverItsTagsOverlap) {
  int edge = 0;
  std::mt19937 random(1);
  const auto draw = [&](int below) { return static_cast<int>(random() % below); };
  const auto drawBox = [&] {
    ZYNIntBox box(0, 0, 0, 0, 0, 0);
    // hi may pass the edge, at 12 cells up to 11 + 1 + 5 = 17, so tags beyond the grid are tried
    // too.
    for (int axis = 0; axis < 3; ++axis) box.hi[axis] = (box.lo[axis] = draw(edge)) + 1 + draw(edge / 2);
    return box;
  };
  for (int round = 0; round < 30; ++round) {
    edge = round % 3 == 0 ? 24 : 12;
    TaggedCells cells({uniformLines(edge), uniformLines(edge), uniformLines(edge)}, {cubeAt(0, edge)});
    std::vector<std::uint8_t> tags(edge * edge * edge);
    const auto tagsAt = [&](int x, int y, int z) -> std::uint8_t& { return tags[(x * edge + y) * edge + z]; };
    const auto forEach = [&](const ZYNIntBox& box, const auto& visit) {
      for (int x = box.lo[0]; x < std::min(box.hi[0], edge); ++x) {
        for (int y = box.lo[1]; y < std::min(box.hi[1], edge); ++y) {
          for (int z = box.lo[2]; z < std::min(box.hi[2], edge); ++z) visit(x, y, z);
        }
      }
    };
    for (int i = 0; i < 15; ++i) {
      const ZYNIntBox box = drawBox();
      const std::uint8_t added = 1 << draw(5);
      cells.addTags(box, added);
      forEach(box, [&](int x, int y, int z) { tagsAt(x, y, z) |= added; });
    }
    ZYNIntBox part = drawBox();
    ZYNIntBox(0, edge, 0, edge, 0, edge).clipInto(part);
    GridSignatures expected;
    for (int axis = 0; axis < 3; ++axis) expected[axis].resize(part.getExtents()[axis]);
    forEach(part, [&](int x, int y, int z) {
      for (int axis = 0; axis < 3; ++axis) {
        expected[axis][std::array{x, y, z}[axis] - part.lo[axis]] += SlabCount(tagsAt(x, y, z), 1);
      }
    });
    EXPECT_EQ(cells.signatureOf(part, cells.taggedRegionsIn(part)), expected);
  }
}

}  // namespace
