/*
 * Checks a data set that keeps one group of source settings for each solved variable but normally
 * shows only the group of the chosen variable. A small model object fills a sheet, the test edits
 * it, and applying the sheet writes the changes back and yields a second data set for undoing
 * them. Edits to groups that are not on show have to survive this round trip. Groups are found by
 * row number, and those of species come into being only when they are asked for.
 */
#include <gmock/gmock.h>

#include "attributes/OrderedCurve.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/SourceDataSet.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::Each;
using testing::ElementsAre;
using testing::Pair;

namespace {

// Rows run from 0 to 22, and getOrCreateGroup refuses -1 and 23. The species take 15 rows from 7
// on, so row 9 is C3 and row 21 is C15, just before potential.
enum Variable : int { pressure, xVelocity, temperature = 4, firstSpecies = 7, potential = 22 };

// What a user sees, as "group.key".
std::vector<std::string> shown(SourceDataSet& set) {
  // Refreshing first lets a test change a setting and read the result at once; it is also why the
  // set is not const here.
  set.updateVisibility();
  std::vector<Property*> all;
  set.getProperties(all);
  std::vector<std::string> keys;
  for (const Property* setting : all) {
    const bool ofSource = setting->propertyId > 150 && setting->propertyId < 381;
    // The window covers ids 151 to 380, and id 147 is let in separately because the power curve's
    // graph has it.
    if ((ofSource || setting->propertyId == 147) && setting->valid && setting->visibility == Visibility::shown) {
      keys.push_back(std::string(setting->key.qualifier) + '.' + std::string(setting->key.name));
    }
  }
  return keys;
}

// Plays the part of the object being edited: sheet copies its values into a data set, and take
// writes an edited data set back and returns what undoes it.
struct TestSource {
  struct Part {
    bool active = false;
    int form = 2;  // total
    double total = 0, fixed = 0;
  };
  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<SourceDataSet&>(all);
    x(set.sourceType, variable);
    // Every variable in the map is exchanged, not just the chosen one, so a source that is hidden
    // at the moment keeps its values.
    for (auto& [row, part] : parts) {
      // The group is dereferenced at once, so the rows in parts must lie within 0 to 22; a species
      // row is created here when the data set lacks it.
      SourceOptionGroup& group = *set.getOrCreateGroup(row);
      x(group.activate, part.active);
      x(group.option, part.form);
      x(group.totalSource, part.total);
      x(group.fixedValue, part.fixed);
    }
    x(set.powerCurve, curve);
  }
  std::unique_ptr<SourceDataSet> sheet(FakeResolver& resolver) {
    auto set = std::make_unique<SourceDataSet>(&resolver);
    // The values have to be in place before updateVisibility, which decides by the chosen
    // variable, its switch and its form.
    fill(*this, *set);
    set->updateVisibility();
    return set;
  }
  std::unique_ptr<DataSet> take(DataSet& next) {
    // A clone already has the same groups as next; apply then puts the replaced values into it.
    std::unique_ptr<DataSet> previous = next.clone();
    DataChangeRecord record;
    apply(*this, next, *previous, record);
    return previous;
  }

  unsigned variable = temperature;
  std::map<int, Part> parts{{xVelocity, {}}, {temperature, {}}};
  OrderedCurve curve;
};

}  // namespace

