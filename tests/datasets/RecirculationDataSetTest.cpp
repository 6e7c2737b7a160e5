#include <gmock/gmock.h>

#include "datasets/RecirculationDataSet.h"
#include "support/FakeResolver.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

namespace {

// The settings that a user sees on the device's two pages.
std::vector<std::string_view> shown(RecirculationDataSet& set) {
  set.updateVisibility();
  const std::vector<LogicalGroup*> groups = groupsOf(set);
  std::vector<std::string_view> keys;
  for (const LogicalGroup* group : {groups.at(1), groups.at(2)}) {
    for (const Property* member : group->members) {
      const bool isLine = member->valueType == ValueType::splitter && member->key.name == "UNUSED_STRING";
      if (member->visibility == Visibility::shown && !isLine) keys.push_back(member->key.name);
    }
  }
  return keys;
}

}  // namespace

TEST(RecirculationDataSet, ShowsWhatMovesAndHeatsTheAir) {
  RecirculationDataSet set(nullptr);
  EXPECT_THAT(shown(set), ElementsAre("flowType", "volumeFlowRate", "inflowOfPrimaryFluid", "thermalProperty",
                                      "temperatureChange", "thermostatTransientSolutionOnly"));
  set.flowType.setStoredFromModelValue(3);
  set.thermalProperty.setValueFromString("heatExchanger");
  set.thermostatTransientSolutionOnly.setValue(true);
  EXPECT_THAT(shown(set),
              ElementsAre("flowType", "volumeFlowRate", "pressure", "fanChart", "thermalProperty",
                          "secondaryInletCondition", "exchangerModel", "secondaryTemperature",
                          "heatTransferCoefficient", "thermostatTransientSolutionOnly", "thermostatTemperature",
                          "deadbandTemperature", "UNSEEN_STRING", "applyThermostatTo"));
  EXPECT_TRUE(set.pressure.forceChanged);
  set.exchangerModel.setValueFromString("lmtd");
  EXPECT_THAT(shown(set), IsSupersetOf({"fluid", "secondaryVolumeFlowRate", "configurationType"}));
  set.flowType.setValueFromString("normalVelocityAtSupply");
  EXPECT_THAT(shown(set), IsSupersetOf({"velocity", "inflowOfPrimaryFluid"}));
  EXPECT_EQ(set.getFlowType().getStoredModelValue(), 1u);
}

TEST(RecirculationDataSet, RulesOutFanCurvesBesideAnInflow) {
  RecirculationDataSet set(nullptr);
  set.inflowOfPrimaryFluid.setValue(true);
  EXPECT_THAT(shown(set), IsSupersetOf({"inflowAmbientConditions", "inflowVolumeFlowRate"}));
  std::vector<std::string> reasons;
  for (const EnumValueEntry& entry : set.flowType.getValueList()) {
    EXPECT_EQ(entry.available, entry.unavailableReason.empty());
    reasons.emplace_back(entry.unavailableReason);
  }
  EXPECT_THAT(reasons, ElementsAre("", "curveDisabled", "curveDisabled", ""));
  EXPECT_FALSE(set.flowType.setValueFromString("linearFanCurve"));

  RecirculationDataSet loaded(nullptr);  // with both, which it keeps
  loaded.flowType.initFromModelValue(2);
  loaded.inflowOfPrimaryFluid.initValue(true);
  EXPECT_THAT(shown(loaded), Not(Contains("inflowOfPrimaryFluid")));
  EXPECT_EQ(loaded.flowType.getStoredModelValue(), 2u);
}

TEST(RecirculationDataSet, HasNoInflowForElectronics) {
  FakeResolver resolver;
  resolver.productFacts.withholdsOptionalEntries = true;
  RecirculationDataSet set(&resolver);
  EXPECT_THAT(shown(set), Not(Contains("inflowOfPrimaryFluid")));
  FindProperties list;
  RecirculationDataSet::appendFindProperties(list, &resolver);
  EXPECT_EQ(list.size(), 22u);
}

TEST(RecirculationDataSet, CleansTheAirOfTheChosenSpecies) {
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  resolver.modelFacts.concentrations = {8, 11};
  RecirculationDataSet set(&resolver);
  set.filtration.active.initValue(true);
  EXPECT_THAT(shown(set), Not(Contains("filtration")));
  set.setConcentrationsAvailable(true);
  set.filtration.concentrationName.initValue(3);
  EXPECT_THAT(shown(set), IsSupersetOf({"filtration", "concentrationName", "percentageFiltration"}));
  EXPECT_EQ(set.getProperty(196)->visibility, Visibility::shown);
  EXPECT_EQ(set.getProperty(193)->visibility, Visibility::hidden);

  FindProperties list;
  RecirculationDataSet::appendFindProperties(list, &resolver);
  EXPECT_EQ(list.size(), 25u);
}

TEST(RecirculationDataSet, PlacesTheThermostatInAUnitOfItsOwn) {
  RecirculationDataSet set(nullptr);
  set.sensorLengthUnit.setValueFromString("mm");
  set.thermostatLocation[1].setValue(-20);
  set.position[1].setValue(-20);
  EXPECT_DOUBLE_EQ(set.thermostatLocation[1].value, -0.02);
  EXPECT_EQ(set.position[1].value, -20);
  EXPECT_FALSE(set.volumeFlowRate.setValue(0));
  EXPECT_FALSE(set.thermostatTemperature.setValue(-273.16));
  EXPECT_NE(set.getGroupAttachmentDataSet(), nullptr);
}
