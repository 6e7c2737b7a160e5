/*
 * Checks how an object of the model tree keeps its place, its name, its attributes and its grid
 * data. A TestBlock stands in for a concrete object; its own box runs from 0 to 1 along x, y and
 * z, and the expected numbers build on that. Its place is held relative to the parent, and global
 * answers combine it with the transform accumulated above. The grid tests attach a stub constraint
 * or set bounds by hand, then read back the boxes, constraints and flags that result.
 */
#include <gtest/gtest.h>

#include "model/GeomGridInterface.h"
#include "model/GridCollector.h"
#include "model/PRJAssembly.h"
#include "model/PRJTransfObj.h"
#include "records/GridConstraintAttributeRecord.h"
#include "support/ModelObjects.h"

namespace {

TEST(PRJTransfObj, ChangesItsPlaceInTheFrameOfTheParent) {
  TestBlock block;
  block.translateLocal({1, 0, 0});
  block.setCumulativeTransform(Transform3D::makeTranslation({5, 0, 0}));
  EXPECT_EQ(block.getGlobalOrigin(), (Vector3D{6, 0, 0}));
  // scale works about the global origin: 6 becomes 12, which leaves 12 - 5 = 7 relative to the
  // parent. scaleLocal works in the parent's frame instead and doubles that 7 to 14.
  block.scale({2, 2, 2});
  EXPECT_EQ(block.getGlobalOrigin(), (Vector3D{12, 0, 0}));
  block.scaleLocal({2, 2, 2});
  EXPECT_EQ(block.getRelativeOrigin(), (Vector3D{14, 0, 0}));
  // 'q' names no axis, so the place has to stay as it was.
  block.rotateAboutAxis('q', 90);
  EXPECT_EQ(block.getRelativeOrigin(), (Vector3D{14, 0, 0}));
}

TEST(PRJTransfObj, MovesGloballyInsideATurnedParent) {
  PRJAssembly parent;
  TestBlock* const block = parent.addChild(std::make_unique<TestBlock>());
  parent.rotateAboutLine({0, 0, 1}, {1, 2, 0}, 90);
  const Vector3D before = block->getGlobalOrigin();
  // The step is given in global directions and must be turned back into the parent's frame before
  // it is added. With the parent turned by 90 degrees about z, (1, 2, 3) is (2, -1, 3) there.
  block->translate({1, 2, 3});
  EXPECT_EQ(block->getGlobalOrigin(), before + (Vector3D{1, 2, 3}));
  // The position is the lower corner of the global box, not the origin. The turned block extends
  // from its origin towards -x, so its origin has to land on (8, 8, 9) to bring the corner to (7,
  // 8, 9).
  block->setGlobalPosition({7, 8, 9});
  EXPECT_EQ(block->getGlobalBox().lowerCorner(), (Vector3D{7, 8, 9}));
}

TEST(PRJTransfObj, ComesBackExactlyFromFarAway) {
  using Move = void (*)(PRJTransfObj&, const Vector3D& point);
  // Lambdas without captures convert to plain function pointers, so one table can run the same
  // check on the four ways of setting a place.
  const Move moves[] = {[](PRJTransfObj& block, const Vector3D& point) { block.moveOriginTo(point); },
                        [](PRJTransfObj& block, const Vector3D& point) { block.setPosition(point); },
                        [](PRJTransfObj& block, const Vector3D& point) { block.moveGlobalOriginTo(point); },
                        [](PRJTransfObj& block, const Vector3D& point) { block.setGlobalPosition(point); }};
  for (const Move move : moves) {
    TestBlock block;
    // Doubles near 1e15 are 0.125 apart. A setter that added the difference between new and old
    // place would round 0.04 - 1e15 to -1e15 and end at 0 instead of 0.04.
    move(block, {1e15, -1e15, 0.1});
    move(block, {0.04, 7e-8, 0.1});
    const Vector3D origin = block.getRelativeOrigin();
    // The components are compared with ==, so even an error in the last bit fails.
    EXPECT_TRUE(origin.x == 0.04 && origin.y == 7e-8 && origin.z == 0.1) << origin;
  }
}

TEST(PRJTransfObj, TellsDirectionsOfThinTurnedObjects) {
  TestBlock plate;
  // The z direction is now a million times shorter than the others, and it must still be
  // recognised by where it points and not by its length.
  plate.scaleLocal({1, 1, 1e-6});
  plate.rotateAboutLine({0, 1, 0}, {}, 90);  // local x lies along -z, local z along x
  // Faces are numbered in pairs by axis: 1 and 2 for x, 3 and 4 for y, 5 and 6 for z. Local z runs
  // along global x, so face 5 becomes face 1.
  EXPECT_EQ(plate.toGlobalFace(5), 1);
  EXPECT_EQ(plate.toLocalFace(1), 5);
  // Local x runs against global z, so the pair is swapped as well: global face 5 is the opposite x
  // face, 2 and not 1.
  EXPECT_EQ(plate.toLocalFace(5), 2);
  // A number outside 1 to 6 comes back unchanged.
  EXPECT_EQ(plate.toLocalFace(7), 7);
  EXPECT_EQ(plate.toLocalAxis(3).axis, 1);
  EXPECT_TRUE(plate.toLocalAxis(3).reversed);
  EXPECT_EQ(plate.toGlobalSide(1, Side::low), Side::high);
  // A turn about global x leaves the local z direction on that axis, so global axis 1 still
  // answers to local axis 3, while the other two directions are now oblique.
  plate.rotateAboutLine({1, 0, 0}, {}, 10);
  EXPECT_EQ(plate.toLocalAxis(1).axis, 3);
}

TEST(PRJTransfObj, StretchesFacesAndResizesAroundItsCorner) {
  // Only notes the size it is asked for and does not resize, so the box keeps its extent of 1 and
  // shows nothing but the moves.
  struct Resizable : TestBlock {
    void setGlobalSize(const Vector3D& size, int) override { asked = size; }
    Vector3D asked;
  } block;
  // Both x faces move by 0.1, so the lower corner shifts while the requested size stays 1.
  block.stretchFaces({0.1, 0, 0}, {1, Side::low}, {1, Side::high});
  EXPECT_EQ(block.getGlobalBox().lowerCorner(), (Vector3D{0.1, 0, 0}));
  EXPECT_EQ(block.asked, (Vector3D{1, 1, 1}));
  // A size of 0 keeps the present extent: {0, 2, 1} asks for {1, 2, 1}. The corner moves by the
  // second argument alone, from 0.1 to 1.1.
  block.resizeAndMoveGlobal({0, 2, 1}, {1, 0, 0});
  EXPECT_EQ(block.getGlobalBox().lowerCorner(), (Vector3D{1.1, 0, 0}));
  EXPECT_EQ(block.asked, (Vector3D{1, 2, 1}));
}

TEST(PRJTransfObj, DescribesMirroredPlacesAsRightHanded) {
  TestBlock block;
  EXPECT_EQ(block.getRelativeAxisMapping(), 0);
  block.mirror({0, 0, 1}, {});
  EXPECT_EQ(block.getRelativeAxisMapping(), 2);
  // After the mirror the block fills z from -1 to 0 and its own z points down. The frame is made
  // right-handed by turning z up again and starting from the other end, hence the origin at -1.
  const PRJTransfObj::Frame frame = block.getRelativeOrientationMatrix();
  EXPECT_EQ(frame.matrix[2], (Vector3D{0, 0, 1}));
  EXPECT_EQ(frame.origin, (Vector3D{0, 0, -1}));
  // The substitute origin depends on the extent, so it follows the scaling: the block now fills z
  // from -0.2 to 0.
  block.scaleLocal({1, 1, 0.2});
  EXPECT_EQ(block.getRelativeOrientationMatrix().origin, (Vector3D{0, 0, -0.2}));
  AxisTurn turn{1, 30};
  // Mirroring in z reverses the sense of a turn about x, so 30 degrees become -30.
  block.correctAngleForMirror(turn);
  EXPECT_EQ(turn.degrees, -30);
  // Sense 3 is exchanged for 4 by the mirror, while sense 1 is unaffected.
  EXPECT_EQ(block.swapSenseForMirror(3), 4u);
  EXPECT_EQ(block.swapSenseForMirror(1), 1u);
}

TEST(PRJTransfObj, CopiesKeepPlaceButNoLinks) {
  // A grid of one cell whose line n lies at n; the tests below compare its address.
  struct Holder : GeomGridInterface {
    int getNumCells(int) const override { return 1; }
    double getLinePosition(int line, int) const override { return line; }
    GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox&, int) override { return nullptr; }
    std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox&, int) override { return {this}; }
    ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override { return box; }
  };
  auto holder = std::make_unique<Holder>();
  PRJAssembly parent;
  TestBlock* const block = parent.addChild(std::make_unique<TestBlock>());
  block->translateLocal({1, 0, 0});
  // Sets a rotation that is kept as axis and angle and also shows in the orientation. The copy
  // below has only the orientation.
  block->setRotation({3, 90});
  block->grid.holder = holder.get();
  block->grid.level = 4;
  EXPECT_EQ(block->findRegionObject(), holder.get());
  EXPECT_TRUE(block->isHeldByGrid(*holder));

  const TestBlock copy(*block);
  // The block does not own the grid, so the link is cleared before the grid is destroyed. The copy
  // was made earlier, and a link carried over into it would now dangle.
  block->grid.holder = nullptr;
  holder.reset();
  EXPECT_EQ(copy.getParent(), nullptr);
  EXPECT_EQ(copy.grid.level, 4u);
  EXPECT_EQ(copy.getRelativeOrigin(), (Vector3D{1, 0, 0}));
  // The axis is back at 0, but the turn is not lost: the first row of the orientation still sends
  // x to y.
  EXPECT_EQ(copy.getRotation().axis, 0u);
  EXPECT_EQ(copy.getOrientation().row(0), (Vector3D{0, 1, 0}));
  EXPECT_EQ(TestBlock(copy).findRegionObject(), nullptr);
}

