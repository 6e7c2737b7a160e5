/*
 * Tests the settings of objects that have a place: location and size, attachments, optional groups
 * and a note. An object fills a set, an edited set is applied back, and the set that apply fills
 * undoes the step; merging joins the sets of a selection. What the sheet lists depends on validity
 * flags and on the kinds of attribute offered, so several tests compare the laid-out text. The
 * later tests take the attachment, group, note and collapse settings by themselves.
 */
#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "datasets/LocationDataSet.h"
#include "support/FakeResolver.h"
#include "support/SheetLayout.h"

namespace {

using namespace zyndata;

TEST(LocationDataSet, ShowsWhatTheObjectHas) {
  FakeResolver resolver;
  LocationDataSet set(&resolver);
  // Withdrawing these four kinds leaves the material and thermal entries in the sheet.
  set.getAttachmentDataSet().offer(false, {AttributeType::surface, AttributeType::surfaceExchange,
                                           AttributeType::radiation, AttributeType::gridConstraint});
  set.canBeDeactivated = false;
  EXPECT_EQ(layoutOf(set), (std::vector<std::string>{
                               "location_Object: name UNSEEN_STRING UNSEEN_STRING collapse localizeGrid "
                               "deActivate hide visualizationState transparency",
                               "attachments_Object: materialAttachment thermalAttachment", "notes_Object: note"}));
  // An object that can't be deactivated still lists the setting, but read-only.
  EXPECT_EQ(set.deActivate.visibility, Visibility::readOnly);
  set.size.setValid(false);
  set.lightweight.setValid(true);
  // canBeDeactivated is still false, yet an object that is already deactivated must keep the
  // setting editable, or it couldn't be activated again.
  set.deActivate.initValue(true);
  set.deActivate.visibility = Visibility::shown;
  // The group set is optional. Once created, it adds a fourth section between attachments and
  // notes.
  set.createGroupAttachmentDataSet();
  const std::vector<std::string> layout = layoutOf(set);
  ASSERT_EQ(layout.size(), 4u);
  EXPECT_EQ(layout[0],
            "location_Object: name UNSEEN_STRING collapse localizeGrid deActivate hide visualizationState transparency "
            "lightweight");
  EXPECT_EQ(layout[2], "groups_Object: hotAisleGroup coldAisleGroup hotAisleSubGroup coldAisleSubGroup");
  EXPECT_EQ(set.deActivate.visibility, Visibility::shown);
}

TEST(LocationDataSet, FindsItsSettingsByIdAndClonesEmpty) {
  FakeResolver resolver;
  LocationDataSet set(&resolver);
  set.name.initValue("Block");
  set.createGroupAttachmentDataSet();
  // The lookup reaches into the nested sets, as 1152 in the attachment set shows, and gives null
  // for an unknown id.
  EXPECT_EQ(set.getProperty(131), &set.lengthUnit);
  EXPECT_EQ(set.getProperty(137), &set.size[0]);
  EXPECT_EQ(set.getProperty(1152), &set.getAttachmentDataSet().material);
  EXPECT_EQ(set.getProperty(9), nullptr);
  EXPECT_TRUE(set.transparency.setValue(0) && !set.transparency.setValue(1.5));
  // -1e15 lies on the edge of the range and is still accepted.
  EXPECT_TRUE(set.position[0].setValue(-1e15) && !set.position[0].setValue(-2e15));
  // A clone takes the resolver along, also into its attachment set, but neither the values nor the
  // optional group set.
  const std::unique_ptr<DataSet> clone = set.clone();
  auto& fresh = dynamic_cast<LocationDataSet&>(*clone);
  EXPECT_EQ(fresh.name.state, ValueState::none);
  EXPECT_EQ(fresh.getGroupAttachmentDataSet(), nullptr);
  EXPECT_EQ(fresh.getAttachmentDataSet().getAttributeResolver(), &resolver);
}

// The smallest object with a place.
struct Record {
  enum class Flag { name, geometry };
  // Counts without telling the flags apart, which is enough to see how many settings were changed.
  void mark(Flag) { ++marks; }
  int marks = 0;
};
struct Block {
  std::string name = "Block";
  std::array<double, 3> position{1, 2, 3}, size{1, 1, 1};
  Interface::IProperty* material = nullptr;
  // Filling, applying and undoing share this list of fields. The cast throws std::bad_cast for a
  // set of another type.
  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<LocationDataSet&>(all);
    x(set.name, name, Record::Flag::name);
    x(set.position, position, Record::Flag::geometry);
    x(set.size, size, Record::Flag::geometry);
    x(set.getAttachmentDataSet().material, material, Record::Flag::geometry);
  }
  // Comparing whole blocks lets the undo test notice a change in a field that it didn't edit.
  bool operator==(const Block&) const = default;
};

