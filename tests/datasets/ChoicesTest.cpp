/*
 * Checks the enum settings, which translate between a text on offer, its position in the list and
 * the code kept in the model. A generic round trip runs through the list of each type it is given,
 * and shownFor covers the direction from the model for codes that the round trip does not reach.
 * The remaining tests take up choices whose list depends on something else, such as a source
 * variable, an excluded axis, a product setting or a size limit. They matter because position,
 * stored index and model code can then be three different numbers for one entry.
 */
#include <gtest/gtest.h>

#include "datasets/BoardDesignEnums.h"
#include "datasets/CompactComponentEnums.h"
#include "datasets/GridEnums.h"
#include "datasets/HoleEnums.h"
#include "datasets/MaterialEnums.h"
#include "datasets/PCBEnums.h"
#include "datasets/PartEnums.h"
#include "datasets/RecirculationEnums.h"
#include "datasets/ResistanceEnums.h"
#include "datasets/SolverEnums.h"
#include "datasets/SurfaceExchangeEnums.h"
#include "datasets/ThermalSourceEnums.h"
#include "datasets/TransientEnums.h"
#include "support/EnvironmentVariable.h"
#include "support/SettingText.h"

using namespace zyndata;

namespace {

// Each text on offer can be chosen, goes to the model as a code, and comes back from it as the same text.
template <class E>
void goesToTheModelAndBack(const E& fresh) {
  const ValueList& list = fresh.getValueList();
  // An empty list would let the loop below pass without testing anything.
  ASSERT_GE(list.size(), 2u) << fresh.key.name;
  for (unsigned position = 0; position < list.size(); ++position) {
    SCOPED_TRACE(list[position].name);
    // Fresh copies for each entry keep the state of one pass out of the next. They also have to
    // carry the restrictions of the setting passed in, or they would not accept the positions of
    // its list.
    E byText = fresh, byPosition = fresh, loaded = fresh;
    // -7 marks a variable that was not written, so the check against it shows that a code really
    // was handed out.
    int code = -7, same = -7;
    EXPECT_TRUE(byText.setValueFromString(list[position].name));
    EXPECT_TRUE(byPosition.setValue(position));
    EXPECT_TRUE(byText.getModifiedModelValue(code));
    EXPECT_TRUE(byPosition.getModifiedModelValue(same));
    EXPECT_EQ(code, same);
    EXPECT_NE(code, -7);

    EXPECT_TRUE(loaded.initFromModelValue(code));
    EXPECT_EQ(textOf(loaded), list[position].name);
    // A value loaded from the model is not a change, so there is nothing to write back. The
    // refused text that follows must leave both the value and its loaded state as they were.
    EXPECT_FALSE(loaded.getModifiedModelValue(same));
    EXPECT_FALSE(loaded.setValueFromString("no such choice"));
    EXPECT_EQ(textOf(loaded), list[position].name);
    EXPECT_EQ(loaded.state, ValueState::loaded);
  }
}

// The fold over the comma operator builds one setting of each listed type and tests them from left
// to right. It suits just those types that can be made from an id and a key.
template <class... E>
void goToTheModelAndBack() {
  (goesToTheModelAndBack(E(1, "choice")), ...);
}

// Code is deduced from the argument, so true reaches initFromModelValue as a bool and 2 as an int.
// The result of loading is ignored, because the text that remains is what the callers compare.
template <class E, class Code>
std::string shownFor(Code code) {
  E setting(1, "choice");
  setting.initFromModelValue(code);
  return textOf(setting);
}

}  // namespace