TEST(PRJTransfObj, NamesItsPathFromTheNearestAssembly) {
  PRJAssembly root, *box = root.addChild(std::make_unique<PRJAssembly>());
  root.setName("Root Assembly");
  box->setName(" Box ");
  PRJTransfObj* const block = box->addChild(std::make_unique<TestBlock>(" Block 1 "));
  // The path begins at the assembly that holds the block, so the root is absent, and spaces around
  // both names are dropped.
  EXPECT_EQ(block->getPathName(), "Box->Block 1");
  EXPECT_EQ(box->getPathName(), "Box");
  // A blank name leaves nothing behind the arrow, and the object can still be found by that path.
  block->setName("  ");
  EXPECT_EQ(block->getPathName(), "Box->");
  EXPECT_EQ(root.findByFullName("Box->"), block);
}

TEST(PRJTransfObj, SplitsNumbersOffNames) {
  // The number follows the last colon. An empty number counts as 0; one with other characters in
  // it, or one too large for an int, gives -1 and leaves the name whole.
  const struct {
    const char *name, *base;
    int number;
  } cases[] = {{"Fan:12", "Fan", 12}, {"Fan:", "Fan", 0},  {"Fan:1a", "Fan:1a", -1},
               {"Fan", "Fan", -1},    {"a:b:3", "a:b", 3}, {"F:12345678901234567890", "F:12345678901234567890", -1}};
  for (const auto& [name, base, number] : cases) {
    EXPECT_EQ(splitNameIndex(name).base, base);
    EXPECT_EQ(splitNameIndex(name).number, number) << name;
  }
  // Mode 2 trims both ends, 0 the front and 1 the back.
  EXPECT_EQ(trimString("  a b  ", 2, ' '), "a b");
  EXPECT_EQ(trimString("  a b  ", 0, ' '), "a b  ");
  EXPECT_EQ(trimString("  a b  ", 1, ' '), "  a b");
  // A string of nothing but spaces is returned untouched, not emptied.
  EXPECT_EQ(trimString("  ", 2, ' '), "  ");
}