TEST(LocationDataSet, ChangesAreUndoneAndRepeated) {
  LocationDataSet edit(nullptr);
  Block block;
  const Block before = block;
  fill(block, edit);
  edit.position[1].setValue(9);
  edit.name.setValue("Moved");
  Record record;
  LocationDataSet undo(nullptr), redo(nullptr);
  // undo receives the values from before the edit, and redo those from before the undo, so either
  // can be applied like an ordinary edit.
  EXPECT_TRUE(apply(block, edit, undo, record));
  const Block after = block;
  EXPECT_EQ(after.position, (std::array<double, 3>{1, 9, 3}));
  // One mark comes from the name and one from the position. Size and material were filled but not
  // edited.
  EXPECT_EQ(record.marks, 2);

  EXPECT_TRUE(apply(block, undo, redo, record));
  EXPECT_EQ(block, before);
  LocationDataSet last(nullptr);
  EXPECT_TRUE(apply(block, redo, last, record));
  EXPECT_EQ(block, after);
}

TEST(LocationDataSet, MergesASelection) {
  FakeResolver resolver;
  Interface::IProperty* const copper = resolver.addAttribute(AttributeType::material, "Copper");
  Block first, second;
  first.material = second.material = copper;
  second.size[2] = 5;
  LocationDataSet a(&resolver), b(&resolver);
  fill(first, a);
  fill(second, b);
  // The other set has no group set, so the section must be hidden after merging.
  a.createGroupAttachmentDataSet();
  EXPECT_TRUE(a.merge(b));
  EXPECT_EQ(a.getGroupAttachmentDataSet()->getGroupsGroup().visibility, Visibility::hidden);
  EXPECT_EQ(a.getAttachmentDataSet().material.getAttachment(), copper);
  // The third sizes, 1 and 5, merge to mixed, while equal ones stay loaded.
  EXPECT_EQ(a.size[2].state, ValueState::mixed);
  EXPECT_EQ(a.size[0].state, ValueState::loaded);
}

TEST(LocationDataSet, ListsWhatObjectsCanBeSearchedBy) {
  FakeResolver resolver;
  FindProperties list;
  LocationDataSet::getFindProperties(list, &resolver);
  // Attachments start at index 13, after the general entries. Ids and positions don't run in step:
  // 42 places further on, the id has grown by 47, from 1152 to 1199.
  ASSERT_GE(list.size(), 13u + 43u);
  EXPECT_EQ(list[7]->key.name, "findPositionX");
  EXPECT_EQ(list[13]->propertyId, 1152u);
  EXPECT_EQ(list[15]->key.name, "verboseSurfaceX0High");
  EXPECT_EQ(list[15]->propertyId, 1155u);
  EXPECT_EQ(list[13 + 42]->propertyId, 1199u);
}

TEST(AttachmentDataSet, OffersKindsAndFaces) {
  AttachmentDataSet set(nullptr);
  // Gives one digit for each of the members 0 to 6, with 1 for a valid one.
  const auto validFaces = [](const AttachmentPropertyGroup& group) {
    std::string faces;
    for (int face = 0; face < 7; ++face) faces += group.isMemberValid(face) ? '1' : '0';
    return faces;
  };
  EXPECT_TRUE(set.material.valid && set.surface.valid && set.gridConstraint.valid);
  EXPECT_FALSE(set.source.valid || set.ambient.valid || set.occupancy.valid);
  EXPECT_EQ(validFaces(set.ambient), "0000000");
  EXPECT_EQ(validFaces(set.surface), "1111110");
  // The pattern 0101011 stands for the members 1, 3, 5 and 6. Member 6 is among them, although the
  // default pattern of surface leaves it out.
  set.configureTetFaceAttachments();
  EXPECT_EQ(validFaces(set.radiation), "0101011");
  set.disableFaceAttachments();
  EXPECT_EQ(validFaces(set.surfaceExchange), "0000000");
  // Offering a kind makes its members 0 to 5 valid, even after disableFaceAttachments.
  set.offer(true, {AttributeType::ambient});
  EXPECT_EQ(validFaces(set.ambient), "1111110");
  set.offer(false, {AttributeType::ambient});
  // Just the length is compared: two single entries, then four kinds with three names apiece.
  EXPECT_EQ(layoutOf(set)[0].size(), std::string("attachments_Object: materialAttachment thermalAttachment").size() +
                                         4 * std::string(" UNUSED_STRING UNSEENSTRING UNUSED_STRING").size());
  // 9999 matches no kind and is passed over. With the others withdrawn, no section is left.
  set.offer(false, {AttributeType::material, AttributeType::surface, AttributeType::surfaceExchange,
                    AttributeType::thermal, AttributeType::radiation, AttributeType::gridConstraint, 9999});
  EXPECT_TRUE(layoutOf(set).empty());
  set.offer(true, {AttributeType::ambient});
  EXPECT_EQ(layoutOf(set)[0], "attachments_Object: UNSEENSTRING");
}