TEST(Choices, GoToTheModelAndBack) {
  goToTheModelAndBack<
      ThermalModelEnum, PowerTypeEnum, ElectricalFlowTypeEnum, ElectricalDirectionEnum, SourceOptionEnum,
      HoleReplaceWithEnum, HoleModelLevelEnum, HolePositionEnum, BoundaryEnum, EDASideEnum, EDARotationEnum,
      EDAHeatsinkIFTypeEnum, EDALayerTypeEnum, EDAModellingLevelEnum, EDAMountTypeEnum, ConductivityTypeEnum,
      ConductivityInputTypeEnum, DensityEnum, HeatTransferMethodTypeEnum, SurfaceExchangeTypeEnum,
      SurfaceVolumeExchangeTypeEnum, TransientTimeTypeEnum, TransientTimeOverlapEnum, TransientSubFuncTypeEnum,
      ResistanceTypeEnum, LossCoefficientTypeEnum, ResistanceFormulaTypeEnum, ExternalAngledResistanceTypeEnum,
      RackInletTempPointTypeEnum, CRACChildUnitTypeEnum, CapacityLimitTypeEnum, RecircTemperatureSideEnum,
      RecircThermalTypeEnum, HeatExchangerModelTypeEnum, HeatExchangerConfigTypeEnum>();
  goToTheModelAndBack<DirectionFromOriginEnum, DiePowerDissipationTypeEnum, DieNonUniformDissipationSourceTypeEnum,
                      SimpleCollapseEnum, SizeTypeEnum, EnclosureWallModelLevelEnum, SlopingBlockModelingLevelEnum,
                      SlopingBlockDimensionEnum, HeatSinkTypeEnum, HeatSinkModelingMethodEnum, HeatSinkPinShapeEnum,
                      HeatSinkPinArrangementEnum, HeatSinkFabricationEnum, HeatSinkFinStyleEnum>();
  goToTheModelAndBack<CouplingTypeEnum, AutoUserTypeEnum, DirectionEnum, GridVersionEnum>();
  goToTheModelAndBack<CCPackageTypeEnum, CCTopStyleEnum, CCNetworkTypeEnum, CCBallsPinsCoverageEnum,
                      CCNumberOfSideNodesEnum, CCNumberOfNodesEnum, CCLeadsInterconnectEnum, PCBCompSideOfBoardEnum,
                      PCBCompModelingOptionEnum, PCBModelingLevelEnum, PCBMaterialCompositionEnum>();
  // This one takes a third constructor argument, so it cannot go through the type list.
  goesToTheModelAndBack(CVEnum(1, "viscosity", 2));
}

// The round trip sees one code for each entry. Here several codes may lead to the same entry, as 2
// and 3 both give fixedHeatFlow, and codes outside the known ones fall back to a fixed entry, as 4
// does to none for the rotation.
TEST(Choices, OfCodesThatTheModelSharesOrDoesNotHave) {
  EXPECT_EQ(shownFor<ThermalModelEnum>(2), "fixedHeatFlow");
  EXPECT_EQ(shownFor<ThermalModelEnum>(3), "fixedHeatFlow");
  EXPECT_EQ(shownFor<PowerTypeEnum>(2), "totalPower");
  EXPECT_EQ(shownFor<CouplingTypeEnum>(0), "multiGrid");
  EXPECT_EQ(shownFor<AutoUserTypeEnum>(2), "automatic");
  EXPECT_EQ(shownFor<PowerTypeEnum>(0), "powerArea");
  EXPECT_EQ(shownFor<SourceOptionEnum>(0), "sourceArea");
  EXPECT_EQ(shownFor<HolePositionEnum>(0), "lowFace");
  EXPECT_EQ(shownFor<BoundaryEnum>(2), "open");
  EXPECT_EQ(shownFor<EDARotationEnum>(4), "none");
  EXPECT_EQ(shownFor<DensityEnum>(true), "constant");
  EXPECT_EQ(shownFor<ResistanceTypeEnum>(true), "planar");
  EXPECT_EQ(shownFor<ExternalAngledResistanceTypeEnum>(true), "angled");
  EXPECT_EQ(shownFor<TransientTimeTypeEnum>(true), "profile");
  EXPECT_EQ(shownFor<TransientTimeOverlapEnum>(5), "multiply");
  EXPECT_EQ(shownFor<RecircTemperatureSideEnum>(2), "secondarySide");
  EXPECT_EQ(shownFor<CCNetworkTypeEnum>(2), "generalModel");
  EXPECT_EQ(shownFor<CCNumberOfNodesEnum>(3), "one");
  EXPECT_EQ(shownFor<PCBCompSideOfBoardEnum>(-1), "bottom");
  EXPECT_EQ(shownFor<PCBModelingLevelEnum>(3), "conducting");
  EXPECT_EQ(shownFor<PCBMaterialCompositionEnum>(0), "percentageConductor");

  // The captured output is compared as a whole, so it proves two things: the first setting reports
  // its invalid code in exactly one line, and the second falls back silently.
  testing::internal::CaptureStdout();
  EXPECT_EQ(shownFor<ConductivityInputTypeEnum>(2), "singleValue");
  EXPECT_EQ(shownFor<EDASideEnum>(-1), "top");  // says nothing
  std::fflush(stdout);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), " ConductivityValuesEnum::mapValue invalid value <2>\n");

  // Index 9 has no code. The call still answers true but leaves the caller's variable alone, which
  // is why code starts at a recognisable 4.
  int code = 4;
  CapacityLimitTypeEnum limit(1);
  limit.setStoredValue(9);
  EXPECT_TRUE(limit.getModifiedModelValue(code));
  EXPECT_EQ(code, 4);
}

