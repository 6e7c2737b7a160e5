/*
 * Checks the groups that hold an attachment for each face of an object together with a selector
 * for the object as a whole. The tests load the members first and then call updateFromMembers,
 * which works out from them whether the faces agree and what the selector shows. From there they
 * go on to edits of single faces, to merging two objects, and to faces or whole groups that are
 * not offered. The last test does without a resolver.
 */
#include <gtest/gtest.h>

#include "data/AttachmentPropertyGroup.h"
#include "data/AttributeType.h"
#include "data/NodeNameProperty.h"
#include "data/PropertySheet.h"
#include "support/FakeResolver.h"

namespace zyndata {
namespace {

// The numbers given here are those of the groups; their entries are numbered on from them. The
// node is a property of the set but is not laid out, so the sheet's group has three members.
class FinishDataSet : public Cloned<FinishDataSet, DataSet> {
 public:
  explicit FinishDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

  AttachmentProperty material{*this, 1152, "materialAttachment", AttributeType::material};
  FaceAttachmentProperty surface{*this, 1153, "surfaceAttachment", AttributeType::surface};
  GridConstraintProperty gridConstraint{*this, 1181};
  NodeNameProperty node{*this, 0, "associateMonitorPoint"};
  LogicalGroup attachments{"attachments", "Object"};

