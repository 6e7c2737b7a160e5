/*
 * Checks how boxes become ranges of grid lines and how tags on those ranges are counted slab by
 * slab. Tags count only inside the member boxes: the regions that hold them are asked for first,
 * and the signature of each then gives the counts along the three axes.
 */
#include <gmock/gmock.h>

#include "grid/TaggedCells.h"
#include "support/UniformLines.h"

namespace {

using testing::ElementsAre;

ZYNDoubleBox cubeAt(double lo, double hi) { return {lo, hi, lo, hi, lo, hi}; }

std::vector<std::uint64_t> refinedAlongX(const TaggedCells& cells, const ZYNIntBox& box) {
  std::vector<std::uint64_t> refined;
  for (const auto& region : cells.taggedRegionsIn(box)) {
    const GridSignatures slabs = cells.signatureOfSubBox(region);
    for (const SlabCount& slab : slabs[0]) refined.push_back(slab.refined);
  }
  return refined;
}

TEST(TaggedCells, ABoundOnALineIsThatLine) {
  const TaggedCells cells({uniformLines(10), uniformLines(10), {0}}, {});
  const struct {
    double lo, hi;
    int first, last;
  } cases[] = {{2, 5, 2, 5},    {2.5, 5.5, 2, 6}, {1.9999999, 5.0000001, 2, 5},
               {-3, 40, 0, 10}, {4, 4, 4, 4},     {10, 12, 10, 10}};
  for (const auto& [lo, hi, first, last] : cases) {
    // Bounds between lines go outward, those a tiny distance from a line go onto it, and those
    // outside stop at the first or last line, so 10 to 12 becomes an empty range.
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
  // Regions shrink to their tagged cells, so the second member ends at 4 and gives two slabs. Cell
  // (2, 2, 2) lies in two members and counts in both. The last two zeros are cells tagged only
  // with keepUncut.
  EXPECT_THAT(refinedAlongX(cells, all), ElementsAre(1, 1, 1, 2, 2, 0, 0));
  EXPECT_THAT(refinedAlongX(cells, {3, 7, 0, 10, 0, 10}), ElementsAre(2));

  const GridSignatures slabs = cells.signatureOfSubBox(cells.taggedRegionsIn(all)[1]);
  ASSERT_EQ(slabs[1].size(), 2u);
  EXPECT_EQ(slabs[1][0].refined, 2u);
  EXPECT_EQ(slabs[1][0].mask(), refineX | refineZ);
}

// A tag for each of the 8e18 cells, or anything else that grows with the grid, would not fit into any memory.
TEST(TaggedCells, SmallMembersOfAHugeGridTakeLittleMemory) {
  const int size = 2'000'000;
  const std::vector<double> fine = uniformLines(size);
  TaggedCells cells({fine, fine, fine}, {cubeAt(0, 20), cubeAt(size - 20, size)});
  cells.addTags({0, size, 0, size, 0, size}, refineX);
  const auto regions = cells.taggedRegionsIn({0, size, 0, size, 0, size});
  ASSERT_EQ(regions.size(), 2u);
  // Each slab of the member has 20 by 20 cells.
  EXPECT_EQ(cells.signatureOfSubBox(regions[1])[2][19].refined, 400u);
}

}  // namespace
