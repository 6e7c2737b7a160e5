/*
 * Drives project groups through joining, leaving, deletion and restoring, and checks what the
 * project state and its observer see of it. The fixture builds the groups on an empty state and
 * object registry, so numbers in each test start at 1. Devices join with set, which returns
 * whether it worked; a group lives on its members and goes with the last one, so pointers to
 * groups must be used with care after a device moves.
 */
#include <gmock/gmock.h>

#include "model/ObjectRegistry.h"
#include "project/ProjectGroups.h"
#include "project/ProjectState.h"
#include "support/EntityIdentity.h"
#include "support/ModelObjects.h"
#include "support/RecordingObserver.h"
#include "support/RecordingVisitor.h"

namespace {

using testing::ElementsAre;

// Joins both aisles, one at a time unless it may be in both.
class Device : public TestBlock {
 public:
  // One key serves both aisles: the tests below also put a Device into hot aisle groups. A cooler
  // group is refused.
  explicit Device(bool allowsBoth = false) : allowsBoth_(allowsBoth) { attachments().addKey("coldaisle"); }
  bool allowsColdAndHotAisle() const override { return allowsBoth_; }

 private:
  bool allowsBoth_;
};

class ProjectGroupsTest : public testing::Test {
 protected:
  // Keeps the order of the list, on which the ElementsAre checks depend, and copies the names so
  // that they outlive a deleted group.
  std::vector<std::string> namesOf(GroupKind kind) const {
    std::vector<std::string> names;
    for (const PRJGroup* group : groups.list(kind)) names.push_back(group->getName());
    return names;
  }
  PRJGroup* addCold(const char* name) { return groups.add(GroupKind::coldAisle, identityOf(name)); }