TEST(SourceDataSet, KeepsTheSourceOfEachVariableWhileAnotherIsShown) {
  FakeResolver resolver;
  TestSource source;
  source.parts[temperature] = {true, 2, 10, 0};
  const auto sheet = source.sheet(resolver);
  const std::vector<std::string> ofHeat{"temperature.activate", "temperature.option", "temperature.totalSource",
                                        "temperature.transientAttribute"};
  EXPECT_EQ(shown(*sheet), ofHeat);

  ASSERT_TRUE(sheet->sourceType.setValueFromString("xVelocity"));
  // An inactive source shows its switch and nothing else; the form and the amount follow once it
  // is active.
  EXPECT_THAT(shown(*sheet), ElementsAre("xVelocity.activate"));
  SourceOptionGroup& momentum = *sheet->getGroup(xVelocity);
  momentum.activate.setValue(true);
  ASSERT_TRUE(momentum.option.setValueFromString("fixedValue"));
  momentum.fixedValue.setValue(3);
  const auto undo = source.take(*sheet);
  // A fresh sheet opens on xVelocity, as the choice of variable was written back together with the
  // amounts.
  EXPECT_THAT(shown(*source.sheet(resolver)), ElementsAre("xVelocity.activate", "xVelocity.option",
                                                          "xVelocity.fixedValue", "xVelocity.transientAttribute"));
  sheet->sourceType.setValueFromString("temperature");
  EXPECT_EQ(shown(*sheet), ofHeat);
  EXPECT_EQ(source.parts[temperature].total, 10);
  EXPECT_EQ(source.parts[xVelocity].fixed, 3);

  // Undoing takes back the chosen variable as well as the switch, both of which were changed in
  // the same edit.
  source.take(*undo);
  EXPECT_EQ(source.variable, temperature);
  EXPECT_FALSE(source.parts[xVelocity].active);
}

TEST(SourceDataSet, FindsASettingByItsGroup) {
  SourceDataSet set(nullptr);
  std::vector<Property*> all, named;
  set.getProperties(all);
  // Several groups have a totalSource, so the qualifier is needed to pick one; id 156 must lead to
  // the same property.
  std::ranges::copy_if(all, std::back_inserter(named), [](const Property* setting) {
    return setting->key.name == "totalSource" && setting->key.qualifier == "temperature";
  });
  EXPECT_THAT(named, ElementsAre(&set.getGroup(temperature)->totalSource));
  EXPECT_EQ(set.getProperty(156), named[0]);
  EXPECT_EQ(set.getProperty(147), &set.powerCurve.getGraphProperty());
}

TEST(SourceDataSet, ShowsTheFormsThatAVariableHas) {
  const struct {
    int variable;
    SourceOptionEnum::Row form;
    std::vector<std::string> settings;
  } cases[] = {
      {temperature, SourceOptionEnum::linearSource, {"value", "coefficient", "applyTransientToCoeff"}},
      {temperature, SourceOptionEnum::nonLinearSource, {}},  // and the chart
      {pressure, SourceOptionEnum::sourceArea, {"sourceArea"}},
      {potential, SourceOptionEnum::fixedValue, {"fixedValue"}},
  };
  for (const auto& [variable, form, settings] : cases) {
    SourceDataSet set(nullptr);
    // With this flag the groups appear side by side whatever sourceType says, which is why the
    // other variables' switches turn up in the count.
    set.setModeFlag(true);
    SourceOptionGroup& group = *set.getGroup(variable);
    const std::string prefix = std::string(group.activate.key.qualifier) + '.';
    group.activate.initValue(true);
    group.option.initValue(form);
    std::vector<std::string> expected{prefix + "activate", prefix + "option", prefix + "transientAttribute"};
    for (const std::string& setting : settings) expected.push_back(prefix + setting);
    // The chart belongs to the set as a whole and has an empty qualifier, so its text starts with
    // the dot.
    if (form == SourceOptionEnum::nonLinearSource) expected.push_back(".powerTemperatureChart");
    EXPECT_THAT(shown(set), testing::IsSupersetOf(expected)) << prefix << form;
    // Without species there are eight groups, rows 0 to 6 and row 22. One is under test, which
    // leaves seven switches.
    EXPECT_EQ(shown(set).size(), expected.size() + 7) << prefix << form;  // the switches of the other variables
  }
  SourceDataSet set(nullptr);  // on the first variable
  set.getGroup(pressure)->activate.initValue(true);
  set.getGroup(pressure)->option.initValue(SourceOptionEnum::fixedValue);
  EXPECT_TRUE(shown(set).empty());
}

