/*
 * Covers resistances, which can be collapsed to a plate and then tilted. The tilt is kept apart
 * from the transform, so there are two sizes: the untilted one in the scale factors and that of
 * the box around the tilted plate. Setting a size or moving a face works on the box, and the plate
 * follows as its diagonal with a new length and angle. An uncollapsed resistance, or one whose
 * tilt axis is its normal or no axis at all, takes sizes directly.
 */
#include <gtest/gtest.h>

#include "data/DataChangeRecord.h"
#include "datasets/ResistanceObjectDataSet.h"
#include "geometry/PRJResistanceCuboid.h"
#include "model/PRJAssembly.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SheetLayout.h"

namespace {

using zyndata::ResistanceObjectDataSet;

// Gives 2 by 3 by 1, collapsed to its low plane. The thickness of 1 stays in the scale factors
// although the plate is flat.
PRJResistanceCuboid plate(int collapseDirection, AxisTurn tilt) {
  PRJResistanceCuboid plate(EntityRecord{}, {0, 0, 0}, {2, 3, 1});
  plate.setCollapse(1, collapseDirection);
  plate.setRotation(tilt);
  return plate;
}

TEST(PRJResistanceCuboid, FillsTheBoxThatIsAskedForWithItsDiagonal) {
  // In a box of 3 along y and 4 along z the diagonal is 5. A plate lying along y rises at atan(4 /
  // 3) = 53.13 degrees, one standing along z leans at atan(3 / 4) = 36.87. The sign of the old
  // tilt is kept, and a tilt of 0 becomes positive.
  const struct {
    int collapseDirection;
    AxisTurn tilt;
    double degrees;  // afterwards
    Vector3D untilted;
  } cases[] = {{3, {1, 30}, 53.13010235415598, {2, 5, 1}},
               {3, {1, -30}, -53.13010235415598, {2, 5, 1}},
               {3, {1, 0}, 53.13010235415598, {2, 5, 1}},
               {2, {1, 30}, 36.86989764584402, {2, 3, 5}},
               {3, {3, 30}, 30, {2, 3, 4}},  // about its normal it cannot be tilted
               {3, {0, 30}, 30, {2, 3, 4}}};
  for (const auto& [collapseDirection, tilt, degrees, untilted] : cases) {
    PRJResistanceCuboid resistance = plate(collapseDirection, tilt);
    const Vector3D origin{5, 6, 7};
    resistance.setGlobalPosition(origin);
    resistance.setGlobalSize({2, 3, 4}, 1);
    EXPECT_DOUBLE_EQ(resistance.getRotation().degrees, degrees);
    EXPECT_EQ(resistance.getRelativeTransform().getScaleFactors(), untilted);
    EXPECT_EQ(resistance.getGlobalOrigin(), origin);
    if (tilt.axis == 1) {
      EXPECT_EQ(resistance.computeGlobalBoundingBox().size(), (Vector3D{2, 3, 4}));
    }
  }
  PRJResistanceCuboid box = plate(3, {1, 30});
  // Without a collapse there is no diagonal to fit, so the box is simply scaled.
  box.clearCollapse();
  box.setGlobalSize({2, 3, 4}, 0);
  EXPECT_EQ(box.getRelativeExtentSize(), (Vector3D{2, 3, 4}));
  EXPECT_EQ(box.computeGlobalBoundingBox().size(), (Vector3D{2, 3, 4}));
}

TEST(PRJResistanceCuboid, FillsItInATurnedAssembly) {
  PRJAssembly room;
  auto* const resistance = room.addChild(std::make_unique<PRJResistanceCuboid>(plate(3, {1, 30})));
  room.rotateAboutAxis('z', 90);
  resistance->setGlobalSize({3, 2, 4}, 0);
  EXPECT_EQ(resistance->computeGlobalBoundingBox().size(), (Vector3D{3, 2, 4}));
  // The room's quarter turn lays global x along the plate's y. The 3 asked there and the 4 in
  // height give the diagonal of 5, while the 2 goes to its own x.
  EXPECT_EQ(resistance->getRelativeTransform().getScaleFactors(), (Vector3D{2, 5, 1}));
}

TEST(PRJResistanceCuboid, StretchesItsFacesWhereTheyAre) {
  // At 30 degrees the plate covers 3 * cos(30) = 2.598 along y and 1.5 along z. Moving the high
  // face up by 0.5 gives 2, moving the low one up gives 1. The origin lies on the low edge for a
  // positive tilt and on the high edge for a negative one, and moves only with that edge.
  const struct {
    double degrees;
    PRJTransfObj::Face face;
    Vector3D origin, size;
  } cases[] = {{30, {3, Side::high}, {0, 0, 0}, {2, 2.598076211353316, 2}},
               {30, {3, Side::low}, {0, 0, 0.5}, {2, 2.598076211353316, 1}},
               {-30, {3, Side::high}, {0, 0, 0.5}, {2, 2.598076211353316, 2}},
               {-30, {3, Side::low}, {0, 0, 0}, {2, 2.598076211353316, 1}}};
  for (const auto& [degrees, face, origin, size] : cases) {
    PRJResistanceCuboid resistance = plate(3, {1, degrees});
    resistance.stretchFaces({0, 0, 0.5}, face, {0, Side::low});
    EXPECT_EQ(resistance.getGlobalOrigin(), origin) << degrees;
    EXPECT_EQ(resistance.computeGlobalBoundingBox().size(), size) << degrees;
  }
  PRJResistanceCuboid moved = plate(3, {1, 30});
  // Both faces across x move by the same amount, so the plate is shifted and not stretched.
  moved.stretchFaces({0.5, 0, 0}, {1, Side::low}, {1, Side::high});
  EXPECT_EQ(moved.getGlobalOrigin(), (Vector3D{0.5, 0, 0}));
}

TEST(PRJResistanceCuboid, KeepsItsOtherFacesWhenOneIsMoved) {
  for (const int plane : {1, 2, 3}) {  // the low face, the middle or the high face
    PRJResistanceCuboid resistance = plate(3, {1, 30});
    resistance.setCollapse(plane, 3);
    const ZYNDoubleBox before = resistance.computeGlobalBoundingBox();
    // The box grows along y from 2.598 to 3.098 at the same height, so the tilt falls from 30 to
    // about 25.8 degrees. The other sides must hold still through that change, whichever plane the
    // plate lies in.
    resistance.stretchFaces({0, 0.5, 0}, {2, Side::high}, {0, Side::low});
    const ZYNDoubleBox after = resistance.computeGlobalBoundingBox();
    EXPECT_LT((after.lowerCorner() - before.lowerCorner()).length(), 1e-12) << plane;
    EXPECT_LT((after.upperCorner() - before.upperCorner() - Vector3D{0, 0.5, 0}).length(), 1e-12) << plane;
  }
}

TEST(PRJResistanceCuboid, IsScaledWithTheBoxAroundIt) {
  PRJResistanceCuboid resistance = plate(3, {1, -30});
  const ZYNDoubleBox before = resistance.computeGlobalBoundingBox();
  // The first vector holds factors and the second a shift. A factor of 0 leaves its extent alone,
  // as a 1 does, so x doubles from 2 to 4 and the tilt stays the same.
  resistance.resizeAndMoveGlobal({2, 1, 0}, {0, 0, 1});
  const ZYNDoubleBox after = resistance.computeGlobalBoundingBox();
  EXPECT_EQ(after.size(), (Vector3D{4, before.size().y, before.size().z}));
  EXPECT_EQ(after.lowerCorner(), before.lowerCorner() + (Vector3D{0, 0, 1}));
  EXPECT_NEAR(resistance.getRotation().degrees, -30, 1e-9);

  PRJResistanceCuboid turnedInItsPlane = plate(3, {3, 30});
  turnedInItsPlane.resizeAndMoveGlobal({1, 1, 0}, {0, 0, 1});
  EXPECT_EQ(turnedInItsPlane.getRelativeExtentSize(), (Vector3D{2, 3, 1}));
}

TEST(PRJResistanceCuboid, KeepsItsTiltInRecordsAndCopies) {
  PRJResistanceCuboid resistance = plate(3, {1, 30});
  resistance.setAvailabilityMask(emAnalysis);
  resistance.constructionLengthUnit = 1;
  // With false the record holds the untilted size, from which the plate can be built again; with
  // true it holds that of the box around the tilted plate.
  EXPECT_EQ(resistance.getObjectRecord(false).size, (Vector3D{2, 3, 1}));
  EXPECT_EQ(resistance.getObjectRecord(true).size, resistance.computeGlobalBoundingBox().size());
  ObjectRecord record = resistance.getObjectRecord(false);
  const PRJResistanceCuboid copy(resistance), stored(record);
  for (const PRJResistanceCuboid* one : {&copy, &stored}) {
    EXPECT_TRUE(one->isTilted());
    EXPECT_EQ(one->constructionLengthUnit, 1u);
    // The mask is fixed, so the emAnalysis set above reaches neither the copy nor the one from the
    // record.
    EXPECT_EQ(one->getAvailabilityMask(), thermalAnalysis);
  }
  // Names no axis, so the resistance counts as untilted and takes sizes directly.
  record.rotation.axis = 7;
  PRJResistanceCuboid wrong(record);
  EXPECT_FALSE(wrong.isTilted());
  wrong.setGlobalSize({1, 1, 1}, 1);
  EXPECT_EQ(wrong.getRelativeExtentSize(), (Vector3D{1, 1, 1}));
}

TEST(PRJResistanceCuboid, TakesBackItsTiltAndItsResistance) {
  FakeResolver resolver;
  TestAttribute mesh(AttributeType::resistance);
  resolver.addAttribute(AttributeType::resistance, "Mesh", &mesh);
  PRJResistanceCuboid resistance = plate(3, {1, 30});
  auto data = std::make_unique<ResistanceObjectDataSet>(&resolver);
  resistance.fillDataSet(*data);
  // The rotation is offered because the resistance is collapsed; the end of this test shows that a
  // box offers no group.
  EXPECT_EQ(groupsShownOn(*data, "ResistanceObject"), (std::vector<std::string>{"rotationData: rotate about"}));
  EXPECT_FALSE(data->getAttachmentDataSet().material.valid || data->getAttachmentDataSet().surface.valid);
  data->rotate.setValue(-45);
  data->about.setValue(2);
  data->angleUnit.setStoredValue(1);
  data->getAttachmentDataSet().resistance.setAttachment(&mesh, false);
  // Each pass applies what the last one replaced: the edit, its undo, the redo and the undo of
  // that. The two sets must therefore hold every changed value, the attachment included.
  for (const bool isDone : {true, false, true, false}) {
    auto replaced = std::make_unique<ResistanceObjectDataSet>(&resolver);
    zyndata::DataChangeRecord record;
    resistance.applyDataSet(*data, *replaced, record);
    EXPECT_EQ(resistance.getRotation().degrees, isDone ? -45 : 30);
    EXPECT_EQ(resistance.getRotation().axis, isDone ? 2u : 1u);
    // The unit of the angle is kept in constructionLengthUnit.
    EXPECT_EQ(resistance.constructionLengthUnit, isDone ? 1u : 0u);
    EXPECT_EQ(resistance.getCachedResistance<TestAttribute>(), isDone ? &mesh : nullptr);
    EXPECT_TRUE(record.isAttributeChanged(AttributeType::resistance));
    data = std::move(replaced);
  }
  resistance.clearCollapse();
  ResistanceObjectDataSet box(&resolver);
  resistance.fillDataSet(box);
  EXPECT_TRUE(groupsShownOn(box, "ResistanceObject").empty());
}

}  // namespace