  ProjectState state;
  ObjectRegistry objects;
  // Declared last because it is built from the two members above, which must exist before it and
  // outlive it.
  ProjectGroups groups{state, objects};
};

TEST_F(ProjectGroupsTest, FindsByNameOrElseBySerialAndNumbersAcrossTheKinds) {
  PRJGroup* const a = groups.add(GroupKind::coldAisle, identityOf("A", 5));
  EXPECT_EQ(groups.add(GroupKind::coldAisle, identityOf("A", 6)), a);
  // Without a name the serial decides, within the kind alone: 5 finds A among the cold aisles but
  // nothing among the hot ones, and a nameless identity makes no new group.
  EXPECT_EQ(groups.add(GroupKind::coldAisle, identityOf("", 5)), a);
  EXPECT_EQ(groups.add(GroupKind::hotAisle, identityOf("", 5)), nullptr);
  EXPECT_EQ(groups.add(GroupKind::coldAisle, identityOf("", 0)), nullptr);
  PRJGroup* const b = groups.add(GroupKind::hotAisle, identityOf("A"));
  EXPECT_EQ(a->groupNumber, 1u);
  EXPECT_EQ(b->groupNumber, 2u);
  EXPECT_TRUE(groups.remove(*b));
  // The hot aisle had number 2 and is gone, yet the next group gets 3: numbers are not given out
  // again.
  EXPECT_EQ(addCold("C")->groupNumber, 3u);

  // Serial 5 belongs to A, so the new group is made under another serial and the lookup by serial
  // still leads to A.
  PRJGroup* const copy = groups.add(GroupKind::coldAisle, identityOf("Of a taken serial", 5));
  EXPECT_FALSE(copy->isSameEntity(*a));
  EXPECT_EQ(groups.find(a->getSerial()), a);
}

TEST_F(ProjectGroupsTest, DeletesAGroupWithItsLastMember) {
  PRJGroup *const a = addCold("A"), *const b = addCold("B");
  Device first, second;
  EXPECT_TRUE(groups.set(first, GroupKind::coldAisle, a));
  EXPECT_TRUE(groups.set(second, GroupKind::coldAisle, a));
  EXPECT_FALSE(groups.remove(*a));
  EXPECT_TRUE(groups.set(first, GroupKind::coldAisle, b));
  EXPECT_THAT(namesOf(GroupKind::coldAisle), ElementsAre("A", "B"));
  // This takes out the last member of A, which deletes the group; the pointer a must not be used
  // after it. The A added next is a new group without members.
  EXPECT_TRUE(groups.set(second, GroupKind::coldAisle, nullptr));
  EXPECT_THAT(namesOf(GroupKind::coldAisle), ElementsAre("B"));
  EXPECT_EQ(addCold("A")->getUseCount(), 0u);

  addCold("C");
  groups.removeUnusedAisles();
  EXPECT_THAT(namesOf(GroupKind::coldAisle), ElementsAre("B"));
  EXPECT_EQ(first.getGroup(GroupKind::coldAisle), b);
}

TEST_F(ProjectGroupsTest, PutsAGroupBackWhereItStood) {
  PRJGroup* const a = addCold("A");
  addCold("B");
  // A is restored ahead of B with its number 1, not appended behind it.
  groups.putBack(groups.take(*a));
  EXPECT_THAT(namesOf(GroupKind::coldAisle), ElementsAre("A", "B"));
  EXPECT_EQ(groups.find(GroupKind::coldAisle, 1u), a);
  EXPECT_EQ(groups.find(GroupKind::coldAisle, 3u), nullptr);
}

TEST_F(ProjectGroupsTest, KeepsAnObjectInOneAisleUnlessItMayBeInBoth) {
  for (const bool allowsBoth : {false, true}) {
    SCOPED_TRACE(allowsBoth);
    Device device(allowsBoth);
    groups.set(device, GroupKind::hotAisle, groups.add(GroupKind::hotAisle, identityOf("Hot")));
    // Even clearing the cold aisle takes the device out of its hot aisle, unless it may be in
    // both. The hot group then loses its one member and is deleted, so its count further down is 0
    // or 1, like the flag.
    groups.set(device, GroupKind::coldAisle, nullptr);
    EXPECT_EQ(device.getGroup(GroupKind::hotAisle) != nullptr, allowsBoth);
    groups.set(device, GroupKind::coldAisle, addCold("Cold"));
    EXPECT_EQ(namesOf(GroupKind::hotAisle).size(), allowsBoth);
    // Leaving both aisles deletes their groups, so the second pass starts empty and no group still
    // holds the device when it is destroyed.
    groups.set(device, GroupKind::hotAisle, nullptr);
    groups.set(device, GroupKind::coldAisle, nullptr);
  }
}

TEST_F(ProjectGroupsTest, ChangesNothingForAnObjectThatRefuses) {
  PRJGroup* const cooler = groups.add(GroupKind::cooler, identityOf("Coolers"));
  Device device;
  EXPECT_FALSE(groups.set(device, GroupKind::cooler, cooler));
  EXPECT_EQ(state.status, ProjectStatus::groupRefused);
  EXPECT_EQ(state.modified, 0u);

  addCold("Cold");
  groups.add(GroupKind::blockCorrection, identityOf("Correction"));
  RecordingVisitor visitor;
  groups.accept(visitor);
  // The order of the visit goes by kind: the cooler group was added first and comes last.
  EXPECT_THAT(visitor.calls, ElementsAre("visitPRJBlockCorrection", "visitPRJColdAisle", "visitPRJCRACGroup"));
}

TEST_F(ProjectGroupsTest, LetsTheHostSpeakInNames) {
  PRJGroup* const row = groups.findOrCreateGroupByName("Row 5", 1);
  EXPECT_EQ(row->groupNumber, 1u);
  EXPECT_EQ(groups.findOrCreateGroupByName("Row 5", 1), row);
  // The same name under kind 0 makes a second group, which takes number 2; Row 6 therefore gets 3
  // below.
  EXPECT_NE(groups.findOrCreateGroupByName("Row 5", 0), row);
  EXPECT_EQ(groups.findOrCreateGroupByName("Solids", 5), nullptr);
  EXPECT_EQ(groups.findOrCreateGroupByName("", 1), nullptr);

  RecordingObserver observer;
  state.observer = &observer;
  Device device;
  objects.add(device);
  state.modified = 0;
  groups.joinGroupFromRecord({device.getIdentity(), identityOf("Row 6"), 1});
  EXPECT_EQ(device.getGroup(GroupKind::coldAisle)->groupNumber, 3u);
  EXPECT_EQ(state.modified, 0u);
  groups.joinGroupFromRecord({device.getIdentity(), identityOf("Nobody's"), 9});
  // The device leaves its cold aisle although that is Row 6 and the record names Row 7. Row 6
  // stays listed without a member, and unlike the join this counts as a modification.
  groups.leaveGroupFromRecord({device.getIdentity(), identityOf("Row 7"), 1});  // which is made, and goes again
  EXPECT_EQ(device.getGroup(GroupKind::coldAisle), nullptr);
  EXPECT_EQ(state.modified, 1u);
  EXPECT_THAT(namesOf(GroupKind::coldAisle), ElementsAre("Row 5", "Row 6"));
  // Row 7 used up number 4 in its short life; the record of the unknown kind 9 used none.
  EXPECT_EQ(addCold("Row 8")->groupNumber, 5u);
  EXPECT_EQ(observer.take().size(), 3u);
  // Records find their object through the registry, so once the device is out of it a join reaches
  // nobody and the observer hears nothing.
  objects.remove(device);
  groups.joinGroupFromRecord({device.getIdentity(), identityOf("Row 9"), 1});
  EXPECT_EQ(observer.take().size(), 0u);
}

}  // namespace
