/*
 * Covers monitor points and wire points: what they offer for editing, which product they belong
 * to, how their uses are counted and how they go through records. Edits pass through data sets,
 * where fillDataSet marks the fields on offer as valid and applyDataSet fills a second set with
 * the way back. A reference and the uses by the solver go into one count but are taken away
 * separately.
 */
#include <gtest/gtest.h>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJWirePoint.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

TEST(PRJMonitorPoint, OffersItsPlaceAndItsName) {
  PRJMonitorPoint point(EntityRecord{}, {1, 2, 3});
  zyndata::LocationDataSet edit(nullptr), undo(nullptr), redo(nullptr);
  point.fillDataSet(edit);
  EXPECT_TRUE(edit.name.valid && edit.position.valid && edit.deActivate.valid);
  EXPECT_FALSE(edit.size.valid || edit.collapse.valid || edit.localizeGrid.valid);
  for (const unsigned type : zyndata::AttachmentDataSet::getTypes()) {
    EXPECT_FALSE(edit.getAttachmentDataSet().settingFor(type)->valid) << type;
  }
  edit.position[1].setValue(7);
  zyndata::DataChangeRecord record;
  point.applyDataSet(edit, undo, record);
  EXPECT_EQ(point.getGlobalOrigin(), (Vector3D{1, 7, 3}));
  // Puts y back from 7 to 2; the other coordinates were never changed.
  point.applyDataSet(undo, redo, record);
  EXPECT_EQ(point.getPointPosition(), (std::array<float, 3>{1, 2, 3}));
  // A point has no extent, so a size asked of it is without effect.
  point.setRelativeSize({4, 4, 4}, 0);
  EXPECT_EQ(point.getGlobalExtentSize(), (Vector3D{}));
}

TEST(PRJMonitorPoint, BelongsToTheProductThatItsRecordNames) {
  EntityRecord known;
  known.serial = PRJMonitorPoint().getSerial();
  // An unset mask becomes thermalAnalysis only for a point without a serial. One that already has
  // a serial keeps the unset mask, and a recorded mask is taken over in both cases.
  const struct {
    bool isKnown;
    uint32_t recorded, expected;
  } cases[] = {{false, unsetInRecords, thermalAnalysis},
               {false, emAnalysis, emAnalysis},
               {true, unsetInRecords, availabilityUnset},
               {true, emAnalysis, emAnalysis}};
  for (const auto& [isKnown, recorded, expected] : cases) {
    ObjectRecord record;
    if (isKnown) record.identity = known;
    record.availabilityMask = recorded;
    EXPECT_EQ(PRJMonitorPoint(record).getAvailabilityMask(), expected) << isKnown << recorded;
  }
  EXPECT_EQ(PRJMonitorPoint(known).getAvailabilityMask(), availabilityUnset);
  EXPECT_EQ(PRJMonitorPoint(EntityRecord{}).getAvailabilityMask(), thermalAnalysis);
}

TEST(PRJMonitorPoint, CountsAsUsedOnce) {
  PRJMonitorPoint point(MonitorPointRecord{.identity = {}, .position = {1, 2, 3}, .setting = 4, .mode = 2, .flag = 8});
  EXPECT_EQ(point.getPointPosition(), (std::array<float, 3>{1, 2, 3}));
  EXPECT_TRUE(point.getMonitorSetting() == 4 && point.getMonitorMode() == 2 && point.hasMonitorFlag());
  point.addReference();
  point.addReference();
  // The second addReference adds nothing, so a single dropReference ends the reference, and one
  // more does not take the count below 0.
  EXPECT_EQ(point.getUseCount(), 1u);
  point.dropReference();
  EXPECT_FALSE(point.isReferenced());
  point.dropReference();
  EXPECT_EQ(point.getUseCount(), 0u);
  point.incrementUseCount();  // by a stop of the solver
  point.addReference();
  point.dropReference();
  // The drop took only the reference; the use by the solver remains.
  EXPECT_EQ(point.getUseCount(), 1u);
  point.decrementUseCount();

  TestAttribute field(AttributeType::fieldComponent), copper(AttributeType::material);
  EXPECT_FALSE(point.attachAttribute(field) || point.attachAttribute(copper));
  EXPECT_FALSE(point.canAttachAttribute(AttributeType::fieldComponent));
}

TEST(PRJMonitorPoint, KeepsItsUsesApart) {
  PRJMonitorPoint used, other;
  used.incrementUseCount();  // by a stop of the solver
  used.addReference();
  used.decrementUseCount();
  // The count went 1, 2, 1, and what is left is the reference and not the use by the solver.
  EXPECT_TRUE(used.isReferenced());
  PRJMonitorPoint copy(used);
  copy.incrementUseCount();
  copy.dropReference();
  // Had the copy taken over the mark of being referenced without its count, the drop would remove
  // the solver's use and leave 0.
  EXPECT_EQ(copy.getUseCount(), 1u);
  used = other;
  used.dropReference();
  EXPECT_FALSE(used.isReferenced());
}

TEST(PRJWirePoint, KeepsItsRecordAndItsTransient) {
  TestAttribute pulse(AttributeType::transient), copper(AttributeType::material);
  pulse.setName("Pulse");
  PRJWirePoint point;
  EXPECT_EQ(point.getAvailabilityMask(), emAnalysis);
  EXPECT_EQ(point.getDerivedValue(), 0);
  const ZYNSerial serial = point.getSerial();
  WirePointRecord record;
  record.values.values = {1, 2, 3, 90, 1};
  record.values.extra = {7, 8, 9};
  point.setFromRecord(record, &pulse);
  EXPECT_EQ(point.getSerial(), serial);  // the record has none
  EXPECT_EQ(point.getDerivedValue(), 3);
  point.values.flag = 1;
  // The flag decides which value is derived: the same numbers gave 3 before it was set.
  EXPECT_EQ(point.getDerivedValue(), 0.25f);
  EXPECT_FALSE(point.attachAttribute(copper));

  const WirePointRecord written = point.getRecord();
  EXPECT_TRUE(serial == ZYNSerial(written.identity.serial) && pulse.hasSerial(written.transient.serial));
  EXPECT_EQ(written.transient.getName(), "Pulse");
  EXPECT_EQ(written.values.extra, (std::array<uint32_t, 3>{7, 8, 9}));
  PRJWirePoint other(ObjectRecord{}, written, &pulse);
  // The constructor takes the identity from its first argument, here an empty one, and not from
  // the wire point record.
  EXPECT_TRUE(other.isOtherEntity(point) && other.getAvailabilityMask() == emAnalysis);
  other.setFromRecord(written);
  EXPECT_TRUE(other.isSameEntity(point));
  // Setting from a record without handing over the attribute lets go of the transient, so only
  // point still uses pulse.
  EXPECT_EQ(other.getRecord().transient, EntityRecord{});
  EXPECT_EQ(pulse.getUseCount(), 1u);

  zyndata::LocationDataSet set(nullptr);
  point.fillDataSet(set);
  // The transient is not offered for editing here, although the point has one.
  EXPECT_FALSE(set.size.valid || set.getAttachmentDataSet().transient.valid);
}

TEST(PRJPoint, IsMetUnderItsOwnOperation) {
  RecordingVisitor visitor;
  PRJMonitorPoint().accept(visitor);
  PRJWirePoint().accept(visitor);
  EXPECT_EQ(visitor.calls, (std::vector<std::string>{"visitPRJMonitorPoint", "visitPRJWirePoint"}));
}

}  // namespace
