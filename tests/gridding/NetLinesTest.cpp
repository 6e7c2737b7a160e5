// What the power map of an imported net asks of the grid.
#include <gmock/gmock.h>

#include <fstream>

#include "board/PRJQXNet.h"
#include "board/PRJQXNetLayer.h"
#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/LocalGrids.h"
#include "gridding/NetLines.h"
#include "support/GridLineSupport.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::Contains;

// Four columns of a metre and three rows of half a metre. The cell in the lowest corner of the upper layer has power;
// the lower layer has none.
const std::string map =
    "Net \"VCC\",1\n"
    "LayerCount = 2\n"
    "Layer: 0,TOP,0,9.84251968504\n"
    "Layer: 1,CORE,9.84251968504,29.5275590551\n"
    "X_offset = 39.3700787402\n"
    "Y_offset = 0\n"
    "Dx = 39.3700787402\n"
    "Dy = 19.6850393701\n"
    "N_x = 4\n"
    "N_y = 3\n";
// Apart from the map, so that a test can put a via between the two or leave out the power.
const std::string cells =
    "Layer = 0\n"
    "Row 0: 1,0,0,0\n";

struct GridOfNet : testing::Test {
  PRJQXNet& addNet(const std::string& text) {
    const std::string path = directory.path / "net.txt";
    // The stream is a temporary, so the file is written and closed before reloadNet reads it.
    std::ofstream(path) << text;
    PRJQXNet& net = *model.root.addChild(std::make_unique<PRJQXNet>(ObjectRecord(), QXNetRecord()));
    net.reloadNet(path);
    // The layer must be the first child, since a test takes it from the front.
    net.addChild(std::make_unique<PRJQXNetLayer>());
    net.addChild(std::make_unique<PRJQXNetVias>());
    return net;
  }
  // The file gives lengths in inches, so the metres come out with small rounding errors.
  static auto near(std::vector<float> lines) { return testing::Pointwise(testing::FloatNear(1e-4f), lines); }
  std::vector<float> lines(int direction) { return positionsOf(*calculateGrid(model.input())->getGridList(direction)); }

  TemporaryDirectory directory;
  LocalGridModel model;
};

TEST_F(GridOfNet, HasLinesAroundTheCellsWithPowerHoweverTheBoardIsTurned) {
  PRJQXNet& net = addNet(map + cells);
  net.translate({1, 3, 4});
  // The offset of one metre and the move by one put the four columns from 2 to 6, with power from
  // 2 to 3. In Z the layers are 0.75 and 0.25 thick, and the upper one reaches from 4.75 to 5.
  EXPECT_THAT(lines(1), near({0, 2, 3, 6, 10}));
  EXPECT_THAT(lines(2), near({0, 3, 3.5, 4.5, 10}));
  EXPECT_THAT(lines(3), near({0, 4, 4.75, 5, 10}));

  // A quarter turn about the middle takes y to x = 10 - y and x to y. The lines at 3, 3.5 and 4.5
  // in Y come to 7, 6.5 and 5.5 in X.
  net.rotateAboutLine({0, 0, 1}, {5, 5, 5}, 90);
  EXPECT_THAT(lines(1), near({0, 5.5, 6.5, 7, 10}));
  EXPECT_THAT(lines(2), near({0, 2, 3, 6, 10}));
  // Mirrored at z = 5, the height 4.75 becomes 5.25 and 4 becomes 6.
  net.mirror({0, 0, 1}, {5, 5, 5});
  EXPECT_THAT(lines(3), near({0, 5, 5.25, 6, 10}));
}

TEST_F(GridOfNet, HasLinesAtTheSidesOfItsVias) {
  PRJQXNet& net = addNet(map + "Via: 0,1,118.110236220,29.5275590551,11.2837916710,1,x,0.01\n" + cells);
  net.translate({1, 3, 4});
  // A circle 11.28 inches across has the area of a square with sides of 10 inches, or 0.254
  // metres. The via lies at 3 metres, without the offset of the map, and the move takes it to 4,
  // so its sides are at 4 - 0.127 and 4 + 0.127.
  EXPECT_THAT(lines(1), near({0, 2, 3, 3.873f, 4.127f, 6, 10}));
  EXPECT_THAT(lines(2), near({0, 3, 3.5, 3.623f, 3.877f, 4.5, 10}));
}

TEST_F(GridOfNet, TakesThemIntoTheLocalGridsThatItReachesInto) {
  PRJQXNet& net = addNet(map + cells);
  net.translate({1, 3, 4});
  net.state.localizedGrid = 1;
  // Lies on top of the net with the same outline in X and Y and touches it at z = 5.
  PRJTransfObj& beside = model.addBlock("Beside", {2, 3, 5}, {4, 1.5, 1});
  beside.state.localizedGrid = 1;
  model.constrain(beside, 1);
  for (const int version : {1, 2, 3, 4, 5, 6}) {
    GridInput input = model.input();
    input.griddingVersion = version;
    const auto grid = calculateGrid(input);
    PRJGrid* const own = grid->findGridByName(net.getName());
    ASSERT_NE(own, nullptr) << version;
    EXPECT_THAT(own->getLinePositions(1), Contains(testing::FloatNear(3, 1e-4f))) << version;
  }
}

TEST_F(GridOfNet, KeepsItsLinesAsFarApartAsItsConstraintAsks) {
  PRJQXNet& net = addNet(map + cells);
  net.translate({1, 3, 4});
  GridConstraintAttributeRecord record;
  record.hasMinimumSize = 1;
  // Without the constraint there are lines at 2 and 3, one metre apart. That is less than 1.5, so
  // the one at 3 has to go.
  record.minimumSize = 1.5f;
  model.constraints.emplace_back(record);
  net.attachGridConstraint(model.constraints.back(), 1);
  EXPECT_THAT(lines(1), testing::Not(Contains(testing::FloatNear(3, 1e-4f))));
}

TEST_F(GridOfNet, OwnsTheLinesOfItsParts) {
  PRJQXNet& net = addNet(map);
  const ZYNSerial layer = net.children().front()->getSerial(), other = model.addBlock("", {}, {1, 1, 1}).getSerial();
  PRJBasePoint shared = PRJBasePoint::createKeyPoint(1, other);
  // The point has the serial of the unrelated block alone until that of the layer is added.
  EXPECT_FALSE(ownsPoint(net, shared));
  shared.addSerial(layer);
  EXPECT_TRUE(ownsPoint(net, shared) && childOwnsPoint(net, shared));
  const PRJBasePoint own = PRJBasePoint::createKeyPoint(1, layer);
  // A point with no serial but that of the layer counts as the net's own, not as one of a child.
  // Shared with the other block, it counts as both.
  EXPECT_TRUE(ownsPoint(net, own) && !childOwnsPoint(net, own));
}

}  // namespace
