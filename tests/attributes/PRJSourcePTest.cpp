/*
 * Edits a source through data sets and compares its options, units and curve with what each edit
 * should leave behind. The fixture holds a resolver, a transient and one source that starts
 * without options. Its change() fills a set from the source, lets a lambda edit it and applies it,
 * and returns the set that takes the edit back. Applying that set with applyTo() yields the one
 * for the opposite direction, which is how undo and redo are chained. Other tests go to the source
 * directly, through records and curve points.
 */
#include <gmock/gmock.h>

#include <sstream>
#include <stdexcept>

#include "attributes/AttributeValues.h"
#include "attributes/PRJSourceP.h"
#include "datasets/SourceDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"

namespace {

using testing::ElementsAre;
using zyndata::SourceDataSet;

// Rows are not the variable codes that the source keeps. SourceProperty::mapValue goes from a code
// to a row and reverseMapValue goes back, so the two must not be mixed.
enum Row : int { pressure, xVelocity, temperature = 4, firstSpecies = 7 };  // as the sheet counts variables

SourceAttributeRecord recordOf(uint32_t variable, uint32_t type, float total) {
  SourceAttributeRecord record;
  initSourceRecord(record, "Chip");
  record.settings.variable = variable;
  record.settings.sourceType = type;
  record.settings.total.value = total;
  record.settings.active = 1;
  return record;
}

// All that a user gave the options, by variable.
std::string dumpOf(const PRJSourceP& source) {
  std::ostringstream text;
  // The undo test can check a step only if it shows up in this text. The step that sets nothing
  // but forceUnit relies on print() to write the units.
  for (const auto& [variable, option] : source.getOptions()) option.print(text) << option.settings.sourceType << '\n';
  for (std::size_t i = 0; i < source.getCurvePointCount(); ++i) text << source.getCurvePoint(i) << '\n';
  return text.str();
}

struct Sources : testing::Test {
  FakeResolver resolver;
  // Declared before source and therefore destroyed after it, since the source may still refer to
  // it.
  PRJTransientP pulse = makeTransient("Pulse");
  PRJSourceP source{recordOf(0, 0, 0)};

