// Cylinders, and the blocks around a round hole.
#include <gmock/gmock.h>

#include <numbers>

#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/EDAComponentDataSet.h"
#include "hostdata/CylinderDataSet.h"
#include "smartparts/GOHoledCuboid.h"
#include "smartparts/PartContents.h"
#include "support/FilledSpace.h"
#include "support/ModelObjects.h"
#include "support/SettingsEdits.h"
#include "support/SheetLayout.h"

namespace {

using std::numbers::pi;
using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::CylinderDataSet;

// The defaults give a polygon of unit radius and height, so a test names only what it varies.
CylinderRecord recordOf(uint32_t keptMeasure, int steps, uint32_t usePrisms = 1, double radius = 1, double height = 1) {
  CylinderRecord record;
  record.keptMeasure = keptMeasure;
  record.stepCount = steps;
  record.usePrisms = usePrisms;
  record.radius = radius;
  record.height = height;
  return record;
}

// Adds up what the solids hold, not what the cylinder was given. A solid without a thermal
// attribute counts as zero.
double powerOfSolids(PRJComposite& part) {
  double sum = 0;
  for (const auto& solid : part.children()) {
    const Interface::IProperty* const thermal = solid->getAttribute(AttributeType::thermal);
    sum += thermal ? thermal->getPower() : 0;
  }
  return sum;
}

}  // namespace

// With prisms the outline is a regular polygon of 4 * (steps + 1) sides, 4 for no steps and 164
// for 40; without them it is a stair. Either way the kept measure has to equal that of the circle,
// so area, width and perimeter are each checked against a formula.
TEST(Cylinder, IsAStairOrAPolygonWithTheMeasureOfTheCircle) {
  for (const uint32_t prisms : {0, 1}) {
    for (const int steps : {0, 1, 2, 3, 6, 7, 40}) {
      SCOPED_TRACE(std::to_string(steps) + (prisms ? " steps with prisms" : " steps"));
      GOCylinder byArea(recordOf(KeptMeasure::area, steps, prisms, 0.7, 2));
      EXPECT_NEAR(volumeOfSolids(byArea), pi * 0.49 * 2, 1e-9);
      EXPECT_EQ(byArea.children().size(), GOCylinder::countSolidsOf(byArea.getRecord()));
      // The half width reaches from the axis to the middle of a side, so dividing it by cos(pi /
      // sides) gives the distance to a corner: 1.414 times as far for the square of no steps.
      const double radius = byArea.getHalfWidth() / std::cos(pi / 4 / (steps + 1));
      lookThrough(byArea, byArea.getLocalBoundingBox(), [&](const Vector3D& p, int count) {
        const bool isInside = std::hypot(p.x, p.y) < byArea.getHalfWidth() && p.z > 0 && p.z < 2;
        // The comparison turns into 0 or 1, so this also forbids two solids at one point, not just
        // solids beyond the corners.
        EXPECT_LE(count, std::hypot(p.x, p.y) < radius && p.z > 0 && p.z < 2) << p;
        EXPECT_GE(count, prisms && isInside) << p;
      });

      GOCylinder byWidth(recordOf(KeptMeasure::width, steps, prisms));
      EXPECT_NEAR(byWidth.getLocalBoundingBox().size().x, 2, 1e-12);
      // A polygon's side is width * tan(pi / sides), so 8 sides come to 2 * pi at a width of about
      // 1.896. A stair's outline is as long as that of its box, 4 * width, which gives pi / 2
      // whatever the steps.
      const double width = 2 * GOCylinder(recordOf(KeptMeasure::perimeter, steps, prisms)).getHalfWidth();
      const double sides = 4. * (steps + 1);
      EXPECT_NEAR(prisms ? sides * width * std::tan(pi / sides) : 4 * width, 2 * pi, 1e-9);
    }
  }
  EXPECT_EQ(GOCylinder(recordOf(3, 2)).getHalfWidth(), 0);
}

