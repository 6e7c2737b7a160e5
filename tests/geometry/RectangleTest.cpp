/*
 * Covers the flat faces: supplies, extracts, fans, fixed flows and regions, and the Primitive
 * template with a fixed mask. Sizes are given along the parent's axes, while the face remains flat
 * along its own z however it is turned. Fans can also be tilted, which changes the box around them
 * but not their transform. Settings are referred to by pointer, so a clone shares them with its
 * original.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/PRJGridConstraintP.h"
#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "geometry/PRJExtractRectangle.h"
#include "geometry/PRJFanPrimRectangle.h"
#include "geometry/PRJFixedFlowPrimRectangle.h"
#include "geometry/PRJRegionRectangle.h"
#include "geometry/PRJSupplyRectangle.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

template <class Rectangle>
Rectangle faceOf(double x, double y) {
  // The 5 is without effect, as a face has no thickness.
  return Rectangle(EntityRecord{}, {0, 0, 0}, {x, y, 5});
}

TEST(PRJRectangle, TakesSizesAlongItsParentsAxesAndStaysFlat) {
  // A zero keeps the old extent, as the 3 along y in the first case. After a quarter turn the flat
  // direction lies along x or y, and the size asked for there is ignored.
  const struct {
    char turnedAbout;
    double degrees;
    Vector3D asked, expected;
  } cases[] = {{'x', 0, {4, 0, 7}, {4, 3, 0}},
               {'y', 90, {9, 5, 6}, {0, 5, 6}},
               {'x', -90, {9, 5, 6}, {9, 0, 6}},
               {'z', 45, {1, 2, 3}, {1, 2, 0}},
               {'x', 30, {1, 2, 3}, {1, 2, 3}}};  // stands askew, and so has an extent along each
  for (const auto& [axis, degrees, asked, expected] : cases) {
    for (const int mode : {0, 1}) {
      PRJAssembly around;
      auto* const face = around.addChild(std::make_unique<PRJExtractRectangle>(faceOf<PRJExtractRectangle>(2, 3)));
      face->rotateAboutAxis(axis, degrees);
      // Mode 1 holds the origin and mode 0 the low corner of the extent. These differ once a face
      // is turned: at 45 degrees about z it reaches past its origin on one side.
      const Vector3D origin = face->getRelativeOrigin(), corner = face->getRelativeExtentBox().lowerCorner();
      // The assembly around it is not moved, so global and relative sizes mean the same here.
      mode == 1 ? face->setGlobalSize(asked, mode) : face->setRelativeSize(asked, mode);
      EXPECT_EQ(face->getRelativeExtentSize(), expected) << axis << degrees;
      EXPECT_EQ(mode == 1 ? face->getRelativeOrigin() : face->getRelativeExtentBox().lowerCorner(),
                mode == 1 ? origin : corner);
    }
  }
  auto line = faceOf<PRJExtractRectangle>(2, 0);
  line.setRelativeSize({3, 3, 3}, 0);
  // A side of length 0 cannot be stretched, so the 3 asked along y is lost.
  EXPECT_EQ(line.getRelativeExtentSize(), (Vector3D{3, 0, 0}));
}

TEST(PRJRectangle, HasAnAreaUnlessItsParentIsOff) {
  PRJAssembly opening;
  auto* const face = opening.addChild(std::make_unique<PRJSupplyRectangle>(faceOf<PRJSupplyRectangle>(2, 3)));
  face->rotateAboutAxis('z', 45);
  EXPECT_FLOAT_EQ(face->getArea(), 6);
  EXPECT_EQ(face->getRelativeNormal(), (Vector3D{0, 0, 1}));
  opening.state.deactivated = 1;
  // The face itself is still active; its parent being off is enough.
  EXPECT_EQ(face->getArea(), 0);
  EXPECT_EQ(faceOf<PRJSupplyRectangle>(2, 3).getArea(), 6);
}

TEST(PRJRectangle, GetsBackTheCollapseThatItNoted) {
  PRJRegionRectangle region;
  zyndata::LocationDataSet edit(nullptr), undo(nullptr), redo(nullptr);
  region.fillDataSet(edit);
  // Starts at 1 so that the 0 must come from getValue.
  unsigned shown = 1;
  EXPECT_TRUE(edit.collapse.getValue(shown) && shown == 0);
  edit.collapse.setValue(4u);  // the middle along x
  zyndata::DataChangeRecord record;
  region.applyDataSet(edit, undo, record);
  // Plane 2 and direction 1 read as 21. The face still lies flat along axis 3, as its bounding box
  // shows below.
  EXPECT_EQ(region.getCollapsedTo() * 10 + region.getCollapseDirection(), 21);
  EXPECT_EQ(region.getGlobalCollapseDirection(), 1);
  EXPECT_EQ(region.getLocalBoundingBox().axis, 3);
  region.applyDataSet(undo, redo, record);
  // Plane 1 without a direction gives 10. The data set shows such a collapse as 0, yet the undo
  // brings back the plane as well.
  EXPECT_EQ(region.getCollapsedTo() * 10 + region.getCollapseDirection(), 10);
}

TEST(PRJFanPrimRectangle, IsEnclosedAsItIsTilted) {
  GridConstraintAttributeRecord record;
  record.lowSide.percentage = 50;
  PRJGridConstraintP cells(record);
  auto fan = faceOf<PRJFanPrimRectangle>(2, 4);
  fan.setRotation({1, 30});
  // The depth of 4 at 30 degrees covers 4 * cos(30) = 2 * sqrt(3) along y and 4 * sin(30) = 2
  // along z. The unit normal (0, -0.5, sqrt(0.75)) then widens the box at both of its ends.
  EXPECT_TRUE(fan.computeGlobalBoundingBox().equals(  // no side is named: with the unit length of its normal
      ZYNDoubleBox(0, 2, -0.5, 2 * std::sqrt(3), 0, 2 + std::sqrt(0.75))));
  // With a side named, the normal no longer counts towards the box.
  fan.setCollapse(1, 3);
  const ZYNDoubleBox tilted(0, 2, 0, 2 * std::sqrt(3), 0, 2);
  EXPECT_TRUE(fan.computeGlobalBoundingBox().equals(tilted)) << fan.computeGlobalBoundingBox();
  EXPECT_FALSE(fan.computeGlobalBoundingBox().planar);
  EXPECT_TRUE(fan.getInflatedBox().equals(tilted));
  fan.attachGridConstraint(cells, 3);
  // The inflated box is kept from the call above, so it has to be reset before the new constraint
  // shows. Half of the 2 along z is 1, which puts the low side at -1.
  fan.resetInflationBox();
  EXPECT_TRUE(fan.getInflatedBox().equals(ZYNDoubleBox(0, 2, 0, 2 * std::sqrt(3), -1, 2))) << fan.getInflatedBox();

  const auto copy = fan.clone();  // keeps the turn, but is not tilted
  EXPECT_TRUE(copy->computeGlobalBoundingBox().equals(fan.getGlobalBox()));
  fan.setRotation({1, 1e-15});
  // So small a tilt counts as none: it would lift the far edge by only about 7e-17.
  EXPECT_TRUE(fan.computeGlobalBoundingBox().planar);
}

TEST(PRJRectangle, RefersToTheSettingsOfItsPart) {
  TestAttribute fan(0), flow(0);
  flow.setName("Draught");
  PRJFanPrimRectangle blades;
  EXPECT_EQ(blades.getFanAttribute<TestAttribute>(), nullptr);
  blades.setFanAttribute(fan);
  const auto copy = blades.clone();
  EXPECT_TRUE(copy->isOtherEntity(blades));
  EXPECT_EQ(static_cast<PRJFanPrimRectangle&>(*copy).getFanAttribute<TestAttribute>(), &fan);
  blades.removeFanAttribute();
  EXPECT_EQ(blades.getFanAttribute<TestAttribute>(), nullptr);

  PRJFixedFlowPrimRectangle vent;
  std::ostringstream without, with;
  // The inner parentheses make one macro argument of both parts, and the comma operator prints
  // before the text is read.
  EXPECT_TRUE((vent.print(without), without.str().ends_with("\nNo Attached PRJFixedFlowP\n")));
  vent.setFixedFlowAttribute(flow);
  EXPECT_TRUE((vent.print(with), with.str().ends_with("\nName - Draught\nUse Count - 1\n"))) << with.str();
  EXPECT_NE(with.str().find("\nAttached PRJFixedFlowP - \nSerial - "), std::string::npos);
  EXPECT_EQ(vent.getFixedFlowAttribute<TestAttribute>(), &flow);
}

TEST(PRJSupplyRectangle, TakesTheConstraintsOfItsOwnGrid) {
  TestAttribute cells(AttributeType::gridConstraint);
  TestBlock space;
  space.attachGridConstraint(cells, 2);
  PRJSupplyRectangle supply;
  PRJExtractRectangle extract;
  auto* const settings = reinterpret_cast<PRJSupplyRectangleP*>(&space);  // nobody looks at them
  supply.setSupplyAttribute(settings);
  EXPECT_EQ(static_cast<PRJSupplyRectangle&>(*supply.clone()).getSupplyAttribute(), settings);
  // Without a localized space there is no grid of its own to take constraints from.
  EXPECT_EQ(supply.getGridConstraintAttribute(2, thermalAnalysis), nullptr);
  for (PRJTransfObj* const face : {static_cast<PRJTransfObj*>(&supply), static_cast<PRJTransfObj*>(&extract)}) {
    face->grid.localizedSpace = &space;
    EXPECT_FALSE(face->isDecomposableForGrid());
  }
  EXPECT_EQ(supply.getGridConstraintAttribute(2, thermalAnalysis), &cells);
  // The extract has the same space but does not look there for constraints.
  EXPECT_EQ(extract.getGridConstraintAttribute(2, thermalAnalysis), nullptr);
}

TEST(PRJRegionRectangle, FitsTheFaceOfAnObject) {
  TestBlock block;
  block.scaleLocal({2, 3, 4});
  block.translateLocal({0, 0, 1});
  PRJRegionRectangle region(ObjectRecord{}, 1);
  region.fitToObject(block);
  // The block is moved by 1 and not by 1 times its scale of 4, so its low face lies at z = 1,
  // where the region goes.
  EXPECT_TRUE(region.getGlobalBox().equals(ZYNDoubleBox(0, 2, 0, 3, 1, 1, true, 3))) << region.getGlobalBox();
  std::ostringstream text;
  region.clone()->print(text);
  EXPECT_TRUE(text.str().ends_with("fMeanFlow - 1\n")) << text.str();
}

TEST(PRJRectangle, IsMetUnderItsOwnOperation) {
  RecordingVisitor visitor;
  PRJSupplyRectangle().accept(visitor);
  PRJExtractRectangle().accept(visitor);
  PRJFanPrimRectangle().accept(visitor);
  PRJFixedFlowPrimRectangle().accept(visitor);
  PRJRegionRectangle().accept(visitor);
  EXPECT_EQ(visitor.calls,
            (std::vector<std::string>{"visitPRJSupplyRectangle", "visitPRJExtractRectangle", "visitPRJFanPrimRectangle",
                                      "visitPRJFixedFlowPrimRectangle", "visitPRJRegionRectangle"}));
  // Two type codes are packed into one number, here 65 and 64.
  EXPECT_EQ(PRJSupplyRectangle().getTypeCode() * 100 + PRJExtractRectangle().getTypeCode(), 6564u);
  EXPECT_EQ(PRJFanPrimRectangle().getTypeCode() * 100 + PRJFixedFlowPrimRectangle().getTypeCode(), 6162u);
}

// Is visited as a plain PRJTransfObj and shares the type code of the extract it derives from, so
// only the attach rules and the mask are its own.
class ThermalBox
    : public Primitive<ThermalBox, PRJExtractRectangle, TypeCode::extractRectangle, &ZYNVisitor::visitPRJTransfObj> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  static constexpr uint32_t fixedMask = thermalAnalysis;
  using Primitive::Primitive;
};

TEST(Primitive, KeepsAFixedMaskWhateverItIsMadeOf) {
  ObjectRecord record;
  record.identity.serial = PRJExtractRectangle().getSerial();
  record.availabilityMask = emAnalysis;
  ThermalBox stored(record);
  EXPECT_EQ(stored.getAvailabilityMask(), thermalAnalysis);
  stored.setAvailabilityMask(emAnalysis);
  // The mask is read from a clone, so neither the setter nor the copying may let emAnalysis
  // through.
  EXPECT_EQ(stored.clone()->getAvailabilityMask(), thermalAnalysis);
  EXPECT_EQ(ThermalBox().getAvailabilityMask(), thermalAnalysis);
}

}  // namespace
