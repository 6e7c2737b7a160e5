/*
 * Checks a hole in a wall: how it may move, what it takes from the wall, and how records and data
 * sets describe and restore it. The tests in a wall build a HoleyWall with a size and a direction,
 * add a hole from a HoleRecord and compare boxes. The two plane coordinates of a record run along
 * the axes other than the wall's direction, in ascending order: x and z for direction 2, y and z
 * for direction 1. Edits go through fillDataSet and applyDataSet, which puts the replaced values
 * in its second set, and that set later serves as the undo.
 */
#include <gtest/gtest.h>

#include <limits>

#include "data/DataChangeRecord.h"
#include "datasets/HoleDataSet.h"
#include "geometry/PRJRegionCuboid.h"
#include "support/FakeResolver.h"
#include "support/HoleyWall.h"
#include "support/ModelObjects.h"
#include "support/SettingsEdits.h"
#include "support/SheetLayout.h"

namespace {

using zyndata::HoleDataSet;

// From 3 to 4 along x and from 1 to 3 along z, through a wall that is 2 thick along y.
HoleRecord window() {
  HoleRecord record;
  record.identity.setName("Window");
  record.planePosition = {3, 1};
  record.planeSize = {1, 2};
  return record;
}

// Whatever a move says about y is dropped: the hole goes on reaching from 0 to 2, through the
// whole wall. In the plane it is free and may even pass the wall's edge, as the resized one does
// with z up to 6 in a wall that ends at 5.
TEST(PRJHole, StaysInTheWallWhateverMovesIt) {
  const struct {
    const char* what;
    void (*move)(PRJHole& hole);
    ZYNDoubleBox expected;
  } cases[] = {{"along and across",
                [](PRJHole& hole) {
                  hole.translateLocal({1, 7, 0});
                },
                {4, 5, 0, 2, 1, 3}},
               {"stretched",
                [](PRJHole& hole) {
                  // Scaling is about the wall's origin, so the position doubles with the size: 3
                  // to 4 becomes 6 to 8.
                  hole.scaleLocal({2, 3, 1});
                },
                {6, 8, 0, 2, 1, 3}},
               {"turned",
                [](PRJHole& hole) {
                  // A quarter turn about the corner at x 3, z 1 swaps the sizes, 1 by 2 becoming 2
                  // by 1, and lays the hole on the low side of x 3.
                  hole.rotateAboutLine({0, 1, 0}, {3, 0, 1}, -90);
                },
                {1, 3, 0, 2, 1, 2}},
               {"mirrored",
                [](PRJHole& hole) {
                  hole.mirror({1, 0, 0}, {});
                },
                {-4, -3, 0, 2, 1, 3}},
               {"resized",
                [](PRJHole& hole) {
                  hole.setGlobalSize({5, 5, 5}, 0);
                },
                {3, 8, 0, 2, 1, 6}},
               {"placed",
                [](PRJHole& hole) {
                  hole.moveOriginTo({0.5, 1, 0.5});
                },
                {0.5, 1.5, 0, 2, 0.5, 2.5}},
               {"squashed",
                [](PRJHole& hole) {
                  // A factor of 0 takes the position to 0, but the width comes out as 1 instead of
                  // vanishing.
                  hole.scaleLocal({0, 1, 1});
                },
                {0, 1, 0, 2, 1, 3}}};
  for (const auto& [what, move, expected] : cases) {
    HoleyWall wall({10, 2, 5}, 2);
    PRJHole& hole = wall.addHole(window());
    EXPECT_TRUE(hole.getRelativeExtentBox().equals(ZYNDoubleBox(3, 4, 0, 2, 1, 3)));
    const int before = wall.changes;
    move(hole);
    EXPECT_TRUE(hole.getRelativeExtentBox().equals(expected)) << what << ' ' << hole.getRelativeExtentBox();
    EXPECT_GT(wall.changes, before);
  }
}

TEST(PRJHole, FollowsItsWall) {
  HoleyWall wall({10, 2, 5}, 2);
  PRJHole& hole = wall.addHole(window());
  EXPECT_EQ(hole.getThickness(), 2);
  wall.size.y = 0.5;
  wall.collapsedTo = 3;
  wall.refit();
  hole.setCollapse(1, 3);  // it is collapsed with the wall alone
  EXPECT_EQ(hole.getThickness(), 0.5);
  // Collapse value 3 puts the hole on the high face, so y is 0.5 at both ends, while the thickness
  // is still reported.
  EXPECT_TRUE(hole.getBoxInParent().equals(ZYNDoubleBox(3, 4, 0.5, 0.5, 1, 3)));
  // Two answers in one number: collapsed to 3 in direction 2, and not the 1 and 3 the hole was
  // asked for.
  EXPECT_EQ(hole.getCollapsedTo() * 10 + hole.getCollapseDirection(), 32);

  wall.collapsedTo = 0;
  wall.direction = 1;  // the hole keeps its place and size across the wall
  wall.refit();
  EXPECT_EQ(hole.getCollapsedTo(), 0);
  // Through the wall is now x, so the depth is the wall's 10, and the first plane coordinate, 3 to
  // 4, passes from x to y.
  EXPECT_TRUE(hole.getRelativeExtentBox().equals(ZYNDoubleBox(0, 10, 3, 4, 1, 3))) << hole.getRelativeExtentBox();

  // True for the axis through the wall, given in global terms: a quarter turn about z points the
  // wall's x along global y, so the answer passes from 1 to 2.
  EXPECT_TRUE(hole.canResizeInDirection(1) && !hole.canResizeInDirection(2));
  wall.rotateAboutAxis('z', 90);
  EXPECT_TRUE(hole.canResizeInDirection(2) && !hole.canResizeInDirection(1));
  EXPECT_EQ(hole.getRepresentative(), nullptr);
  wall.represented = &hole;
  EXPECT_EQ(hole.getRepresentative(), &wall);
}

TEST(PRJHole, StandsAloneAsAnyCuboid) {
  HoleRecord record = window();
  record.holeThickness = 0.25;
  PRJHole hole(record), plain;
  // With no wall to hold it the hole also moves across its plane, here x and y: the 9 along z is
  // kept, and its own thickness gives 9 to 9.25.
  hole.translateLocal({1, 0, 9});
  EXPECT_TRUE(hole.getRelativeExtentBox().equals(ZYNDoubleBox(4, 5, 1, 3, 9, 9.25))) << hole.getRelativeExtentBox();
  hole.rotateAboutAxis('z', 30);
  const Transform3D place = hole.getRelativeTransform();
  hole.setFromRecord(hole.getRecord(), nullptr, nullptr);  // which does not tell the angle
  // As the record has no angle, setFromRecord must keep the present turn of 30 degrees instead of
  // resetting it.
  EXPECT_EQ(hole.getRelativeTransform().toPlainRecord(), place.toPlainRecord());
  EXPECT_EQ(hole.getRepresentative(), nullptr);
  EXPECT_FALSE(hole.canResizeInDirection(3));
  plain.translateLocal({1, 0, 0});
  EXPECT_TRUE(plain.getRelativeExtentBox().equals(ZYNDoubleBox(1, 2, 0, 1, 0, 1)));
  EXPECT_EQ(plain.getHoleKind() * 100 + plain.getModelLevel() * 10 + plain.getFacePosition(), 21u);
}

TEST(PRJHole, IsDescribedByItsRecord) {
  TestAttribute material(AttributeType::material), resistance(AttributeType::resistance), fluid(AttributeType::fluid);
  HoleRecord record = window();
  record.holeModelLevel = 1;
  record.holeThickness = 0.1;
  record.firstReserved = {7, 8};
  PRJHole hole(record, &material);
  EXPECT_FALSE(hole.canAttachAttribute(AttributeType::fluid) || hole.attachAttribute(fluid));
  EXPECT_EQ(hole.getAttributeOrigin(AttributeType::material), AttributeOrigin::object);
  HoleRecord written = hole.getRecord();
  EXPECT_EQ(written.material, material.getIdentity());
  EXPECT_EQ(written.resistance, EntityRecord());
  EXPECT_EQ(written.planePosition, record.planePosition);
  EXPECT_EQ(written.planeSize, record.planeSize);
  EXPECT_EQ(written.firstReserved, record.firstReserved);
  EXPECT_EQ(written.identity.getName(), "Window");

  written.holeKind = 2;
  written.planeSize[1] = 4;
  EXPECT_TRUE(hole.setFromRecord(written, nullptr, &resistance));
  EXPECT_EQ(hole.getMaterial<TestAttribute>(), &material);
  // The mask follows the kind: 2, a slot, gives emAnalysis, and going back to 0 at the end unsets
  // it.
  EXPECT_EQ(hole.getAvailabilityMask(), emAnalysis);
  EXPECT_EQ(PRJHole(hole).getPlane().size[1], 4);
  // A position that is not finite refuses the whole record. Name and kind differ as well, to show
  // that nothing is taken over from a refused one.
  for (const double wrong : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
    HoleRecord refused = written;
    refused.planePosition[0] = wrong;
    refused.holeKind = 0;
    refused.identity.setName("Other");
    EXPECT_FALSE(hole.setFromRecord(refused, nullptr, nullptr));
    EXPECT_STREQ(hole.getName(), "Window");
    EXPECT_TRUE(hole.isSlot());
  }
  written.holeKind = 0;
  hole.setFromRecord(written, nullptr, nullptr);
  EXPECT_EQ(hole.getAvailabilityMask(), availabilityUnset);
}

TEST(PRJHole, TakesEveryEditBack) {
  HoleyWall wall({10, 2, 5}, 2);
  HoleRecord record = window();
  record.holeModelLevel = 1;
  record.holeThickness = 0.125;
  record.holeReplaceWith = 1;
  PRJHole& hole = wall.addHole(record);
  const auto make = [] { return std::make_unique<HoleDataSet>(nullptr); };
  int told = 0;
  const auto apply = [&](HoleDataSet& next, HoleDataSet& previous) {
    zyndata::DataChangeRecord changes;
    hole.applyDataSet(next, previous, changes);
    told += changes.has(zyndata::Change::geometry) || changes.has(zyndata::Change::parameter);
  };
  const auto read = [&] {
    const HoleRecord now = hole.getRecord();
    // Numbers are compared as raw bytes, because std::to_string prints six decimals and would hide
    // a small drift after an undo.
    std::string all(reinterpret_cast<const char*>(&hole.getRelativeTransform()), sizeof(Transform3D));
    for (const double number : {now.planeSize[0], now.planeSize[1], now.holeThickness}) {
      all.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    return all + std::to_string(now.holeModelLevel) + std::to_string(now.holePosition) +
           std::to_string(now.holeReplaceWith) + std::to_string(now.constructionLengthUnit);
  };
  EXPECT_GE(countUndoneEdits(
                make, [&](HoleDataSet& set) { hole.fillDataSet(set); }, apply, read, told),
            12);

  HoleDataSet deep(nullptr), undo(nullptr);
  hole.fillDataSet(deep);
  // Level 2 makes the hole as deep as the wall, whatever its own thickness; the undo must bring
  // back level 1 and with it 0.125.
  deep.holeModelLevel.setValue(2);
  apply(deep, undo);
  EXPECT_EQ(hole.getThickness(), 2);
  apply(undo, deep);
  EXPECT_EQ(hole.getThickness(), 0.125);
}

TEST(PRJHole, TakesBackWhatFillsIt) {
  FakeResolver resolver;
  TestAttribute material(AttributeType::material), resistance(AttributeType::resistance);
  resolver.addAttribute(AttributeType::material, "Glass", &material);
  resolver.addAttribute(AttributeType::resistance, "Mesh", &resistance);
  HoleyWall wall({10, 2, 5}, 2);
  PRJHole& hole = wall.addHole(window());
  auto data = std::make_unique<HoleDataSet>(&resolver);
  hole.fillDataSet(*data);
  data->holeMaterial.setAttachment(&material, false);
  data->holeResistance.setAttachment(&resistance, false);
  // Each round applies what the round before replaced, so filled and empty take turns. A set that
  // loses an attachment on the way shows up in a later round.
  for (const bool isDone : {true, false, true, false}) {
    auto replaced = std::make_unique<HoleDataSet>(&resolver);
    zyndata::DataChangeRecord record;
    hole.applyDataSet(*data, *replaced, record);
    EXPECT_EQ(hole.getMaterial<TestAttribute>(), isDone ? &material : nullptr);
    EXPECT_EQ(hole.getResistance<TestAttribute>(), isDone ? &resistance : nullptr);
    EXPECT_TRUE(record.isAttributeChanged(AttributeType::material) && !record.has(zyndata::Change::geometry));
    data = std::move(replaced);
  }
}

// Length and width are named after the axes of the plane. Replacement 1 adds the material and 2
// the resistance, both with the model level; level 1 also adds position and thickness.
TEST(PRJHole, ShowsTheSettingsThatMatter) {
  using Keys = std::vector<std::string_view>;
  const struct {
    int direction;
    uint32_t replaceWith, level;
    Keys shown;
  } cases[] = {{1, 0, 0, {"holeLengthY", "holeWidthZ", "holeReplaceWith"}},
               {2, 1, 2, {"holeLengthX", "holeWidthZ", "holeReplaceWith", "holeMaterial", "holeModelLevel"}},
               {3,
                2,
                1,
                {"holeLengthX", "holeWidthY", "holeReplaceWith", "holeResistance", "holeModelLevel", "holePosition",
                 "holeThickness"}}};
  for (const auto& [direction, replaceWith, level, shown] : cases) {
    HoleyWall wall({1, 1, 1}, direction);
    HoleRecord record;
    record.holeReplaceWith = replaceWith;
    record.holeModelLevel = level;
    PRJHole& hole = wall.addHole(record);
    HoleDataSet set(nullptr);
    hole.fillDataSet(set);
    EXPECT_EQ(shownOn(set, "Hole"), shown) << direction;
    EXPECT_FALSE(set.size.valid || set.collapse.valid || set.getAttachmentDataSet().material.valid);
    hole.showPositionsForHost(set);
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(set.position[i].visibility == zyndata::Visibility::hidden, i + 1 == direction);
    }
  }
}

TEST(PRJHole, TellsTheGridWhereASlotEnds) {
  HoleyWall wall({1, 1, 0.25}, 3);
  HoleRecord record;
  record.identity.setName("A slot with a name of its own");
  record.planePosition = {0.125, 0.5};
  record.planeSize = {0.5, 0.0625};
  record.holeKind = 1;
  PRJHole& slot = wall.addHole(record);
  // Three axes in one number: the hole runs along 3, its length along 1, its width along 2. They
  // are global, so turning the wall about x swaps 2 and 3.
  EXPECT_EQ(slot.getGlobalHoleAxis() * 100 + slot.getSlotLengthAxis() * 10 + slot.getSlotWidthAxis(), 312);
  wall.rotateAboutAxis('x', 90);
  EXPECT_EQ(slot.getGlobalHoleAxis() * 100 + slot.getSlotLengthAxis() * 10 + slot.getSlotWidthAxis(), 213);
  EXPECT_EQ(slot.getSlotLength(), 0.5f);
  EXPECT_EQ(slot.getSlotWidth(), 0.0625f);
  EXPECT_EQ(slot.getHostGlobalThickness(), 0.25f);

  const struct {
    // With both ends wanted the region spans the slot. With one it starts at that end and is 1
    // long, so only its low face marks an end: the high end is 0.125 + 0.5 = 0.625, giving 0.625
    // to 1.625.
    bool low, high;
    double from, to;
  } cases[] = {{true, true, 0.125, 0.625}, {true, false, 0.125, 1.125}, {false, true, 0.625, 1.625}};
  EXPECT_EQ(slot.createSlotEndPoints(), nullptr);
  for (const auto& [low, high, from, to] : cases) {
    slot.slotEndLow = low;
    slot.slotEndHigh = high;
    const auto region = slot.createSlotEndPoints();
    ASSERT_TRUE(region);
    EXPECT_TRUE(region->getGlobalBox().equals(ZYNDoubleBox(from, to, -1e10, 1e10, -1e10, 1e10)))
        << region->getGlobalBox();
    EXPECT_STREQ(region->getName(), "A slot with a name of its own:SL");
  }
  // A copy drops the request for the ends, which the last case left set.
  EXPECT_FALSE(PRJHole(slot).slotEndHigh);

  record.holeKind = 0;
  PRJHole& hole = wall.addHole(record);
  hole.enableBothSlotEnds();
  // Kind 0 is no slot: both ends are asked for and still nothing is made.
  EXPECT_EQ(hole.createSlotEndPoints(), nullptr);
  EXPECT_EQ(hole.getSlotLengthAxis() + hole.getSlotWidth() + hole.getHostGlobalThickness(), 0);
  record.planeSize = {0.25, 0.25};
  record.holeKind = 2;
  // The wall is still turned, so its second axis points along global 3.
  EXPECT_EQ(wall.addHole(record).getSlotLengthAxis(), 3);  // a square one lies along the second axis
  PRJHole alone(record);
  alone.enableBothSlotEnds();
  EXPECT_EQ(alone.getSlotLengthAxis(), 0);
  EXPECT_EQ(alone.createSlotEndPoints(), nullptr);
}

}  // namespace