TEST(PRJTransfObj, IsInactiveInsideAnIgnoredAssembly) {
  PRJAssembly root;
  PRJTransfObj* const block = root.addChild(std::make_unique<TestBlock>());
  EXPECT_TRUE(block->isEffectivelyActive());
  root.setAvailabilityMask(ignoredGeometry);
  EXPECT_FALSE(block->isEffectivelyActive());
  // Cleared first, so that the next answer depends on the deactivated flag alone.
  root.setAvailabilityMask(availabilityUnset);
  root.state.deactivated = 1;
  EXPECT_FALSE(block->isEffectivelyActive());
}

TEST(PRJTransfObj, KeepsGridConstraintsByAxisAndAnalysis) {
  TestAttribute both(AttributeType::gridConstraint), electromagnetic(AttributeType::gridConstraint);
  both.setAvailabilityMask(allAnalysesMask);
  electromagnetic.setAvailabilityMask(emAnalysis | electronicsMarket);
  TestBlock block;
  block.attachGridConstraint(both, 1);
  // Two constraints share axis 1 because their masks differ. For emAnalysis, which both masks
  // cover, the one attached for it is found; for thermalAnalysis only the general one fits.
  block.attachGridConstraint(electromagnetic, 1);
  EXPECT_EQ(block.getGridConstraintAttribute(1, thermalAnalysis), &both);
  EXPECT_EQ(block.getGridConstraintAttribute(1, emAnalysis), &electromagnetic);
  EXPECT_EQ(block.getGridConstraintAttribute(2, thermalAnalysis), nullptr);
  TestAttribute next(AttributeType::gridConstraint);
  block.replaceGridConstraint(next, 1);
  EXPECT_EQ(block.getGridConstraintAttribute(1, thermalAnalysis), &next);
  // Replacing must also release the old constraint, or its use count would stay above 0.
  EXPECT_EQ(both.getUseCount(), 0u);
  // next is declared after the block and therefore destroyed before it, so the block has to let go
  // of it here.
  block.detachGridConstraint(1, thermalAnalysis);
  block.detachGridConstraint(1, emAnalysis);
}

