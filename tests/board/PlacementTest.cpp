// Design objects on their boards: sides, turns, and boards on boards.
#include <gmock/gmock.h>

#include <cmath>

#include "board/EDABoard.h"
#include "board/EDACan.h"
#include "board/EDAComponent.h"
#include "board/EDAFunctionalGroup.h"
#include "datasets/EDABoardDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "smartparts/GOBlockWithHoles.h"
#include "support/ObjectEdits.h"

namespace {

using zyndata::EDABoardDataSet;
using zyndata::EDAComponentDataSet;

constexpr double thickness = 0.002;

// The corner moves the body inside the board and not the board itself, so a test can set the two
// apart. Tests that leave it out have the underside at z = 0 and the top at the thickness.
std::unique_ptr<EDABoard> makeBoard(const Vector3D& size, const Vector3D& corner = {}) {
  auto board = std::make_unique<EDABoard>();
  BlockWithHolesRecord body;
  body.size = size;
  board->addChild(std::make_unique<GOBlockWithHoles>(body))->translateLocal(corner);
  return board;
}

void addBlock(PRJComposite& into, const Vector3D& corner, const Vector3D& size) {
  into.addChild(std::make_unique<PRJSolidCuboid>(EntityRecord(), corner, size));
}

std::array<double, 2> heightsOf(PRJTransfObj& object) {
  const ZYNDoubleBox box = object.getGlobalBox();
  return {box.lo[2], box.hi[2]};
}

// Compares the pair from heightsOf with a tolerance of 1e-12, as turning and shifting leave
// rounding errors.
MATCHER_P2(Spans, low, high, "") { return std::abs(arg[0] - low) < 1e-12 && std::abs(arg[1] - high) < 1e-12; }

}  // namespace

TEST(DesignPlacement, AComponentGoesToTheBottomAndBack) {
  // Blocks that do not start at the component's origin show that the placement goes by the box of
  // the content and not by the origin.
  for (const Vector3D& corner : {Vector3D{-0.01, -0.005, 0}, Vector3D{0, 0, 0}, Vector3D{0.1, 0.2, 0.3}}) {
    for (const double degrees : {0.0, 90.0, 40.0}) {
      const auto board = makeBoard({0.2, 0.1, thickness});
      EDAComponent& component = *board->addChild(std::make_unique<EDAComponent>());
      addBlock(component, corner, {0.02, 0.01, 0.003});
      component.rotateAboutAxis('z', degrees);
      // The code has to agree with the actual turn: 90 degrees is one quarter. 40 degrees has no
      // code, so it stays 0 and the angle lives in the transform alone, which must survive the way
      // to the bottom and back.
      component.rotationCode = degrees == 90 ? 1 : 0;
      component.setSide(BoardSide::top);
      const Transform3D before = component.getRelativeTransform();
      const Vector3D middle = component.getGlobalBox().centre();
      EXPECT_THAT(heightsOf(component), Spans(thickness, thickness + 0.003));

      component.setSide(BoardSide::bottom);
      EXPECT_EQ(component.getSide(), BoardSide::bottom);
      // Hangs below the underside at z = 0, while on top it stood from 0.002 to 0.005. The middle
      // stays where it was in x and y.
      EXPECT_THAT(heightsOf(component), Spans(-0.003, 0));
      EXPECT_NEAR(component.getGlobalBox().centre().x, middle.x, 1e-12);
      EXPECT_NEAR(component.getGlobalBox().centre().y, middle.y, 1e-12);
      component.setSide(BoardSide::top);
      EXPECT_TRUE(component.getRelativeTransform() == before);
    }
  }
}

// Its body is a plain block while it has no holes. Layers are as large as the board, and a chip on them is not.
TEST(DesignPlacement, ABoardMayBeAPlainBlockOrSeveral) {
  EDABoard board;
  EDAComponent& component = *board.addChild(std::make_unique<EDAComponent>());
  addBlock(component, {}, {0.02, 0.01, 0.003});
  // The blocks pile up on one board, so each top holds for the blocks up to that row. The chip
  // alone counts as the body, 0.01 high. The larger block then replaces it although it is lower,
  // 0.002. A second one of the same extent adds to it, 0.004, and the small chip above changes
  // nothing.
  const struct {
    Vector3D corner, size;
    double top;                                         // of the board with this block
  } blocks[] = {{{0, 0, 0}, {0.01, 0.02, 0.01}, 0.01},  // such a chip can come before the body
                {{0, 0, 0}, {0.2, 0.1, thickness}, thickness},
                {{0, 0, thickness}, {0.2, 0.1, thickness}, 2 * thickness},
                {{0, 0, 2 * thickness}, {0.02, 0.02, 0.01}, 2 * thickness}};
  for (const auto& [corner, size, top] : blocks) {
    addBlock(board, corner, size);
    component.setSide(BoardSide::bottom);
    EXPECT_THAT(heightsOf(component), Spans(-0.003, 0));
    component.setSide(BoardSide::top);
    EXPECT_THAT(heightsOf(component), Spans(top, top + 0.003));
  }
}

