/*
 * Tests the openings of a model: perforated plates, supplies, extracts, square diffusers and fixed
 * flows. Most tests set a choice by its model code, update the visibility and compare the names
 * that shown() finds on the object's own tab; others check the limits that sizes, holes and
 * pitches put on each other, or the reason given for a choice ruled out. TestFlow adds the round
 * trip through a model object, where a hidden value has to survive a change of type.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/FixedFlowDataSet.h"
#include "datasets/OpeningDataSet.h"
#include "datasets/PerforatedPlateDataSet.h"
#include "datasets/SquareDiffuserDataSet.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::Contains;
using testing::ElementsAre;

namespace {

// Lists the settings on one tab in their order of layout. What is read-only counts as shown, since
// hidden settings alone are dropped, and a tab that does not exist gives an empty list.
std::vector<std::string_view> shown(DataSet& set, std::string_view tab) {
  std::vector<std::string_view> keys;
  for (const LogicalGroup* group : groupsOf(set)) {
    if (group->getQualifiedName() != "constructionData_" + std::string(tab)) continue;
    for (const Property* member : group->members) {
      if (member->visibility != Visibility::hidden) keys.push_back(member->key.name);
    }
  }
  return keys;
}

struct Plate : PerforatedPlateDataSet {
  Plate(double sizeX, double sizeY, double hole, double pitchX, double pitchY) : PerforatedPlateDataSet(nullptr) {
    sizeXPerf.initValue(sizeX), sizeYPerf.initValue(sizeY);
    // The same size goes to the side and the diameter, so changing between square and round holes
    // does not change the size under test.
    sideLength.initValue(hole), diameter.initValue(hole);
    pitchX0.initValue(pitchX), pitchY0.initValue(pitchY);
  }
  // Sets all three choices at each call, so leaving out an argument returns to square holes and
  // calculated coverage and does not keep the previous choice. The update comes last because
  // visibility, limits and available choices follow from them.
  Plate& with(int resistance, int hole = 0, int coverageCode = 1) {
    resistanceModel.setStoredFromModelValue(resistance);
    holeType.setStoredFromModelValue(hole);
    coverage.setStoredFromModelValue(coverageCode);
    updateVisibility();
    return *this;
  }
};
// These are model codes, not positions in the lists: automatic has code 2 but is the first
// resistance model offered, and calculated coverage has code 1 but comes first too.
constexpr int standard = 0, advanced = 1, automatic = 2, square = 0, roundHole = 1, hexagonal = 2, define = 0;

// Gives one entry for each choice in the order of the list, left empty where the choice is
// available.
std::vector<std::string_view> reasonsOf(const EnumValue& choice) {
  std::vector<std::string_view> reasons;
  for (const EnumValueEntry& entry : choice.getValueList())
    reasons.push_back(entry.available ? "" : entry.unavailableReason);
  return reasons;
}

}  // namespace

TEST(PerforatedPlateDataSet, ShowsWhatItsResistanceNeeds) {
  Plate plate(0.1, 0.2, 0.004, 0.005, 0.005);
  EXPECT_THAT(shown(plate.with(automatic), "PerforatedPlate"),
              ElementsAre("sizeXPerf", "sizeYPerf", "plateSpecification", "resistanceModel", "coverage",
                          "freeAreaRatioCalculated", "holeType", "sideLength", "pitchX0", "pitchY0", "UNUSED_STRING",
                          "straightenFlow"));
  EXPECT_THAT(shown(plate.with(automatic, roundHole), "PerforatedPlate"), Contains("diameter"));
  // A free area ratio entered by hand replaces the calculated one, and the hole type, side length
  // and pitches go with it.
  EXPECT_THAT(shown(plate.with(automatic, square, define), "PerforatedPlate"),
              ElementsAre("sizeXPerf", "sizeYPerf", "plateSpecification", "resistanceModel", "coverage",
                          "definedFreeAreaRatio", "UNUSED_STRING", "straightenFlow"));
  plate.straightenFlow.setStoredValue(true);
  EXPECT_THAT(shown(plate.with(standard), "PerforatedPlate"),
              ElementsAre("sizeXPerf", "sizeYPerf", "plateSpecification", "resistanceModel", "lossCoefficientsBasedOn",
                          "lossCoefficient", "UNUSED_STRING", "straightenFlow", ""));
  // With this basis and the advanced model together, a length scale, two coefficients and an index
  // take the place of the single loss coefficient.
  plate.lossCoefficientsBasedOn.setStoredFromModelValue(1);
  EXPECT_THAT(shown(plate.with(advanced), "PerforatedPlate"),
              ElementsAre("sizeXPerf", "sizeYPerf", "plateSpecification", "resistanceModel", "lossCoefficientsBasedOn",
                          "definedFreeAreaRatio", "lengthScale", "aCoefficient", "bCoefficient", "index",
                          "UNUSED_STRING", "straightenFlow", ""));
  EXPECT_EQ(plate.sideLength.value, 0.004);  // kept for the way back
}

TEST(PerforatedPlateDataSet, SaysWhyAChoiceIsRuledOut) {
  EXPECT_THAT(reasonsOf(Plate(0.1, 0.1, 0.004, 0.005, 0.005).with(automatic, square).holeType),
              ElementsAre("", "", "perfPlateDisableHex"));
  // A hole of 0.006 is larger than the pitch of 0.005, so the square is ruled out. The round hole
  // is just as large but stays available because it is the one chosen.
  EXPECT_THAT(reasonsOf(Plate(0.1, 0.1, 0.006, 0.005, 0.005).with(automatic, roundHole).holeType),
              ElementsAre("perfPlateDisableSqaure", "", "perfPlateDisableHex"));
  EXPECT_THAT(reasonsOf(Plate(0.1, 0.1, 0.006, 0.005, 0.005).with(automatic, hexagonal).holeType),
              ElementsAre("", "", ""));
  // The plate is 0.003 wide, less than one pitch of 0.005, so holes cannot be calculated.
  // Automatic is ruled out while another model is chosen; once it is chosen, the reason moves to
  // the calculated coverage and automatic itself stays available.
  Plate small(0.003, 0.1, 0.004, 0.005, 0.005);
  EXPECT_THAT(reasonsOf(small.with(standard).resistanceModel), ElementsAre("perfPlateDisableAutomatic", "", ""));
  EXPECT_THAT(reasonsOf(small.with(automatic).coverage), ElementsAre("perfPlateDisableCalculate", ""));
  EXPECT_TRUE(small.coverage.isCalculated());  // what is chosen stays
  EXPECT_THAT(reasonsOf(small.resistanceModel), ElementsAre("", "", ""));
}

TEST(PerforatedPlateDataSet, LimitsHolesAndPitchesByEachOther) {
  // The pitches differ so that the smaller one, 0.004, shows as the limit of the side length:
  // 0.004 is accepted and 0.0041 refused. The plate's x size may go down to the x pitch of 0.005
  // but not to 0.0049.
  Plate plate(0.1, 0.2, 0.004, 0.005, 0.004);
  plate.with(automatic);
  EXPECT_TRUE(plate.sideLength.setValue(0.004));
  EXPECT_FALSE(plate.sideLength.setValue(0.0041));
  EXPECT_TRUE(plate.sizeXPerf.setValue(0.005));
  EXPECT_FALSE(plate.sizeXPerf.setValue(0.0049));
  // With a free area ratio entered by hand the pitch no longer limits the plate, so even 0.0001 is
  // accepted.
  EXPECT_TRUE(plate.with(automatic, square, define).sizeXPerf.setValue(0.0001));

  Plate narrow(0.006, 0.1, 0.004, 0.005, 0.002);
  narrow.with(automatic);
  // A pitch of 0.007 would exceed the plate's x size of 0.006.
  EXPECT_FALSE(narrow.pitchX0.setValue(0.007));
  EXPECT_EQ(narrow.pitchX0.limits.lowerText, "pitchXPlateDimension");
  EXPECT_EQ(narrow.pitchY0.limits.lowerText, "");
}

TEST(PerforatedPlateDataSet, TakesHolesAfterALossCoefficient) {
  // A plate described by a loss coefficient alone has holes and pitches of 0. These zeros must not
  // rule out any hole type after the change to automatic, or the user could not go on; entering a
  // pitch of 0 is still refused.
  Plate plate(0.1, 0.2, 0, 0, 0);
  plate.with(standard);
  plate.with(automatic);
  EXPECT_THAT(reasonsOf(plate.holeType), ElementsAre("", "", ""));
  EXPECT_FALSE(plate.pitchX0.setValue(0));
  EXPECT_TRUE(plate.pitchX0.setValue(0.005));
  EXPECT_TRUE(plate.pitchY0.setValue(0.005));
  EXPECT_TRUE(plate.sideLength.setValue(0.004));
  // 0.11 is more than the pitch of 0.005 and also more than the plate's smaller side of 0.1.
  EXPECT_FALSE(plate.sideLength.setValue(0.11));
  EXPECT_FALSE(plate.sizeYPerf.setValue(0));
}

TEST(OpeningDataSet, ShowsTheLastActiveOneAsFixedWithItsReason) {
  SupplyDataSet last(nullptr);
  last.canBeDeactivated = false;
  // Laying out the sheet comes before the checks on deActivate, as the test does not update the
  // visibility itself.
  EXPECT_THAT(layoutOf(last)[0], testing::Not(testing::HasSubstr("localizeGrid")));
  EXPECT_EQ(last.deActivate.visibility, Visibility::readOnly);
  EXPECT_EQ(last.deActivate.readOnlyReason, "mustHaveAtLeastOneActiveSupply");

  ExtractDataSet inactive(nullptr);
  inactive.canBeDeactivated = false;
  // An extract that is already inactive must stay open to being activated, so deActivate is shown
  // here even with canBeDeactivated false. Of its own tab, just the two sizes remain.
  inactive.deActivate.initValue(true);
  EXPECT_EQ(layoutOf(inactive)[1], "constructionData_Extract: sizeX0 sizeY0");
  EXPECT_EQ(inactive.deActivate.visibility, Visibility::shown);
  EXPECT_EQ(inactive.deActivate.readOnlyReason, "mustHaveAtLeastOneActiveExtract");
}

TEST(SupplyDataSet, ShowsDirectionShearAndTurbulenceWhereTheyCount) {
  FakeResolver resolver;
  SupplyDataSet supply(&resolver);
  const auto showing = [&](int direction) {
    supply.supplyDirection.setStoredFromModelValue(direction);
    supply.updateVisibility();
    return shown(supply, "Supply");
  };
  EXPECT_THAT(showing(0), ElementsAre("sizeX0", "sizeY0", "freeAreaRatio", "supplyDirection"));
  EXPECT_THAT(showing(1), ElementsAre("sizeX0", "sizeY0", "freeAreaRatio", "supplyDirection", "UNSEEN_STRING"));
  // The supply asks the resolver at each update, so the fact can change after it was built.
  // Direction 4 comes in the same step, which is why the list gains both the shear and the
  // turbulence settings.
  resolver.modelFacts.solvesTurbulence = true;
  EXPECT_THAT(showing(4),
              ElementsAre("sizeX0", "sizeY0", "freeAreaRatio", "supplyDirection", "shearDirection",
                          "maxVelocityLocation", "shearModel", "turbulentKinecticEnergy", "turbulentDissipationRate"));
  EXPECT_EQ(supply.supplyDirection.getValueLabel(1), ":supplyDirection_angled");
  // The third component may not be 0, while the first may be negative.
  EXPECT_FALSE(supply.direction[2].setValue(0));
  EXPECT_TRUE(supply.direction[0].setValue(-1));
}

TEST(SquareDiffuserDataSet, LimitsTheAngleOfItsJetsInAnyUnit) {
  SquareDiffuserDataSet diffuser(nullptr);
  EXPECT_TRUE(diffuser.jetAngle.setValue(80));
  EXPECT_FALSE(diffuser.jetAngle.setValue(80.1));
  ASSERT_TRUE(diffuser.angleUnit.setValueFromString("rad"));
  // 1.5 radians are about 85.9 degrees, above the limit of 80, so the limit is compared in the
  // unit in use.
  EXPECT_FALSE(diffuser.jetAngle.setValue(1.5));
  EXPECT_EQ(layoutOf(diffuser)[1],
            "constructionData_SquareDiffuser: lengthX0 widthY0 thicknessZ0 activeJets x0High y0High x0Low y0Low "
            "volumeFlowRate jetAngle ambientConditions");
}

namespace {

// An opening with a flow of its own; what is shown follows without a line here.
struct TestFlow : TestBlock {
  void exchange(Exchange& x, DataSet& all) override {
    // The cast to a pointer gives null for other data sets, so they skip these settings and still
    // go through the exchange of TestBlock.
    if (auto* const set = dynamic_cast<FixedFlowDataSet*>(&all)) {
      x(set->fixedFlowType, type, Change::parameter);
      x(set->volumeFlowRate, flow, Change::parameter);
      x(set->normalVelocity, velocity, Change::parameter);
      x(set->fixedFlowDirectionType, direction, Change::parameter);
    }
    TestBlock::exchange(x, all);
  }
  int type = 0, direction = 0;
  double flow = 0.02, velocity = 1;
};

}  // namespace

TEST(FixedFlowDataSet, KeepsTheFlowRateWhileTheVelocityHolds) {
  TestFlow object;
  const auto sheet = [&] {
    auto set = std::make_unique<FixedFlowDataSet>(nullptr);
    object.fillDataSet(*set);
    return set;
  };
  // Starts from a fresh sheet of the object, changes the type alone and applies it, so each call
  // acts on what the one before left in the model. The undo data is dropped.
  const auto choose = [&](std::string_view type) {
    const auto next = sheet();
    EXPECT_TRUE(next->fixedFlowType.setValueFromString(type));
    FixedFlowDataSet previous(nullptr);
    DataChangeRecord record;
    object.applyDataSet(*next, previous, record);
  };
  EXPECT_THAT(shown(*sheet(), "FixedFlow"),
              ElementsAre("fixedFlowType", "volumeFlowRate", "lengthX0", "lengthY0", "freeAreaRatio",
                          "fixedFlowDirectionType", "fixedFlowAngle", "ambientConditions", "transparentToSolar"));
  choose("normalVelocity");
  EXPECT_THAT(shown(*sheet(), "FixedFlow"), Contains("normalVelocity"));
  // The flow rate is hidden while the velocity is in charge, but its 0.02 stays in the object and
  // is there again after the way back.
  EXPECT_EQ(sheet()->volumeFlowRate.visibility, Visibility::hidden);
  choose("volumeFlowRate");
  EXPECT_EQ(sheet()->volumeFlowRate.value, 0.02);
  EXPECT_EQ(sheet()->volumeFlowRate.visibility, Visibility::shown);
}

TEST(FixedFlowDataSet, ShowsAngleAndAmbientOfAirThatEnters) {
  FixedFlowDataSet flow(nullptr);
  flow.fixedFlowAngle.setStoredFromModelValue(1);
  flow.updateVisibility();
  EXPECT_THAT(shown(flow, "FixedFlow"), Contains("flowAngleZ0N"));
  // Direction type 1 removes the angle choice and the ambient conditions. flowAngleZ0N goes too,
  // although the angle choice that had shown it has not been changed.
  flow.fixedFlowDirectionType.setStoredFromModelValue(1);
  flow.updateVisibility();
  EXPECT_THAT(shown(flow, "FixedFlow"), ElementsAre("fixedFlowType", "volumeFlowRate", "lengthX0", "lengthY0",
                                                    "freeAreaRatio", "fixedFlowDirectionType", "transparentToSolar"));
  EXPECT_EQ(flow.getProperty(6), &flow.velocityUnit);
}

TEST(Openings, CanBeSearchedByTheirSettings) {
  // Runs each given function on one shared list, so the answer is their total. It passes the list
  // alone, which is why the two functions that also want a resolver are wrapped in lambdas below.
  const auto count = [](auto... append) {
    FindProperties list;
    (append(list), ...);
    return list.size();
  };
  EXPECT_EQ(count(PerforatedPlateDataSet::appendFindProperties, OpeningDataSet::appendFindProperties), 19u);
  EXPECT_EQ(count([](auto& list) { SquareDiffuserDataSet::appendFindProperties(list, nullptr); },
                  [](auto& list) { FixedFlowDataSet::appendFindProperties(list, nullptr); }),
            23u);
}