TEST(PRJTransfObj, JoinsTheGroupsThatItsClassTakes) {
  PRJHotAisle hot;
  PRJColdAisle cold;
  TestBlock block;
  block.join(hot);
  // The block's class takes no cold aisle, so this has no effect and getGroup later gives null.
  block.join(cold);
  EXPECT_TRUE(block.canJoin(GroupKind::hotAisle));
  EXPECT_FALSE(block.canJoin(GroupKind::coldAisle));
  EXPECT_EQ(block.getGroup(GroupKind::hotAisle), &hot);
  EXPECT_EQ(block.getGroup(GroupKind::coldAisle), nullptr);
  block.leave(GroupKind::hotAisle);
  EXPECT_EQ(hot.getUseCount(), 0u);
}

TEST(PRJTransfObj, IsPlacedAnewByItsRecord) {
  PRJHotAisle hot;
  ObjectRecord record;
  {
    TestBlock block;
    block.join(hot);
    block.state = {7, 1, 2, 0.5, 1, 0, 3};
    block.rotateAboutLine({0, 0, 1}, {1, 1, 1}, 30);
    // The record outlives the block, which is destroyed at the end of this scope, so it must carry
    // the place and the serial of the group by itself.
    record = block.getObjectRecord(false);
  }
  EXPECT_EQ(record.state.deactivated, 0u);
  EXPECT_EQ(record.groups[0].serial, hot.getIdentity().serial);
  EXPECT_EQ(record.groups[1].serial, zynserial{});
  // With an empty serial the new object has to obtain one of its own.
  record.identity.serial = {};
  record.availabilityMask = 0x17D542;
  // The record came from a block, yet it places an assembly: the transform, with its turn about a
  // point off the origin, and the length unit 3 carry over.
  const PRJAssembly made(record);
  EXPECT_FALSE(made.getSerial().isInvalid());
  EXPECT_EQ(made.getAvailabilityMask(), availabilityUnset);
  EXPECT_EQ(made.getRelativeTransform(), Transform3D::makeRotation({0, 0, 1}, {1, 1, 1}, 30));
  EXPECT_EQ(made.state.lengthUnit, 3u);
}