TEST(SourceDataSet, LimitsAmountsOfTheVariableItself) {
  SourceDataSet set(nullptr);
  // A species group is null until getOrCreateGroup makes it, so getGroup needs a null check for
  // these rows.
  EXPECT_EQ(set.getGroup(firstSpecies), nullptr);
  SourceOptionGroup& species = *set.getOrCreateGroup(firstSpecies + 2);
  EXPECT_EQ(species.activate.key.qualifier, "C3");
  EXPECT_EQ(species.activate.propertyId, 251u);
  // The solver's number is one more than the row: firstSpecies + 2 is row 9 and gives 10.
  EXPECT_EQ(species.solverVariable, 10u);
  EXPECT_TRUE(species.value.setValue(1));
  // A species stops short of 1.1 while 1 is accepted for value, and a fixed temperature may not
  // fall below absolute zero, so -274 fails.
  EXPECT_FALSE(species.fixedValue.setValue(1.1));
  EXPECT_FALSE(set.getGroup(temperature)->fixedValue.setValue(-274));
  // Input is converted on entry: 2 in kW is held as 2000.
  set.powerUnit.setValueFromString("kW");
  set.getGroup(temperature)->totalSource.setValue(2);
  EXPECT_EQ(set.getGroup(temperature)->totalSource.value, 2000);
  EXPECT_EQ(set.getOrCreateGroup(23), nullptr);
  EXPECT_EQ(set.getOrCreateGroup(-1), nullptr);
}

TEST(SourceDataSet, ScalesThePowerThatASelectionShares) {
  FakeResolver resolver;
  TestSource a, b;
  a.parts[temperature].total = b.parts[temperature].total = 3;
  // Merging equal totals keeps a common value, so 3 and 3 both become 6. On the second call a
  // still has 6 and b has 1; the merged total is mixed, is not scaled, and leaves both as they
  // were.
  const auto scaledTotals = [&] {
    const auto both = a.sheet(resolver);
    both->merge(*b.sheet(resolver));
    both->scalePower(2);
    a.take(*both), b.take(*both);
    return std::pair(a.parts[temperature].total, b.parts[temperature].total);
  };
  EXPECT_THAT(scaledTotals(), Pair(6, 6));
  b.parts[temperature].total = 1;
  EXPECT_THAT(scaledTotals(), Pair(6, 1));
}

TEST(SourceDataSet, TakesADrawnCurveAndGivesTheOldOneBack) {
  FakeResolver resolver;
  TestSource source;
  const auto sheet = source.sheet(resolver);
  // A curve without points is shown as the single point (0, 0), so the editor has something to
  // start from.
  EXPECT_THAT(pointsOf(sheet->powerCurve.ensureCurve()), ElementsAre(Pair(0, 0)));
  // The points are given out of order on purpose; the stored curve is sorted by its first
  // coordinate, 20 before 60.
  const std::vector<ShownPoint> drawn{{60, 1}, {20, 5}};
  ASSERT_TRUE(sheet->powerCurve.ensureCurve().replacePoints(drawn));
  const auto undo = source.take(*sheet);
  EXPECT_THAT(source.curve.points(), ElementsAre(CurvePoint{20, 5}, CurvePoint{60, 1}));
  const auto redo = source.take(*undo);
  // Each also accepts an empty range, so this holds for no points at all as well as for points
  // that are all zero.
  EXPECT_THAT(source.curve.points(), Each(CurvePoint{}));
  source.take(*redo);
  EXPECT_EQ(source.curve.size(), 2u);
}

TEST(SourceDataSet, HasSpeciesWhereTheProductDoes) {
  FindProperties list;
  SourceDataSet::appendFindProperties(list, nullptr);
  EXPECT_EQ(list.size(), 60u);
  FakeResolver resolver;
  resolver.productFacts.offersConcentrations = true;
  SourceDataSet set(&resolver);
  // Row 21 is the last species, and its id 380 is the upper end of the window used in shown.
  EXPECT_EQ(set.getOrCreateGroup(potential - 1)->transientAttribute.propertyId, 380u);
  SourceDataSet::appendFindProperties(list, &resolver);
  // The list is not cleared between the calls: 60 entries come from the first and 180 from the
  // second, that is 60 plus 120 for the species.
  ASSERT_EQ(list.size(), 240u);
  EXPECT_EQ(list.back()->key.name, "fixedValue");
  EXPECT_EQ(list.back()->key.qualifier, "C15");
  EXPECT_EQ(list.back()->propertyId, 373u);
}