  void fillPropertySheet(PropertySheet& sheet) override {
    layOut(sheet, attachments, material, surface, gridConstraint);
  }
};

struct AttachmentGroupTest : testing::Test {
  // Stands before the attributes and the set, which are made from it.
  FakeResolver project;
  Interface::IProperty* const paint = project.addAttribute(AttributeType::surface, "Paint");
  Interface::IProperty* const gold = project.addAttribute(AttributeType::surface, "Gold");
  FinishDataSet set{&project};
  FaceAttachmentProperty& surface = set.surface;
};

// The surface group has 1153, its selector the next number, 1154, and the members follow from
// 1155: member 6 is 1155 + 6 = 1161.
TEST_F(AttachmentGroupTest, NumbersAndNamesItsEntries) {
  EXPECT_EQ(set.getProperty(1154), &surface.selector);
  EXPECT_EQ(set.getProperty(1161), &surface.members[6]);
  EXPECT_EQ(surface.members[6].key.name, "surfaceSlope");
  EXPECT_EQ(set.gridConstraint.members.size(), 3u);
  EXPECT_EQ(set.gridConstraint.members[2].key.name, "gridDirZ");
  EXPECT_EQ(FaceAttachmentProperty::getFaceKeys(AttributeType::ambient)[1], "ambientX0Low");
  // A group gives no copy of itself alone; the data set that owns it is what can be cloned.
  EXPECT_EQ(surface.clone(), nullptr);
}

// Member 6 is not valid and gets no attachment. The faces still count as uniform, so only valid
// members are compared.
TEST_F(AttachmentGroupTest, AFinishOfTheWholeObjectIsHandedDownToTheFacesItHas) {
  surface.setMemberValid(6, false);
  for (std::size_t face = 0; face < 6; ++face) surface.reloadMemberAttachment(face, paint, false);
  surface.updateFromMembers(true);
  EXPECT_TRUE(surface.uniform);
  EXPECT_EQ(surface.selector.getAttachment(), paint);
  EXPECT_FALSE(surface.selector.inherited);
  std::string name;
  surface.members[0].getValueString(name);
  // The brackets mark a face that takes its finish from the whole object.
  EXPECT_EQ(name, "[Paint]");

  std::vector<Property*> shown;
  surface.getMemberProperties(shown);
  // Six of the seven, without the one that is not valid.
  EXPECT_EQ(shown.size(), 6u);
}

TEST_F(AttachmentGroupTest, DifferentFacesShowAsMixed) {
  // Face 0 gets gold and the other six paint; one face that differs is enough to leave the
  // selector without a value.
  for (std::size_t face = 0; face < 7; ++face) surface.reloadMemberAttachment(face, face ? paint : gold, false);
  surface.updateFromMembers(true);
  EXPECT_FALSE(surface.uniform);
  EXPECT_FALSE(surface.selector.hasValue());
  EXPECT_TRUE(surface.hasAttribute(gold));
  EXPECT_FALSE(surface.hasAttribute(nullptr));

  Interface::IProperty* chosen = nullptr;
  // An edit by the user, unlike the loading above. With it all seven faces have paint, which is
  // why a common attachment is found below.
  surface.setMemberAttachment(0, paint);
  EXPECT_TRUE(surface.getModifiedMemberAttachment(0, chosen));
  EXPECT_EQ(chosen, paint);
  // The faces run from 0 to 6, so 7 is past the end and gives false.
  EXPECT_FALSE(surface.getModifiedMemberAttachment(7, chosen));
  // Starts as true, so that the false below must have been written by the call.
  bool inherited = true;
  EXPECT_TRUE(surface.getCommonMemberAttachment(chosen, inherited));
  EXPECT_FALSE(inherited);
}

// Only face 2 differs between the two sets. After the merge that member and the selector are
// mixed, while face 3, the same in both, stays loaded.
TEST_F(AttachmentGroupTest, TwoObjectsDifferOnlyWhereTheirFacesDo) {
  FinishDataSet other(&project);
  for (std::size_t face = 0; face < 7; ++face) {
    surface.reloadMemberAttachment(face, paint, false);
    other.surface.reloadMemberAttachment(face, face == 2 ? gold : paint, false);
  }
  surface.updateFromMembers(false);
  other.surface.updateFromMembers(false);
  set.merge(other);
  EXPECT_EQ(surface.selector.state, ValueState::mixed);
  EXPECT_EQ(surface.members[2].state, ValueState::mixed);
  EXPECT_EQ(surface.members[3].state, ValueState::loaded);
  EXPECT_FALSE(surface.uniform);

  // What is hidden in one of the two objects is hidden in the merged set as well, and merge
  // reports it with false.
  other.surface.setVisible(false);
  EXPECT_FALSE(surface.merge(other.surface));
  EXPECT_EQ(surface.visibility, Visibility::hidden);
}

// Turning the whole group off hides the edit of face 1 but does not lose it: it counts again once
// the group is valid. Face 2 was turned off by itself and stays off.
TEST_F(AttachmentGroupTest, WhatIsNotOfferedHasNoFacesEither) {
  surface.setValid(false);
  surface.setMemberValid(2, false);
  surface.setMemberAttachment(1, paint);
  EXPECT_FALSE(surface.selector.valid || surface.isMemberValid(1) || surface.members[1].isModified());
  surface.setValid(true);
  EXPECT_TRUE(surface.selector.valid && surface.members[1].isModified());
  EXPECT_FALSE(surface.isMemberValid(2));
}

// With no valid face there is nothing to differ, so the group is uniform. Having no attachment is
// then a value of its own, unlike the mixed case, where the selector has none.
TEST_F(AttachmentGroupTest, WithoutAnyFaceTheWholeObjectHasNone) {
  for (std::size_t face = 0; face < 7; ++face) surface.setMemberValid(face, false);
  surface.updateFromMembers(true);
  EXPECT_TRUE(surface.uniform);
  EXPECT_EQ(surface.selector.getAttachment(), nullptr);
  EXPECT_TRUE(surface.selector.hasValue());
}

// With no resolver the address given to material is not kept: it has a value, which is no
// attachment, and shows the text for that.
TEST(AttachmentWithoutResolver, IsLoadedLaidOutMergedAndCopied) {
  FinishDataSet set(nullptr), other(nullptr);
  for (FinishDataSet* each : {&set, &other}) {
    each->material.initAttachment(FakeResolver::address<Interface::IProperty>(1), false);
    each->surface.reloadMemberAttachment(0, nullptr, false);
    each->surface.updateFromMembers(false);
    each->node.initNodeReference({}, nullptr);
  }
  PropertySheet sheet;
  set.fillPropertySheet(sheet);
  EXPECT_EQ(set.attachments.members.size(), 3u);
  set.merge(other);
  EXPECT_TRUE(set.material.hasValue());
  EXPECT_EQ(set.material.getAttachment(), nullptr);
  std::string name;
  set.material.getValueString(name);
  EXPECT_EQ(name, "noAttachment");
  EXPECT_TRUE(set.clone());

  FinishDataSet copy(nullptr);
  // Setting null counts as an edit although there was no attachment before, and copyValue carries
  // the edit over to a set that was never loaded.
  set.material.setAttachment(nullptr, false);
  EXPECT_TRUE(copy.material.copyValue(set.material));
  EXPECT_TRUE(copy.material.isModified());
}

}  // namespace
}  // namespace zyndata
