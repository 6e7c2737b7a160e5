/*
 * Follows the points that a board asks for as its component sides and the attached heights change.
 * The board refers to the attached heights and does not copy them, so a later setHeights shows at
 * the next collection.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJPCBPrimitiveP.h"
#include "geometry/PRJPCBPrimitiveCuboid.h"
#include "model/GridCollector.h"

namespace {

struct Points final : GridCollector {
  bool addBoxFaces(const ZYNDoubleBox&, KeyPointCreator*) override { return true; }
  void applyBoxConstraints(const ZYNDoubleBox&, const std::array<GridConstIF*, 3>&, GridSpace*) override {}
  // Only points are kept; faces and constraints are let through unseen.
  void insertPoint(const Vector3D& position) override { list.push_back(position); }
  std::vector<Vector3D> list;
};

TEST(PRJPCBPrimitiveCuboid, AsksForLinesAtTheHeightsOfItsComponents) {
  PRJPCBPrimitiveP heights({}, {0, 0.003f}, {0, 0.002f});
  PRJPCBPrimitiveCuboid board(EntityRecord{}, {0, 0, 0.001}, {0.1, 0.2, 0.01});
  board.setCollapse(1, 3);
  const auto points = [&] {
    // A fresh collector for each call, so that earlier points do not add up.
    Points collected;
    board.addToGridCollector(&collected, nullptr);
    return collected.list;
  };
  const Vector3D above{0.1, 0.2, 0.001 + 0.003f}, below{0, 0, 0.001 - 0.002f};
  board.setComponentSide(2);  // any side but 1 is the top
  EXPECT_TRUE(points().empty());
  board.attachPCBPrimitive(heights);
  EXPECT_EQ(points(), std::vector{above});
  board.setComponentSide(1);
  EXPECT_EQ(points(), (std::vector{above, below}));
  board.clearComponentSide(0);
  EXPECT_EQ(points(), std::vector{below});
  // Only the bottom is left, and its height is now 0, which asks for no point.
  heights.setHeights({0, 1}, {0, 0});
  EXPECT_TRUE(points().empty());

  EXPECT_FALSE(board.canAttachAttribute(AttributeType::material));
  std::ostringstream text;
  board.clone()->print(text);
  EXPECT_THAT(text.str(), testing::HasSubstr("Attached PRJPCBPrimitiveP - \nSerial - "));
}

}  // namespace
