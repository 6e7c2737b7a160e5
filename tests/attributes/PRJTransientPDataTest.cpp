/*
 * Edits a transient through its data set and checks that a step can be taken back and done again.
 * `change` runs an edit and keeps the data set that undoes it; applying such a set returns the one
 * for the opposite step, so undo and redo can share the same slots. States are compared as text,
 * one string per function, with or without serials. The resolver takes part too: it collects the
 * notices of a change, and a chart goes through it when it reads its transient again.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJTransientP.h"
#include "datasets/TransientAttributeDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/SettingText.h"

namespace {

using testing::ElementsAre;
using zyndata::TransientAttributeDataSet;
using enum zyndata::SubFunctionParameter;

// The resolver is given the address of the member `transient`, so the tests build each instance in
// place and never copy or move it.
struct EditedTransient {
  FakeResolver resolver;
  PRJTransientP transient{TransientAttributeRecord()};
  // One entry for each call of `change`, in the order of the calls, so they must be applied from
  // the back to return to the start.
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;

  EditedTransient() { resolver.addAttribute(AttributeType::transient, "Pulse", &transient); }

  void change(const std::function<void(TransientAttributeDataSet&)>& change) {
    undo.push_back(edit<TransientAttributeDataSet>(transient, change, &resolver));
  }
  // All that a user gave the functions, in their order.
  std::vector<std::string> functions(bool withSerials = true) const {
    std::vector<std::string> texts;
    // One record serves all functions, so a field that toRecord left alone would show the value of
    // the function before it.
    SubFunctionAttributeRecord r;
    for (const auto& function : transient.getSubFunctions()) {
      function->toRecord(r);
      std::ostringstream text;
      // Serials tell functions apart that are otherwise alike. Without them, the functions of two
      // transients can be compared by their values.
      if (withSerials) text << function->getSerial().makeString() << ' ';
      text << function->getName() << ' ' << r.kind << ' ' << r.start << ' ' << r.end << ' ' << r.baseLine << ' '
           << r.coefficient << ' ' << r.coefficientUnit << ' ' << r.parameter << ' ' << r.parameterUnit << ' '
           << r.zeroTime << ' ' << r.zeroTimeUnit << ' ' << r.fallTime << ' ' << r.fallTimeUnit;
      texts.push_back(text.str());
    }
    return texts;
  }
};

// Expects a row that exists, with name, start and end in columns 0 to 2: the casts are unchecked,
// so another order of columns would be undefined behaviour.
void setRow(TransientAttributeDataSet& set, std::size_t row, std::string name, double start, double end) {
  zyndata::TableProperty& table = set.time.subFunctionTable;
  zyndata::TableRow& cells = *table.getRow(row);
  static_cast<zyndata::StringProperty&>(*cells[0]).setValue(std::move(name));
  static_cast<zyndata::Number&>(*cells[1]).setValue(start);
  static_cast<zyndata::Number&>(*cells[2]).setValue(end);
  // Comes after all three cells are set, so that the table is told of the row once, with its name
  // and range complete.
  table.modifyRow(row);
}

TEST(PRJTransientPData, TakesEveryStepBackInTurn) {
  EditedTransient pulse;
  // The order counts, as steps build on what earlier ones left: row 1 exists only after appendRow.
  // Both deletions name row 0, because "Fall" moves up when "Rise" goes.
  const std::function<void(TransientAttributeDataSet&)> steps[] = {
      [](auto& set) { setRow(set, 0, "Rise", 0, 5); },  // the blank row
      [](auto& set) { set.time[baselineValue].setValue(3); },
      [](auto& set) { set.time.subFunctionTable.appendRow(); },
      [](auto& set) { setRow(set, 1, "Fall", 5, 9); },
      [](auto& set) { set.time.reciprocalOfTimeUnit.setValue(1), set.time[coefficient].setValue(0.004); },
      [](auto& set) { set.time.subFunctionType.setValue(5), set.time[amplitude].setValue(8); },
      [](auto& set) { set.time[highTime].setValue(2); },
      [](auto& set) { set.time.subFunctionType.setValue(0); },
      [](auto& set) { set.time.subFunctionTable.selectRow(0), set.time[baselineTime].setValue(1); },
      [](auto& set) { set.time.subFunctionTable.deleteRow(0); },
      [](auto& set) { set.time.subFunctionTable.deleteRow(0); }};
  // states[i] is the text before step i and states[i + 1] the text after it, so eleven steps give
  // twelve states.
  std::vector<std::vector<std::string>> states{pulse.functions()};
  for (const auto& step : steps) {
    pulse.change(step);
    // A step that changed nothing would make its undo check meaningless. The number printed counts
    // the steps from 1.
    EXPECT_NE(pulse.functions(), states.back()) << states.size();
    states.push_back(pulse.functions());
  }
  EXPECT_TRUE(states.back().empty());
  for (int round = 0; round < 2; ++round) {  // undo and redo
    // Runs from the last step to the first. Each slot is overwritten with the set that applyTo
    // returns, which the loop below uses to go from states[i] to states[i + 1]. The second round
    // then runs on sets that came from undo and redo themselves.
    for (std::size_t i = std::size(steps); i-- > 0;) {
      pulse.undo[i] = applyTo(pulse.transient, *pulse.undo[i]);
      EXPECT_EQ(pulse.functions(), states[i]) << i;
    }
    for (std::size_t i = 0; i < std::size(steps); ++i) {
      pulse.undo[i] = applyTo(pulse.transient, *pulse.undo[i]);
      EXPECT_EQ(pulse.functions(), states[i + 1]) << i;
    }
  }
}

// The three units differ from each other (1, 2, 3), so a unit that gets lost or lands in the wrong
// field shows in the text.
SubFunctionAttributeRecord pulseRecord() {
  SubFunctionAttributeRecord record;
  record.identity.setName("Pulse");
  record.kind = 5;
  record.end = 9;
  record.baseLine = 4;
  record.parameter = record.fallTime = 1;
  record.zeroTime = 2;
  record.parameterUnit = 1, record.zeroTimeUnit = 2, record.fallTimeUnit = 3;
  return record;
}

TEST(PRJTransientPData, BringsAShapeBackWithItsUnits) {
  EditedTransient pulse;
  SubFunctionAttributeRecord record = pulseRecord();
  pulse.transient.addSubFunction(record);
  const auto before = pulse.functions();
  for (const unsigned shape : {0u, 3u, 5u}) {
    pulse.change([&](auto& set) { set.time.subFunctionTable.selectRow(0), set.time.subFunctionType.setValue(shape); });
    // Checks both directions: shapes 0 and 3 must alter the text, while 5, the kind the function
    // already has, must leave it as it was.
    EXPECT_EQ(pulse.functions() == before, shape == record.kind) << shape;
    applyTo(pulse.transient, *pulse.undo.back());
    EXPECT_EQ(pulse.functions(), before) << shape;
  }
}

// Deleting row 0 moves the selected function up by one. With row 2 selected, the third function
// ends at index 1, and the amplitude set without selecting again must arrive there as a baseLine
// of 7.
TEST(PRJTransientPData, KeepsTheFunctionSelectedWhenAnotherOneGoes) {
  for (const int row : {1, 2}) {
    EditedTransient pulse;
    for (int i = 0; i < 3; ++i) {
      SubFunctionAttributeRecord record = pulseRecord();
      pulse.transient.addSubFunction(record);
    }
    pulse.change([&](auto& set) { set.time.subFunctionTable.selectRow(row); });
    pulse.change([](auto& set) { set.time.subFunctionTable.deleteRow(0); });
    pulse.change([](auto& set) { set.time[amplitude].setValue(7); });
    SubFunctionAttributeRecord changed;
    EXPECT_EQ(pulse.transient.getSubFunctionRecord(static_cast<std::size_t>(row - 1), changed).baseLine, 7) << row;
  }
}

TEST(PRJTransientPData, HandsItsFunctionsOverWithItsWholeSheet) {
  EditedTransient pulse, other;
  for (EditedTransient* const filled : {&pulse, &pulse, &other}) {
    SubFunctionAttributeRecord record = pulseRecord();
    // The start is the number of functions already there: `pulse` gets starts 0 and 1, `other`
    // gets 0.
    record.start = static_cast<float>(filled->transient.getSubFunctions().size());
    filled->transient.addSubFunction(record);
  }
  pulse.change([](auto& set) { set.time.subFunctionTable.selectRow(1), set.time[amplitude].setValue(7); });
  const auto own = pulse.functions(), values = pulse.functions(false), before = other.functions();

  TransientAttributeDataSet sheet(&other.resolver);
  pulse.transient.fillDataSet(sheet);
  // The sheet was filled from another transient and nothing in it was edited, so its settings have
  // to be marked for them to count as changes here.
  sheet.markAllModified();
  auto undo = applyTo(other.transient, sheet);
  const auto after = other.functions();
  // The function `other` had comes first and equals values[0] itself; the two handed over follow
  // in their order.
  EXPECT_THAT(other.functions(false), ElementsAre(values[0], values[0], values[1]));
  // The comparison includes serials: the function taken over has the same values as own[1] but not
  // its serial.
  EXPECT_THAT(after, testing::Not(testing::Contains(own[1])));
  EXPECT_EQ(other.transient.getEndTime(), 9);
  for (int round = 0; round < 2; ++round) {
    undo = applyTo(other.transient, *undo);
    EXPECT_EQ(other.functions(), before);
    undo = applyTo(other.transient, *undo);
    EXPECT_EQ(other.functions(), after);
  }
  // Applied to the transient it was filled from, the sheet must neither double the functions nor
  // give them new serials.
  applyTo(pulse.transient, sheet);  // its own
  EXPECT_EQ(pulse.functions(), own);
}

TEST(PRJTransientPData, TakesAProfileWithoutItsRepeatedTimes) {
  EditedTransient pulse;
  const ModelMessages messages;
  pulse.transient.setName("Pulse");
  // Out of order and with 5 and 10 given twice. The first point at a time stays, so (5, 9) and
  // (10, 9) are refused with one message each, the one for 5 first.
  const CurvePoint points[] = {{10, 3}, {0, 1}, {5, 2}, {5, 9}, {10, 9}};
  pulse.change([&](auto& set) {
    set.time.type.setValue(0);
    set.time.periodic.setValue(true);
    set.time.profileChart.store(points);
  });
  EXPECT_THAT(pulse.transient.getTimePoints(), ElementsAre(CurvePoint{0, 1}, CurvePoint{5, 2}, CurvePoint{10, 3}));
  ASSERT_EQ(messages.all.size(), 2u);
  EXPECT_EQ(messages.all[0].text, " <5> <Pulse>");
  EXPECT_EQ(pulse.resolver.notices.size(), 2u);

  TransientAttributeDataSet sheet(&pulse.resolver);
  pulse.transient.fillDataSet(sheet);
  // Three points in each of five repetitions.
  EXPECT_EQ(sheet.time.repeatedProfileChart.ensureCurve().getPointCount(), 15u);
  EXPECT_EQ(textOf(sheet.time.tEnd), "10");
  pulse.transient.addTimePoint(20, 4);
  sheet.time.profileChart.update();
  EXPECT_EQ(sheet.time.profileChart.ensureCurve().getPointCount(), 4u);
  // With its transient no longer to be found, the chart keeps the four points it read last.
  pulse.resolver.attributes.clear();
  sheet.time.profileChart.update();
  EXPECT_EQ(sheet.time.profileChart.ensureCurve().getPointCount(), 4u);
}

TEST(PRJTransientPData, SwitchesItsHalvesOneByOne) {
  const struct {
    uint32_t before;
    std::optional<bool> time, temperature;
    uint32_t after;
  } cases[] = {{0, {}, true, 2}, {2, false, {}, 1}, {0, false, true, 1}, {1, {}, false, 3}, {3, true, {}, 0}};
  for (const auto& expected : cases) {
    EditedTransient pulse;
    pulse.transient.setActivation(expected.before);
    pulse.change([&](auto& set) {
      if (expected.time) set.time.activateTime.setValue(*expected.time);
      if (expected.temperature) set.temperature.activateTemperature.setValue(*expected.temperature);
    });
    EXPECT_EQ(pulse.transient.getActivation(), expected.after);
    applyTo(pulse.transient, *pulse.undo[0]);
    EXPECT_EQ(pulse.transient.getActivation(), expected.before);
  }
}

TEST(PRJTransientPData, TellsBeforeAndAfterItsTemperatureCurvesChange) {
  EditedTransient fan;
  fan.transient.addRisePoint(20, 1);
  // The second point at 30 is dropped, which leaves two rising points. The curves replace the old
  // ones, and the undo brings (20, 1) back.
  const zyndata::TemperatureCurves next{{{30, 2}, {30, 9}, {40, 3}}, {{10, 1}}, true};
  fan.change([&](auto& set) { set.temperature.chart.store(next); });
  EXPECT_TRUE(fan.transient.isHysteresis());
  EXPECT_EQ(fan.transient.getNumPoints(PRJTransientP::risingTemperature), 2u);
  EXPECT_EQ(fan.transient.getFallPointAt(0), (CurvePoint{10, 1}));
  ASSERT_EQ(fan.resolver.notices.size(), 2u);
  EXPECT_EQ(fan.resolver.notices[0].junction, 0u);
  EXPECT_EQ(fan.resolver.notices[1].junction, 1u);
  applyTo(fan.transient, *fan.undo[0]);
  EXPECT_FALSE(fan.transient.isHysteresis());
  EXPECT_EQ(fan.transient.getRisePointAt(0), (CurvePoint{20, 1}));
}

}  // namespace
