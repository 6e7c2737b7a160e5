/*
 * Checks how boxes are cut by planes across an axis, joined again and kept linked to their
 * neighbours. A cut shrinks the box itself and returns the other part, or null if the plane does
 * not pass through its inside. Faces 0 to 2 are the lower bounds in x, y and z, faces 3 to 5 the
 * upper ones. Marks on faces and on whole boxes decide which boxes may be joined.
 */
#include <gmock/gmock.h>

#include "gridding/CompositeCutBox.h"
#include "gridding/CutBox.h"

namespace {

using testing::ElementsAre;

ZYNDoubleBox alongX(double lo, double hi) { return {lo, hi, 0, 1, 0, 1}; }

TEST(CutBox, KeepsWhatLiesBehindThePlane) {
  CutBox box(alongX(0, 1));
  // In turn above the upper bound, exactly on the lower one, below it, and along an axis out of
  // range. A plane on a face would leave an empty part, so it has to lie strictly between the
  // bounds.
  for (const CutPlane& outside : {CutPlane{0, 1.0000001}, {0, 0}, {0, -1}, {3, 0.5}}) {
    EXPECT_EQ(box.cutByPlane(outside, CutBox::joinable), nullptr);
  }
  const auto upper = box.cutByPlane({0, 0.5}, CutBox::joinable);
  EXPECT_TRUE(box.equals(alongX(0, 0.5)));
  EXPECT_TRUE(upper->equals(alongX(0.5, 1)));
  EXPECT_EQ(upper->getId(), box.getId() + 1);
  // With false the box keeps what lies above the plane and hands out the lower part, which then
  // takes its place beside box in the neighbour lists.
  const auto lower = upper->cutByPlane({0, 0.75, false}, CutBox::joinable);
  EXPECT_TRUE(upper->equals(alongX(0.75, 1)));
  EXPECT_TRUE(lower->equals(alongX(0.5, 0.75)));
  EXPECT_THAT(box.getNeighbours(), ElementsAre(lower.get()));
  EXPECT_THAT(lower->getNeighbours(), ElementsAre(&box, upper.get()));
}

TEST(CutBox, ALastingFaceKeepsItsMarkAndIsNeverJoined) {
  CutBox box(alongX(0, 1));
  box.setFaceMark(3, CutBox::lasting);
  const auto piece = box.cutByPlane({0, 0.5}, CutBox::joinable);
  EXPECT_EQ(box.getFaceMark(3), CutBox::lasting);
  EXPECT_EQ(piece->getFaceMark(0), CutBox::joinable);
  EXPECT_FALSE(box.joinAtSharedFace(*piece, false));

  // A join adds up the marks of the sides; the sum still keeps the face.
  CutBox low(alongX(0, 1)), high(alongX(1, 2)), side({0, 2, 1, 2, 0, 1});
  low.setFaceMark(4, CutBox::frozen);
  high.setFaceMark(4, CutBox::lasting);
  EXPECT_TRUE(low.joinAtSharedFace(high, false));
  // Asking for joinable must not lift the mark. The side box matches the joined one in x from 0 to
  // 2 and in z, so only the mark keeps them apart.
  low.setFaceMark(4, CutBox::joinable);
  EXPECT_FALSE(low.joinAtSharedFace(side, false));
}

TEST(CutBox, SharesAFaceWithABoxOfTheSameMarkAndBounds) {
  CutBox low(alongX(0, 1)), high(alongX(1, 2)), larger({1, 2, 0, 2, 0, 1});
  EXPECT_EQ(low.findSharedFace(high, false), 3);
  EXPECT_EQ(high.findSharedFace(low, false), 0);
  EXPECT_EQ(low.findSharedFace(larger, false), std::nullopt);
  low.setMark(CutBox::covered);
  EXPECT_EQ(low.findSharedFace(high, true), std::nullopt);
  high.setMark(CutBox::covered);
  EXPECT_EQ(low.findSharedFace(high, false), std::nullopt);
  EXPECT_EQ(low.findSharedFace(high, true), 3);
}

TEST(CutBox, ACutSpreadsToTheNeighboursOfCutBoxes) {
  CutBox a(alongX(0, 1)), b(alongX(1, 2)), c(alongX(2, 3)), high({3, 4, 0.75, 1, 0, 1}), beyond(alongX(4, 5));
  const std::vector<CutBox*> row{&a, &b, &c, &high, &beyond};
  for (std::size_t i = 1; i < row.size(); ++i) EXPECT_TRUE(row[i - 1]->linkIfTouching(*row[i]));
  std::deque<CutBox*> queue{&a};
  std::vector<std::unique_ptr<CutBox>> pieces;
  // The plane y = 0.5 goes through a, b and c, hence three pieces. It misses high, which starts at
  // 0.75, so the spread ends there and beyond stays whole although the plane would cross it.
  CutBox::cutAndSpread(queue, pieces, {1, 0.5}, CutBox::joinable);
  EXPECT_EQ(pieces.size(), 3u);
  EXPECT_TRUE(beyond.equals(alongX(4, 5)));
}

TEST(CutBox, FacesLookOutwards) {
  const CutBox box({0, 1, 0, 2, 0, 3});
  const double areas[] = {6, 3, 2, 6, 3, 2};
  for (int face = 0; face < 6; ++face) {
    const auto corners = box.getFaceCorners(face);
    // The order of the corners matters: two successive edges must give the outward normal times
    // the area.
    const Vector3D across = (corners[1] - corners[0]).cross(corners[2] - corners[1]);
    EXPECT_EQ(across, box.getFaceNormal(face) * areas[face]);
    EXPECT_EQ(box.getFaceArea(face), areas[face]);
    EXPECT_EQ(corners[0][face % 3], box.getBound(face));
  }
  EXPECT_EQ(CutBox({0, 0, 0, 1, 0, 1}).getFaceNormal(1), Vector3D());
}

}  // namespace
