/*
 * Checks a block that is cut into plain cuboids around its rectangular holes. The tests build it
 * from records, change it or its holes, and then read the pieces back through children(), which
 * brings them up to date first. Holes belong to the block as children that were added, while the
 * pieces and the fills are derived from them and may be replaced by any change. Plates of 10 by 6
 * or 10 by 10 with a 2 by 2 hole keep the expected boxes and powers easy to work out by hand.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/HoledCuboidDataSet.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "smartparts/GOBlockWithHoles.h"
#include "support/ModelObjects.h"
#include "support/SheetLayout.h"

namespace {

using testing::ElementsAre;
using zyndata::HoledCuboidDataSet;

// The hole is 2 by 2 with its low corner at (a, b) in the plane of the block. replaceWith 0 leaves
// it empty, 1 fills it with a solid and 2 with a resistance.
HoleRecord holeAt(double a, double b, uint32_t replaceWith = 0) {
  HoleRecord record;
  record.identity.setName("Window");
  record.planePosition = {a, b};
  record.planeSize = {2, 2};
  record.holeReplaceWith = replaceWith;
  return record;
}

// Direction 3 sends the holes through the block along z.
std::unique_ptr<GOBlockWithHoles> blockOf(const Vector3D& size, uint32_t direction = 3) {
  BlockWithHolesRecord record;
  record.identity.setName("Plate");
  record.size = size;
  record.holeDirection = direction;
  return std::make_unique<GOBlockWithHoles>(record);
}

// Name and box of each piece, in the frame of the block.
std::vector<std::string> piecesOf(GOBlockWithHoles& block) {
  std::vector<std::string> pieces;
  // children() is asked at every call, so the text shows renamings and moves made since the last
  // one. Deactivated pieces are listed too, marked with "off".
  for (const auto& child : block.children()) {
    std::ostringstream text;
    text << child->getName() << ' ' << child->getBoxInParent() << (child->state.deactivated ? " off" : "");
    pieces.push_back(text.str());
  }
  return pieces;
}

// A piece is named after the parent, the block and a running number. Renaming the parent or moving
// the block to another one must therefore reach pieces that were named before.
TEST(GOBlockWithHoles, HasTheNameOfWhatIsAroundIt) {
  PRJAssembly box, crate;
  GOBlockWithHoles& block = *box.addChild(blockOf({10, 6, 1}));
  box.setName("Box");
  EXPECT_THAT(piecesOf(block), ElementsAre("Box Plate Cub1 [0,10 ; 0,6 ; 0,1]"));
  box.setName("Case");
  EXPECT_THAT(piecesOf(block), ElementsAre("Case Plate Cub1 [0,10 ; 0,6 ; 0,1]"));
  crate.setName("Crate");
  // removeChild hands over ownership and addChild takes it, so the block itself stays where it is
  // in memory and the reference remains valid.
  crate.addChild(box.removeChild(block));
  EXPECT_THAT(piecesOf(block), ElementsAre("Crate Plate Cub1 [0,10 ; 0,6 ; 0,1]"));
}

TEST(GOBlockWithHoles, IsMadeOfPlainCuboidsAroundItsHoles) {
  PRJAssembly box;
  box.setName("Box");
  GOBlockWithHoles& block = *box.addChild(blockOf({10, 6, 1}));
  EXPECT_THAT(piecesOf(block), ElementsAre("Box Plate Cub1 [0,10 ; 0,6 ; 0,1]"));
  // The hole at [4,6 ; 2,4] leaves a full strip below it, one piece on either side and a full
  // strip above. The volume is 10 * 6 * 1 - 2 * 2 * 1 = 56.
  PRJHole& hole = *block.addHoleFromRecord(holeAt(4, 2), nullptr, nullptr);
  EXPECT_THAT(piecesOf(block), ElementsAre("Box Plate Cub1 [0,10 ; 0,2 ; 0,1]", "Box Plate Cub2 [0,4 ; 2,4 ; 0,1]",
                                           "Box Plate Cub3 [6,10 ; 2,4 ; 0,1]", "Box Plate Cub4 [0,10 ; 4,6 ; 0,1]"));
  EXPECT_EQ(block.getHoleRepresentative(hole), nullptr);
  EXPECT_EQ(block.getSolidVolume(block.getGlobalBox()), 56);

  // A deactivated hole cuts nothing, so the block is whole again, and the hole appears as a
  // deactivated piece of its own. Moved by 5 it would reach from 9 to 11, and it is clipped at the
  // edge of the block, 10.
  hole.state.deactivated = 1;
  hole.translateLocal({5, 0, 0});
  EXPECT_THAT(piecesOf(block), ElementsAre("Box Plate Cub1 [0,10 ; 0,6 ; 0,1]", "Hiden hole [9,10 ; 2,4 ; 0,1] off"));
  // The parent's name is shortened to make room, never the end that tells the pieces apart: 21
  // characters of it and the 11 of " Plate Cub1" make 32.
  box.setName("A name that leaves no room there");
  EXPECT_STREQ(block.children().front()->getName(), "A name that leaves no Plate Cub1");
}

TEST(GOBlockWithHoles, FillsItsHolesAsDeepAsTheyWant) {
  // Level 0 gives a fill of the wanted thickness 0.25 at the low face, in the middle (0.375 to
  // 0.625) or at the high face. Level 1 makes it flat on the chosen face, and level 2 fills the
  // whole depth whatever the thickness.
  const struct {
    uint32_t level, face;
    ZYNDoubleBox fill;
  } cases[] = {{0, 1, {4, 6, 2, 4, 0, 0.25}}, {0, 2, {4, 6, 2, 4, 0.375, 0.625}}, {0, 3, {4, 6, 2, 4, 0.75, 1}},
               {1, 3, {4, 6, 2, 4, 1, 1}},    {1, 1, {4, 6, 2, 4, 0, 0}},         {2, 1, {4, 6, 2, 4, 0, 1}}};
  // Declared before the blocks that refer to them, so they outlive those blocks.
  TestAttribute glass(AttributeType::material), mesh(AttributeType::resistance);
  for (const auto& [level, face, expected] : cases) {
    for (const uint32_t replaceWith : {1u, 2u}) {
      const auto block = blockOf({10, 6, 1});
      HoleRecord record = holeAt(4, 2, replaceWith);
      record.holeModelLevel = level;
      record.holePosition = face;
      record.holeThickness = 0.25;
      // Both attributes are offered, and replaceWith decides which of them the fill carries.
      PRJHole& hole = *block->addHoleFromRecord(record, &glass, &mesh);
      PRJTransfObj* const fill = hole.getRepresentative();
      ASSERT_TRUE(fill);
      EXPECT_TRUE(fill->getBoxInParent().equals(expected)) << level << face << fill->getBoxInParent();
      EXPECT_STREQ(fill->getName(), "Window");
      EXPECT_EQ(fill->getTypeCode(), replaceWith == 1 ? TypeCode::solidCuboid : TypeCode::resistanceCuboid);
      EXPECT_EQ(fill->getAttribute(replaceWith == 1 ? AttributeType::material : AttributeType::resistance),
                replaceWith == 1 ? &glass : &mesh);
      EXPECT_EQ(block->isMaterialHoleFill(*fill), replaceWith == 1);
      // Holding the result keeps the hole alive while the block is asked about its former fill.
      const auto removed = block->removeChild(hole);
      EXPECT_FALSE(block->isMaterialHoleFill(*fill));
    }
  }
}

TEST(GOBlockWithHoles, TakesItsHolesAlong) {
  const auto block = blockOf({10, 6, 1});
  PRJHole& hole = *block->addHoleFromRecord(holeAt(4, 2), nullptr, nullptr);
  const auto isAt = [&](const ZYNDoubleBox& box) { return hole.getBoxInParent().equals(box); };
  // The sign is dropped, and the hole deepens with the block to reach from 0 to 3. A size of 0 is
  // refused and changes nothing.
  EXPECT_TRUE(block->resize({-10, 6, 3}));
  EXPECT_TRUE(isAt({4, 6, 2, 4, 0, 3}));
  EXPECT_FALSE(block->resize({10, 0, 3}));
  EXPECT_EQ(block->getBlockSize(), (Vector3D{10, 6, 3}));
  // Flattens the block in x onto its high end, 10. The holes now have to go through along x, so
  // their plane coordinates 4 to 6 and 2 to 4 apply to y and z. Clearing the collapse restores the
  // depth, 0 to 10, but leaves the holes along x.
  block->setCollapse(3, 1);
  EXPECT_TRUE(isAt({10, 10, 4, 6, 2, 4})) << hole.getBoxInParent();
  EXPECT_TRUE(block->getGlobalBox().equals(ZYNDoubleBox(10, 10, 0, 6, 0, 3)));
  EXPECT_FALSE(block->hasVolume());
  for (const auto& piece : block->children())
    EXPECT_EQ(piece->getCollapsedTo() * 10 + piece->getCollapseDirection(), 31);
  block->clearCollapse();
  EXPECT_TRUE(isAt({0, 10, 4, 6, 2, 4}));
  // A quarter turn takes (x, y) to (-y, x), so y from 4 to 6 becomes x from -6 to -4.
  block->rotateAboutAxis('z', 90);
  EXPECT_TRUE(hole.getGlobalBox().equals(ZYNDoubleBox(-6, -4, 0, 10, 2, 4))) << hole.getGlobalBox();

  const auto copy = block->clone();
  EXPECT_EQ(piecesOf(static_cast<GOBlockWithHoles&>(*copy)), piecesOf(*block));
  const auto removed = block->removeChild(hole);
  EXPECT_EQ(block->children().size(), 1u);
}

TEST(GOBlockWithHoles, TakesEveryEditBackWithItsHoles) {
  const auto block = blockOf({10, 6, 1});
  PRJHole& hole = *block->addHoleFromRecord(holeAt(0.3, 0.7), nullptr, nullptr);
  // Compares the raw bytes of the transform, so an undo that is off by the last bit fails. The
  // hole sits at 0.3 and 0.7, which binary numbers cannot hold exactly. The three small settings
  // share one number, a decimal digit for each.
  const auto state = [&] {
    std::string all(reinterpret_cast<const char*>(&hole.getRelativeTransform()), sizeof(Transform3D));
    const BlockWithHolesRecord record = block->getRecord();
    all.append(reinterpret_cast<const char*>(&record.size), sizeof record.size);
    return all + std::to_string(record.collapsed * 100 + record.collapsedTo * 10 + record.holeDirection);
  };
  // Only the change of a size across the holes is reported as a change of holes; the depth, the
  // direction and the collapse are not.
  const struct {
    void (*edit)(HoledCuboidDataSet& set);
    bool marksHoles;
  } cases[] = {{[](HoledCuboidDataSet& set) { set.ownSize[0].setValue(7.1); }, true},
               {[](HoledCuboidDataSet& set) { set.ownSize[2].setValue(0.1); }, false},
               {[](HoledCuboidDataSet& set) { set.holeDirection.setValue(0u); }, false},
               {[](HoledCuboidDataSet& set) { set.collapseTo.setValue(3u); }, false}};
  for (const auto& [edit, marksHoles] : cases) {
    auto data = std::make_unique<HoledCuboidDataSet>(nullptr);
    block->fillDataSet(*data);
    EXPECT_THAT(shownOn(*data, "HoledCuboid"), testing::SizeIs(3));
    edit(*data);
    const std::string before = state();
    std::string after;
    // Every call stores the replaced settings, which are applied next: edit, undo, redo, undo.
    // Even steps must show the edited state and odd ones the first.
    for (int step = 0; step < 4; ++step) {
      auto replaced = std::make_unique<HoledCuboidDataSet>(nullptr);
      zyndata::DataChangeRecord record;
      block->applyDataSet(*data, *replaced, record);
      EXPECT_EQ(record.has(zyndata::Change::holes), marksHoles);
      if (step == 0) after = state();
      EXPECT_TRUE(state() == (step % 2 == 0 ? after : before)) << step;
      // Applying settings leaves the pieces for later; they are built when somebody asks for them.
      EXPECT_FALSE(block->isBuilt());
      data = std::move(replaced);
    }
    // Without this, an edit that did nothing would pass the loop above.
    EXPECT_FALSE(before == after);
  }
}

TEST(GOBlockWithHoles, SharesPowerAndPassesTheRestOn) {
  const auto block = blockOf({10, 10, 1});
  block->addHoleFromRecord(holeAt(4, 4), nullptr, nullptr);
  ThermalAttributeRecord record;
  // The volume is 100 - 4 = 96, so a power of 96 is 1 per unit of volume: 40 for each 10 by 4
  // strip and 8 for each 4 by 2 piece beside the hole.
  initThermalRecord(record, "Heat").totalPower = 96;
  PRJThermalP heat(record);
  EXPECT_EQ(block->children().size(), 4u);
  block->attachAttribute(heat);
  const auto powers = [&] {
    std::vector<float> all;
    for (const auto& piece : block->children()) all.push_back(piece->getAttribute(AttributeType::thermal)->getPower());
    return all;
  };
  EXPECT_THAT(powers(), ElementsAre(40, 8, 8, 40));
  GOGenericObject::Pieces pieces = block->decompose();
  ASSERT_TRUE(pieces.assembly);
  EXPECT_EQ(pieces.assembly->userChildren().size(), 4u);
  EXPECT_EQ(pieces.attributes.size(), 2u);  // one for each power
  // With no power to divide, the pieces carry the attribute itself instead of shares made from it.
  heat.setPower(0);
  for (const auto& piece : block->children()) EXPECT_EQ(piece->getAttribute(AttributeType::thermal), &heat);
  // heat is declared after the block and so is destroyed before it; the block must have let go of
  // it by then.
  block->detachAttribute(AttributeType::thermal);

  record.thermalModel = ThermalModel::totalPower;
  PRJThermalP flow(record);
  const auto whole = blockOf({10, 10, 1});
  whole->attachAttribute(flow);
  const GOGenericObject::Pieces one = whole->decompose();
  EXPECT_EQ(one.assembly->userChildren().front()->getAttribute(AttributeType::thermal), &flow);  // all leaves there
}

TEST(GOBlockWithHoles, ComesFromASolidAndBecomesOneAgain) {
  // These come before the solid because it refers to them. The two grid constraints go to
  // different levels, and others is limited to another kind of analysis, so each is looked up with
  // its own level and analysis.
  TestAttribute material(AttributeType::material), finish(AttributeType::surface), radiation(AttributeType::radiation),
      cells(AttributeType::gridConstraint), others(AttributeType::gridConstraint);
  others.setAvailabilityMask(emAnalysis);
  PRJSolidCuboid solid(EntityRecord{}, {1, 2, 3}, {4, 5, 6});
  solid.setName("Panel");
  solid.rotateAboutAxis('z', 90);
  solid.setCollapse(1, 2);
  solid.state.hidden = 1;
  solid.setNotes(std::make_unique<PRJNotes>("Steel"));
  solid.attachAttribute(material);
  solid.attachAttribute(finish);
  solid.attachAttribute(radiation, 3);
  solid.attachGridConstraint(cells, 1);
  solid.attachGridConstraint(others, 2);

  // The conversion runs both ways, solid to block to solid, and both results are held against the
  // original. The surface attribute is lost on the way, as a block takes none; the radiation of
  // side 3 stays on that side.
  GOBlockWithHoles block(solid);
  PRJSolidCuboid again(block, block.getRecord());
  EXPECT_EQ(block.getBlockSize(), (Vector3D{4, 5, 6}));
  for (PRJTransfObj* const one : {static_cast<PRJTransfObj*>(&block), static_cast<PRJTransfObj*>(&again)}) {
    EXPECT_TRUE(one->isSameEntity(solid));
    EXPECT_TRUE(one->getGlobalBox().equals(solid.getGlobalBox())) << one->getGlobalBox();
    EXPECT_EQ(one->state.hidden, 1u);
    EXPECT_EQ(one->getNotes()->getText(), "Steel");
    EXPECT_EQ(one->getAttribute(AttributeType::material), &material);
    EXPECT_EQ(one->getAttribute(AttributeType::surface), nullptr);
    EXPECT_EQ(one->getAttribute(AttributeType::radiation, 3), &radiation);
    EXPECT_EQ(one->getAttribute(AttributeType::radiation, 4), nullptr);
    EXPECT_EQ(one->getGridConstraintAttribute(1, thermalAnalysis), &cells);
    EXPECT_EQ(one->getGridConstraintAttribute(2, emAnalysis), &others);
  }
  EXPECT_FALSE(block.canAttachAttribute(AttributeType::surface) || block.attachAttribute(finish));
}

TEST(GOBlockWithHoles, ReadsNegativeSizesAndBuildsNothingWithoutOne) {
  BlockWithHolesRecord record;
  // A negative size runs backwards from the position: 0.2 back from 0.5 is a block from 0.3 to
  // 0.5.
  record.size = {-0.2, 1, 1};
  record.position = {0.5, 0, 0};
  GOBlockWithHoles block(record);
  EXPECT_EQ(block.getBlockPosition(), (Vector3D{0.3, 0, 0}));
  EXPECT_EQ(block.getBlockSize(), (Vector3D{0.2, 1, 1}));
  // The zeros in y and z give problems 2 and 3. Such a block still answers questions, with an
  // invalid box and no primitives.
  record.size = {1, 0, 0};
  EXPECT_FALSE(block.setFromRecord(record));
  EXPECT_THAT(block.validate(), ElementsAre(2, 3));
  EXPECT_FALSE(block.getLocalBoundingBox().valid);
  EXPECT_EQ(block.countPrimitives(), 0u);
  // Something that is not a hole is refused with a null pointer.
  EXPECT_EQ(block.addChild(std::make_unique<TestBlock>()), nullptr);
}

}  // namespace
