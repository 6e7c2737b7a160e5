/*
 * Writes changed records back to objects and checks what changes, what is reported and what is
 * refused. Many tests go through changesOf, which fills a record from the object, edits it and
 * writes it back. As the record is filled anew each time, successive edits build on one another. A
 * record tells a placement in more than one way, by its transform and by origin, size and
 * rotation, so several tests make sure that writing one part of it does not disturb the rest.
 */
#include "geometry/PRJHeatPipe.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "project/operations/ObjectRecords.h"
#include "smartparts/GORack.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::Change;

class ObjectRecordsTest : public RecordedModel {
 protected:
  // What the observer is told of a change of the object's own record.
  template <class Edit>
  std::string changesOf(PRJTransfObj& object, Edit edit, bool keepsPlace = false) {
    ObjectRecord record;
    records.fillGeometryRecord(record, object);
    edit(record);
    // Cleared after the creation and before the update, so that marks, messages and changes are
    // those of this update alone.
    clearMarks();
    observer.changes = {};
    EXPECT_EQ(records.updateObjectBySerial(object.getSerial(), record, keepsPlace), 1);
    std::string flags;
    // Gives a list such as "2 4 5 24 " in rising order, with a space after each number. A change
    // numbered 27 or higher would go unseen.
    for (int flag = 0; flag < 27; ++flag) {
      if (observer.changes.has(static_cast<Change>(flag))) flags += std::to_string(flag) + ' ';
    }
    return flags;
  }

  ObjectRecords records{project};
};

TEST_F(ObjectRecordsTest, TellWhatARecordHasChanged) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  // The cases share one block and run in order, each starting from what the last one left. The
  // mask goes to ignoredGeometry and is then unset again, and both steps report 2, 4, 5 and 24.
  const struct {
    void (*edit)(ObjectRecord& record);
    const char* flags;
  } cases[] = {{[](ObjectRecord&) {}, ""},
               {[](ObjectRecord& r) { r.identity.setName("Plate"); }, "1 "},
               {[](ObjectRecord& r) { r.availabilityMask = thermalAnalysis | electronicsMarket; }, ""},
               {[](ObjectRecord& r) { r.availabilityMask = ignoredGeometry; }, "2 4 5 24 "},
               {[](ObjectRecord& r) { r.availabilityMask = unsetInRecords; }, "2 4 5 24 "},
               {[](ObjectRecord& r) { r.state.deactivated = 7; }, "2 3 5 "},
               {[](ObjectRecord& r) { r.state.hidden = 1; }, "2 3 5 "},
               {[](ObjectRecord& r) { r.state.visualizationState = 2; }, "6 "},
               {[](ObjectRecord& r) { r.state.transparency = 0.5; }, "7 "},
               {[](ObjectRecord& r) { r.state.localizedGrid = 1; }, "2 "},
               {[](ObjectRecord& r) { r.lightweight = 1; }, ""},  // which a block cannot be
               {[](ObjectRecord& r) { r.collapsedTo = 1; }, "0 "},
               {[](ObjectRecord& r) {
                  r.rotation = {3, 45};
                },
                "0 "},
               {[](ObjectRecord& r) { r.origin.x += 1; }, "0 "},
               {[](ObjectRecord& r) { r.size.y = 3; }, "0 "}};
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    SCOPED_TRACE(i);
    EXPECT_EQ(changesOf(block, cases[i].edit), cases[i].flags);
    // Even a record without changes gives two messages and the same marks, so the flags alone tell
    // what differs.
    EXPECT_EQ(observer.take().size(), 2u);
    EXPECT_EQ(marks(), "mgs0");
  }
  // unsetInRecords in a record becomes availabilityUnset in the object, and a deactivated of 7 is
  // stored as 1.
  EXPECT_EQ(block.getAvailabilityMask(), availabilityUnset);
  EXPECT_EQ(block.state.deactivated, 1u);

  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  EXPECT_EQ(changesOf(assembly, [](ObjectRecord& r) { r.lightweight = 1; }), "2 4 23 26 ");
}

TEST_F(ObjectRecordsTest, LeaveAnObjectThatStandsRightToTheLastBit) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block", &assembly);
  // Skew axes, odd angles, a third that has no exact binary form and an offset of 1e6 make it
  // likely that a transform worked out again from the record would differ in its last bits.
  assembly.applyTransform(Transform3D::makeRotation({1, 2, 3}, {}, 17) * Transform3D::makeTranslation({0.1, 1e6, 0.3}));
  block.applyTransform(Transform3D::makeRotation({3, 1, 2}, {}, 29) * Transform3D::makeTranslation({1. / 3, 0.7, 2}));
  for (const bool isGlobal : {false, true}) {
    project.setGlobalCoordinates(isGlobal);
    // Compared exactly, and after five round trips, so that a small drift would add up.
    const Transform3D::PlainRecord before = block.getRelativeTransform().toPlainRecord();
    for (int i = 0; i < 5; ++i) EXPECT_EQ(changesOf(block, [](ObjectRecord&) {}), "");
    EXPECT_EQ(block.getRelativeTransform().toPlainRecord(), before);
  }
}