TEST(DesignPlacement, QuartersTurnAboutTheMiddleAsSeenFromTheirSide) {
  const auto board = makeBoard({0.2, 0.1, thickness});
  EDAComponent& component = *board->addChild(std::make_unique<EDAComponent>());
  addBlock(component, {}, {0.02, 0.01, 0.003});
  const Vector3D middle = component.getGlobalBox().centre();
  component.changeRotation(0, 1);
  EXPECT_EQ(component.getGlobalBox().centre(), middle);
  EXPECT_EQ(component.toParentDirection({1, 0, 0}), (Vector3D{0, 1, 0}));
  // Equal codes turn nothing. The next call goes from 3 to 0, which is -270 degrees, and with the
  // first quarter of 90 this gives -180, so x points to -x. What counts is the difference of the
  // two codes, not the turn the component already has.
  component.changeRotation(1, 1);
  component.changeRotation(3, 0);  // back by three quarters
  EXPECT_EQ(component.toParentDirection({1, 0, 0}), (Vector3D{-1, 0, 0}));
  // Half a turn back brings x to +x again, so the quarter on the bottom starts from a known
  // direction.
  component.changeRotation(2, 0);
  component.setSide(BoardSide::bottom);
  component.changeRotation(0, 1);
  // A quarter that is counterclockwise from below is clockwise from above, so x goes to -y and not
  // to +y as on the top.
  EXPECT_EQ(component.toParentDirection({1, 0, 0}), (Vector3D{0, -1, 0}));
}

TEST(DesignPlacement, WhatStandsObliquelyIsLaidAlongTheBoard) {
  const auto board = makeBoard({0.2, 0.1, thickness});
  EDACan& can = *board->addChild(std::make_unique<EDACan>());
  addBlock(can, {}, {0.02, 0.01, 0.003});
  can.rotationCode = 1;
  // A turn about z alone would be kept, but the tilt about x makes the can oblique. It is then
  // laid flat, the 40 degrees are dropped, and rotationCode alone decides its direction.
  can.rotateAboutAxis('z', 40);
  can.rotateAboutAxis('x', 35);
  can.setSide(BoardSide::bottom);
  EXPECT_THAT(heightsOf(can), Spans(-0.003, 0));
  EXPECT_EQ(can.toParentDirection({1, 0, 0}), (Vector3D{0, -1, 0}));  // from below, a quarter turn
}

TEST(DesignPlacement, AGroupMayStandAnywhere) {
  const auto board = makeBoard({0.2, 0.1, thickness});
  EDAFunctionalGroup& group = *board->addChild(std::make_unique<EDAFunctionalGroup>());
  // Lifts the group far off the board. Its parts must still rest on the board: were their sides
  // reckoned from the group, their heights would be off by 0.5.
  group.translateLocal({0, 0, 0.5});
  EDAComponent& component = *group.addChild(std::make_unique<EDAComponent>());
  EDACan& can = *group.addChild(std::make_unique<EDACan>());
  for (EDAAssembly* const object : std::initializer_list<EDAAssembly*>{&component, &can}) {
    addBlock(*object, {}, {0.02, 0.01, 0.003});
    object->setSide(BoardSide::bottom);
    EXPECT_THAT(heightsOf(*object), Spans(-0.003, 0));
    object->setSide(BoardSide::top);
    EXPECT_THAT(heightsOf(*object), Spans(thickness, thickness + 0.003));
  }
}

