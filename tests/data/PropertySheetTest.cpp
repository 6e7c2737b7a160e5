/*
 * These tests check how property sheets gather groups and how groups list their members. A data
 * set lays out its groups on a sheet, the sheet returns them in order, and a group then flattens
 * its visible content.
 */
#include <gtest/gtest.h>

#include "data/Plate.h"
#include "data/PropertySheet.h"

using namespace zyndata;

TEST(PropertySheet, ShowsTheValidMembersOfEachGroup) {
  PlateDataSet set;
  set.holeSize.setValid(false);
  std::vector<LogicalGroup*> groups;
  // Filling a second sheet from the same set must not double the groups or their members.
  for (int fill = 0; fill < 2; ++fill) {
    PropertySheet sheet;
    set.fillPropertySheet(sheet);
    sheet.getGroups(groups);
  }
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0]->getQualifiedName(), "constructionData_Plate");
  EXPECT_EQ(groups[0]->getDisplayKind(), 1u);
  std::vector<Property*> members;
  groups[0]->collectMembers(members);
  // The hole size is invalid and therefore left out.
  EXPECT_EQ(members, std::vector<Property*>{&set.holeType});
}

TEST(PropertySheet, OrdersGroupsAndKeepsAMode) {
  PropertySheet sheet;
  LogicalGroup first("first"), second("second");
  // Harmless on an empty sheet.
  sheet.removeFirstGroup();
  sheet.addGroup(second);
  sheet.insertGroupAtFront(first);
  std::vector<LogicalGroup*> groups;
  sheet.getGroups(groups);
  EXPECT_EQ(groups, (std::vector<LogicalGroup*>{&first, &second}));
  EXPECT_FALSE(sheet.hasMode());
  // Mode 0 is a real mode and differs from having none.
  sheet.setMode(0);
  EXPECT_TRUE(sheet.hasMode());
}

TEST(Group, CollectsInnerGroupsInTheirPlace) {
  Number x(1, "x"), y(2, "y");
  Switch before(3, "before"), after(4, "after");
  Group size("UNSEEN_STRING");
  LogicalGroup group("location", "Object");
  size.members = {&x, &y};
  group.members = {&before, &size, &after};
  std::vector<Property*> members;
  group.collectMembers(members);
  // The inner group is replaced by its members at the place where it stood.
  EXPECT_EQ(members, (std::vector<Property*>{&before, &x, &y, &after}));

  Group hidden("UNSEEN_STRING");
  EXPECT_TRUE(size.merge(hidden));
  hidden.setVisible(false);
  EXPECT_FALSE(size.merge(hidden));
  // Merging with a hidden group hides the members too, not just the group.
  EXPECT_EQ(x.visibility, Visibility::hidden);
  EXPECT_EQ(size.clone(), nullptr);
}
