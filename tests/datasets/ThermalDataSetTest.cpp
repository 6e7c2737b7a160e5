/*
 * Checks the thermal settings of an object, where the chosen thermal model decides which power,
 * temperature or electrical settings are visible. Values are set directly and updateVisibility
 * then derives what is shown. Scaling and merging follow the same choice: only a conduction power
 * that applies and is common to the whole selection may be changed.
 */
#include <gtest/gtest.h>

#include "datasets/ThermalDataSet.h"
#include "support/SheetLayout.h"

namespace {

using namespace zyndata;

TEST(ThermalDataSet, ShowsWhatBelongsToTheModel) {
  // The power type matters for model 2, where 1 swaps 2182 for 2185, and the flow type for model
  // 3, where 1 swaps 2189 for 2191.
  const struct {
    unsigned model, powerType, flowType;
    std::vector<unsigned> shown;  // ids beside the thermal model and the transient
  } cases[] = {{0, 1, 1, {2184}},
               {1, 0, 0, {2179}},
               {2, 0, 0, {2181, 2182}},
               {2, 1, 0, {2181, 2185}},
               {3, 0, 0, {2188, 2189, 2193}},
               {3, 0, 1, {2188, 2191, 2193}}};
  for (const auto& [model, powerType, flowType, expected] : cases) {
    ThermalDataSet set(nullptr);
    set.thermalModel.value = model;
    set.powerSpecification.value = powerType;
    set.electricalFlowType.value = flowType;
    set.updateVisibility();
    std::vector<unsigned> shown;
    // The ids are tried in ascending order, so the expected lists must be ascending too.
    for (const unsigned id : {2179, 2181, 2182, 2184, 2185, 2188, 2189, 2191, 2193}) {
      if (set.getProperty(id)->visibility == Visibility::shown) shown.push_back(id);
    }
    EXPECT_EQ(shown, expected) << model;
  }
}

TEST(ThermalDataSet, LaysOutAllValuesAndLimitsTheTemperature) {
  ThermalDataSet set(nullptr);
  EXPECT_EQ(layoutOf(set)[0],
            "attributeData_Thermal: name thermalModel powerSpecification powerArea totalPower totalPower "
            "fixedTemperature electricalFlowType current voltage electricalFlowDirection transientAttribute");
  EXPECT_TRUE(set.fixedTemperature.setValue(-273.15));
  EXPECT_FALSE(set.fixedTemperature.setValue(-273.2));
  FindProperties list;
  ThermalDataSet::appendFindProperties(list);
  EXPECT_EQ(list.size(), 10u);
}

TEST(ThermalDataSet, ScalesThePowerOfAConductingSolid) {
  ThermalDataSet set(nullptr);
  PowerScalableDataSet& scalable = set;
  set.conductionPower.initValue(10);
  scalable.scalePower(2);
  EXPECT_EQ(set.conductionPower.value, 20);
  EXPECT_TRUE(set.conductionPower.isModified());
  ThermalDataSet several(nullptr);
  // A mixed power has no single number to multiply, so scaling leaves it unmodified.
  several.conductionPower.state = ValueState::mixed;
  several.scalePower(2);
  EXPECT_FALSE(several.conductionPower.isModified());
  // Under model 2 the conduction power does not apply, so it stays at 20 and does not become 40.
  set.thermalModel.value = 2;
  scalable.scalePower(2);
  EXPECT_EQ(set.conductionPower.value, 20);
}

TEST(ThermalDataSet, HidesAPowerThatOneOfASelectionDoesNotHave) {
  // Both orders are tried because merge changes only the set it is called on, and the result must
  // not depend on which came first.
  for (const bool isConducting : {true, false}) {  // the first of them
    ThermalDataSet all(nullptr), other(nullptr);
    all.thermalModel.initValue(isConducting ? 0 : 2);
    other.thermalModel.initValue(isConducting ? 2 : 0);
    // Each set is updated before the merge, so one brings a visible power and the other a hidden
    // one; hidden wins.
    for (ThermalDataSet* const set : {&all, &other}) set->conductionPower.initValue(10), set->updateVisibility();
    all.merge(other);
    EXPECT_EQ(all.conductionPower.visibility, Visibility::hidden);
    all.scalePower(2);
    EXPECT_FALSE(all.conductionPower.isModified());
  }
}

}  // namespace