TEST(AttachmentDataSet, PutsAnAttributeIntoTheEntryOfItsKind) {
  FakeResolver resolver;
  Interface::IProperty* const paint = resolver.addAttribute(AttributeType::surface, "Paint");
  Interface::IProperty* const fan = resolver.addAttribute(AttributeType::transient, "Start");
  Interface::IProperty* const other = resolver.addAttribute(16, "Output");
  AttachmentDataSet set(&resolver);
  for (Interface::IProperty* attribute : {paint, fan, other}) set.setAttachment(attribute);
  Interface::IProperty* chosen = nullptr;
  // The attribute goes to the setting for the whole object, so member 0 has nothing modified.
  EXPECT_TRUE(set.surface.getModifiedAttachment(chosen));
  EXPECT_EQ(chosen, paint);
  EXPECT_FALSE(set.surface.getModifiedMemberAttachment(0, chosen));
  // The attribute is kept but held back while its kind isn't offered. Offering the kind afterwards
  // is enough to get it out.
  EXPECT_FALSE(set.transient.getModifiedAttachment(chosen));  // not offered
  set.offer(true, {AttributeType::transient});
  EXPECT_TRUE(set.transient.getModifiedAttachment(chosen));
  EXPECT_EQ(chosen, fan);
  // A set without a resolver must get through this call too; the outcome isn't examined.
  AttachmentDataSet(nullptr).setAttachment(paint);
}

TEST(GroupAttachmentDataSet, ChoosesAmongThePresentGroups) {
  FakeResolver resolver;
  GroupAttachmentDataSet set(&resolver);
  set.updateGroupVisibility();
  EXPECT_EQ(set.getGroupsGroup().visibility, Visibility::hidden);

  resolver.addGroup(0, "A");
  PRJGroup* const b = resolver.addGroup(0, "B");
  set.hotAisle.initGroup(b);
  set.updateGroupVisibility();
  EXPECT_EQ(set.getGroupsGroup().visibility, Visibility::shown);
  // The two groups present are of kind 0, which is no use to this setting, so it stays hidden.
  EXPECT_EQ(set.coldAisleSub.visibility, Visibility::hidden);
  std::uint64_t index;
  std::vector<std::string> names;
  // Choice 0 means no group, so the groups count from 1 and B is 2.
  EXPECT_TRUE(set.hotAisle.getChoices(index, names));
  EXPECT_EQ(index, 2u);
  EXPECT_EQ(names, (std::vector<std::string>{"noAttachment", "A", "B"}));
  // This brings value into line with the loaded group but isn't an edit, so getModifiedGroup
  // reports nothing until a setValue succeeds.
  set.hotAisle.selectCurrentChoice();
  EXPECT_EQ(set.hotAisle.value, 2u);

  PRJGroup* chosen = b;
  EXPECT_FALSE(set.hotAisle.setValue(5));
  EXPECT_FALSE(set.hotAisle.getModifiedGroup(chosen));
  EXPECT_TRUE(set.hotAisle.setValue(0));
  // True with a null pointer means that the group is to be taken off, whereas false means no
  // change.
  EXPECT_TRUE(set.hotAisle.getModifiedGroup(chosen));
  EXPECT_EQ(chosen, nullptr);
  EXPECT_TRUE(set.hotAisle.setValueFromString("B"));
  // The choice is looked up when it is read, so a group deleted since then comes out as null and
  // not as a stale pointer. Setting chosen to b first proves that the null is written.
  resolver.groups.clear();  // deleted in between
  chosen = b;
  EXPECT_TRUE(set.hotAisle.getModifiedGroup(chosen));
  EXPECT_EQ(chosen, nullptr);
}

TEST(NoteDataSet, OffersTheFieldAlsoWithoutANote) {
  NoteDataSet set;
  // Unlike an invalid size, an invalid note stays in the sheet.
  set.note.setValid(false);
  EXPECT_EQ(layoutOf(set), (std::vector<std::string>{"notes_Object: note"}));
  EXPECT_EQ(layoutOf(set).size(), 1u);
  EXPECT_EQ(set.getProperty(7), &set.note);
}

TEST(CollapseEnum, IsAnAxisAndASideInOneCode) {
  // Both loops go one step beyond the range 1 to 3 at either end. Such pairs must become code 0.
  for (unsigned direction = 0; direction <= 4; ++direction) {
    for (unsigned side = 0; side <= 4; ++side) {
      CollapseEnum now(144), old(144);
      load(now, Collapse{direction, side});
      const bool named = direction >= 1 && direction <= 3 && side >= 1 && side <= 3;
      // The codes run from 1 to 9: direction 2 with side 3 gives 2 + 3 * 2 = 8.
      EXPECT_EQ(now.value, named ? direction + 3 * (side - 1) : 0);
      Collapse back{9, 9};
      EXPECT_FALSE(take(now, back));
      // load above isn't an edit, so take had nothing to give. keep stores a value that take must
      // hand out, as undo needs, and the 9s in back show that it is really written.
      keep(old, Collapse{direction, side});
      EXPECT_TRUE(take(old, back));
      EXPECT_EQ(back, named ? (Collapse{direction, side}) : Collapse{});
    }
  }
}

}  // namespace
