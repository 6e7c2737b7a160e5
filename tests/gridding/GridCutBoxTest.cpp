/*
 * Checks boxes that lie on the cells of a tagged layer and keep counts of the tagged cells for
 * each slab. A cut divides the cells between the box and the returned piece, and the counts of
 * both have to equal a new count of the same cells. The main helper therefore builds a second box
 * from the layer and the same bounds and compares the two. Other tests take a cut back, refuse
 * one, or join boxes by their tag masks, after which the counts have to be made anew.
 */
#include <gmock/gmock.h>

#include <random>

#include "gridding/GridCutBox.h"
#include "support/UniformLines.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

void expectFreshCount(const GridCutBox& box) {
  const GridCutBox fresh(box.getLayer(), box);
  EXPECT_EQ(box.getFillRatio(), fresh.getFillRatio());
  EXPECT_EQ(box.getTaggedCount(), fresh.getTaggedCount());
  EXPECT_EQ(box.getMark(), fresh.getMark());
  for (int axis = 0; axis < 3; ++axis) {
    // A covered box may have given up its slab counts, so there is nothing to compare.
    if (box.hasMark(CutBox::covered) && box.getSlabs(axis).empty()) continue;
    EXPECT_THAT(box.getSlabs(axis), testing::ElementsAreArray(fresh.getSlabs(axis)));
    EXPECT_EQ(box.getSlabs(axis).size(), std::size_t(box.getCells().getExtents()[axis]));
  }
}

TEST(GridCutBox, CountsStayThoseOfAFreshCount) {
  // The seed is fixed and the standard lays down the sequence of this generator. Taking the
  // remainder instead of a library distribution keeps the drawn numbers the same on every
  // platform.
  std::mt19937 random(3);
  const auto draw = [&](unsigned below) { return static_cast<int>(random() % below); };
  TaggedCells layer({uniformLines(30), uniformLines(20), uniformLines(12)},
                    {{0, 12, 0, 20, 0, 12}, {10, 30, 5, 20, 0, 9}});
  for (int i = 0; i < 40; ++i) {
    const int x = draw(28), y = draw(18), z = draw(10);
    // Ranges can reach one cell past the layer, for instance x = 27 with a length of 4 up to 31 of
    // 30, so addTags has to cope with that.
    layer.addTags({x, x + 1 + draw(4), y, y + 1 + draw(4), z, z + 2}, 1 << draw(5));
  }
  std::vector<std::unique_ptr<GridCutBox>> boxes;
  boxes.push_back(std::make_unique<GridCutBox>(layer, ZYNDoubleBox(0, 30, 0, 20, 0, 12)));
  for (int i = 0; i < 200; ++i) {
    // The reference stays good when pieces are added below, because the vector moves only the
    // pointers and not the boxes.
    GridCutBox& box = *boxes[draw(boxes.size())];
    const int axis = draw(3);
    auto piece = box.cut({axis, draw(box.getCells().getExtents()[axis])});
    // The last slab can be drawn too; nothing lies above it, so there is no cut.
    if (!piece) continue;
    expectFreshCount(box);
    expectFreshCount(*piece);
    boxes.push_back(std::move(piece));
  }
  // Makes sure that enough of the 200 attempts were real cuts.
  EXPECT_GT(boxes.size(), 100u);
}

TEST(GridCutBox, ACutThatIsTakenBackLeavesTheWhole) {
  TaggedCells layer({uniformLines(6), uniformLines(4), uniformLines(4)}, {{0, 4, 0, 4, 0, 4}, {4, 6, 0, 4, 0, 4}});
  layer.addTags({1, 2, 0, 4, 0, 4}, refineX);
  layer.addTags({5, 6, 1, 3, 0, 1}, refineY);
  for (const CutPosition& where : {CutPosition{0, 1}, {0, 3}, {1, 2}, {2, 0}}) {
    const GridCutBox whole(layer, ZYNDoubleBox(0, 6, 0, 4, 0, 4));
    GridCutBox box(layer, whole);
    const auto upper = box.cutUnlinked(where);
    // Narrows both masks to their own halves first, so that takeBack has to combine them again.
    // The mask is checked before computeSignatures, which counts the slabs anew.
    box.updateTagMask();
    upper->updateTagMask();
    box.takeBack(*upper);
    EXPECT_TRUE(box.equals(whole));
    EXPECT_EQ(box.getTagMask(), refineX | refineY);
    box.computeSignatures();
    expectFreshCount(box);
    EXPECT_EQ(box.getTagMask(), whole.getTagMask());  // by which the next cut is chosen
  }
}

