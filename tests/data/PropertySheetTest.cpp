#include <gtest/gtest.h>

#include "data/Plate.h"
#include "data/PropertySheet.h"

using namespace zyndata;

TEST(PropertySheet, ShowsTheValidMembersOfEachGroup) {
  PlateDataSet set;
  set.holeSize.setValid(false);
  PropertySheet sheet;
  set.fillPropertySheet(sheet);
  std::vector<LogicalGroup*> groups;
  sheet.getGroups(groups);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0]->getQualifiedName(), "constructionData_Plate");
  std::vector<Property*> members;
  groups[0]->collectMembers(members);
  EXPECT_EQ(members, std::vector<Property*>{&set.holeType});
}