TEST(ThermalModelEnum, KeepsJouleHeatingButDoesNotOfferIt) {
  ThermalModelEnum model(1);
  EXPECT_FALSE(model.setValue(3));
  EXPECT_FALSE(model.setStoredValueFromString("jouleHeating"));  // nor does a text that is refused stand for it
  EXPECT_EQ(textOf(model), "Invalid Index");
  // The model may already hold joule heating, so code 4 loads and the text can then be set again,
  // although position 3 was refused above. The list stays at three entries throughout.
  EXPECT_TRUE(model.initFromModelValue(4));
  EXPECT_EQ(textOf(model), "jouleHeating");
  EXPECT_TRUE(model.setValueFromString("jouleHeating"));
  EXPECT_TRUE(model.setValueFromString("conduction"));
  EXPECT_EQ(model.getValueList().size(), 3u);
}

TEST(ThermalModelEnum, HasNoJouleHeatingInOtherProducts) {
  // The variable is left without a value, and this happens before the setting is made. Code 4 is
  // then refused and leaves the state at none, while code 1 still loads.
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", std::nullopt);
  ThermalModelEnum model(1);
  EXPECT_FALSE(model.initFromModelValue(4));
  EXPECT_EQ(model.state, ValueState::none);
  EXPECT_TRUE(model.initFromModelValue(1));
}

TEST(SourceOptionEnum, OffersWhatTheVariableAllows) {
  const struct {
    unsigned variable;
    std::size_t size;
    const char* last;
  } cases[] = {{1, 4, "linearSource"}, {4, 5, "fixedValue"}, {7, 6, "nonLinearSource"}, {93, 5, "fixedValue"},
               {104, 4, "fixedValue"}, {8, 5, "fixedValue"}, {83, 6, "nonLinearSource"}};
  for (const auto& [variable, size, last] : cases) {
    SourceOptionEnum option(1, "option");
    option.setSourceVariable(variable);
    EXPECT_EQ(option.getValueList().size(), size) << variable;
    EXPECT_EQ(option.getValueList().back().name, last) << variable;
    // The round trip works on copies of option, so it also fails if copying loses the source
    // variable and with it the shortened list.
    goesToTheModelAndBack(option);
  }
}

TEST(SourceOptionEnum, FixedPotentialIsTheFourthOfItsListAndTheFifthOfAll) {
  SourceOptionEnum option(1, "option");
  option.setSourceVariable(104);
  EXPECT_TRUE(option.setStoredValueFromString("fixedValue"));
  // One entry has three numbers here: value holds 4, its index among all entries; getValue answers
  // 3, its position in the shorter list for variable 104; and the model code is 3 as well.
  // Comparing a position with value directly would therefore be wrong.
  EXPECT_EQ(option.value, 4u);
  EXPECT_TRUE(option.setValueFromString("fixedValue"));
  EXPECT_EQ(textOf(option), "fixedValue");
  unsigned position = 0, code = 0;
  EXPECT_TRUE(option.getValue(position));
  EXPECT_EQ(position, 3u);
  EXPECT_TRUE(option.displayedValueEquals(3));
  EXPECT_TRUE(option.getModifiedModelValue(code));
  EXPECT_EQ(code, 3u);

  const auto copy = option.clone();
  EXPECT_EQ(textOf(*copy), "fixedValue");
  option.setStoredFromModelValue(4);
  EXPECT_EQ(textOf(option), "Invalid Index");  // a potential has no linear source
}

