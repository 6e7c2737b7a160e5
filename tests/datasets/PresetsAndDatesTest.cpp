#include <gtest/gtest.h>

#include "data/DateProperty.h"
#include "datasets/InitialValueEnums.h"
#include "datasets/PresetGridAction.h"
#include "datasets/TimeStepEnums.h"
#include "support/SettingText.h"

using namespace zyndata;

TEST(DateProperty, RefusesDayZeroAndShowsWhatTheModelHolds) {
  DateProperty day(1, "day");
  EXPECT_TRUE(day.initValue(0));
  EXPECT_EQ(textOf(day), "0");
  EXPECT_FALSE(day.setValue(0));
  EXPECT_FALSE(day.setValueFromString("0"));
  EXPECT_EQ(day.state, ValueState::loaded);
  EXPECT_TRUE(day.setValueFromString("400"));  // no upper limit
  EXPECT_EQ(day.value, 400u);
}

TEST(PresetGridAction, ReportsAPresetOnceSomebodyHasChosenOne) {
  PresetGridAction action(1, "preset");
  unsigned preset = 77;
  EXPECT_EQ(textOf(action), "none");
  EXPECT_FALSE(action.getModifiedPreset(preset));
  EXPECT_FALSE(action.setValueFromString("finest"));

  const std::pair<const char*, unsigned> choices[] = {{"coarse", 0}, {"medium", 1}, {"fine", 2}, {"none", 3}};
  for (const auto& [name, code] : choices) {
    EXPECT_TRUE(action.setValueFromString(name));
    EXPECT_TRUE(action.getModifiedPreset(preset));
    EXPECT_EQ(preset, code);
    EXPECT_EQ(action.value, PresetGridAction::indexFromPreset(code));
  }
  EXPECT_TRUE(action.setValue(9));
  EXPECT_EQ(textOf(action), "Invalid Index");
  EXPECT_TRUE(action.getModifiedPreset(preset));
  EXPECT_EQ(preset, PresetGridAction::noPreset);
}

TEST(InitialValueToAllEnum, ShowsThatTheVariablesDiffer) {
  InitialValueToAllEnum all(1, "allInitialValues");
  EXPECT_TRUE(all.initFromModelValue(3));
  EXPECT_EQ(textOf(all), "automatic");
  all.resetState();
  EXPECT_TRUE(all.initSetIndividually());
  EXPECT_EQ(textOf(all), "setIndividually");
  const ValueList& list = all.getValueList();
  ASSERT_EQ(list.size(), 4u);
  EXPECT_FALSE(list[3].available);
  EXPECT_EQ(list[3].unavailableReason, "useInitialValueToChangeASingleVariable");
  EXPECT_FALSE(all.setValue(3));
}

TEST(TimeStepEnums, ShowTheFirstChoiceForACodeThatNobodyKnows) {
  const struct {
    int code;
    const char *steps, *distribution;
  } cases[] = {{2, "maximumSize", "decreasingPower"},
               {3, "additionalSteps", "symmetricalPower"},
               {-1, "additionalSteps", "uniform"}};
  for (const auto& expected : cases) {
    TransientTimeStepsEnum steps(1);
    TransientTimeStepDistributionEnum distribution(2);
    EXPECT_TRUE(steps.initFromModelValue(expected.code));
    EXPECT_TRUE(distribution.initFromModelValue(expected.code));
    EXPECT_EQ(textOf(steps), expected.steps);
    EXPECT_EQ(textOf(distribution), expected.distribution);
  }
}
