/*
 * Checks the container that finds settings by id and treats them as a group: listing, cloning,
 * marking, resetting and merging. Settings enter themselves when the set is built, and more can be
 * added or removed later. Validity decides which of them the group calls reach.
 */
#include <gtest/gtest.h>

#include "data/DataSet.h"
#include "data/Plate.h"
#include "support/SettingText.h"

using namespace zyndata;

TEST(DataSet, FindsItsMembersAndClonesEmpty) {
  auto* resolver = reinterpret_cast<AttributeResolver*>(0x10);  // kept, never used
  PlateDataSet set(resolver);
  EXPECT_EQ(set.getProperty(151), &set.holeSize);
  EXPECT_EQ(set.getProperty(128), &set.name);
  EXPECT_EQ(set.getProperty(999), nullptr);

  // Given a value so that the clone can be seen to lack it: a clone takes over the resolver but
  // starts without values.
  set.holeSize.initValue(0.1);
  const auto copy = set.clone();
  auto* plate = dynamic_cast<PlateDataSet*>(copy.get());
  ASSERT_NE(plate, nullptr);
  EXPECT_EQ(plate->getAttributeResolver(), resolver);
  EXPECT_FALSE(plate->holeSize.hasValue());
}

TEST(DataSet, AnIdBelongsToItsFirstSetting) {
  PartDataSet set;
  Switch second(7, "second"), early(1, "early");
  // The id is taken, so second receives the number but lookup and listing still give position.
  set.registerProperty(141, second);
  EXPECT_EQ(second.propertyId, 141u);
  EXPECT_EQ(set.getProperty(141), &set.position);
  set.addProperty(early);

  std::vector<Property*> all{nullptr};  // appended to, in the order of ids
  set.getProperties(all);
  EXPECT_EQ(all, (std::vector<Property*>{nullptr, &early, &set.name, &set.position}));
  set.removeProperty(set.position);
  // Removing the owner leaves the id free; the setting refused earlier doesn't move up.
  EXPECT_EQ(set.getProperty(141), nullptr);
}

TEST(DataSet, StatesOfAllOrOfTheValidSettings) {
  PartDataSet set;
  set.name.initValue("Part");
  set.position.state = ValueState::mixed;
  // An invalid setting is passed over by markAllModified and by resetValidStates, so name stays
  // loaded until resetAllStates. Its forceChanged flag outlives even that.
  set.name.setValid(false);
  set.markAllModified();
  EXPECT_EQ(set.name.state, ValueState::loaded);
  EXPECT_EQ(set.position.state, ValueState::changedFromMixed);
  set.resetValidStates();
  EXPECT_EQ(set.name.state, ValueState::loaded);
  EXPECT_EQ(set.position.state, ValueState::none);
  set.setForceChangedAll(true);
  set.resetAllStates();
  EXPECT_EQ(set.name.state, ValueState::none);
  EXPECT_TRUE(set.name.forceChanged);
}

TEST(DataSet, MergeAnswersWhetherAnythingAgrees) {
  PlateDataSet plate;
  PartDataSet part;  // a plainer one: only the settings of both are merged
  plate.name.initValue("A");
  plate.position.initValue(1);
  plate.rows.initValue(3);
  part.name.initValue("B");
  part.position.initValue(2);
  // Both shared settings differ, so nothing agrees and the answer is false. The rows exist in the
  // plate's set alone and stay loaded.
  EXPECT_FALSE(plate.merge(part));
  EXPECT_EQ(plate.position.state, ValueState::mixed);
  EXPECT_EQ(plate.rows.state, ValueState::loaded);

  PartDataSet same;
  same.name.initValue("B");
  // One equal name is enough for true, although same has no position to agree with.
  EXPECT_TRUE(part.merge(same));
}