// Cuboids run from the +y side clockwise as seen from +z, prisms likewise from the +x +y corner.
// The table of corners is matched to children() by index and relies on this order.
TEST(Cylinder, NamesItsSolidsInTheirOrder) {
  GOCylinder cylinder(recordOf(KeptMeasure::area, 1));
  EXPECT_THAT(namesOf(cylinder), ElementsAre("Cuboid Centre", "Cuboid 1", "Cuboid 2", "Cuboid 3", "Cuboid 4", "Prism 1",
                                             "Prism 2", "Prism 3", "Prism 4"));
  EXPECT_EQ(cylinder.countPrimitives(), 6u);
  // An octagon of area pi has sides of 0.806626, the width of the centre. A slanted side spans
  // 0.806626 / sqrt(2) = 0.570371 along x and y, so the half width is 0.403313 + 0.570371 =
  // 0.973684.
  constexpr double middle = 0.806626, strip = 0.570371, inner = middle / 2, outer = inner + strip;
  const Vector3D corners[] = {{-inner, -inner, 0}, {-inner, inner, 0},  {inner, -inner, 0},
                              {-inner, -outer, 0}, {-outer, -inner, 0}, {inner, inner, 0},
                              {inner, -outer, 0},  {-outer, -outer, 0}, {-outer, inner, 0}};
  for (std::size_t i = 0; i < std::size(corners); ++i) {
    const ZYNDoubleBox box = cylinder.children()[i]->getBoxInParent();
    for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(box.lo[axis], corners[i][axis], 1e-6) << i;
  }
  EXPECT_EQ(GOCylinder(recordOf(KeptMeasure::area, 2)).children().size(), 13u);
}

TEST(Cylinder, SaysWhatIsWrongWithItsValues) {
  GOCylinder cylinder(recordOf(0, -1, 1, 0, 0));
  EXPECT_THAT(cylinder.validate(), ElementsAre(1, 2, 3));
  EXPECT_FALSE(cylinder.getLocalBoundingBox().valid);
  EXPECT_EQ(cylinder.countPrimitives(), 0u);
  EXPECT_EQ(cylinder.decompose().assembly, nullptr);
  // One more than this step count does not fit an int. It is reported as problem 4, by the block
  // with a hole as well.
  EXPECT_THAT(GOCylinder(recordOf(0, std::numeric_limits<int>::max())).validate(), ElementsAre(4));
  EXPECT_THAT(GOHoledCuboid(recordOf(0, std::numeric_limits<int>::max())).validate(), ElementsAre(4));
  // What the sheet allows can be built.
  const CylinderDataSet set(nullptr);
  EXPECT_THAT(GOCylinder(recordOf(0, set.stepCount.limits.upper)).validate(), IsEmpty());
}

// Sizes are compared with the diameter of 2, not with the box: keeping the area makes the box
// slightly narrower, yet both measures give the same results. In {2, 5, 2} only y differs, so the
// radius is 5 / 2; in {3, 4, 2} both differ and x decides.
TEST(Cylinder, FollowsTheSideThatChanges) {
  const struct {
    Vector3D size;
    double radius;
    // The middle moves so that the requested box keeps its lower corner at -1: half the new side
    // less the old radius, as in 4 / 2 - 1 = 1. Signs do not count, so -5 moves it by 1.5.
    Vector3D middle;
  } cases[] = {{{3, 4, 2}, 1.5, {0.5, 1, 0}},
               {{2, 5, 2}, 2.5, {0, 1.5, 0}},
               {{-5, 2, -2}, 2.5, {1.5, 0, 0}},
               {{2, 2, 7}, 1, {0, 0, 0}}};
  for (const uint32_t kept : {KeptMeasure::area, KeptMeasure::width}) {
    for (const auto& [size, radius, middle] : cases) {
      GOCylinder cylinder(recordOf(kept, 2));
      EXPECT_TRUE(cylinder.resize(size));
      EXPECT_DOUBLE_EQ(cylinder.getRecord().radius, radius);
      EXPECT_DOUBLE_EQ(cylinder.getRecord().height, std::abs(size.z));
      EXPECT_EQ(cylinder.getRelativeOrigin(), middle);
      EXPECT_FALSE(cylinder.resize({0, 0, 1}));
      EXPECT_EQ(cylinder.getRelativeOrigin(), middle);
    }
  }
  // As large as its box is to be, in its place.
  for (const uint32_t kept : {KeptMeasure::area, KeptMeasure::width}) {
    // The size is taken once before the loop, so the factor 1 leads back to the start. Unlike
    // resize(), resizeTo() leaves the middle where it is.
    GOCylinder cylinder(recordOf(kept, 2));
    const Vector3D size = cylinder.getRelativeExtentSize();
    for (const double factor : {1.7, 1.}) cylinder.resizeTo(size * factor);
    EXPECT_DOUBLE_EQ(cylinder.getRecord().radius, 1);
    EXPECT_EQ(cylinder.getRelativeOrigin(), Vector3D());
  }
  // Stretching it leaves the circle alone, also where that is wider than the box.
  GOCylinder cylinder(recordOf(KeptMeasure::area, 2));
  cylinder.setGlobalSize({0, 0, 5}, 0);
  EXPECT_EQ(cylinder.getRecord().radius, 1);
  EXPECT_EQ(cylinder.getRecord().height, 5);
  EXPECT_EQ(cylinder.getRelativeOrigin(), Vector3D());
}