TEST(RotateAxisEnum, LeavesOutTheAxisAcrossTheObject) {
  const struct {
    unsigned excluded;
    const char *first, *last, *ruledOut;
  } cases[] = {{1, "yAxis", "zAxis", "none"}, {2, "xAxis", "zAxis", "xAxis"}, {3, "xAxis", "yAxis", "Invalid Index"}};
  for (const auto& [excluded, first, last, ruledOut] : cases) {
    RotateAxisEnum axis(1);
    axis.setExcludedAxis(excluded);
    // Excluding 0 afterwards must not lift the exclusion: the list still has three entries.
    axis.setExcludedAxis(0);
    ASSERT_EQ(axis.getValueList().size(), 3u);
    EXPECT_EQ(axis.getValueList()[1].name, first);
    EXPECT_EQ(axis.getValueList()[2].name, last);
    goesToTheModelAndBack(axis);
    // Loading the excluded axis itself gives a different text in each case, none for 1, xAxis for
    // 2 and Invalid Index for 3. getAxisCode nevertheless answers the code that was loaded, so
    // code that needs the axis must ask for that and not go by the text.
    axis.setStoredFromModelValue(static_cast<int>(excluded));
    EXPECT_EQ(textOf(axis), ruledOut);
    EXPECT_EQ(axis.getAxisCode(), excluded);
    EXPECT_FALSE(axis.offers(excluded));
  }
  EXPECT_EQ(RotateAxisEnum(1).getValueList().size(), 4u);
}

TEST(HeatSinkChoices, SayWhyTheyRuleAnEntryOut) {
  HeatSinkFinStyleEnum fins(1, "finStyle"), pins(1, "finStyle");
  // The first argument picks the rule: 1 speaks of a fin width, 3 of a pin diameter, and 4 lifts
  // the restriction again. The limit goes into the text in short form, so 0.00005 reads 5e-05.
  fins.restrictFullTaper(1, 0.002);
  pins.restrictFullTaper(3, 0.00005);
  EXPECT_EQ(fins.getValueList()[1].unavailableReason, "Fin Width has to be greater than or equal to 0.002");
  EXPECT_EQ(pins.getValueList()[1].unavailableReason, "Pin Diameter has to be greater than or equal to 5e-05");
  EXPECT_FALSE(fins.setValueFromString("fullTaper"));
  fins.restrictFullTaper(4, 0.002);
  EXPECT_TRUE(fins.setValueFromString("fullTaper"));
  fins.copyValueList(pins);
  EXPECT_EQ(fins.getValueList()[1].unavailableReason, pins.getValueList()[1].unavailableReason);
  // copyValueList brings the restriction along, but a copy-constructed setting starts with the
  // entry available again.
  EXPECT_TRUE(HeatSinkFinStyleEnum(pins).getValueList()[1].available);

  HeatSinkFabricationEnum fabrication(1, "fabrication");
  // The list is asked for anew at each call, so the lambda shows the entry as it is after the
  // latest restriction.
  const auto reason = [&] {
    const EnumValueEntry& bonded = fabrication.getValueList()[1];
    return std::tuple(bonded.unavailableReason, bonded.extraCode, bonded.extraValue, bonded.available);
  };
  // Two restrictions can hold at once, and the groove depth is the one reported. Lifting it must
  // bring back the width with its own limit of 0.001, so both have to be remembered, also across
  // copyValueList and the assignment. The entry is available again once both are lifted.
  fabrication.restrictBondedByWidthDiameter(true, 0.001);
  fabrication.restrictBondedByGrooveDepth(true, 0.003);
  EXPECT_EQ(reason(), std::tuple("finPinGrooveDepth", 1u, 0.003, false));
  HeatSinkFabricationEnum other(1, "fabrication");
  other.copyValueList(fabrication);
  fabrication = other;
  fabrication.restrictBondedByGrooveDepth(false, 0);
  EXPECT_EQ(reason(), std::tuple("finPinWidthDiameter", 4u, 0.001, false));
  fabrication.restrictBondedByWidthDiameter(false, 0);
  EXPECT_EQ(reason(), std::tuple("", 0u, 0.0, true));
}

