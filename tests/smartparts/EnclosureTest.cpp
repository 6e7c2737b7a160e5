/*
 * Exercises an enclosure of six walls, each a block that can have holes, through its sizes,
 * problems, sheets and attributes. Helper records set it up; edits then go through a sheet that is
 * filled, changed and applied, and applying it gives back a second sheet that undoes the edit.
 * Walls are laid out by build(), so helpers that look at one call it first. ModelMessages is
 * created just before the change it is to watch.
 */
#include <gmock/gmock.h>

#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/EnclosureDataSet.h"
#include "datasets/HoledCuboidDataSet.h"
#include "smartparts/GOEnclosure.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"
#include "support/ObjectEdits.h"
#include "support/RecordingVisitor.h"
#include "support/SheetLayout.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::EnclosureDataSet;
using zyndata::HoledCuboidDataSet;

// The same index picks a side in getWall(), in record.walls and among the user children of an
// assembly.
constexpr uint32_t lowX = 0, highX = 1, highZ = 5;

// A default enclosure has flat walls; modeling level 0 gives them their thickness of 0.1. Size
// definition 0 puts the walls around the size, 1 keeps them within it.
EnclosureRecord thickBox(uint32_t sizeDefinition) {
  EnclosureRecord record;
  record.sizeDefinition = sizeDefinition;
  record.modelingLevel = 0;
  return record;
}

HoleRecord vent() {
  HoleRecord record;
  record.planePosition = {0.4, 0.4};
  record.planeSize = {0.2, 0.2};
  return record;
}

ZYNDoubleBox boxOf(GOEnclosure& enclosure, uint32_t wall) {
  enclosure.build();
  return enclosure.getWall(wall).getGlobalBox();
}

TEST(GOEnclosure, GrowsOutwardsOrKeepsItsBox) {
  GOEnclosure inside(thickBox(0)), outside(thickBox(1)), thin;
  EXPECT_EQ(inside.getRelativeExtentSize(), (Vector3D{1.2, 1.2, 1.2}));
  EXPECT_TRUE(boxOf(inside, highX).equals(ZYNDoubleBox(1.1, 1.2, 0, 1.2, 0, 1.2)));
  EXPECT_EQ(outside.getRelativeExtentSize(), (Vector3D{1, 1, 1}));
  EXPECT_TRUE(boxOf(outside, lowX).equals(ZYNDoubleBox(0, 0.1, 0, 1, 0, 1)));
  EXPECT_TRUE(boxOf(thin, highZ).equals(ZYNDoubleBox(0, 1, 0, 1, 1, 1))) << boxOf(thin, highZ);
  EXPECT_EQ(thin.countPrimitives(), 6u);

  // The global size includes the walls here, so 2.2 - 2 * 0.1 = 2 is stored.
  inside.setGlobalSize({2.2, 1.2, 1.2}, 0);
  EXPECT_EQ(inside.getRecord().size, (Vector3D{2, 1, 1}));
  // A width of 0.15 has no room for two walls of 0.1. Adjusting thins them to a quarter of the
  // width, where setGlobalSize() would refuse, and the 0 leaves y as it was.
  outside.adjustGlobalSize({0.15, 0, 2}, 0);
  EXPECT_EQ(outside.getRecord().wallThickness, 0.15 / 4);
  EXPECT_EQ(outside.getRelativeExtentSize(), (Vector3D{0.15, 1, 2}));
}

// A record with problems makes setFromRecord() return false but is kept, so validate() can list
// them and the box is invalid. Only the first problem is sent as a message, numbered five higher:
// {2, 13} sends 7. In the table, message 0 stands for none.
TEST(GOEnclosure, TellsTheFirstProblemAfterAChange) {
  const struct {
    void (*change)(EnclosureRecord& record);
    std::vector<uint32_t> problems;
    unsigned message;
  } cases[] = {{[](auto& record) { record.size.y = 0; }, {2, 13}, 7},
               {[](auto& record) { record.wallThickness = -1; }, {4}, 9},
               {[](auto& record) {
                  record.walls[3] = {1, 0, 0, 0, {}};
                },
                {8},
                13},
               {[](auto& record) {
                  for (auto& wall : record.walls) wall.sideExists = 0;
                },
                {11},
                16},
               {[](auto& record) { record.walls[0].modelingLevel = 0, record.walls[0].wallThickness = 0.9; }, {12}, 17},
               {[](auto& record) {
                  for (auto& wall : record.walls) wall.sideExists = 0;
                  record.walls[2].sideExists = 1;
                  record.wallThickness = 0.9;
                },
                {},
                0}};
  for (const auto& [change, problems, message] : cases) {
    GOEnclosure enclosure;
    EnclosureRecord record = enclosure.getRecord();
    change(record);
    ModelMessages messages;
    EXPECT_EQ(enclosure.setFromRecord(record), problems.empty());
    EXPECT_EQ(enclosure.validate(), problems);
    EXPECT_EQ(messages.all.empty() ? 0 : messages.all[0].number, message);
    EXPECT_LE(messages.all.size(), 1u);
    EXPECT_EQ(enclosure.getLocalBoundingBox().valid, problems.empty());
  }
  GOEnclosure enclosure(thickBox(1));
  ModelMessages messages;
  // Two walls need 0.2, so this size is refused and, unlike a faulty record, not kept.
  enclosure.setGlobalSize({0.1, 1, 1}, 0);
  EXPECT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(enclosure.getRecord().size, (Vector3D{1, 1, 1}));
}

