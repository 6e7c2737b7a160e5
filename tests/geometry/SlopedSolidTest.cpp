#include <gtest/gtest.h>

#include <cmath>

#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "datasets/LocationDataSet.h"
#include "geometry/PRJSlopingPlate.h"
#include "geometry/PRJSolidInvertedTet.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSolidTet.h"
#include "model/GeomGridInterface.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

template <class Solid>
Solid solidAt(const Vector3D& position, const Vector3D& size) {
  return Solid(EntityRecord{}, position, size);
}

TEST(SlopedShape, PointsOutOfTheSolidHoweverItStands) {
  PRJAssembly around;
  around.rotateAboutLine({1, 2, 3}, {0, 1, 0}, 50);
  const Vector3D tiny{1e-8, 2e-8, 3e-8}, far{1e3, -1e3, 1e3};
  const std::vector<SlopedShape*> solids{
      around.addChild(std::make_unique<PRJSolidPrism>(solidAt<PRJSolidPrism>(far, tiny))),
      around.addChild(std::make_unique<PRJSolidTet>(solidAt<PRJSolidTet>(far, tiny))),
      around.addChild(std::make_unique<PRJSolidInvertedTet>(solidAt<PRJSolidInvertedTet>(far, tiny)))};
  const std::vector<Vector3D> onFace{{0.5, 0.5, 0.5}, {0.5, 0.5, 0}, {0.5, 0.5, 1}};
  for (std::size_t i = 0; i < solids.size(); ++i) {
    SlopedShape& solid = *solids[i];
    const auto expectOut = [&](const char* step) {
      const Vector3D outwards = solid.getGlobalTransform().transformDirection(onFace[i]);  // from the right angle
      const Vector3D normal = solid.getGlobalSlopeNormal();
      EXPECT_NEAR(normal.length(), 1, 1e-12) << step << i;
      EXPECT_GT(normal.dot(outwards), 0) << step << i;
      EXPECT_EQ(around.getGlobalTransform().transformDirection(solid.getSlopeNormal()), normal) << step << i;
    };
    expectOut("placed");
    solid.mirror({1, 0, 0}, {});
    expectOut("mirrored");
    solid.rotateAboutLine({3, 1, 0}, {1, 1, 1}, 77);
    expectOut("turned");
    solid.mirror({1, 1, 0}, {});
    expectOut("mirrored again");
  }
}

TEST(PRJPrism, IsHalfABox) {
  auto prism = solidAt<PRJSolidPrism>({1, 2, 3}, {2, 4, 6});
  EXPECT_TRUE(prism.getGlobalBox().equals(ZYNDoubleBox(1, 3, 2, 6, 3, 9)));
  EXPECT_EQ(prism.getSlopeNormal(), (Vector3D{2, 1, 0} / std::sqrt(5)));
  EXPECT_EQ(prism.getScaledSlopeNormal(), prism.getSlopeNormal());
  EXPECT_NEAR(prism.getSurfaceArea(), 44 + 12 * std::sqrt(5), 1e-9);
  prism.rotateAboutAxis('x', 90);
  EXPECT_NEAR(prism.getSurfaceArea(), 44 + 12 * std::sqrt(5), 1e-9);
  prism.rotateAboutLine({1, 1, 1}, {}, 20);
  EXPECT_EQ(prism.getSurfaceArea(), 0);
}

TEST(PRJTet, IsTheCornerOfABoxOrTheRestOfIt) {
  auto corner = solidAt<PRJSolidTet>({1, 2, 3}, {2, 4, 6});
  const auto rest = solidAt<PRJSolidInvertedTet>({1, 2, 3}, {2, 4, 6});
  EXPECT_EQ(corner.getGlobalSlopeNormal(), (Vector3D{6, 3, 2} / 7));
  EXPECT_EQ(rest.getGlobalSlopeNormal(), (Vector3D{6, 3, 2} / 7));
  const CGPlane slope = corner.getSlopePlane(), other = rest.getSlopePlane();
  EXPECT_EQ(slope.getPoints()[1], (Vector3D{1, 6, 3}));
  EXPECT_EQ(other.getPoints()[1], (Vector3D{3, 2, 9}));
  EXPECT_NEAR(slope.getArea(), 14, 1e-9);
  EXPECT_NEAR(corner.getSurfaceArea(), 36, 1e-9);
  EXPECT_NEAR(PRJSolidInvertedTet(rest).getSurfaceArea(), 80, 1e-9);

  PRJSolidTet mirrored;
  mirrored.mirror({1, 0, 0}, {});
  EXPECT_EQ(mirrored.getGlobalSlopeNormal(), (Vector3D{-1, 1, 1} / std::sqrt(3)));
  EXPECT_EQ(mirrored.getSlopePlane().getNormal(), (Vector3D{1, -1, -1} / std::sqrt(3)));

  corner.setAuxValue1(2.5);
  EXPECT_EQ(static_cast<PRJSolidTet&>(*corner.clone()).getAuxValue1() + corner.getAuxValue2(), 2.5f);
}