// A constraint that inflates the low side by 1 and the high side by 2.
class Inflating : public TestAttribute, public GridConstIF {
 public:
  // It is attached to the block as an attribute and reaches the collector as a GridConstIF, so it
  // needs both bases.
  Inflating() : TestAttribute(AttributeType::gridConstraint) {}
  void setRecord(const GridConstraintAttributeRecord&) override {}
  GridConstraintAttributeRecord getRecord() const override { return {}; }
  uint32_t getReservedWord() const override { return 0; }
  bool hasMinimumSize() const override { return false; }
  float getMinimumSize() const override { return 1e30f; }
  std::optional<float> getMaximumSize() const override { return std::nullopt; }
  std::optional<uint32_t> getMinimumNumber() const override { return std::nullopt; }
  float getInflation(Side side, int, const ZYNDoubleBox&) const override { return side == Side::low ? 1 : 2; }
  bool hasInflation(Side, int, const ZYNDoubleBox&) const override { return true; }
  bool isConstraining(Side, int, const ZYNDoubleBox&) const override { return true; }
  std::unique_ptr<GridConstIF> makeInflationConstraint(Side) const override { return nullptr; }
};

// Notes what a block hands over. Boxes add up, whereas constraints are overwritten by a later
// call.
struct Collected : GridCollector {
  void insertPoint(const Vector3D&) override {}
  bool addBoxFaces(const ZYNDoubleBox&, KeyPointCreator* object) override { return boxes.push_back(object), true; }
  void applyBoxConstraints(const ZYNDoubleBox&, const std::array<GridConstIF*, 3>& all, GridSpace*) override {
    constraints = all;
  }
  std::vector<KeyPointCreator*> boxes;
  std::array<GridConstIF*, 3> constraints{};
};

TEST(PRJTransfObj, HandsItsConstraintsOverInGlobalDirections) {
  Inflating constraint;
  TestBlock block;
  Collected collected;
  block.addToGridCollector(&collected, nullptr);
  block.addGridConstraintsToCollector(&collected);
  EXPECT_EQ(collected.boxes.size(), 1u);
  // Without constraints the collector still gets its call, with null for the three directions.
  EXPECT_EQ(collected.constraints, (std::array<GridConstIF*, 3>{}));

  block.attachGridConstraint(constraint, 1);
  block.rotateAboutLine({0, 0, 1}, {}, -90);  // its x runs along -y
  block.addToGridCollector(&collected, nullptr);
  block.addGridConstraintsToCollector(&collected);
  // A null collector is accepted and leaves the earlier result standing.
  block.addGridConstraintsToCollector(nullptr);
  EXPECT_EQ(collected.boxes.size(), 1u);
  // The array is ordered by global direction: the constraint on local axis 1 arrives in the place
  // of y.
  EXPECT_EQ(collected.constraints, (std::array<GridConstIF*, 3>{nullptr, &constraint, nullptr}));

  const ZYNDoubleBox plain = block.getInflatedBox();
  EXPECT_TRUE(plain.equals(ZYNDoubleBox(0, 1, -1, 0, 0, 1)));
  block.resetInflationBox();
  // The block fills y from -1 to 0. Its local low side lies at y = 0 and grows by 1 to 1; its high
  // side lies at -1 and grows by 2 to -3.
  EXPECT_TRUE(block.getInflatedBox().equals(ZYNDoubleBox(0, 1, -3, 1, 0, 1)));
}