TEST(DesignPlacement, KnowsAllSixSides) {
  EDACan can;
  EXPECT_EQ(can.getSide(), BoardSide::top);
  // The side is the direction in which the turned z axis points: 180 degrees about x turn it down,
  // 90 about x to -y, and 90 about y to +x.
  const struct {
    char axis;
    double degrees;
    int side;
  } cases[] = {{'x', 180, BoardSide::bottom},
               {'x', 90, BoardSide::lowY},
               {'x', -90, BoardSide::highY},
               {'y', -90, BoardSide::lowX},
               {'y', 90, BoardSide::highX}};
  const auto board = makeBoard({0.2, 0.1, thickness});
  for (const auto& [axis, degrees, side] : cases) {
    // Turns add up, so without the reset each case would start from the one before.
    can.resetTransform();
    can.rotateAboutAxis(axis, degrees);
    EXPECT_EQ(can.getSide(), side);
    EDACan& placed = *board->addChild(std::make_unique<EDACan>());
    // The way back: a fresh can is put on the side by its code, and getSide must read the same
    // code from its transform.
    placed.placeOnSide(side);
    EXPECT_EQ(placed.getSide(), side);
  }
}

TEST(DesignPlacement, BoardsPlugIntoEachOtherAtEveryEdge) {
  const auto carrier = makeBoard({0.3, 0.2, thickness});
  EDABoard& board = *carrier->addChild(makeBoard({0.1, 0.06, 0.001}, {0.01, 0, 0}));
  // The plain block beside the body with holes serves as the connector.
  addBlock(board, {}, {0.1, 0.06, 0.001});
  board.translateLocal({0.1, 0.1, 0.01});
  const Vector3D middle = board.getBoardBlock()->getGlobalBox().centre();
  // Sets both distances each time, although a mount uses only one of them: the standoff when the
  // board lies flat, type 0, and the offset when it stands on an edge. Returns what undoes the
  // edit.
  const auto mount = [&](unsigned type, int side) {
    return edit<EDABoardDataSet>(board, [&](EDABoardDataSet& set) {
      set.mountType.setStoredFromModelValue(static_cast<int>(type));
      set.boardSide.setStoredFromModelValue(side);
      set.standoff.setStoredValue(0.005);
      set.boardOffset.setStoredValue(0.003);
      set.connectorHeight.setStoredValue(0.008);
      set.connectorWidth.setStoredValue(0.004);
    });
  };
  // Extent of the board across the carrier, by mount type: its thickness when it lies flat, its
  // length for 1 and 2, its width for 3 and 4.
  const double lengths[] = {0.001, 0.1, 0.1, 0.06, 0.06};
  for (const int side : {0, 1}) {
    // Each mount starts from the one before, so the board also goes from edge to edge and, with 0
    // at the end, from standing back to lying.
    for (const unsigned type : {1u, 2u, 3u, 4u, 0u}) {
      SCOPED_TRACE(type + 10u * static_cast<unsigned>(side));
      const auto before = board.getRelativeTransform().toPlainRecord();
      const auto connector = board.getConnectorBlock()->getRelativeTransform().toPlainRecord();
      const auto undo = mount(type, side);
      const auto after = board.getRelativeTransform().toPlainRecord();
      // On the bottom the board reaches downwards, so its length comes off as well. Type 2 there
      // gives low = -0.003 - 0.1 = -0.103 and a span up to -0.003; type 0 on top spans 0.007 to
      // 0.008.
      const double gap = type == 0 ? 0.005 : 0.003, low = side == 0 ? thickness + gap : -gap - lengths[type];
      EXPECT_THAT(heightsOf(*board.getBoardBlock()), Spans(low, low + lengths[type]));
      EXPECT_NEAR(board.getBoardBlock()->getGlobalBox().centre().x, middle.x, 1e-12);
      EXPECT_EQ(board.getSide(), side);
      if (type != 0) {  // it stands on the other board, and reaches over the edge
        EXPECT_THAT(heightsOf(*board.getConnectorBlock()),
                    side == 0 ? Spans(thickness, thickness + 0.008) : Spans(-0.008, 0.0));
      }
      // Undoing returns the edit that does it again. Undo has to bring back the connector as well
      // as the board, and the redo leaves the board mounted for the next round.
      const auto redo = applyTo(board, *undo);
      EXPECT_EQ(board.getRelativeTransform().toPlainRecord(), before);
      EXPECT_EQ(board.getConnectorBlock()->getRelativeTransform().toPlainRecord(), connector);
      applyTo(board, *redo);
      EXPECT_EQ(board.getRelativeTransform().toPlainRecord(), after);
      EXPECT_EQ(board.mounting.type, type);
    }
  }
}