TEST(PRJTet, TellsWhereGridLinesMeetItsSlope) {
  struct Grid : GeomGridInterface {
    int getNumCells(int) const override { return 9; }
    double getLinePosition(int line, int) const override { return line; }
    GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox&, int) override { return nullptr; }
    std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox&, int) override { return {}; }
    ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override { return box; }
  } grid;
  const auto tet = solidAt<PRJSolidTet>({0, 0, 0}, {9, 9, 9});
  const auto [x, y, z] = tet.computeSlopeIntercepts(ZYNIntBox(2, 4, -1, 1, 5, 5), grid);
  ASSERT_EQ(x.size(), 2u);
  EXPECT_NEAR(x[0], 4, 1e-12);
  EXPECT_NEAR(x[1], 3, 1e-12);
  ASSERT_EQ(y.size(), 3u);
  EXPECT_NEAR(y[2], 0, 1e-12);
  EXPECT_EQ(z, std::vector<double>(6, CGPlane::noIntercept));  // a single line: no way along it
}

TEST(SlopedShape, KeepsWhatIsAskedToBeNothing) {
  PRJSolidPrism prism;
  PRJSolidTet tet;
  PRJSlopingPlate plate;
  for (PRJTransfObj* const solid : std::initializer_list<PRJTransfObj*>{&prism, &tet, &plate}) {
    solid->rotateAboutAxis('z', 90);
    solid->setRelativeSize({2, 0, 5}, 1);
    EXPECT_EQ(solid->getRelativeExtentSize(), (Vector3D{2, 1, 5}));
    EXPECT_EQ(solid->getRelativeOrigin(), Vector3D{});
    solid->setGlobalSize({1, 1e-9, 0}, 0);  // little beside the others, but asked for
    EXPECT_EQ(solid->getRelativeExtentSize(), (Vector3D{1, 1e-9, 5}));
    EXPECT_EQ(solid->getRelativeExtentBox().lowerCorner(), (Vector3D{-2, 0, 0}));
  }
}

TEST(SolidBody, ShowsAttributesOnTheFacesThatItHas) {
  TestAttribute all(AttributeType::surface), slope(AttributeType::surface), copper(AttributeType::material);
  PRJSolidPrism prism;
  PRJSolidTet tet;
  PRJSolidInvertedTet inverted;
  PRJSlopingPlate plate;
  const struct {
    PRJTransfObj& solid;
    std::vector<int> offered;
  } cases[] = {{prism, {2, 4, 5, 6, 7}}, {tet, {2, 4, 6, 7}}, {inverted, {1, 2, 3, 4, 5, 6, 7}}, {plate, {5, 6}}};
  for (const auto& [solid, offered] : cases) {
    zyndata::LocationDataSet set(nullptr);
    solid.fillDataSet(set);
    EXPECT_FALSE(set.collapse.valid);
    solid.attachAttribute(all);
    solid.attachAttribute(slope, offered.back());
    for (int face = 1; face <= 7; ++face) {
      const bool isOffered = std::ranges::count(offered, face) > 0;
      EXPECT_EQ(set.getAttachmentDataSet().surface.isMemberValid(face - 1), isOffered) << face;
      if (!isOffered) continue;
      const bool isSlope = face == offered.back();
      EXPECT_EQ(solid.getAttribute(AttributeType::surface, face), isSlope ? &slope : &all) << face;
      EXPECT_EQ(solid.getAttributeOrigin(AttributeType::surface, face), isSlope ? 1 : 2) << face;
    }
    EXPECT_TRUE(solid.canAttachAttribute(AttributeType::material, 1) && solid.canJoin(GroupKind::blockCorrection));
    EXPECT_FALSE(solid.canAttachAttribute(AttributeType::resistance));
  }
  EXPECT_EQ(prism.getSurfaceFinish<TestAttribute>(1), &slope);
  EXPECT_FALSE(prism.canAttachAttribute(AttributeType::radiation, 3) ||
               tet.canAttachAttribute(AttributeType::surface, 5));
  EXPECT_EQ(tet.getSurfaceFinish<TestAttribute>(9), &all);
}