TEST(PRJTransfObj, NotesWhereItsFacesLandInTheGrid) {
  TestBlock block;
  block.resetInflationBox();
  // Without a side the nearer face is taken: 0.4 becomes the low bound of 0 to 1, and the tie at
  // 0.5 on axis 2 goes to the high one.
  block.addKeyPoints(0.4f, 1, std::nullopt);
  block.addKeyPoints(0.5f, 2, std::nullopt);
  // A given side wins over distance: 0.25 lies nearer to the low face but becomes the high bound.
  block.addKeyPoints(0.25f, 3, Side::high);
  // Axes count from 1 here, so axis 0 changes nothing.
  block.addKeyPoints(9, 0, Side::low);
  const std::array<std::array<float, 2>, 3> expected{{{0.4f, 1}, {0, 0.5f}, {0, 0.25f}}};
  EXPECT_EQ(block.grid.bounds, expected);
  EXPECT_TRUE(block.getInflationBox(3).usable);

  block.markThin(1, Side::low, 0.01f);
  block.markThin(3, Side::high, 0.01f);
  // A thickness of 0 sets no flag; otherwise this would add 8.
  block.markThin(2, Side::high, 0);
  // The bit is twice the axis counted from 0, plus 1 for the high side: axis 1 low gives 1, axis 3
  // high gives 32.
  EXPECT_EQ(block.grid.thinFlags, 1u + 32u);
  // A mask of several flags needs them all: 36 is 32 + 4, and 4 is not set.
  EXPECT_TRUE(block.hasThinFlag(32) && !block.hasThinFlag(36));
}

TEST(PRJTransfObj, UsesTheBoxOfTheSpaceThatStandsInForIt) {
  TestBlock block, around;
  block.resetInflationBox();
  // Dimensions count from 0 here. Without a space standing in for the block there is no gap to
  // report.
  EXPECT_FALSE(block.getReferenceGapBox(Side::low, 0));
  around.grid.bounds = {{{-1, 2}, {0, 1}, {0, 1}}};
  block.grid.inflationSpace = &around;
  // The gap is what lies between the two boxes: -1 to 0 below the block in x and 1 to 2 above it.
  // In y the boxes coincide, so there is none.
  EXPECT_TRUE(block.getReferenceGapBox(Side::low, 0)->equals(ZYNDoubleBox(-1, 0, 0, 1, 0, 1)));
  EXPECT_TRUE(block.getReferenceGapBox(Side::high, 0)->equals(ZYNDoubleBox(1, 2, 0, 1, 0, 1)));
  EXPECT_FALSE(block.getReferenceGapBox(Side::high, 1));
  EXPECT_TRUE(block.getEffectiveInflationBox(3).box.equals(ZYNDoubleBox(-1, 2, 0, 1, 0, 1)));

  around.grid.bounds[0] = {0, 0};  // flat in x
  const auto usable = [&](int dimension) { return around.getInflationBox(dimension).usable; };
  // 3 asks for the three dimensions together and fails because x is flat; 4 is out of range.
  EXPECT_TRUE(!usable(0) && usable(1) && usable(2) && !usable(3) && !usable(4));
}

TEST(PRJTransfObj, TellsThePowerOfItsThermalAttribute) {
  TestAttribute thermal(AttributeType::thermal, 2.5f);
  TestBlock block;
  double power = -1;
  // Without a thermal attribute both calls fail and must leave the caller's value as it was.
  EXPECT_FALSE(block.getTotalPower(power) || block.getFixedPower(power));
  EXPECT_EQ(power, -1);
  block.attachAttribute(thermal);
  EXPECT_TRUE(block.getTotalPower(power));
  EXPECT_EQ(power, 2.5);
  EXPECT_TRUE(block.hasAttributeOfType(AttributeType::thermal));
  EXPECT_FALSE(block.hasAttributeOfType(AttributeType::material));
  block.detachAttribute(AttributeType::thermal);
}

}  // namespace
