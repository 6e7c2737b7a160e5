/*
 * Tests grid constraints, which combine general cell limits with one group of inflation settings
 * for a low side and another for a high side. Key names repeat in the two groups, so the id or the
 * qualifier has to tell them apart. Switches decide which sizes apply, and updateVisibility runs
 * after a switch has changed, before visibility or limits are tested.
 */
#include <gtest/gtest.h>

#include "datasets/GridConstraintDataSet.h"
#include "support/SheetLayout.h"

namespace {

using namespace zyndata;

TEST(GridConstraintDataSet, LaysOutBothSidesAndFindsThemById) {
  GridConstraintDataSet set;
  EXPECT_EQ(layoutOf(set)[0],
            "attributeData_GridConstraint: name minimumSize minimumSizeValue minNoMaxSize minimumNumber maximumSize "
            "lowSideInflation inflation size percentSize minNoMaxSize minimumNumber maximumSize "
            "highSideInflation inflation size percentSize minNoMaxSize minimumNumber maximumSize");
  // The id 2184 belongs to no setting of the set, so the lookup gives null.
  EXPECT_EQ(set.getProperty(2184), nullptr);
  EXPECT_EQ(set.getProperty(2189), &set.lowSide.minimumNumber);
  EXPECT_EQ(set.getProperty(2196), &set.highSide.maximumSize);
  FindProperties list;
  GridConstraintDataSet::appendFindProperties(list);
  ASSERT_EQ(list.size(), 17u);
  EXPECT_EQ(list.back()->propertyId, 2196u);
  EXPECT_EQ(list.back()->key.qualifier, "highSideInflation");
}

TEST(GridConstraintDataSet, KeepsTheSizesApartWhileBothApply) {
  GridConstraintDataSet set;
  set.minimumSize.initValue(true);
  set.minimumSizeValue.initValue(0.001);
  set.maximumSize.initValue(0.01);
  set.updateVisibility();
  // With a minimum of 0.001 and a maximum of 0.01, neither may cross the other. The second call
  // runs just when the first is refused, so both must fail.
  EXPECT_FALSE(set.maximumSize.setValue(0.0005) || set.minimumSizeValue.setValue(0.02));
  EXPECT_TRUE(set.minimumSizeValue.setValue(0.005));
  set.minimumSize.setValue(false);
  set.updateVisibility();
  // With the minimum switched off the two values no longer bound each other and may end up
  // crossed.
  EXPECT_TRUE(set.maximumSize.setValue(0.0005) && set.minimumSizeValue.setValue(0.02));
  // These limits hold with the switch off: a size above 0, a count above 0 and below 32768.
  EXPECT_FALSE(set.maximumSize.setValue(0) || set.minimumNumber.setValue(0) || set.minimumNumber.setValue(32768));
}

TEST(GridConstraintDataSet, ShowsTheCellsOfASideThatIsInflated) {
  GridConstraintDataSet set;
  GridInflationGroup& side = set.lowSide;
  // Names come out in the order of the list below, not in that of the sheet.
  const auto shown = [&] {
    std::string names;
    set.updateVisibility();
    for (const Property* p : std::initializer_list<Property*>{&side.percentSize, &side.size, &side.minNoMaxSize,
                                                              &side.minimumNumber, &side.maximumSize}) {
      if (p->visibility == Visibility::shown) names += std::string(p->key.name) + ' ';
    }
    return names;
  };
  // The loaded size stays hidden at first; percentSize has its place until inflation is set to 1.
  side.size.initValue(0.002);
  EXPECT_EQ(shown(), "percentSize ");
  side.inflation.setValue(1);
  EXPECT_EQ(shown(), "size minNoMaxSize maximumSize ");
  // Set to 1, minNoMaxSize puts minimumNumber in the place of maximumSize.
  side.minNoMaxSize.setValue(1);
  EXPECT_EQ(shown(), "size minNoMaxSize minimumNumber ");
}

}  // namespace