TEST(SolidBody, TakesTheMaterialOfItsAssemblyUnlessItHasOne) {
  TestAttribute copper(AttributeType::material), steel(AttributeType::material);
  PRJAssembly around;
  around.attachAttribute(copper);
  auto* const prism = around.addChild(std::make_unique<PRJSolidPrism>());
  EXPECT_EQ(prism->getCachedMaterial<TestAttribute>(), &copper);
  EXPECT_EQ(prism->getAttributeOrigin(AttributeType::material), AttributeOrigin::parent);
  prism->attachAttribute(steel);
  EXPECT_EQ(prism->getCachedMaterial<TestAttribute>(), &steel);
  prism->detachAttribute(AttributeType::material);
  EXPECT_EQ(prism->getCachedMaterial<TestAttribute>(), &copper);
}

TEST(SolidBody, HasNoRegionForAHeatingCurrentUnlessItIsABlock) {
  struct Thermal : TestAttribute {
    Thermal() : TestAttribute(AttributeType::thermal) {}
    uint32_t getThermalModel() const override { return ThermalModel::jouleHeating; }
  } thermal;
  TestAttribute copper(AttributeType::material);
  PRJSolidTet tet;
  tet.attachAttribute(thermal);
  EXPECT_EQ(tet.getSolidRegionCode(), 10u);
  tet.attachAttribute(copper);
  EXPECT_EQ(tet.getSolidRegionCode(), 0u);
}

TEST(PRJSolidPrism, TellsWhenItsPowerChanges) {
  struct Times : TimeCollector {
    bool insertKeyPointDefault(KeyPointCreator*, float time) override { return list.push_back(time), true; }
    std::vector<float> list;
  } times;
  TransientAttributeRecord record;
  PRJTransientP transient(initTransientRecord(record, "Start up"));
  SubFunctionAttributeRecord first{.identity = {}, .start = 1, .end = 2}, second{.identity = {}, .start = 2, .end = 5};
  ASSERT_TRUE(transient.addSubFunction(first) && transient.addSubFunction(second));
  ThermalAttributeRecord power;
  PRJThermalP thermal(initThermalRecord(power, "Chip"));
  PRJSolidPrism prism;
  prism.attachAttribute(thermal);
  prism.addToGridCollector(nullptr, &times);
  EXPECT_TRUE(times.list.empty());
  thermal.attachTransient(&transient);
  prism.addToGridCollector(nullptr, &times);
  EXPECT_EQ(times.list, (std::vector<float>{1, 2, 2, 5}));
}

TEST(PRJSlopingPlate, LeadsFromTheLowEdgeToTheHighOne) {
  auto plate = solidAt<PRJSlopingPlate>({0, 0, 0}, {2, 3, 4});
  EXPECT_EQ(plate.getRelativeNormal(), (Vector3D{0, -0.8, 0.6}));
  plate.mirror({0, 0, 1}, {});  // the high side is below now
  EXPECT_EQ(plate.getGlobalNormal(), (Vector3D{0, -0.8, -0.6}));
  plate.thickness = 0.002;
  PRJSlopingPlate assigned;
  assigned = plate;
  EXPECT_EQ(assigned.thickness, 0.002);
  EXPECT_EQ(static_cast<PRJSlopingPlate&>(*plate.clone()).thickness, 0);
}

TEST(SolidBody, IsMetUnderItsOwnOperation) {
  RecordingVisitor visitor;
  PRJSolidPrism().accept(visitor);
  PRJSolidTet().accept(visitor);
  PRJSolidInvertedTet().accept(visitor);
  PRJSlopingPlate().accept(visitor);
  EXPECT_EQ(visitor.calls, (std::vector<std::string>{"visitPRJSolidPrism", "visitPRJSolidTet",
                                                     "visitPRJSolidInvertedTet", "visitPRJSlopingPlate"}));
}

}  // namespace
