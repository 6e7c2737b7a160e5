#include <gtest/gtest.h>

#include "datasets/ConcentrationProperty.h"
#include "datasets/SourceProperty.h"
#include "datasets/VariableControlTypeEnum.h"

using namespace zyndata;

namespace {

struct Model final : AttributeResolver {
  ModelFacts getModelFacts() const override { return facts; }
  ModelFacts facts;
};

std::string textOf(const Property& setting) {
  std::string text;
  setting.getValueString(text);
  return text;
}

std::vector<std::string> offered(const EnumValue& setting) {
  std::vector<std::string> names;
  for (const auto& entry : setting.getValueList()) names.push_back(entry.name);
  return names;
}

using Names = std::vector<std::string>;

}  // namespace

TEST(SourceProperty, OffersWhatTheModelSolves) {
  const struct {
    ModelFacts facts;
    Names names;
  } cases[] = {
      {{0, false, false, true, true, {8}},
       {"pressure", "xVelocity", "yVelocity", "zVelocity", "temperature", "keTurb", "dissTurb", "concentration1",
        "potential"}},
      {{1, true, false, true, true, {93}},
       {"pressure", "xVelocity", "yVelocity", "keTurb", "dissTurb", "concentration15"}},
      {{2, false, false, true, true, {8}}, {"temperature", "potential"}},
      {{0, true, true, false, false, {}}, {"pressure", "xVelocity", "yVelocity", "temperature"}},
  };
  for (const auto& [facts, names] : cases) {
    Model model;
    model.facts = facts;
    EXPECT_EQ(offered(SourceProperty(1, "errorVariable", &model)), names);
  }
}

TEST(SourceProperty, KeepsTheChosenVariableThroughEveryChangeOfTheModel) {
  Model model;
  model.facts.solvesTurbulence = true;
  SourceProperty variable(1, "errorVariable", &model);
  EXPECT_EQ(textOf(variable), "pressure");
  ASSERT_TRUE(variable.setValueFromString("temperature"));

  model.facts.twoDimensional = true;
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "temperature");

  model.facts.solutionType = 1;  // flow alone
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "Invalid Index");
  EXPECT_EQ(variable.getCurrentCode(), 0u);
  unsigned code = 0;
  EXPECT_TRUE(variable.getDynamicValue(SourceProperty::mapValue(7), code));
  EXPECT_EQ(code, SourceProperty::mapValue(1));
  EXPECT_TRUE(variable.getModifiedValue(code));
  EXPECT_EQ(code, SourceProperty::mapValue(7));

  model.facts.solutionType = 0;
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "temperature");
  EXPECT_FALSE(variable.setValue(static_cast<unsigned>(variable.getCodeCount())));
  EXPECT_FALSE(variable.setValueFromString("zVelocity"));
  EXPECT_EQ(textOf(variable), "temperature");

  SourceProperty copy(1, "errorVariable", &model);
  EXPECT_FALSE(copy.valueEquals(variable));
  EXPECT_TRUE(copy.copyValue(variable));
  EXPECT_TRUE(copy.valueEquals(variable));
  EXPECT_EQ(textOf(copy), "temperature");
}

TEST(ConcentrationProperty, OffersTheSpeciesOfAModelThatFlows) {
  Model model;
  model.facts.concentrations = {9, 84};
  ConcentrationProperty species(1, "species", &model);
  EXPECT_EQ(offered(species), (Names{"concentration2", "concentration6"}));
  EXPECT_TRUE(species.initValue(ConcentrationProperty::mapValue(84)));
  EXPECT_EQ(textOf(species), "concentration6");

  model.facts.concentrations = {8, 9, 84};
  species.rebuildOnRead = true;
  EXPECT_EQ(offered(species), (Names{"concentration1", "concentration2", "concentration6"}));
  EXPECT_EQ(textOf(species), "concentration6");

  model.facts.solutionType = 2;  // conduction alone
  EXPECT_TRUE(offered(species).empty());
  EXPECT_FALSE(species.setValue(0));
  unsigned code = 7;
  EXPECT_FALSE(species.getDynamicValue(0, code));
  EXPECT_EQ(code, 0u);
  EXPECT_TRUE(offered(ConcentrationProperty(1, "species", nullptr)).empty());
}

TEST(VariableControlTypeEnum, ShowsAPositionStoresAKeyAndHandsBackACode) {
  VariableControlTypeEnum variable(1, "variable");
  variable.initFromModelValue(7);
  EXPECT_EQ(textOf(variable), "Invalid Index");  // nothing is offered yet
  variable.setAvailableVariables({104, 7, 1, 4711});
  EXPECT_EQ(offered(variable), (Names{"pressure", "temperature", "potential"}));
  EXPECT_EQ(textOf(variable), "temperature");

  EXPECT_FALSE(variable.setValue(3));
  EXPECT_TRUE(variable.setValue(2));
  unsigned code = 0, position = 0;
  EXPECT_TRUE(variable.getModifiedModelValue(code));
  EXPECT_EQ(code, 104u);
  EXPECT_TRUE(variable.getValue(position));
  EXPECT_EQ(position, 2u);

  // What is stored is the variable's own name, whatever is offered.
  std::string stored;
  variable.setAvailableVariables({1});
  variable.getStoredValueString(stored);
  EXPECT_EQ(stored, "potential");
  EXPECT_FALSE(variable.getValue(position));
  EXPECT_TRUE(variable.setStoredValueFromString("speed"));
  EXPECT_EQ(variable.getStoredModelValue(), 19u);
  EXPECT_FALSE(variable.setStoredValueFromString("no such variable"));
  EXPECT_EQ(variable.value, noVariable);
  EXPECT_TRUE(offered(VariableControlTypeEnum(variable)).empty());
}

TEST(SolverVariables, AreTranslatedToTheRowsOfThreeTables) {
  for (unsigned row = 0; row < 23; ++row)
    EXPECT_EQ(SourceProperty::mapValue(SourceProperty::reverseMapValue(row)), row);
  for (unsigned row = 0; row < 15; ++row)
    EXPECT_EQ(ConcentrationProperty::mapValue(ConcentrationProperty::reverseMapValue(row)), row);
  for (unsigned row = 0; row < 44; ++row)
    EXPECT_EQ(VariableControlTypeEnum::mapValue(static_cast<int>(VariableControlTypeEnum::reverseMapValue(row))), row);

  EXPECT_EQ(SourceProperty::mapValue(13), 4294967295u);
  EXPECT_EQ(ConcentrationProperty::mapValue(7), 15u);
  EXPECT_EQ(VariableControlTypeEnum::mapValue(0), 44u);
  EXPECT_EQ(SourceProperty::reverseMapValue(23), 0u);
  EXPECT_EQ(ConcentrationProperty::reverseMapValue(15), 0u);
  EXPECT_EQ(VariableControlTypeEnum::reverseMapValue(-1), 0u);
}