TEST(GOEnclosure, OpensASideAndClosesItWithItsHoles) {
  GOEnclosure enclosure;
  GOBlockWithHoles& wall = enclosure.getWall(lowX);
  PRJHole& hole = *wall.addHoleFromRecord(vent(), nullptr, nullptr);
  const ZYNSerial serial = wall.getSerial();
  EXPECT_EQ(wall.children().size(), 4u);

  HoledCuboidDataSet sheet(nullptr);
  wall.fillDataSet(sheet);
  EXPECT_THAT(shownOn(sheet, "EnclosureWall"), ElementsAre("sideExists", "modelingLevel"));
  EXPECT_EQ(sheet.enclosureWall, lowX);
  sheet.sideExists.setValue(false);
  // Opening the side takes away its solids and hides it from visitors, but the hole stays in the
  // wall and can be found by its serial. That lets undo bring back the four solids around it.
  const auto undo = applyTo(wall, sheet);
  EXPECT_TRUE(wall.isOpenSide());
  EXPECT_THAT(wall.children(), IsEmpty());
  EXPECT_EQ(enclosure.countPrimitives(), 5u);
  EXPECT_EQ(enclosure.findBySerial(hole.getSerial()), &hole);
  RecordingVisitor visitor;
  wall.accept(visitor);
  EXPECT_THAT(visitor.calls, IsEmpty());

  // Copied while the side is open: the copy has to stay open, with its own hole, when the original
  // is closed again.
  const auto copy = enclosure.clone();
  applyTo(wall, *undo);
  auto& copied = static_cast<GOEnclosure&>(*copy);
  EXPECT_TRUE(copied.getWall(lowX).isOpenSide());
  EXPECT_EQ(copied.getWall(lowX).userChildren().size(), 1u);
  EXPECT_FALSE(wall.isOpenSide() || copied.getWall(lowX).hasSerial(serial));
  EXPECT_EQ(wall.children().size(), 4u);
  EXPECT_TRUE(wall.hasSerial(serial));
  EXPECT_TRUE(hole.getGlobalBox().equals(ZYNDoubleBox(0, 0, 0.4, 0.6, 0.4, 0.6))) << hole.getGlobalBox();
  // A wall cannot be taken out of the enclosure, while a hole can.
  EXPECT_EQ(enclosure.removeChild(serial), nullptr);
  EXPECT_EQ(enclosure.removeChild(hole.getSerial()).get(), &hole);
}

TEST(GOEnclosure, KeepsItsLastWall) {
  EnclosureRecord record;
  for (uint32_t i = 1; i < 6; ++i) record.walls[i].sideExists = 0;
  GOEnclosure enclosure(record);
  HoledCuboidDataSet last(nullptr), open(nullptr);
  enclosure.getWall(lowX).fillDataSet(last);
  enclosure.getWall(highX).fillDataSet(open);
  // The one wall left cannot be opened from its sheet; a side that is open can still be closed.
  EXPECT_EQ(last.sideExists.visibility, zyndata::Visibility::readOnly);
  EXPECT_EQ(open.sideExists.visibility, zyndata::Visibility::shown);

  ModelMessages messages;
  record.walls[0].sideExists = 0;
  // Leaves no wall at all. The sheet of another side has to work even then, as it leads back to a
  // valid enclosure.
  EXPECT_FALSE(enclosure.setFromRecord(record));
  open.sideExists.setValue(true);
  applyTo(enclosure.getWall(highX), open);
  EXPECT_TRUE(enclosure.isValid());
  EXPECT_EQ(enclosure.getWall(highX).children().size(), 1u);
}

