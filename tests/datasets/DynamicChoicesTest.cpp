/*
 * Exercises settings whose choices depend on the model: a fake resolver carries the model facts, a
 * setting builds its list from them, and the tests change the facts and look again. Three
 * numberings meet here. The solver has a number for a variable, mapValue turns it into a row of
 * the setting's table, and the position in the list is a third number, since the list holds just
 * the rows that the model offers. After changing the facts, the SourceProperty tests call
 * rebuildValueList, while one concentration test sets rebuildOnRead instead.
 */
#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "datasets/ConcentrationProperty.h"
#include "datasets/SourceProperty.h"
#include "datasets/VariableControlTypeEnum.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"

using namespace zyndata;

namespace {

std::vector<std::string> offered(const EnumValue& setting) {
  std::vector<std::string> names;
  for (const auto& entry : setting.getValueList()) names.push_back(entry.name);
  return names;
}

using Names = std::vector<std::string>;

}  // namespace

// Solution type 0 offers flow and temperature, 1 flow alone and 2 temperature without flow. The
// second case drops potential and the third drops species 8, although the same facts bring them up
// in the first case.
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
    FakeResolver model;
    model.modelFacts = facts;
    EXPECT_EQ(offered(SourceProperty(1, "errorVariable", &model)), names);
  }
}

// The choice is kept as a table row, not as a position, so it survives lists in which it moves or
// is absent.
TEST(SourceProperty, KeepsTheChosenVariableThroughEveryChangeOfTheModel) {
  FakeResolver model;
  model.modelFacts.solvesTurbulence = true;
  SourceProperty variable(1, "errorVariable", &model);
  EXPECT_EQ(textOf(variable), "pressure");
  ASSERT_TRUE(variable.setValueFromString("temperature"));

  // Without zVelocity, temperature moves from position 4 to position 3, and the choice must move
  // with it.
  model.modelFacts.twoDimensional = true;
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "temperature");

  model.modelFacts.solutionType = 1;  // flow alone
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "Invalid Index");
  EXPECT_EQ(variable.getCurrentCode(), 0u);
  unsigned code = 0;
  // getDynamicValue falls back to the first variable offered when the given one is missing:
  // temperature, 7, gives pressure, 1. getModifiedValue still returns the user's own choice, so
  // that it isn't lost.
  EXPECT_TRUE(variable.getDynamicValue(SourceProperty::mapValue(7), code));
  EXPECT_EQ(code, SourceProperty::mapValue(1));
  EXPECT_TRUE(variable.getModifiedValue(code));
  EXPECT_EQ(code, SourceProperty::mapValue(7));

  model.modelFacts.solutionType = 0;
  variable.rebuildValueList();
  EXPECT_EQ(textOf(variable), "temperature");
  // The code count is one past the last position, and zVelocity is off the list of a
  // two-dimensional model. Both refusals must leave the choice as it was.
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
  FakeResolver model;
  // Species 9 and 84 are rows 1 and 5 of the table, shown as concentration2 and concentration6.
  model.modelFacts.concentrations = {9, 84};
  ConcentrationProperty species(1, "species", &model);
  EXPECT_EQ(offered(species), (Names{"concentration2", "concentration6"}));
  EXPECT_TRUE(species.initValue(ConcentrationProperty::mapValue(84)));
  EXPECT_EQ(textOf(species), "concentration6");

  model.modelFacts.concentrations = {8, 9, 84};
  // Species 8 now comes first and shifts the other two by one position. With rebuildOnRead the
  // next read renews the list by itself.
  species.rebuildOnRead = true;
  EXPECT_EQ(textOf(species), "concentration6");
  EXPECT_EQ(offered(species), (Names{"concentration1", "concentration2", "concentration6"}));

  model.modelFacts.solutionType = 2;  // conduction alone
  EXPECT_TRUE(offered(species).empty());
  EXPECT_FALSE(species.setValue(0));
  // Starting at 7 proves that a failed getDynamicValue writes 0 into the code.
  unsigned code = 7;
  EXPECT_FALSE(species.getDynamicValue(0, code));
  EXPECT_EQ(code, 0u);
  EXPECT_TRUE(offered(ConcentrationProperty(1, "species", nullptr)).empty());
}