TEST(Cylinder, SettingsAreUndoneAndRedone) {
  GOCylinder cylinder(recordOf(KeptMeasure::width, 2));
  int told = 0;
  zyndata::DataChangeRecord last;
  const auto make = [] { return std::make_unique<CylinderDataSet>(nullptr); };
  const auto apply = [&](CylinderDataSet& next, CylinderDataSet& previous) {
    // Cleared each time, or a flag left from the application before would be counted as told.
    last = {};
    cylinder.applyDataSet(next, previous, last);
    told += last.hasFlag18Or0Or1();
  };
  const auto read = [&] {
    const CylinderRecord record = cylinder.getRecord();
    return std::tuple(record.radius, record.height, record.stepCount, record.lengthUnit, cylinder.children().size(),
                      cylinder.getRelativeOrigin().x, cylinder.getRelativeOrigin().y, cylinder.getRelativeOrigin().z,
                      std::string(cylinder.getName()), cylinder.state.deactivated, cylinder.state.localizedGrid,
                      cylinder.state.lengthUnit);
  };
  EXPECT_GE(countUndoneEdits(
                make, [&](CylinderDataSet& set) { cylinder.fillDataSet(set); }, apply, read, told),
            4);

  const auto set = make(), previous = make();
  cylinder.fillDataSet(*set);
  EXPECT_EQ(layoutOf(*set)[1], "constructionData_Cylinder: radius height stepCount");
  EXPECT_FALSE(set->size.valid || set->collapse.valid || set->getAttachmentDataSet().surfaceExchange.valid);
  EXPECT_FALSE(set->radius.setValue(0) || set->height.setValue(0) || set->stepCount.setValue(-1));
  set->radius.setValue(3);
  apply(*set, *previous);
  EXPECT_TRUE(last.has(zyndata::Change::geometry) && last.has(zyndata::Change::cylinder));
}

TEST(Cylinder, ItsPowerIsThatOfItsSolids) {
  const auto power = makePower(10), other = makePower(4);
  GOCylinder cylinder(recordOf(KeptMeasure::area, 2));
  // The power is shared among 13 solids; passing the attribute on whole would add up to 130. A
  // later change has to reach the shares, and a second attribute replaces the first, or the last
  // sum would be 24.
  cylinder.attachAttribute(*power);
  EXPECT_NEAR(powerOfSolids(cylinder), 10, 1e-5);
  power->setPower(20);
  EXPECT_NEAR(powerOfSolids(cylinder), 20, 1e-5);
  cylinder.attachAttribute(*other);
  EXPECT_NEAR(powerOfSolids(cylinder), 4, 1e-5);
  EXPECT_TRUE(cylinder.canAttachAttribute(AttributeType::surface));
  EXPECT_FALSE(cylinder.canAttachAttribute(AttributeType::surface, 1));
  EXPECT_FALSE(cylinder.canAttachAttribute(AttributeType::surfaceExchange));
}

TEST(Cylinder, TakenApartItIsAnAssemblyOfItsSolids) {
  const auto power = makePower(10);
  TestAttribute copper(AttributeType::material);
  GOCylinder cylinder(recordOf(KeptMeasure::area, 2));
  cylinder.translate({1, 2, 3});
  cylinder.attachAttribute(*power);
  cylinder.attachAttribute(copper);
  // The material is handed on as the same object, but the power is split into new attributes that
  // come back in pieces.attributes. Solids with equal shares use one together, so 13 solids need
  // no more than 5.
  const auto pieces = cylinder.decompose();
  ASSERT_TRUE(pieces.assembly);
  EXPECT_LE(pieces.attributes.size(), 5u);  // powers, equal ones once
  EXPECT_NEAR(powerOfSolids(*pieces.assembly), 10, 1e-5);
  EXPECT_EQ(pieces.assembly->getGlobalBox().lowerCorner(), cylinder.getGlobalBox().lowerCorner());
  ASSERT_EQ(pieces.assembly->children().size(), 13u);
  for (const auto& solid : pieces.assembly->children()) {
    EXPECT_EQ(solid->getAttribute(AttributeType::material), &copper);
  }
}