  Sources() {
    resolver.addAttribute(AttributeType::transient, "Pulse", &pulse);
    resolver.addAttribute(AttributeType::source, "Chip", &source);
    // Slot 5 is the project's unit of power. Setting it to 1 and the rest to 0 tells a unit taken
    // from the project from one that was merely left at zero.
    for (std::size_t slot = 0; slot < resolver.unitSettings.size(); ++slot) resolver.unitSettings[slot] = slot == 5;
  }
  // The resolver goes along so that the set can look up the project's units. A caller that drops
  // the result gives up the undo but keeps the edit.
  std::unique_ptr<zyndata::DataSet> change(const std::function<void(SourceDataSet&)>& change) {
    return edit<SourceDataSet>(source, change, &resolver);
  }
};

TEST_F(Sources, TakeEveryStepBackInTurn) {
  using Step = std::function<void(SourceDataSet&)>;
  // The return type has to be auto&, as plain auto would deduce a value instead of the group
  // inside the set.
  const auto group = [](SourceDataSet & set, Row row) -> auto& { return *set.getOrCreateGroup(row); };
  const Step steps[] = {
      [&](auto& set) { group(set, temperature).activate.setValue(true); },
      [&](auto& set) { group(set, temperature).totalSource.setValue(5), set.powerUnit.setValue(2); },
      [&](auto& set) { set.sourceType.setValue(xVelocity), group(set, xVelocity).totalSource.setValue(3); },
      [&](auto& set) { group(set, pressure).activate.setValue(true), group(set, pressure).option.setValue(0); },
      [&](auto& set) { group(set, temperature).transientAttribute.setAttachment(&pulse, false); },
      [&](auto& set) { set.forceUnit.setValue(1); },
      [&](auto& set) { set.sourceType.setValue(temperature), set.powerUnit.setValue(3); },
      [&](auto& set) {
        const CurvePoint points[] = {{300, 10}, {400, 20}};
        set.powerCurve.store(points);
        group(set, temperature).option.setValue(5);
      },
      [&](auto& set) { group(set, temperature).activate.setValue(false); }};
  // states[i] is the dump before step i and states[i + 1] the one after it, with undo[i] leading
  // from the later to the earlier. Nine steps thus give ten states.
  std::vector<std::string> states{dumpOf(source)};
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;
  for (const Step& step : steps) {
    undo.push_back(change(step));
    states.push_back(dumpOf(source));
    // A step without any effect would make its undo pass for nothing, so two neighbouring states
    // have to differ.
    EXPECT_NE(states.back(), *(states.end() - 2)) << undo.size();
  }
  // Temperature, x velocity and pressure have one option each. The last step made temperature
  // inactive, which does not remove its option.
  EXPECT_EQ(source.getOptionCount(), 3u);
  EXPECT_EQ(source.getTransient(PRJSourceP::temperature), &pulse);
  EXPECT_EQ(source.getOption(PRJSourceP::temperature)->settings.total.unit, 3u);
  EXPECT_EQ(source.getOption(2)->settings.total.unit, 1u);
  for (int round = 0; round < 2; ++round) {  // undo and redo
    // Goes backwards because a set holds what its own step replaced and fits the state right after
    // that step. The result goes back into the same slot, so undo[i] changes from undo to redo and
    // back in each round.
    for (std::size_t i = undo.size(); i-- > 0;) {
      undo[i] = applyTo(source, *undo[i]);
      EXPECT_EQ(dumpOf(source), states[i]) << i;
    }
    // Both counts are unsigned, so a sum of zero means that no option is left and that the
    // transient has no user any more.
    EXPECT_EQ(source.getOptionCount() + pulse.getUseCount(), 0u);
    for (std::size_t i = 0; i < undo.size(); ++i) {
      undo[i] = applyTo(source, *undo[i]);
      EXPECT_EQ(dumpOf(source), states[i + 1]) << i;
    }
  }
}

// The same unit field governs different amounts for different variables: massFlowrateUnit belongs
// to linearCoefficient for a velocity but to total for a pressure.
TEST_F(Sources, ShowEachAmountInAUnitOfItsOwn) {
  using S = SourceSettings;
  constexpr uint32_t pressureCode = 1, velocity = 2;
  const struct {
    uint32_t variable;
    // A plain function pointer, so the lambdas below capture nothing and spell out the reference
    // they return; otherwise they would not convert to it.
    zyndata::UnitEnum& (*unit)(SourceDataSet&);
    std::vector<S::Amount S::*> amounts;  // that are shown in it
  } cases[] = {
      {velocity, [](auto& set) -> zyndata::UnitEnum& { return set.massFlowrateUnit; }, {&S::linearCoefficient}},
      {velocity, [](auto& set) -> zyndata::UnitEnum& { return set.pressureUnit; }, {&S::perArea}},
      {velocity, [](auto& set) -> zyndata::UnitEnum& { return set.velocityUnit; }, {&S::fixedValue, &S::linearValue}},
      {pressureCode, [](auto& set) -> zyndata::UnitEnum& { return set.massFlowrateUnit; }, {&S::total}},
      {pressureCode, [](auto& set) -> zyndata::UnitEnum& { return set.pressureUnit; }, {&S::linearValue}}};
  for (const auto& [variable, unit, amounts] : cases) {
    SCOPED_TRACE(variable);
    const unsigned row = zyndata::SourceProperty::mapValue(variable);
    change([&](SourceDataSet& set) {
      set.sourceType.setValue(row);
      set.getOrCreateGroup(static_cast<int>(row))->activate.setValue(true);
    });
    // Taken by value, because the next edit changes the option itself.
    const SourceSettings before = source.getOption(variable)->settings;
    const auto undo = change([&](SourceDataSet& set) { unit(set).setStoredValue(1); });
    const auto unitsOf = [](const SourceSettings& settings) {
      std::vector<uint32_t> units;
      // All six amounts are compared, so a unit that spreads to an amount outside the case fails
      // as well. With velocityUnit, fixedValue and linearValue go to 1 and the other four keep
      // what they had.
      for (const auto amount :
           {&S::perArea, &S::perVolume, &S::total, &S::fixedValue, &S::linearValue, &S::linearCoefficient}) {
        units.push_back((settings.*amount).unit);
      }
      return units;
    };
    SourceSettings expected = before;
    for (const auto amount : amounts) (expected.*amount).unit = 1;
    EXPECT_EQ(unitsOf(source.getOption(variable)->settings), unitsOf(expected));
    applyTo(source, *undo);
    EXPECT_EQ(unitsOf(source.getOption(variable)->settings), unitsOf(before));
  }
}

TEST_F(Sources, KeepTheUnitsOfWhatIsNotOnShow) {
  change([](SourceDataSet& set) { set.getGroup(temperature)->activate.setValue(true), set.powerUnit.setValue(2); });
  change([](SourceDataSet& set) { set.sourceType.setValue(xVelocity), set.forceUnit.setValue(1); });
  change([](SourceDataSet& set) {
    // The 2 comes from the temperature option, although the edit in between had moved on to
    // xVelocity.
    EXPECT_EQ(set.powerUnit.value, 2u);
    set.powerUnit.setValue(3);
  });
  EXPECT_EQ(source.getOption(PRJSourceP::temperature)->settings.total.unit, 3u);
  constexpr unsigned turbulentEnergy = 5;  // which shares the unit of powers
  change([](SourceDataSet& set) {
    set.sourceType.setValue(turbulentEnergy);
    set.getOrCreateGroup(turbulentEnergy)->activate.setValue(true);
  });
  change([](SourceDataSet& set) {
    // The new option has not brought back the project's unit 1: the 3 chosen for temperature still
    // holds. Choosing 2 here reaches the temperature option too.
    EXPECT_EQ(set.powerUnit.value, 3u);
    set.powerUnit.setValue(2);
  });
  EXPECT_EQ(source.getOption(PRJSourceP::temperature)->settings.total.unit, 2u);
  // With no option left to take a unit from, the next set falls back on slot 5 of the project's
  // settings.
  source.clearOptions();
  change([](SourceDataSet& set) { EXPECT_EQ(set.powerUnit.value, 1u); });  // as the project has it
}

// Also one that begins with the choice of a unit.
TEST_F(Sources, ShareTheirUnitsWithEachNewVariable) {
  change([](SourceDataSet& set) {
    set.sourceType.setValue(pressure), set.getGroup(pressure)->activate.setValue(true);
    set.massFlowrateUnit.setValue(1);
  });
  change([](SourceDataSet& set) { set.sourceType.setValue(xVelocity), set.forceUnit.setValue(1); });
  // The row was never activated. Choosing a unit while its variable is on show is enough to make
  // the option.
  const PRJSourceP::Option* const made = source.getOption(zyndata::SourceProperty::reverseMapValue(xVelocity));
  ASSERT_TRUE(made);
  EXPECT_EQ(made->settings.total.unit, 1u);
  // The total has its unit from forceUnit just above, but this one comes from the massFlowrateUnit
  // that was chosen while pressure was on show.
  EXPECT_EQ(made->settings.linearCoefficient.unit, 1u);
}

TEST_F(Sources, StayEqualToTheirTwinsWhenTheyAreOnlyShown) {
  // Nothing is set here, so neither the group on show nor the project's unit may turn into an
  // option.
  change([](SourceDataSet& set) {
    EXPECT_EQ(set.sourceType.getCurrentCode(), unsigned{temperature});
    EXPECT_EQ(set.getGroup(temperature)->option.value, unsigned{zyndata::SourceOptionEnum::totalSource});
    EXPECT_EQ(set.powerUnit.value, 1u);  // as the project has it
  });
  EXPECT_EQ(source.getOptionCount(), 0u);

  SourceAttributeRecord heat = recordOf(PRJSourceP::temperature, PRJSourceP::total, 5);
  heat.settings.total.unit = 9;  // which powers do not have
  source.setFromRecord(heat);
  change([](SourceDataSet& set) {
    EXPECT_EQ(set.powerUnit.value, 0u);
    // Marks fields as modified while their values are still those that were read, so applying them
    // must leave the source equal to its record.
    set.markAllModified();
  });
  EXPECT_EQ(source.getOptionCount(), 1u);
  EXPECT_TRUE(source.equalsRecord(heat));

  resolver.modelFacts.solutionType = 1;  // flow alone
  change([](SourceDataSet& set) {
    EXPECT_EQ(set.sourceType.getCurrentCode(), unsigned{pressure});
    // An amount makes an option if its variable is on show, as the first test does with xVelocity.
    // Here pressure is on show, so the 3 is dropped and the heat option stays alone.
    set.getGroup(xVelocity)->totalSource.setValue(3);  // neither active nor on show
  });
  EXPECT_EQ(source.getOptionCount(), 1u);
}

TEST_F(Sources, FollowTheTemperatureByACurve) {
  EXPECT_EQ(source.getPowerAtTemperature(350), 0);
  // Given in falling order on purpose: the curve has to work by temperature and not by the order
  // of storing.
  const CurvePoint points[] = {{400, 20}, {300, 10}};
  source.setCurvePoints(points);
  // A second point at 300 must not count here. From 10 and 20 the power at 350 is 15, whereas a
  // start at 7 would give 13.5.
  source.addCurvePoint({300, 7});
  // Outside its points the curve goes on with the slope of 0.1: 10 - 50 * 0.1 = 5 at 250, and 20 +
  // 50 * 0.1 = 25 at 450.
  for (const auto& [at, power] : {CurvePoint{350, 15}, {250, 5}, {450, 25}}) {
    EXPECT_FLOAT_EQ(source.getPowerAtTemperature(at), power);
  }
  source.insertCurvePoint({400, 30});
  // With two points at 400 there is no slope to go on with, so the power stays at 20 instead of
  // rising to 25.
  EXPECT_EQ(source.getPowerAtTemperature(450), 20);
  EXPECT_THROW(source.removeCurvePointAt(3), std::range_error);

  source.setFromRecord(recordOf(PRJSourceP::temperature, PRJSourceP::nonLinear, 0));
  change([&](SourceDataSet& set) {
    source.removeCurvePoint(400);
    // The source changes while the set is open, and update() makes the set read the curve again.
    // Removal goes by temperature and leaves a single point.
    set.powerCurve.update();
    EXPECT_EQ(set.powerCurve.ensureCurve().getPointCount(), 1u);
  });
}

TEST_F(Sources, GoThroughTheRecordOfEachVariable) {
  source.setFromRecord(recordOf(PRJSourceP::temperature, PRJSourceP::total, 5), &pulse);
  source.setFromRecord(recordOf(2, PRJSourceP::linear, 0));
  SourceAttributeRecord record;
  // There is no option for variable 3, which the record tells by variable 0.
  EXPECT_EQ(source.toRecord(record, 3).settings.variable, 0u);
  EXPECT_TRUE(source.toRecord(record, PRJSourceP::temperature).transient == pulse.getIdentity());
  EXPECT_TRUE(source.equalsRecord(record));
  const PRJSourceP twin(record, &pulse);
  // The twin was made from the record of one variable, so it cannot match a source that has two
  // options.
  EXPECT_FALSE(twin.isEqual(source));
  EXPECT_TRUE(source.copy()->isEqual(source));
  record.transient.serial.words[0] = 0;  // the other words still name a transient
  source.setFromRecord(recordOf(PRJSourceP::temperature, PRJSourceP::total, 5));
  // The source has no transient now. Clearing one word does not make the record's reference empty,
  // so the two still differ.
  EXPECT_FALSE(source.equalsRecord(record));

  TypedAttributeRecord typed;
  typed.set(record);
  source.fillRecord(typed);
  EXPECT_EQ(typed.get<SourceAttributeRecord>().settings.total.value, 5);
  std::vector<uint32_t> variables;
  EXPECT_TRUE(source.deactivate(2));
  // Fails because variable 3 has no option; activate() does not make one.
  EXPECT_FALSE(source.activate(3));
  source.collectVariables(variables, true);
  EXPECT_THAT(variables, ElementsAre(PRJSourceP::temperature));
  source.setTotalPower(8);
  EXPECT_TRUE(source.hasPositiveTotalPower());
  // Constructing from this record alone gives no option although it is for temperature. Above it
  // is setFromRecord() that brings one in.
  EXPECT_EQ(PRJSourceP(record).getOptionCount(), 0u);
}

TEST_F(Sources, OfParts_AreNothingButTheirHeat) {
  const auto heat = makeHeatSource("FanPower", 12.5);
  double power = 0;
  EXPECT_STREQ(heat->getName(), "FanPower");
  EXPECT_TRUE(heat->getTotalPower(power));
  EXPECT_EQ(power, 12.5);

  source.setFromRecord(recordOf(PRJSourceP::pressure, PRJSourceP::fixedValue, 1), &pulse);
  // Setting the heat replaces what was there: the fixed pressure and its transient give way to a
  // single option with a power of 3.
  setHeat(source, 3);
  EXPECT_EQ(source.getOptionCount(), 1u);
  EXPECT_TRUE(source.getTotalPower(power));
  EXPECT_EQ(power, 3);
}

}  // namespace