namespace {

struct FilterDataSet : Cloned<FilterDataSet, DataSet> {
  using Cloned::Cloned;
  ConcentrationProperty species{*this, 1, "species"};
  void fillPropertySheet(PropertySheet&) override {}
};

struct Filter {
  unsigned species = 5;
  // Filling and applying both go through this one function, so they can't disagree about the
  // fields. The cast throws std::bad_cast for a set of another type.
  void exchange(Exchange& x, DataSet& all) { x(dynamic_cast<FilterDataSet&>(all).species, species); }
};

// apply wants a record to mark changes in. The test looks at its return value alone, so marking
// does nothing.
struct Changes {
  enum class Flag {};
  void mark(Flag) {}
};

}  // namespace

TEST(ConcentrationProperty, GivesWayToTheFirstSpeciesLeftUntilTheChangeIsUndone) {
  FakeResolver model;
  model.modelFacts.concentrations = {8, 84};
  FilterDataSet now(&model), old(&model);
  Changes changes;
  Filter filter;

  model.modelFacts.concentrations = {9, 10};
  // The filter holds row 5, species 84, which the model has lost. The setting shows the first
  // species left, 9, and apply must write its row, 1, into the filter while old receives the 5.
  fill(filter, now);
  EXPECT_EQ(textOf(now.species), "concentration2");
  EXPECT_TRUE(apply(filter, now, old, changes));
  EXPECT_EQ(filter.species, 1u);

  FilterDataSet redo(&model);
  // Undo writes back row 5 although the model still lacks that species. A fallback at this point
  // would lose the user's choice.
  EXPECT_TRUE(apply(filter, old, redo, changes));
  EXPECT_EQ(filter.species, 5u);
  model.modelFacts.concentrations = {8, 84};
  FilterDataSet again(&model);
  fill(filter, again);
  EXPECT_EQ(textOf(again.species), "concentration6");
  // The stored species is on offer again, so nothing was replaced and the setting doesn't count as
  // modified.
  EXPECT_FALSE(again.species.isModified());

  model.modelFacts.solutionType = 2;  // offers nothing, and the object keeps its species
  FilterDataSet conducting(&model);
  fill(filter, conducting);
  EXPECT_FALSE(apply(filter, conducting, old, changes));
  EXPECT_EQ(filter.species, 5u);
}

// With nothing loaded or chosen, marking alone makes the setting give out the first variable
// offered, which is temperature, 7, for solution type 2.
TEST(SourceProperty, HandsOutTheVariableItShowsWhenNoneWasLoaded) {
  FakeResolver model;
  model.modelFacts.solutionType = 2;
  SourceProperty variable(1, "errorVariable", &model);
  variable.markModified();
  unsigned code = 0;
  EXPECT_TRUE(variable.getModifiedValue(code));
  EXPECT_EQ(SourceProperty::reverseMapValue(code), 7u);
}

TEST(VariableControlTypeEnum, ShowsAPositionStoresAKeyAndHandsBackACode) {
  VariableControlTypeEnum variable(1, "variable");
  variable.initFromModelValue(7);
  EXPECT_EQ(textOf(variable), "Invalid Index");  // nothing is offered yet
  // The list comes out in table order, not in the order given here, and 4711 is dropped because no
  // row has that number.
  variable.setAvailableVariables({104, 7, 1, 4711});
  EXPECT_EQ(offered(variable), (Names{"pressure", "temperature", "potential"}));
  EXPECT_EQ(textOf(variable), "temperature");

  // Three entries have the positions 0 to 2. Position 2 is potential, handed back to the model as
  // 104.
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
  // Potential has no position in a list that offers pressure alone, so getValue fails. Stored
  // names don't depend on the list, which is why speed is accepted next.
  EXPECT_FALSE(variable.getValue(position));
  EXPECT_TRUE(variable.setStoredValueFromString("speed"));
  EXPECT_EQ(variable.getStoredModelValue(), 19u);
  EXPECT_FALSE(variable.setStoredValueFromString("no such variable"));
  EXPECT_EQ(variable.value, noVariable);
  // A copy doesn't take over the variables that were offered.
  EXPECT_TRUE(offered(VariableControlTypeEnum(variable)).empty());
}

// The round trips prove that no two rows of a table share a solver number. A number without a row
// gives a value outside the table: the largest unsigned for SourceProperty, and the row count, 15
// or 44, for the other two. Rows outside a table, -1 included, give 0.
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