TEST(Cylinder, TakenApartItGivesOffAsMuch) {
  ThermalAttributeRecord record;
  record.thermalModel = ThermalModel::totalPower;
  record.totalPower = 5;
  PRJThermalP flow(record);
  GOCylinder cylinder(recordOf(KeptMeasure::area, 2));
  cylinder.attachAttribute(flow);
  const auto pieces = cylinder.decompose();
  EXPECT_NEAR(powerOfSolids(*pieces.assembly), 5, 1e-5);
}

TEST(Cylinder, CanBeTheBodyOfABoardComponent) {
  GOCylinder cylinder(recordOf(KeptMeasure::width, 2, 1, 3, 4));
  zyndata::EDAComponentDataSet next(nullptr), previous(nullptr);
  cylinder.fillEDAComponentData(next);
  EXPECT_EQ(next.radius.value, 3);
  EXPECT_EQ(next.lengthZo.value, 4);
  next.sizeLengthUnit.setStoredValue(2);
  // Changed along with the unit to show that only the unit is taken over: the cylinder keeps its
  // radius of 3.
  next.radius.setStoredValue(7);
  zyndata::DataChangeRecord changes;
  cylinder.applyEDAComponentData(next, previous, changes);
  EXPECT_EQ(cylinder.getRecord().lengthUnit, 2u);
  EXPECT_EQ(cylinder.getRecord().radius, 3);
  // The first call stored the old unit in previous, so handing that in as the next sheet undoes
  // it.
  cylinder.applyEDAComponentData(previous, next, changes);
  EXPECT_EQ(cylinder.getRecord().lengthUnit, 0u);
}

// The block around a hole

TEST(HoledCuboid, IsWhatTheCylinderLeavesOfItsSquare) {
  for (const uint32_t prisms : {0, 1}) {
    for (const int steps : {0, 1, 2}) {
      SCOPED_TRACE(std::to_string(steps) + (prisms ? " steps with prisms" : " steps"));
      GOHoledCuboid block(recordOf(KeptMeasure::width, steps, prisms, 0.5, 2));
      const double openArea = block.getOpenArea();
      // Asking for the open area must not build the solids.
      EXPECT_FALSE(block.isBuilt());
      EXPECT_NEAR(volumeOfSolids(block), (1 - openArea) * 2, 1e-12);
      EXPECT_EQ(block.children().size(), block.countPrimitives());
      if (!prisms) continue;
      // A cylinder made from the same record has to fill the hole. Inside the square, a sum of 0
      // would mean a gap between the two and 2 an overlap.
      GOCylinder hole(block.getRecord());
      EXPECT_NEAR(openArea, volumeOfSolids(hole) / 2, 1e-12);
      lookThrough(block, block.getLocalBoundingBox(), [&](const Vector3D& p, int count) {
        const bool isInside = std::max(std::abs(p.x), std::abs(p.y)) < 0.5 && p.z > 0 && p.z < 2;
        EXPECT_EQ(count + countSolidsAt(hole, p), isInside) << p;
      });
    }
  }
}

TEST(HoledCuboid, HasPlatesOnItsSidesAndNoHeat) {
  const auto power = makePower(10);
  TestAttribute plastic(AttributeType::material);
  GOHoledCuboid block(recordOf(KeptMeasure::width, 1, 1, 0.5));
  EXPECT_THAT(namesOf(block), ElementsAre("SolidPrism1-1", "SolidPrism2-1", "SolidPrism3-1", "SolidPrism4-1",
                                          "SurroundCuboid1", "SurroundCuboid2", "SurroundCuboid3", "SurroundCuboid4"));
  EXPECT_NEAR(block.getOpenArea(), 0.828427, 1e-6);
  EXPECT_EQ(namesOf(*block.clone()->asComposite()).size(), 8u);
  // Plates have no thickness: low and high agree in y for the first two and in x for the others,
  // and the last number goes with that, 2 for y and 1 for x. They follow the four prisms, hence
  // the offset of 4 in the loop.
  const ZYNDoubleBox plates[] = {{-0.5, 0.5, 0.5, 0.5, 0, 1, true, 2},
                                 {-0.5, 0.5, -0.5, -0.5, 0, 1, true, 2},
                                 {-0.5, -0.5, -0.5, 0.5, 0, 1, true, 1},
                                 {0.5, 0.5, -0.5, 0.5, 0, 1, true, 1}};
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(block.children()[4 + i]->getBoxInParent().equals(plates[i])) << i;

  block.attachAttribute(*power);
  block.attachAttribute(plastic);
  EXPECT_EQ(powerOfSolids(block), 0);
  EXPECT_EQ(block.children().back()->getAttribute(AttributeType::material), &plastic);
}