TEST_F(ObjectRecordsTest, PlaceAnObjectAsTheRecordSays) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block", &assembly);
  assembly.applyTransform(Transform3D::makeRotation(3, 90));
  project.setGlobalCoordinates(true);
  changesOf(block, [](ObjectRecord& r) {
    // The record contradicts itself: its transform puts the block at 1, 1, 1 and its origin at 4,
    // 5, 6. Origin and size win.
    r.transform = Transform3D::makeTranslation({1, 1, 1});
    r.origin = {4, 5, 6};
    r.size = {1, 2, 3};
    r.state.lengthUnit = 2;
  });
  EXPECT_EQ(block.getGlobalBox().lowerCorner(), (Vector3D{4, 5, 6}));
  EXPECT_EQ(block.getGlobalExtentSize(), (Vector3D{1, 2, 3}));

  changesOf(
      block,
      [](ObjectRecord& r) {
        r.identity.setName("Same place");
        r.origin = {0, NAN, 0};  // nobody reads it
        r.state.lengthUnit = 1;
      },
      true);
  // With keepsPlace the name is taken over, but neither the placement nor the length unit, which
  // stays 2.
  EXPECT_STREQ(block.getName(), "Same place");
  EXPECT_EQ(block.getGlobalOrigin(), (Vector3D{4, 5, 6}));
  EXPECT_EQ(block.state.lengthUnit, 2u);
  EXPECT_EQ(marks(), "ms");
  changesOf(
      block, [](ObjectRecord& r) { r.state.deactivated = 1; }, true);
  EXPECT_EQ(marks(), "mgs0");
}

TEST_F(ObjectRecordsTest, LeaveTheSizeOfAMovedPartAlone) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  // Under this skew turn, lengths along the global axes are not those along the board's own. A
  // move that passed through them could change the board's size.
  assembly.applyTransform(Transform3D::makeRotation({1, 2, 3}, {}, 37));
  project.setGlobalCoordinates(true);
  PartRecord part = findPartType(TypeCode::board)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::board, "Board");
  PRJTransfObj& board = *ObjectFactory(project).createObject(assembly.getSerial(), record, &part);
  const auto sizeOf = [&] { return board.getLocalBoundingBox().size(); };
  const Vector3D size = sizeOf();
  changesOf(board, [](ObjectRecord& r) { r.origin += {0.1, 0.2, 0.3}; });
  EXPECT_EQ(sizeOf(), size);
  changesOf(board, [](ObjectRecord& r) { r.size = r.size * 2; });
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(sizeOf()[i], 2 * size[i], 1e-6);
}

// Resizing must keep the tilt, and tilting must keep the size. Starting at 30 degrees, x goes from
// 1 to 2 with the angle still 30, then the angle goes to 45 with the size still 2, 1, 1.
TEST_F(ObjectRecordsTest, TiltAPlateOrResizeIt) {
  project.setGlobalCoordinates(true);
  for (const double before : {0., 30.}) {
    PRJTransfObj& plate = *create(TypeCode::resistanceCuboid, "Plate");
    plate.setRelativeSize({1, 1, 1}, 1);
    plate.setCollapse(1, 3);
    plate.setRotation({1, before});
    changesOf(plate, [](ObjectRecord& r) { r.size.x = 2; });
    EXPECT_NEAR(plate.getRotation().degrees, before, 1e-9);
    changesOf(plate, [](ObjectRecord& r) { r.rotation.degrees = 45; });
    EXPECT_NEAR(plate.getRotation().degrees, 45, 1e-9);
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(plate.getRelativeExtentSize()[i], i == 0 ? 2 : 1, 1e-9);
  }
}

TEST_F(ObjectRecordsTest, BringAPlateBackFromItsTilt) {
  project.setGlobalCoordinates(true);
  const auto expectStanding = [](PRJTransfObj& plate, double degrees, const Vector3D& size) {
    EXPECT_NEAR(plate.getRotation().degrees, degrees, 1e-9);
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(plate.getRelativeExtentSize()[i], size[i], 1e-9);
  };
  // A plate at 120 degrees lies in the same plane as one at -60, so this start shows that the
  // angle itself comes back and not just the plane.
  for (const double before : {0., 30., 120.}) {
    PRJTransfObj& plate = *create(TypeCode::resistanceCuboid, "Plate");
    plate.setRelativeSize({1, 2, 3}, 1);
    plate.setCollapse(1, 3);
    plate.setRotation({1, before});
    const ObjectRecord first = plate.getObjectRecord(true);
    changesOf(plate, [](ObjectRecord& r) { r.rotation.degrees = 45; });
    changesOf(plate, [&](ObjectRecord& r) { r = first; });
    expectStanding(plate, before, {1, 2, 3});
    changesOf(plate, [](ObjectRecord& r) { r.collapsedTo = 0; });
    expectStanding(plate, before, {1, 2, 3});
  }
  PRJTransfObj& level = *create(TypeCode::resistanceCuboid, "Level");
  level.setRelativeSize({1, 2, 3}, 1);
  level.setCollapse(1, 3);
  level.setRotation({1, 0});
  changesOf(level, [](ObjectRecord& r) { r.size = r.size * 2; });
  expectStanding(level, 0, {2, 4, 6});
}