TEST(GOEnclosure, KeepsItsWallsBetweenRecords) {
  GOEnclosure enclosure;
  const EnclosureRecord record = enclosure.getRecord();
  const GOEnclosure stored(record);
  GOEnclosure assigned;
  // This hole is there to be lost: assignment replaces what the walls hold and still leaves six of
  // them.
  assigned.getWall(0).addHoleFromRecord(vent(), nullptr, nullptr);
  assigned = enclosure;
  for (uint32_t i = 0; i < 6; ++i) {
    // Serials travel in the record, so an enclosure built from it has the same walls by identity.
    EXPECT_TRUE(stored.getWall(i).isSameEntity(enclosure.getWall(i)));
    EXPECT_EQ(enclosure.wallIndexOfSerial(record.walls[i].identity.serial), i);
  }
  EXPECT_EQ(assigned.userChildren().size(), 6u);
  EXPECT_THAT(assigned.getWall(0).userChildren(), IsEmpty());
  EXPECT_STREQ(assigned.getWall(highZ).getName(), "Wall (High Z)");
  edit<EnclosureDataSet>(enclosure, [](EnclosureDataSet& set) { set.sizeLengthUnit.setValue(2u); });
  EXPECT_EQ(enclosure.getWall(highZ).getRecord().sizeLengthUnit, enclosure.getRecord().lengthUnit);
}

TEST(GOEnclosure, LimitsAnExternalSizeByItsWalls) {
  EnclosureRecord record = thickBox(1);
  record.size = {1, 2, 4};
  GOEnclosure enclosure(record);
  // The least size is two walls, 2 * 0.1 = 0.2, and the greatest thickness half the shortest side,
  // 1 / 2 = 0.5. The sheet turns down the limits themselves, which would leave no room inside.
  const auto limits = enclosure.getExternalSizeLimits();
  ASSERT_TRUE(limits);
  EXPECT_EQ(limits->minimumSize, (Vector3D{0.2, 0.2, 0.2}));
  EXPECT_EQ(limits->maximumThickness, 0.5);
  EnclosureDataSet sheet(nullptr);
  enclosure.fillDataSet(sheet);
  EXPECT_FALSE(sheet.ownSize[0].setValue(0.2) || sheet.wallThickness.setValue(0.5));
  sheet.sizeDefinition.setValue(0u);
  const auto undo = applyTo(enclosure, sheet);
  EXPECT_EQ(enclosure.getRelativeExtentSize(), (Vector3D{1.2, 2.2, 4.2}));
  EXPECT_TRUE(boxOf(enclosure, highX).equals(ZYNDoubleBox(1.1, 1.2, 0, 2.2, 0, 4.2)));
  applyTo(enclosure, *undo);
  EXPECT_EQ(enclosure.getRelativeExtentSize(), (Vector3D{1, 2, 4}));
}

TEST(GOEnclosure, PassesOnWhatIsNoPower) {
  ThermalAttributeRecord record;
  initThermalRecord(record, "Heat");
  PRJThermalP heat(record);
  TestAttribute steel(AttributeType::material);
  GOEnclosure enclosure(thickBox(1));
  enclosure.getWall(highX).addHoleFromRecord(vent(), nullptr, nullptr);
  enclosure.attachAttribute(heat);
  enclosure.attachAttribute(steel);
  // Builds on each call, since the power decides whether the walls pass the attribute on.
  const auto heatOfAPiece = [&] {
    enclosure.build();
    return enclosure.getWall(highX).children().front()->getAttribute(AttributeType::thermal);
  };
  EXPECT_EQ(heatOfAPiece(), &heat);
  EXPECT_EQ(enclosure.getWall(highX).children().front()->getAttribute(AttributeType::material), &steel);
  // Six walls with 5 each would make 30; a negative power is held back just the same.
  for (const double power : {5, -5}) {  // or each wall would have all of it
    heat.setPower(power);
    EXPECT_EQ(heatOfAPiece(), nullptr);
  }
  heat.setPower(0);

  GOGenericObject::Pieces pieces = enclosure.decompose();
  ASSERT_TRUE(pieces.assembly);
  EXPECT_EQ(pieces.assembly->userChildren().size(), 6u);
  PRJTransfObj& wall = *pieces.assembly->userChildren()[highX];
  EXPECT_STREQ(wall.getName(), "Wall (High X)");
  const AttachmentTable& ofPiece = wall.asComposite()->userChildren().front()->attachments();
  EXPECT_EQ(ofPiece.getOrigin("material", "object"), AttachOrigin::local);  // also where the wall leaves the others
  EXPECT_TRUE(pieces.assembly->getGlobalBox().equals(enclosure.getGlobalBox()));
  enclosure.detachAttribute(AttributeType::thermal);
  enclosure.detachAttribute(AttributeType::material);
}

}  // namespace