TEST(EnclosureWallModelLevelEnum, CountsWhatIsNotOnOfferAsThin) {
  EnclosureWallModelLevelEnum level(1);
  level.setStoredFromModelValue(2);
  EXPECT_EQ(textOf(level), "enclosureSet");
  // Code 2 means enclosureSet for a single wall. Once the level belongs to an enclosure that entry
  // is not on offer, and the same code reads as thin.
  level.setOfEnclosure(true);
  level.setStoredFromModelValue(2);
  EXPECT_EQ(textOf(level), "thin");
  EXPECT_EQ(shownFor<SizeTypeEnum>(7), "external");
}

TEST(EDAComponentTypeEnum, TellsDetailedComponentsApartByTheirPower) {
  const struct {
    ComponentModel model;
    const char* text;
    // Code 3 has two texts, and the powered flag decides between them, so neither the code nor the
    // text can be translated without it.
    int code;
  } cases[] = {{{3, true}, "detailedPowered", 3},
               {{3, false}, "detailedUnPowered", 3},
               {{5, false}, "cylindrical", 5},
               {{6, true}, "unknown", 6}};
  for (const auto& [model, text, expected] : cases) {
    EDAComponentTypeEnum type(1);
    load(type, model);
    EXPECT_EQ(textOf(type), text);
    EXPECT_TRUE(type.setValueFromString(text));
    // The code starts at -7 to show that take writes it. Powered is set to the right value
    // beforehand, and the comparison checks that it is still so afterwards.
    ComponentModel taken{-7, model.powered};
    EXPECT_TRUE(take(type, taken));
    EXPECT_EQ(taken, (ComponentModel{expected, model.powered}));
  }
}

TEST(CVEnum, OffersTwoThreeOrFour) {
  CVEnum two(1, "electricalResistivity", 0), three(1, "viscosity", 5), four(1, "conductivity", 2);
  EXPECT_EQ(two.getValueList().size(), 2u);
  EXPECT_EQ(three.getValueList().size(), 3u);
  EXPECT_FALSE(two.setValueFromString("orthotropic"));
  // The list decides which texts are accepted, so with the list of four the setting takes
  // resistance.
  two.copyValueList(four);
  EXPECT_TRUE(two.setValueFromString("resistance"));
}

TEST(TransientSubFuncTypeEnum, KeepsThatThereIsNone) {
  TransientSubFuncTypeEnum type(1, "subFunctionType");
  // Code 9 is unknown and is kept as index 7, which means that there is no sub-function.
  // getValidSubFunctionType then answers false but still writes the 7, so callers must look at the
  // answer and not just at kind. Index 7 cannot be chosen by setValue, whereas pulse gives 5.
  type.initFromModelValue(9);
  EXPECT_EQ(type.getStoredIndex(), 7u);
  unsigned kind = 1;
  EXPECT_FALSE(type.getValidSubFunctionType(kind));
  EXPECT_EQ(kind, 7u);
  EXPECT_FALSE(type.setValue(7));
  EXPECT_TRUE(type.setValueFromString("pulse"));
  EXPECT_TRUE(type.getValidSubFunctionType(kind));
  EXPECT_EQ(kind, 5u);
}

TEST(CRACChildUnitTypeEnum, ListsReturnAsUnavailableForASupplyOnlyUnit) {
  CRACChildUnitTypeEnum location(1);
  location.setSupplyOnly(true);
  const auto& entry = dynamic_cast<CRACChildUnitTypeEnum&>(*location.clone()).getValueList().at(1);
  EXPECT_EQ(entry.name, "return");
  EXPECT_FALSE(entry.available);
  EXPECT_EQ(entry.unavailableReason, "supplyOnly");
  // The entry stays in the list at position 1 and is merely marked, so positions do not shift.
  // Choosing it fails until the unit stops being supply-only.
  EXPECT_FALSE(location.setValue(1));
  location.setSupplyOnly(false);
  EXPECT_TRUE(location.setValue(1));
}