// The body of each is a block with holes or a plain one.
TEST(DesignPlacement, ABoardStaysOnItsSideOfAPlate) {
  const double height = 0.01;  // of the carrier
  // Takes the size first, like makeBoard, while addBlock wants the corner first.
  const auto makePlain = [](const Vector3D& size, const Vector3D& corner) {
    auto board = std::make_unique<EDABoard>();
    addBlock(*board, corner, size);
    return board;
  };
  for (const bool isPlain : {false, true}) {
    const auto make = [&](const Vector3D& size, const Vector3D& corner) {
      return isPlain ? makePlain(size, corner) : makeBoard(size, corner);
    };
    const auto carrier = make({0.3, 0.2, thickness}, {0, 0, height});
    EDABoard& board = *carrier->addChild(make({0.1, 0.06, 0.001}, {}));
    for (const int plane : {0, 1, 3}) {  // none, the low face or the high face
      // The front child is the carrier's body, since make adds it before the board is plugged in.
      carrier->userChildren().front()->setCollapse(plane, 3);
      // A collapsed body is a plate without thickness, so both faces fall together: at 0.01 for
      // plane 1 and at 0.012 for plane 3. Without collapse they are 0.01 and 0.012.
      const double low = height + (plane == 3 ? thickness : 0), high = height + (plane == 1 ? 0 : thickness);
      for (const int side : {0, 1}) {
        edit<EDABoardDataSet>(board, [&](EDABoardDataSet& set) { set.boardSide.setStoredFromModelValue(side); });
        // The standoff comes in an edit of its own and must lead away from the chosen side. For
        // plane 3 the board, 0.001 thick, spans 0.017 to 0.018 on top and 0.006 to 0.007 below.
        edit<EDABoardDataSet>(board, [](EDABoardDataSet& set) { set.standoff.setStoredValue(0.005); });
        EXPECT_EQ(board.getSide(), side);
        EXPECT_THAT(heightsOf(*board.userChildren().front()),
                    side == 0 ? Spans(high + 0.005, high + 0.006) : Spans(low - 0.006, low - 0.005));
        // Back to no gap, so that the next round changes the side first and the distance after it.
        edit<EDABoardDataSet>(board, [](EDABoardDataSet& set) { set.standoff.setStoredValue(0); });
      }
    }
  }
}

TEST(DesignPlacement, AMoveKeepsTheSideAndOnlyNotesTheTurn) {
  const auto board = makeBoard({0.2, 0.1, thickness});
  EDAComponent& component = *board->addChild(std::make_unique<EDAComponent>());
  addBlock(component, {}, {0.02, 0.01, 0.003});
  component.setSide(BoardSide::top);
  const auto before = component.getRelativeTransform().toPlainRecord();
  // A new position makes this edit a move. The turn is then stored as a code without turning the
  // component, and the wish for the other side is passed over.
  const auto undoMove = edit<EDAComponentDataSet>(component, [](EDAComponentDataSet& set) {
    set.position[0].setStoredValue(0.05);
    set.zRotation.setStoredFromModelValue(1);
    set.boardSide.setStoredFromModelValue(1);
  });
  EXPECT_EQ(component.rotationCode, 1u);
  EXPECT_EQ(component.getSide(), BoardSide::top);
  EXPECT_EQ(component.toParentDirection({1, 0, 0}), (Vector3D{1, 0, 0}));
  applyTo(component, *undoMove);
  EXPECT_EQ(component.getRelativeTransform().toPlainRecord(), before);
  EXPECT_EQ(component.rotationCode, 0u);

  // The same two fields without a position do take effect: the component goes to the bottom, and
  // undo and redo switch between the two full transforms.
  const auto undo = edit<EDAComponentDataSet>(component, [](EDAComponentDataSet& set) {
    set.zRotation.setStoredFromModelValue(3);
    set.boardSide.setStoredFromModelValue(1);
  });
  EXPECT_EQ(component.getSide(), BoardSide::bottom);
  const auto after = component.getRelativeTransform().toPlainRecord();
  const auto redo = applyTo(component, *undo);
  EXPECT_EQ(component.getRelativeTransform().toPlainRecord(), before);
  applyTo(component, *redo);
  EXPECT_EQ(component.getRelativeTransform().toPlainRecord(), after);
  EXPECT_EQ(component.rotationCode, 3u);
}
