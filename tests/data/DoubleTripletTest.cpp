/*
 * Checks three numbers that act as one setting: the triplet enters itself and its components in
 * the data set, and load, take and keep move an array of three in and out. Each component still
 * accepts or refuses its own input.
 */
#include <gtest/gtest.h>

#include "data/DataSet.h"
#include "data/DoubleTriplet.h"
#include "data/Units.h"

namespace {

using namespace zyndata;

class SizeDataSet : public Cloned<SizeDataSet, DataSet> {
 public:
  SizeDataSet() = default;
  // The unit has to be declared before size, which is built with it.
  LengthUnit unit{*this, 135};
  // The triplet takes id 136 and its components the ids after it, so 138 finds the second one.
  DoubleTriplet size{*this, 136, {"sizeX", "sizeY", "sizeZ"}, unit, above(0), atMost(1e15)};
  void fillPropertySheet(PropertySheet&) override {}
};

TEST(DoubleTriplet, EntersItselfAndItsComponents) {
  SizeDataSet set;
  EXPECT_EQ(set.getProperty(136), &set.size);
  EXPECT_EQ(set.getProperty(138), &set.size[1]);
  EXPECT_EQ(set.size[2].key.name, "sizeZ");
  LogicalGroup group("location", "Object");
  group.members.push_back(&set.size);
  std::vector<Property*> shown;
  group.collectMembers(shown);
  EXPECT_EQ(shown, (std::vector<Property*>{&set.size[0], &set.size[1], &set.size[2]}));
}

TEST(DoubleTriplet, KeepsARefusedComponentAndTakesTheOthers) {
  SizeDataSet set;
  const std::array<double, 3> before{1, 2, 3};
  load(set.size, before);
  // Entries are now in millimetres while the object stays in metres: 500 becomes 0.5 and 250
  // becomes 0.25. The 0 is refused because the limit is above 0, so the second keeps its 2.
  set.unit.setValue(2);  // mm
  EXPECT_TRUE(set.size[0].setValue(500));
  EXPECT_FALSE(set.size[1].setValue(0));
  EXPECT_TRUE(set.size[2].setValue(250));
  std::array<double, 3> object = before;
  EXPECT_TRUE(take(set.size, object));
  EXPECT_EQ(object, (std::array<double, 3>{0.5, 2, 0.25}));
  SizeDataSet old;
  // Kept values count as changes, so take writes them back and restores the object.
  keep(old.size, before);
  EXPECT_TRUE(take(old.size, object));
  EXPECT_EQ(object, before);
}

TEST(DoubleTriplet, LeavesEveryApplyWhenItDoesNotApply) {
  SizeDataSet set;
  std::array<double, 3> object{};
  for (int axis = 0; axis < 3; ++axis) set.size[axis].setValue(1);
  set.size.setValid(false);
  EXPECT_FALSE(take(set.size, object));
  set.size.setValid(true);
  // A single hidden component doesn't hold the triplet back, unlike the invalid triplet above.
  set.size[1].setVisible(false);
  EXPECT_TRUE(take(set.size, object));
}

TEST(DoubleTriplet, CopiesIntoComponentsThatAreNotLoaded) {
  SizeDataSet from, to;
  load(from.size, std::array<double, 3>{1, 2, 3});
  to.size[1].initValue(9);
  to.size.assignValues(from.size);
  // The component already loaded keeps its 9 and the empty ones are filled, which gives 1 + 9 + 3
  // = 13.
  EXPECT_EQ(to.size[0].value + to.size[1].value + to.size[2].value, 13);
}

}  // namespace