// Each record also carries a new name. As the block keeps its old one, the numbers must have been
// checked before anything was written.
TEST_F(ObjectRecordsTest, RefuseNumbersThatWouldDestroyAPlacement) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  const ObjectRecord before = block.getObjectRecord(false);
  void (*const edits[])(ObjectRecord & r) = {
      [](ObjectRecord& r) { r.origin.x = INFINITY; }, [](ObjectRecord& r) { r.size.z = NAN; },
      [](ObjectRecord& r) { r.rotation.degrees = NAN; },
      [](ObjectRecord& r) { r.transform = Transform3D::makeUniformScale(INFINITY); }};
  clearMarks();
  for (const auto& edit : edits) {
    ObjectRecord record = before;
    record.identity.setName("Changed");
    edit(record);
    EXPECT_EQ(records.updateObjectFromRecord(record), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::missing);
  }
  EXPECT_STREQ(block.getName(), "Block");
  EXPECT_EQ(marks(), "");
  EXPECT_THAT(observer.take(), IsEmpty());
}

// The object is looked up by the serial in the record, but not while checkDuplicateSerials is off.
// A successful update returns 1 with the status objectExists, so here the status is no sign of
// failure.
TEST_F(ObjectRecordsTest, FindTheObjectOfARecordWhileTheProjectLooksForIt) {
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  ObjectRecord record = block.getObjectRecord(false);
  record.identity.setName("Plate");
  project.checkDuplicateSerials = false;
  EXPECT_EQ(records.updateObjectFromRecord(record), 0);
  project.checkDuplicateSerials = true;
  EXPECT_EQ(records.updateObjectFromRecord(record), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::objectExists);
  record.identity.serial = {};
  EXPECT_EQ(records.updateObjectFromRecord(record), 0);  // and not the Root Assembly
  EXPECT_STREQ(root().getName(), "Root Assembly");
  EXPECT_EQ(records.getGeometryRecord({{7}}, record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

TEST_F(ObjectRecordsTest, ReadAPartByItsOwnClass) {
  PartRecord part = findPartType(TypeCode::rack)->makeRecord("", nullptr);
  ObjectRecord record = recordOf(TypeCode::rack, "Rack");
  auto& rack = dynamic_cast<GORack&>(*ObjectFactory(project).createObject({}, record, &part));
  clearMarks();
  auto values = part.get<RackRecord>();
  values.heat.power = 500;
  // The identity in the part record is emptied, and the rack keeps its name all the same, as the
  // messages show.
  values.identity = {};
  part.set(values);
  EXPECT_EQ(records.setSmartPartRecordBySerial(rack.getSerial(), part), 1);
  EXPECT_EQ(rack.getRecord().heat.power, 500);
  EXPECT_EQ(marks(), "mg0");
  EXPECT_THAT(observer.take(), ElementsAre("object changing Rack", "object updated Rack"));

  clearMarks();
  // Just the type is changed, while the values are still those of a rack. A type other than the
  // object's is refused before anything is marked or told.
  part.type = TypeCode::coolingUnit;
  EXPECT_EQ(records.setSmartPartRecordBySerial(rack.getSerial(), part), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedGeometry);
  EXPECT_EQ(marks(), "");
  EXPECT_THAT(observer.take(), IsEmpty());
  // Reading sets the type in part to that of the object, so the wrong one from before does not
  // matter.
  EXPECT_EQ(records.getSmartPartRecordBySerial(rack.getSerial(), part), 1);  // whatever the status says
  EXPECT_EQ(part.type, uint32_t{TypeCode::rack});
  EXPECT_EQ(part.get<RackRecord>().heat.power, 500);

  const PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  // A block has no part record. Reading fails and sets the type to 0, and writing that part to the
  // block fails as well.
  EXPECT_EQ(records.getSmartPartRecordBySerial(block.getSerial(), part), 0);
  EXPECT_EQ(part.type, 0u);
  EXPECT_EQ(records.setSmartPartRecordBySerial(block.getSerial(), part), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

// A heat pipe is made by createAssembly, yet its values are written like those of a smart part.
// The change leaves the mark 0 but neither m nor g, unlike that of the rack.
TEST_F(ObjectRecordsTest, KeepTheGridWhenAHeatPipeChanges) {
  ObjectRecord record = recordOf(TypeCode::heatPipe, "Pipe");
  auto& pipe = dynamic_cast<PRJHeatPipe&>(*ObjectFactory(project).createAssembly({}, record));
  clearMarks();
  HeatPipeRecord values = pipe.getRecord();
  values.firstValue = 9;
  EXPECT_EQ(records.setSmartPartRecordBySerial(pipe.getSerial(), PartRecord(TypeCode::heatPipe, values)), 1);
  EXPECT_EQ(pipe.getRecord().firstValue, 9);
  EXPECT_EQ(marks(), "0");
}

}  // namespace