TEST(GridCutBox, ARefusedCutChangesNothing) {
  TaggedCells layer({uniformLines(4), uniformLines(4), uniformLines(4)}, {{0, 4, 0, 4, 0, 4}});
  layer.addTags({0, 2, 0, 4, 0, 4}, refineX);
  GridCutBox box(layer, ZYNDoubleBox(0, 4, 0, 4, 0, 4));
  const auto piece = box.cut({0, 1});
  // The box now ends after slab 1 in x, so index 1 is already its own face. The largest int would
  // overflow if one were added to it before the check, and the last two have an axis out of range.
  for (const CutPosition& outside : {CutPosition{0, 1}, {0, 2}, {0, -1}, {1, 3}, {1, 2147483647}, {-1, 0}, {3, 0}}) {
    EXPECT_EQ(box.cut(outside), nullptr);
  }
  // The lines lie at whole numbers, so 1.5 would go through the middle of cells.
  EXPECT_EQ(box.cutByPlane({1, 1.5}, CutBox::joinable), nullptr);
  expectFreshCount(box);
  EXPECT_THAT(box.getNeighbours(), ElementsAre(piece.get()));
  EXPECT_EQ(box.getFillRatio(), 1);
  // All tags are in the lower half, so the piece has nothing left to refine and counts as covered.
  EXPECT_TRUE(piece->hasMark(CutBox::covered));
}

TEST(GridCutBox, KeepsTheMaskOfItsCells) {
  TaggedCells layer({uniformLines(4), uniformLines(1), uniformLines(1)}, {{0, 4, 0, 1, 0, 1}});
  layer.addTags({0, 1, 0, 1, 0, 1}, refineX | keepUncut);
  layer.addTags({1, 2, 0, 1, 0, 1}, refineX);
  layer.addTags({2, 3, 0, 1, 0, 1}, refineY);
  GridCutBox first(layer, ZYNDoubleBox(0, 4, 0, 1, 0, 1));
  // The declarators are evaluated from left to right, each cutting the topmost slab off what is
  // left of first. In the end each box holds one cell.
  const auto last = first.cut({0, 2}), third = first.cut({0, 1}), second = first.cut({0, 0});
  for (GridCutBox* box : {&first, second.get(), third.get(), last.get()}) {
    // Until it is narrowed to the box's own cells, the mask stands for all directions. Narrowing
    // also drops the slab counts.
    EXPECT_EQ(box->getTagMask(), refineAny);
    box->updateTagMask();
    EXPECT_THAT(box->getSlabs(0), IsEmpty());
  }
  EXPECT_EQ(last->getTagMask(), 0);
  EXPECT_FALSE(second->joinAtSharedFace(*third, true));
  EXPECT_TRUE(first.joinAtSharedFace(*second, false));
  EXPECT_EQ(first.getCells().hi[0], 2);
  // Both ask for x, and the joined mask keeps the wish of the first cell to stay uncut.
  EXPECT_EQ(first.getTagMask(), refineX | keepUncut);
  // The first box now covers these cells too, so the second has to leave the neighbour lists
  // before the next cut.
  second->detachFromNeighbours();
  // It can be cut again.
  const auto again = first.cutByPlane({0, 1, false}, CutBox::joinable);
  expectFreshCount(first);
  EXPECT_EQ(first.getCells().lo[0], 1);
}

TEST(GridCutBox, ABoxWithoutCellsIsEmpty) {
  const TaggedCells layer({uniformLines(4), uniformLines(4), {0}}, {{0, 4, 0, 4, 0, 0}});
  const GridCutBox box(layer, ZYNDoubleBox(0, 4, 0, 4, 0, 0));
  // With a single line in z there are no cells to divide by, and the ratio has to be 0 all the
  // same.
  EXPECT_EQ(box.getFillRatio(), 0);
  EXPECT_TRUE(box.hasMark(CutBox::covered));
}

}  // namespace
