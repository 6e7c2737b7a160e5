/*
 * Checks that a box cut into pieces remains a full partition of itself. Planes and regions cut it,
 * marks are set on its pieces, and joining or merging takes faces away again; a random sequence
 * mixes these steps and inspects volume, overlap and neighbours after each. Small cases worked out
 * by hand then settle which faces may vanish, when joining tries again, and what marking and
 * cutting report.
 */
#include <gmock/gmock.h>

#include <random>

#include "gridding/CompositeCutBox.h"

namespace {

const ZYNDoubleBox cube(0, 1, 0, 1, 0, 1);

// The pieces fill the box without gap or overlap, and those that share a part of a face are neighbours.
void expectWhole(const CompositeCutBox& composite) {
  double volume = 0;
  for (const auto& a : composite.getCutBoxes()) {
    volume += a->volume();
    EXPECT_TRUE(composite.contains(*a));
    for (const auto& b : composite.getCutBoxes()) {
      if (a == b) continue;
      int overlapping = 0, touching = 0;
      for (int axis = 0; axis < 3; ++axis) {
        // Comparing with 0 is exact here, since cuts lie at multiples of 1 / 16, which binary
        // numbers hold without rounding. Halves that meet at x = 0.5 touch along x and overlap
        // along y and z, so they share a face; overlap along three axes would be shared volume.
        const double shared = std::min(a->hi[axis], b->hi[axis]) - std::max(a->lo[axis], b->lo[axis]);
        overlapping += shared > 0;
        touching += shared == 0;
      }
      EXPECT_LT(overlapping, 3);
      if (overlapping == 2 && touching == 1) {
        EXPECT_TRUE(a->isMutualNeighbour(*b));
      }
    }
    for (const CutBox* neighbour : a->getNeighbours()) EXPECT_TRUE(neighbour->isNeighbour(*a));
  }
  EXPECT_DOUBLE_EQ(volume, composite.volume());
}

TEST(CompositeCutBox, StaysWholeHoweverItIsCutMarkedAndJoined) {
  std::mt19937 random(5);
  const auto draw = [&](unsigned below) { return random() % below; };
  const auto region = [&] {
    double bounds[6];
    for (int i = 0; i < 6; i += 2) {
      // A region starts within the cube but may end as far out as 22 / 16, so planes outside the
      // cube take part too.
      bounds[i] = draw(15) / 16.0;
      bounds[i + 1] = bounds[i] + (1 + draw(8)) / 16.0;
    }
    return ZYNDoubleBox(bounds[0], bounds[1], bounds[2], bounds[3], bounds[4], bounds[5]);
  };
  for (int run = 0; run < 20; ++run) {
    CompositeCutBox composite(cube);
    composite.cutByPlane({0, 0.5}, CutBox::joinable);
    for (int step = 0; step < 12; ++step) {
      const ZYNDoubleBox box = region();
      switch (draw(5)) {
        case 0:
          // Positions from 0 to 16 / 16 include the cube's own faces, where a cut divides nothing.
          composite.cutByPlane({static_cast<int>(draw(3)), draw(17) / 16.0, draw(2) == 0}, draw(2) * CutBox::lasting);
          break;
        case 1:
          composite.cutByPlanes(getBoxFacePlanes(box), CutBox::joinable);
          composite.markBoxesInRegion(box, 1 + draw(2));
          break;
        case 2:
          composite.cutByBoxes(std::vector{box, region()}, CutBox::joinable);
          break;
        case 3:
          composite.joinPieces();
          break;
        case 4:
          composite.mergePieces(draw(2) == 0);
          break;
      }
      expectWhole(composite);
    }
  }
}

TEST(CompositeCutBox, GrowsTogetherAcrossOrdinaryCutsOnly) {
  for (const unsigned faceMark : {CutBox::joinable, CutBox::lasting}) {
    CompositeCutBox composite(cube);
    EXPECT_FALSE(composite.cutByPlane({0, 1}, faceMark));
    EXPECT_TRUE(composite.cutByPlane({0, 0.5}, faceMark));
    EXPECT_TRUE(composite.cutByPlane({1, 0.25}, CutBox::joinable));
    std::vector<double> absorbed;
    EXPECT_TRUE(composite.mergePieces(false, [&](const CutBox& box) { absorbed.push_back(box.volume()); }));
    // The two cuts make 4 pieces, and each merge absorbs one: 3 go when a single box is left, 2
    // when the lasting face at x = 0.5 stands.
    const std::size_t left = faceMark == CutBox::joinable ? 1 : 2;
    EXPECT_EQ(composite.getCutBoxes().size(), left);
    EXPECT_EQ(absorbed.size(), 4 - left);
  }
}

TEST(CompositeCutBox, JoinedFacesStayUntilTheNextCut) {
  CompositeCutBox composite(cube);
  composite.cutByPlane({0, 0.5}, CutBox::joinable);
  composite.markBoxesInRegion({0, 0.5, 0, 1, 0, 1}, CutBox::covered);
  EXPECT_FALSE(composite.joinPieces());
  // Equal marks alone do not bring the halves together: the face was passed over before, and it
  // takes a new cut for joinPieces to try again. Then three pieces become two.
  composite.markBoxesInRegion(cube, CutBox::open);
  EXPECT_FALSE(composite.joinPieces());
  composite.cutByPlane({0, 0.75}, CutBox::joinable);
  EXPECT_TRUE(composite.joinPieces());
  EXPECT_EQ(composite.getCutBoxes().size(), 2u);
}

TEST(CompositeCutBox, KnowsHowMuchIsCovered) {
  CompositeCutBox composite(cube);
  composite.cutByPlane({0, 0.5}, CutBox::joinable);
  const ZYNDoubleBox lower(0, 0.5, 0, 1, 0, 1);
  EXPECT_TRUE(composite.getCutBoxes()[1]->equals(lower));
  EXPECT_TRUE(composite.markBoxesInRegion(lower, CutBox::covered).changed);
  EXPECT_EQ(composite.getState(), CompositeCutBox::partlyCovered);
  EXPECT_FALSE(composite.allHaveMark(CutBox::covered));
  const auto again = composite.markBoxesInRegion(lower, CutBox::covered);
  EXPECT_TRUE(again.found);
  EXPECT_FALSE(again.changed);
  composite.markBoxesInRegion(cube, CutBox::covered);
  EXPECT_EQ(composite.getState(), CompositeCutBox::allCovered);

  composite.clear();
  // The first call after clear decides: marking finds no piece, and a cut that follows it has
  // nothing to divide, while a cut right after clear succeeds.
  EXPECT_FALSE(composite.markBoxesInRegion(lower, CutBox::covered).found);
  EXPECT_FALSE(composite.cutByPlane({0, 0.5}, CutBox::joinable));
  composite.clear();
  EXPECT_TRUE(composite.cutByPlane({0, 0.5}, CutBox::joinable));
}

TEST(CompositeCutBox, CutsRegionsOutOfThePiecesTheyOverlap) {
  CompositeCutBox composite(cube);
  const ZYNDoubleBox corner(0.75, 2, 0.75, 2, 0.75, 2), apart(3, 4, 3, 4, 3, 4);
  // `apart` misses the cube and gets no record, while `corner` is recorded as the part of it
  // within the cube.
  const auto records = composite.cutByBoxes(std::vector{corner, apart}, CutBox::joinable);
  ASSERT_EQ(records.size(), 1u);
  EXPECT_TRUE(records[0].wasCut);
  EXPECT_TRUE(records[0].box.equals(ZYNDoubleBox(0.75, 1, 0.75, 1, 0.75, 1)));
  EXPECT_TRUE(composite.markBoxesInRegion(corner, CutBox::covered).found);
  // This region lies within the piece just covered, so it holds nothing unmarked.
  EXPECT_FALSE(composite.cutByBoxes(std::vector{ZYNDoubleBox(0.9, 2, 0.9, 2, 0.9, 2)}, 0)[0].unmarked);
}

}  // namespace
