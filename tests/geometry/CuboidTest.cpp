/*
 * Checks the cuboid objects: their geometry when collapsed, turned or resized, the attributes
 * shown by their faces, and what conversion, copying and editing keep or drop. A cuboid has a unit
 * box in its own frame, which size, position and rotation carry into the surroundings, so many
 * expectations compare local with relative or global results. Attributes are looked up on the face
 * first, then on the entry for all faces, and a material can also come from the assembly around.
 * The attributes are locals that the objects only point to, so they are declared ahead of the
 * objects using them.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "datasets/HoledCuboidDataSet.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/GeomGridInterface.h"
#include "model/PRJAssembly.h"
#include "model/PRJNotes.h"
#include "records/BlockWithHolesRecord.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

using zyndata::Change;

// Builds an unturned block from its low corner and its size, with an empty entity record.
PRJSolidCuboid blockAt(const Vector3D& position, const Vector3D& size) {
  return PRJSolidCuboid(EntityRecord{}, position, size);
}

TEST(PRJCuboid, CollapsesWithoutLosingItsBox) {
  PRJSolidCuboid block = blockAt({1, 2, 3}, {4, 5, 6});
  EXPECT_TRUE(block.getRelativeExtentBox().equals(ZYNDoubleBox(1, 5, 2, 7, 3, 9)));
  EXPECT_TRUE(block.hasVolume());
  // Direction 2 is y, counted from 1, and 3 puts the plate at the high end, which is 1 in the unit
  // box. The extent box still covers the whole block, while the relative size has 0 along y.
  block.setCollapse(3, 2);
  const ZYNDoubleBox plate = block.getLocalBoundingBox();
  EXPECT_TRUE(plate.planar && plate.axis == 2 && plate.lo[1] == 1 && plate.hi[1] == 1);
  EXPECT_TRUE(block.getRelativeExtentBox().equals(ZYNDoubleBox(1, 5, 2, 7, 3, 9)));
  EXPECT_EQ(block.getRelativeSize(), (Vector3D{4, 0, 6}));
  EXPECT_FALSE(block.hasVolume());
  double power = 2;
  // The factor is the area of the plate, 4 times 6, so 2 becomes 48. It comes from the block's own
  // size, which is why the same 24 applies below when the plate is tilted and its extents along
  // the axes differ.
  EXPECT_TRUE(block.applyAreaFactor(power));
  EXPECT_EQ(power, 48);
  block.rotateAboutLine({1, 0, 1}, {}, 45);
  EXPECT_TRUE(block.applyAreaFactor(power));
  EXPECT_NEAR(power, 48 * 24, 1e-9);
  block.rotateAboutLine({1, 0, 1}, {}, -45);
  // The turn about z brings the plate's normal from y to x, so the global direction is 1 while the
  // block's own direction stays 2, even after the collapse is cleared.
  block.rotateAboutLine({0, 0, 1}, {}, 90);
  EXPECT_EQ(block.getGlobalCollapseDirection(), 1);
  block.clearCollapse();
  EXPECT_EQ(block.getCollapseDirection(), 2);
  EXPECT_EQ(block.getLocalBoundingBox().hi[1], 1);

  // Covers the other collapse values: 2 puts the plate in the middle at 0.5, an unlisted 5 puts it
  // at the low end, and a direction beyond the three axes gives a planar box marked as not valid.
  const struct {
    int to, direction;
    double at;
    bool valid;
  } odd[] = {{2, 1, 0.5, true}, {5, 1, 0, true}, {1, 4, 0, false}};
  for (const auto& [to, direction, at, valid] : odd) {
    block.setCollapse(to, direction);
    const ZYNDoubleBox box = block.getLocalBoundingBox();
    EXPECT_TRUE(box.planar && box.lo[0] == at && box.valid == valid) << to << direction;
  }
}

TEST(PRJCuboid, HasTheFrameOfTheWholeBlockAsAMirroredPlate) {
  PRJSolidCuboid plate = blockAt({}, {1, 1, 0.2});
  plate.setCollapse(1, 3);
  plate.mirror({0, 0, 1}, {});
  plate.rotateAboutLine({1, 0, 0}, {}, 30);
  // Mirrored at z = 0, the whole block reaches from -0.2 to 0, so its frame starts 0.2 away from
  // the x axis. The turn about that axis keeps the distance. A frame taken from the plate alone
  // would start elsewhere.
  EXPECT_NEAR(plate.getRelativeOrientationMatrix().origin.length(), 0.2, 1e-9);
}

TEST(PRJCuboid, ResizesAroundItsCornerOrOrigin) {
  // A size of 0 or close to it leaves that direction as it was: x keeps its 4 in the first two
  // cases, giving 1 to 5 after the move by 1, while y and z shrink from their low ends.
  const struct {
    Vector3D size;
    int mode;
    ZYNDoubleBox expected;
  } cases[] = {
      {{0, 2, 3}, 0, {1, 5, 2, 4, 3, 6}}, {{1e-9, 1, 1}, 0, {1, 5, 2, 3, 3, 4}}, {{1, 1, 1}, 1, {4, 5, 2, 3, 3, 4}}};
  for (const auto& [size, mode, expected] : cases) {
    PRJSolidCuboid block = blockAt({0, 2, 3}, {4, 5, 6});
    block.translateLocal({1, 0, 0});
    if (mode == 1) {  // turned, so that its origin is at the high x
      // Half a turn about the block's centre leaves its box in place but takes its origin from (1,
      // 2, 3) to (5, 7, 3). Mode 1 has to hold that point while the size changes.
      block.rotateAboutLine({0, 0, 1}, {3, 4.5, 0}, 180);
      block.setRelativeSize(size, mode);
      EXPECT_EQ(block.getRelativeOrigin(), (Vector3D{5, 7, 3}));
      EXPECT_EQ(block.getRelativeExtentSize(), size);
      continue;
    }
    block.setRelativeSize(size, mode);
    EXPECT_TRUE(block.getRelativeExtentBox().equals(expected)) << block.getRelativeExtentBox();
  }
  // A direction without thickness stays without it, whatever size is asked for.
  PRJSolidCuboid flat = blockAt({0, 0, 0}, {1, 0, 1});
  flat.setRelativeSize({2, 2, 2}, 0);
  EXPECT_EQ(flat.getRelativeExtentSize(), (Vector3D{2, 0, 2}));
  PRJSolidCuboid wide = blockAt({0, 0, 0}, {1, 1, 1}), same = wide;
  // Beside 2e9 the relative call leaves x at 1, but the global call takes the 0.01.
  wide.setRelativeSize({0.01, 2e9, 1}, 0);
  same.setGlobalSize({0.01, 2e9, 1}, 0);
  EXPECT_EQ(wide.getRelativeExtentSize().x, 1);
  EXPECT_EQ(same.getRelativeExtentSize().x, 0.01);
  // Near 1e15 doubles are 0.125 apart, so a size computed as the difference of two corners could
  // not give 0.1. It has to come from the stored size.
  EXPECT_EQ(blockAt({1e15, 0, 0}, {0.1, 1, 1}).getRelativeExtentSize().x, 0.1);
}

TEST(PRJSolidCuboid, FacesShowTheirOwnAttributeOrThatOfAllFaces) {
  TestAttribute all(AttributeType::radiation), one(AttributeType::radiation), fan(AttributeType::resistance);
  PRJSolidCuboid block;
  // Face 7 is accepted here and fills the entry for all faces, which is read back as face 0.
  // Origin 1 means that the attribute sits on the entry asked for, and 2 that a single face
  // borrows it from the entry for all.
  EXPECT_TRUE(block.attachAttribute(all, 7));
  EXPECT_EQ(block.getAttributeOrigin(AttributeType::radiation, 0), 1);
  EXPECT_EQ(block.getAttributeOrigin(AttributeType::radiation, 3), 2);
  block.attachAttribute(one, 3);
  EXPECT_EQ(block.getRadiation<TestAttribute>(3), &one);
  EXPECT_EQ(block.getRadiation<TestAttribute>(4), &all);
  // After half a turn about z the block's own face 3 looks towards global face 4, so the lookup
  // has to map the face before it searches.
  block.rotateAboutLine({0, 0, 1}, {}, 180);
  EXPECT_EQ(block.getAttributeOnGlobalFace(AttributeType::radiation, 4), &one);
  block.detachAttribute(AttributeType::radiation, 3);
  EXPECT_EQ(block.getRadiation<TestAttribute>(3), &all);
  EXPECT_FALSE(block.canAttachAttribute(AttributeType::radiation, 7));
  EXPECT_TRUE(block.canAttachAttribute(AttributeType::thermal, 7));
  EXPECT_TRUE(block.canAttachAttribute(AttributeType::radiation, 40));  // no face of any object
  EXPECT_FALSE(block.attachAttribute(fan) || block.detachAttribute(AttributeType::resistance));
}

TEST(PRJSolidCuboid, ShowsTheMaterialOfItsAssemblyAndItsFinish) {
  TestAttribute copper(AttributeType::material), steel(AttributeType::material), polish(AttributeType::surface);
  // The key must exist in the table before polish can be attached under it. The surface finish of
  // a block is then found through its material.
  copper.attachments().addKey("surfacefinish");
  copper.attachments().attach(&polish, "surfacefinish", "property");
  PRJAssembly board;
  board.attachAttribute(copper);
  PRJSolidCuboid* const block = board.addChild(std::make_unique<PRJSolidCuboid>());
  EXPECT_EQ(block->getAttributeOrigin(AttributeType::material), 4);
  EXPECT_EQ(block->getSurfaceFinish<TestAttribute>(5), &polish);
  EXPECT_EQ(block->getAttributeOrigin(AttributeType::surface, 5), 4);
  // Once the block has its own material, the finish is sought there and no longer in the
  // assembly's. The origin turns to 3 even though steel has no finish to offer.
  block->attachAttribute(steel);
  EXPECT_EQ(block->getCachedMaterial<TestAttribute>(), &steel);
  EXPECT_EQ(block->getAttributeOrigin(AttributeType::surface, 5), 3);
  EXPECT_EQ(block->getSurfaceFinish<TestAttribute>(5), nullptr);
  block->detachAttribute(AttributeType::material);
  EXPECT_EQ(block->getMaterial<TestAttribute>(), &copper);
  board.detachAttribute(AttributeType::material);
  // Locals are destroyed in reverse order, so polish goes before copper. Emptying the table drops
  // the entry for polish while both still exist.
  copper.attachments() = AttachmentTable();
}

TEST(PRJSolidCuboid, TellsTheSolverWhatItIs) {
  struct Thermal : TestAttribute {
    explicit Thermal(uint32_t model) : TestAttribute(AttributeType::thermal, 1), model(model) {}
    uint32_t getThermalModel() const override { return model; }
    int getElectricalFlowDirection() const override { return 1; }
    uint32_t model;
  };
  TestAttribute copper(AttributeType::material);
  // Each row gives a thermal model and the region code without and with a material. Model 1 goes
  // from 11 to 21, models 2 and 3 stay at 10 either way, and 9 ends at 0 once there is a material.
  const struct {
    uint32_t model, alone, withMaterial;
  } cases[] = {{0, 10, 11}, {1, 11, 21}, {2, 10, 10}, {3, 10, 10}, {4, 10, 11}, {6, 10, 11}, {9, 10, 0}};
  for (const auto& [model, alone, withMaterial] : cases) {
    Thermal thermal(model);
    PRJSolidCuboid block;
    // The quarter turn makes the attribute's direction 1 appear as global direction 2. Without a
    // thermal attribute the direction is 0.
    block.rotateAboutLine({0, 0, 1}, {}, 90);
    EXPECT_EQ(block.getSolidRegionCode(), 10u);
    EXPECT_EQ(block.getGlobalElectricalDirection(), 0);
    block.attachAttribute(thermal);
    EXPECT_EQ(block.getSolidRegionCode(), alone) << model;
    block.attachAttribute(copper);
    EXPECT_EQ(block.getSolidRegionCode(), withMaterial) << model;
    EXPECT_EQ(block.hasPositiveTotalPower(), model == 0);
    EXPECT_EQ(block.getGlobalElectricalDirection(), 2);
  }
}

TEST(PRJSolidCuboid, TakesThePlaceOfABlockWithHoles) {
  TestAttribute copper(AttributeType::material), heat(AttributeType::thermal), glow(AttributeType::radiation);
  TestAttribute cells(AttributeType::gridConstraint);
  PRJAssembly around;
  around.attachAttribute(copper);
  PRJSolidCuboid* const block = around.addChild(std::make_unique<PRJSolidCuboid>());  // stands for the smart part
  block->setName("Drilled");
  block->setNotes(std::make_unique<PRJNotes>("Note"));
  block->attachAttribute(heat);
  block->attachAttribute(glow, 2);
  block->attachGridConstraint(cells, 3);
  block->translateLocal({0, 0, 7});
  // The record's position counts in the frame of the block, which was moved by 7 along z. So x
  // runs from 1 to 3 and z from 7 to 7.5, and the hole direction becomes the direction of the
  // collapse.
  BlockWithHolesRecord record;
  record.size = {2, 1, 0.5}, record.position = {1, 0, 0};
  record.collapsed = 1, record.collapsedTo = 3, record.holeDirection = 2;

  PRJSolidCuboid solid(*block, record);
  EXPECT_TRUE(solid.computeGlobalExtentBox().equals(ZYNDoubleBox(1, 3, 0, 1, 7, 7.5)));
  EXPECT_TRUE(solid.isSameEntity(*block));
  EXPECT_STREQ(solid.getName(), "Drilled");
  EXPECT_EQ(solid.getNotes()->getText(), "Note");
  EXPECT_EQ(solid.getThermal<TestAttribute>(), &heat);
  // Copper belongs to the assembly and not to the block, and the new solid has no parent to
  // inherit it from.
  EXPECT_EQ(solid.getMaterial<TestAttribute>(), nullptr);
  EXPECT_EQ(solid.getRadiation<TestAttribute>(2), &glow);
  EXPECT_EQ(solid.getRadiation<TestAttribute>(1), nullptr);
  EXPECT_EQ(solid.getSurfaceFinish<TestAttribute>(1), nullptr);
  EXPECT_EQ(solid.getGridConstraintAttribute(3, thermalAnalysis), &cells);
  EXPECT_EQ(solid.getCollapsedTo(), 3);
  EXPECT_EQ(solid.getCollapseDirection(), 2);
}

TEST(PRJSolidCuboid, AsksTheGridAgainWhenItHasMoved) {
  struct Grid : GeomGridInterface {
    int getNumCells(int) const override { return 1; }
    double getLinePosition(int line, int) const override { return line; }
    GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox&, int) override { return nullptr; }
    std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox&, int) override { return {}; }
    // The comma counts the question and then hands the box back unchanged, so the cached extent
    // shows where the block was when it asked.
    ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override { return ++asked, box; }
    int asked = 0;
  } grid;
  PRJSolidCuboid block;
  block.getCachedCellExtent(grid);
  EXPECT_EQ(block.getCachedCellExtent(grid).lo[0], 0);
  EXPECT_EQ(grid.asked, 1);
  // A move makes the cached extent stale, so this is the second question. Clearing the cache
  // causes the third, and a copy starts without a cache and asks a fourth time.
  block.translateLocal({5, 0, 0});
  EXPECT_EQ(block.getCachedCellExtent(grid).lo[0], 5);
  block.clearCachedGeometry();
  block.getCachedCellExtent(grid);
  EXPECT_EQ(grid.asked, 3);
  PRJSolidCuboid(block).getCachedCellExtent(grid);
  EXPECT_EQ(grid.asked, 4);
}

TEST(PRJNetworkCuboid, KeepsItsNodeAndRefusesWhatTheNetworkGives) {
  TestAttribute heat(AttributeType::thermal), paint(AttributeType::surface), all(AttributeType::surfaceExchange),
      one(AttributeType::surfaceExchange);
  PRJSolidCuboid solid;
  solid.attachAttribute(heat);
  solid.attachAttribute(paint, 1);
  solid.attachAttribute(all);
  solid.attachAttribute(one, 4);
  solid.setRotation({3, 90});
  solid.constructionLengthUnit = 2;
  solid.grid.thinFlags = 1;
  // Identity, finish and the exchange attribute of the single face come over. The thermal
  // attribute and the exchange attribute for all faces do not, and the rotation, length unit and
  // grid flags start again at 0.
  PRJNetworkCuboid cuboid(solid);
  EXPECT_TRUE(cuboid.isSameEntity(solid));
  EXPECT_EQ(cuboid.getRotation().axis + cuboid.constructionLengthUnit + cuboid.grid.thinFlags, 0u);
  EXPECT_EQ(cuboid.getThermal<TestAttribute>(), nullptr);
  EXPECT_EQ(cuboid.getSurfaceExchange<TestAttribute>(1), nullptr);
  EXPECT_EQ(cuboid.getSurfaceExchange<TestAttribute>(4), &one);
  EXPECT_EQ(cuboid.getSurfaceFinish<TestAttribute>(1), &paint);
  EXPECT_EQ(cuboid.getNodeIndex(), -1);

  cuboid.setNodeIndex(7);
  cuboid.setBuiltByNetwork(true);
  // Node index and network flag must survive both cloning and assignment, though the clone counts
  // as another entity.
  const auto clone = cuboid.clone();
  EXPECT_TRUE(clone->isOtherEntity(cuboid));
  PRJNetworkCuboid assigned;
  assigned = static_cast<PRJNetworkCuboid&>(*clone);
  EXPECT_TRUE(assigned.isBuiltByNetwork() && assigned.getNodeIndex() == 7);
  EXPECT_EQ(assigned.getSolidRegionCode(), 10u);
  EXPECT_TRUE(assigned.canAttachAttribute(11) && assigned.canAttachAttribute(3, 6));
  EXPECT_FALSE(assigned.canAttachAttribute(3, 7) || assigned.canAttachAttribute(2) ||
               assigned.canJoin(GroupKind::blockCorrection) || assigned.canBeDeactivated());

  zyndata::LocationDataSet set(nullptr);
  assigned.fillDataSet(set);
  EXPECT_TRUE(set.collapse.valid && set.getAttachmentDataSet().surface.valid);
  EXPECT_FALSE(set.deActivate.valid || set.getAttachmentDataSet().material.valid);
}

TEST(PRJRegionCuboid, TakesAFluidAndGivesTheGridNothing) {
  FakeResolver resolver;
  TestAttribute water(AttributeType::fluid);
  resolver.addAttribute(AttributeType::fluid, "Water", &water);
  PRJRegionCuboid region;
  EXPECT_EQ(region.getAvailabilityMask(), thermalAnalysis);
  // The four sets form a chain: each apply reads one and fills the next with the state it
  // replaces, so undo removes the fluid and redo brings it back.
  zyndata::LocationDataSet edit(&resolver), undo(&resolver), redo(&resolver), last(&resolver);
  region.fillDataSet(edit);
  EXPECT_TRUE(edit.getAttachmentDataSet().fluid.valid);
  EXPECT_FALSE(edit.getAttachmentDataSet().material.valid);
  edit.getAttachmentDataSet().fluid.setAttachment(&water, false);
  zyndata::DataChangeRecord record;
  region.applyDataSet(edit, undo, record);
  EXPECT_TRUE(record.isAttributeChanged(1));
  EXPECT_EQ(region.getFluid<TestAttribute>(), &water);
  region.applyDataSet(undo, redo, record);
  EXPECT_EQ(region.getFluid<TestAttribute>(), nullptr);
  region.applyDataSet(redo, last, record);
  EXPECT_EQ(region.getFluid<TestAttribute>(), &water);

  PRJSolidCuboid other = blockAt({1, 0, 5}, {2, 2, 1});
  region.fitToObject(other);
  EXPECT_TRUE(region.computeGlobalExtentBox().equals(ZYNDoubleBox(1, 3, 0, 2, 5, 6)));
  std::ostringstream text;
  PRJRegionCuboid(ObjectRecord{}, 1).print(text);
  EXPECT_TRUE(text.str().ends_with("CollapsedTo - 0\nCollDirn - 0\nfMeanFlow - 1\n")) << text.str();
}

// Each accept must reach the operation of its own class; one inherited without an override would
// show up here under another name.
TEST(Primitive, IsMetUnderItsOwnOperation) {
  RecordingVisitor visitor;
  PRJSolidCuboid().accept(visitor);
  PRJNetworkCuboid().accept(visitor);
  PRJRegionCuboid().accept(visitor);
  EXPECT_EQ(visitor.calls,
            (std::vector<std::string>{"visitPRJSolidCuboid", "visitPRJNetworkCuboid", "visitPRJRegionCuboid"}));
}

TEST(BoardComponentBody, SharesItsLengthUnitWithTheComponent) {
  struct ComponentDataSet : zyndata::GenObjSizeDataSet {
    ComponentDataSet() : GenObjSizeDataSet(nullptr, "Component") {}
    std::unique_ptr<DataSet> clone() const override { return std::make_unique<ComponentDataSet>(); }
  } edit, undo;
  PRJSolidCuboid block;
  block.state.lengthUnit = 2;
  block.fillEDAComponentData(edit);
  edit.sizeLengthUnit.setValue(4);
  zyndata::DataChangeRecord record;
  block.applyEDAComponentData(edit, undo, record);
  EXPECT_EQ(block.state.lengthUnit, 4u);
  EXPECT_TRUE(record.has(Change::parameter));
  // The two sets swap roles: undo is applied and edit receives the values being replaced, which
  // brings the unit from 4 back to 2.
  block.applyEDAComponentData(undo, edit, record);
  EXPECT_EQ(block.state.lengthUnit, 2u);
}

TEST(PRJSolidCuboid, HasNoSettingsOfABlockWithHoles) {
  // This set has room for holes that a plain block lacks. Filling it must mark those settings as
  // not valid while the common ones, such as the size, are still written.
  zyndata::HoledCuboidDataSet set(nullptr);
  blockAt({0, 0, 0}, {1, 2, 3}).fillDataSet(set);
  EXPECT_FALSE(set.sideExists.valid || set.holeDirection.valid || set.ownSize.valid);
  EXPECT_EQ(set.size[1].value, 2);
}

}  // namespace
