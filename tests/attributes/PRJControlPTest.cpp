/*
 * Checks an attribute that owns a list of frequencies, each with temperature limits and a table of
 * power over temperature. Most tests edit it as a user would: a sheet is filled from the control,
 * a function changes the sheet, and applying it returns another sheet that takes the change back.
 * States are compared as text, one string for each frequency. The rest call the control directly,
 * for interpolation, checks between frequencies, export and reading points from raw bytes.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>
#include <sstream>

#include "attributes/PRJControlP.h"
#include "datasets/ControlAttributeDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/RecordingVisitor.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using zyndata::ControlAttributeDataSet;

ControlAttributeRecord newControl() {
  ControlAttributeRecord record;
  return initControlRecord(record, "CPU");
}

// Appends a frequency with the limits and points given. The reference is to an object that the
// control owns, so it ends when that frequency is removed.
PRJControlFrequencyP& add(PRJControlP& control, double hertz, double low, double high,
                          std::vector<CurvePoint> points = {}) {
  PRJControlFrequencyP& frequency = *control.addDefaultFrequency();
  frequency.setFrequency(hertz);
  frequency.setMinTemperature(low);
  frequency.setMaxTemperature(high);
  frequency.addPoints(points);
  return frequency;
}

// All that a user gave the frequencies, in their order.
std::vector<std::string> textsOf(const PRJControlP& control) {
  std::vector<std::string> texts;
  for (const PRJControlFrequencyP* frequency : control.getFrequencies()) {
    std::ostringstream text;
    text << frequency->getKey() << ' ' << frequency->getName() << ' ' << frequency->getFrequency() << ' '
         << frequency->getMinTemperature() << ' ' << frequency->getMaxTemperature();
    for (const CurvePoint& point : frequency->getTable().points()) text << " (" << point << ')';
    texts.push_back(text.str());
  }
  return texts;
}

// A control that its resolver can find under the name from newControl. The resolver is given the
// address of this very member, so an Edited should stay where it was made.
struct Edited {
  FakeResolver resolver;
  PRJControlP control{newControl()};

  Edited() { resolver.addAttribute(AttributeType::control, "CPU", &control); }
  // Runs one edit through a fresh sheet and returns the sheet that undoes it.
  std::unique_ptr<zyndata::DataSet> change(const std::function<void(ControlAttributeDataSet&)>& change) {
    return edit<ControlAttributeDataSet>(control, change, &resolver);
  }
  std::vector<std::pair<unsigned, unsigned>> heard() {  // what happened, and to which key
    std::vector<std::pair<unsigned, unsigned>> heard;
    // Empties the list while reading it, so each call reports just what came after the call
    // before.
    for (const auto& notice : std::exchange(resolver.notices, {})) heard.emplace_back(notice.type, notice.junction);
    return heard;
  }
};

// Writes a cell as typing would. The row must be marked as modified after the value is set, as the
// cell alone does not tell the table. Column 0 is the frequency in the unit shown, columns 1 and 2
// are the lower and upper temperature limit.
void setCell(ControlAttributeDataSet& set, std::size_t row, std::size_t column, double value) {
  zyndata::cellOf<zyndata::Number>(*set.frequencyTable.getRow(row), column).setValue(value);
  set.frequencyTable.modifyRow(row);
}

// Each step starts from the result of the one before, so their order matters. states[i] is the
// text before step i and states[i + 1] the text after it.
TEST(PRJControlP, TakesEveryStepBackInTurn) {
  const CurvePoint points[] = {{20, 5}, {80, 12}};
  const std::function<void(ControlAttributeDataSet&)> steps[] = {
      [](auto& set) { setCell(set, 0, 0, 2); },  // the blank row, in GHz
      [](auto& set) { set.frequencyTable.appendRow(); },
      [](auto& set) { set.frequencyTable.addRow(0); },
      [&](auto& set) { set.frequencyTable.selectRow(1), set.powerTemperatureChart.store(points); },
      [](auto& set) { setCell(set, 1, 1, 15); },
      [](auto& set) { set.frequencyTable.deleteRow(1); },
      [](auto& set) {  // several rows of one sheet
        set.frequencyTable.addRow(0);
        setCell(set, 0, 2, 70);
        setCell(set, 2, 2, 60);
        set.frequencyTable.deleteRow(1);
        set.frequencyTable.appendRow();
      },
      [&](auto& set) { set.frequencyTable.deleteRow(0), set.frequencyTable.selectRow(0); },
      [](auto& set) { set.frequencyTable.deleteRow(1), set.frequencyTable.deleteRow(0); }};
  Edited cpu;
  std::vector<std::vector<std::string>> states{textsOf(cpu.control)};
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;
  for (const auto& step : steps) {
    undo.push_back(cpu.change(step));
    states.push_back(textsOf(cpu.control));
    // A step that changed nothing would make the undo checks below pass without proving anything.
    EXPECT_NE(states.back(), *(states.end() - 2)) << undo.size();
  }
  EXPECT_THAT(states[5], ElementsAre("1 Frequency1 2e+09 10 100", "2 Frequency2 1e+09 15 100 (20 5) (80 12)",
                                     "3 Frequency3 1e+09 10 100"));
  // The step with several edits starts from keys 1 and 3. Its added row comes last, as row 2 with
  // key 4, and gets the limit 60; row 1, which is key 3, is deleted, and the appended row becomes
  // key 5. Keys 2 and 3 are not given out again.
  EXPECT_THAT(states[7],
              ElementsAre("1 Frequency1 2e+09 10 70", "4 Frequency4 1e+09 10 60", "5 Frequency5 1e+09 10 100"));
  EXPECT_TRUE(states.back().empty());
  for (int round = 0; round < 2; ++round) {  // undo and redo
    // The index is unsigned, so it is tested before it is lowered; the loop runs from 8 down to 0.
    for (std::size_t i = std::size(steps); i-- > 0;) {
      // Applying an undo sheet returns the redo sheet, which takes its slot. The loop upwards thus
      // finds redo sheets in the same array and turns them back into undo sheets for the second
      // round.
      undo[i] = applyTo(cpu.control, *undo[i]);
      EXPECT_EQ(textsOf(cpu.control), states[i]) << i;
    }
    for (std::size_t i = 0; i < std::size(steps); ++i) {
      undo[i] = applyTo(cpu.control, *undo[i]);
      EXPECT_EQ(textsOf(cpu.control), states[i + 1]) << i;
    }
  }
}

// With the key 0, or made from the record of another.
TEST(PRJControlP, KeepsTheFrequenciesThatAProgramAdds) {
  Edited cpu;
  ControlFrequencyAttributeRecord record;
  record.identity.setName("Slow");
  const PRJControlFrequencyP& slow = *cpu.control.addFrequency(record);
  slow.toRecord(record);
  // The record still describes slow; with a key of its own it makes a second frequency instead of
  // standing for the first.
  record.key = 1;
  EXPECT_TRUE(cpu.control.addFrequency(record)->isOtherEntity(slow));
  // Row 1 is the frequency with key 1. The appended one gets key 2, clear of both keys that the
  // program chose.
  const auto undo = cpu.change([](auto& set) { setCell(set, 1, 2, 80), set.frequencyTable.appendRow(); });
  EXPECT_THAT(textsOf(cpu.control),
              ElementsAre("0 Slow 1e+09 10 100", "1 Slow 1e+09 10 80", "2 Frequency2 1e+09 10 100"));
  applyTo(cpu.control, *undo);
  EXPECT_THAT(textsOf(cpu.control), ElementsAre("0 Slow 1e+09 10 100", "1 Slow 1e+09 10 100"));
}

// However many frequencies it has.
TEST(PRJControlP, KeepsForUndoWhatChangedAlone) {
  Edited cpu;
  for (int i = 0; i < 50; ++i) cpu.control.addDefaultFrequency();
  const auto kept = cpu.change([](auto& set) {
    set.frequencyTable.appendRow();
    setCell(set, 1, 0, 7);
  });
  std::vector<zyndata::Property*> settings;
  kept->getProperties(settings);
  // The bound does not depend on the 50 frequencies: settings that did not change may be in the
  // kept sheet, but must not be marked as modified.
  EXPECT_LE(std::ranges::count_if(settings, &zyndata::Property::isModified), 2);  // the rows, and which is selected
}

TEST(PRJControlP, TellsTheResolverOfEachFrequencyOnce) {
  Edited cpu;
  for (int i = 0; i < 3; ++i) cpu.change([](auto& set) { set.frequencyTable.appendRow(); });
  EXPECT_THAT(cpu.heard(), ElementsAre(Pair(401, 1), Pair(401, 2), Pair(401, 3)));
  const auto undo = cpu.change([](auto& set) { set.frequencyTable.deleteRow(1); });
  applyTo(cpu.control, *undo);
  cpu.change([](auto& set) { setCell(set, 1, 0, 3); });
  // The first three notices were emptied by the call above. Here 403 comes from the deletion, 401
  // from the undo that brings key 2 back, and 402 from the changed cell, once for each edit.
  EXPECT_THAT(cpu.heard(), ElementsAre(Pair(403, 2), Pair(401, 2), Pair(402, 2)));
}

TEST(PRJControlP, ShowsTheSelectedFrequencyAndAllCurves) {
  Edited cpu;
  add(cpu.control, 1e9, 30, 100, {{20, 5}, {80, 12.5}});
  add(cpu.control, 2.5e9, 10, 50, {{20, 5}, {80, 12.5}});
  add(cpu.control, 3e9, 10, 50);
  cpu.change([](auto& set) {
    // No row has been selected yet, so there is no single curve to show.
    EXPECT_EQ(set.powerTemperatureChart.getGraphProperty().visibility, zyndata::Visibility::hidden);
    set.frequencyTable.selectRow(1);
  });
  cpu.change([&](auto& set) {
    const zyndata::GraphProperty& chart = set.powerTemperatureChart.getGraphProperty();
    EXPECT_EQ(chart.getTitle(), "2.5GHz");
    const auto& summary = set.controlSummary.getGraphProperty();
    // The third frequency has no points and so adds no curve.
    EXPECT_EQ(summary.getCurves().size(), 2u);
    ASSERT_EQ(summary.getKeyedPoints().at(1).size(), 1u);
    // The first frequency's lower limit 30 lies on its curve: 5 + (30 - 20) * 7.5 / 60 = 6.25. Its
    // upper limit 100 is past the last point at 80, which leaves one marked point.
    EXPECT_EQ(summary.getKeyedPoints().at(1)[0]->getY(), 6.25);
    // The control is changed behind the open sheet. The chart sees the new point once it is
    // updated.
    cpu.control.getFrequencyByKey(2)->addPoint({90, 14});
    set.powerTemperatureChart.update();
    EXPECT_EQ(set.powerTemperatureChart.ensureCurve().getPointCount(), 3u);
    // With its frequency gone, the chart keeps the three points it last showed.
    cpu.control.removeFrequency(2);
    set.powerTemperatureChart.update();
    EXPECT_EQ(set.powerTemperatureChart.ensureCurve().getPointCount(), 3u);
    set.frequencyUnit.setValue(2);
  });
  EXPECT_EQ(cpu.control.getFrequencyAt(0)->getFrequencyLabel(), "1000MHz");
}

// The selection belongs to a frequency, not to a row number. Row 1 is key 2, which moves up to row
// 0 when the first row goes; a selection that stayed at row 1 would send the points to key 3.
TEST(PRJControlP, KeepsTheFrequencySelectedWhenAnotherOneGoes) {
  Edited cpu;
  for (int i = 0; i < 3; ++i) cpu.control.addDefaultFrequency();
  const CurvePoint points[] = {{20, 5}, {80, 12}};
  cpu.change([](auto& set) { set.frequencyTable.selectRow(1); });
  cpu.change([](auto& set) { set.frequencyTable.deleteRow(0); });
  cpu.change([&](auto& set) { set.powerTemperatureChart.store(points); });
  EXPECT_EQ(cpu.control.getFrequencyByKey(2)->getPointCount(), 2u);
  EXPECT_EQ(cpu.control.getFrequencyByKey(3)->getPointCount(), 0u);
}

TEST(PRJControlP, IsCopiedWithItsFrequencies) {
  PRJControlP control(newControl());
  add(control, 1e9, 10, 100, {{20, 5}, {80, 12}});
  control.removeFrequency(add(control, 2e9, 10, 90).getKey());
  add(control, 2e9, 10, 90);
  const auto copy = control.copy();
  EXPECT_EQ(textsOf(*copy), textsOf(control));
  EXPECT_TRUE(copy->isEqual(control));
  EXPECT_TRUE(copy->getFrequencyAt(0)->isOtherEntity(*control.getFrequencyAt(0)));
  // The label follows the unit of the control that owns the frequency, so a copied frequency has
  // to look to the copy and not to the original.
  copy->setFrequencyUnit(0);
  EXPECT_EQ(copy->getFrequencyAt(0)->getFrequencyLabel(), "1e+09Hz");
  EXPECT_EQ(control.getFrequencyAt(0)->getFrequencyLabel(), "1GHz");
  copy->getFrequencyAt(0)->addPoint({90, 20});
  EXPECT_FALSE(copy->isEqual(control));

  // Filled from a sheet, too, and emptied by undo.
  ControlAttributeDataSet sheet(nullptr);
  control.fillDataSet(sheet);
  // A freshly filled sheet counts as unedited, and applying takes over modified settings alone.
  sheet.markAllModified();
  PRJControlP other(newControl());
  add(other, 5e9, 0, 1);
  const auto before = textsOf(other);
  const auto undo = applyTo(other, sheet);
  // Both controls have a frequency with key 1, and other keeps its own. Only the one it lacks
  // comes in from the sheet.
  EXPECT_THAT(textsOf(other), ElementsAre(before[0], textsOf(control)[1]));
  applyTo(other, *undo);
  EXPECT_EQ(textsOf(other), before);

  RecordingVisitor visitor;
  control.accept(visitor);
  EXPECT_THAT(visitor.calls, ElementsAre("visitPRJControlP", "visitPRJControlFrequencyP", "visitPRJControlFrequencyP",
                                         "leavePRJControlP"));
}

TEST(PRJControlP, AnswersThePowerBetweenAndBeyondThePoints) {
  PRJControlP control(newControl());
  // Of two points at one temperature the earlier stays, so 20 keeps its 5; the later attempt to
  // put 3 at 80 is refused likewise.
  PRJControlFrequencyP& curve = add(control, 1e9, 0, 0, {{80, 12.5}, {20, 5}, {20, 9}});
  const PRJControlFrequencyP &point = add(control, 2e9, 0, 0, {{40, 7}}), &none = add(control, 3e9, 0, 0);
  curve.addPoint({80, 3});
  EXPECT_EQ(curve.getPointCount(), 2u);
  using Power = std::optional<double>;
  // Three answers for one temperature: held keeps the end value outside the points, within gives
  // none there, and fromOrigin draws a line from zero up to the first point, so 10 gives 5 * 10 /
  // 20 = 2.5, but gives none past the last. 80.000001 still counts as 80.
  const struct {
    double temperature;
    Power held, within, fromOrigin;
  } cases[] = {
      {10, 5, {}, 2.5}, {20, 5, 5, 5}, {50, 8.75, 8.75, 8.75}, {80.000001, 12.5, 12.5, 12.5}, {99, 12.5, {}, {}}};
  for (const auto& [temperature, held, within, fromOrigin] : cases) {
    EXPECT_EQ(curve.getPowerAt(temperature), held);
    EXPECT_EQ(curve.getPowerWithinRange(temperature), within);
    EXPECT_EQ(curve.isWithinRange(temperature), within.has_value());
    EXPECT_EQ(PRJControlFrequencyP::interpolateTable(curve.getTable(), temperature), fromOrigin);
    EXPECT_EQ(point.getPowerAt(temperature), Power(7));
    EXPECT_EQ(none.getPowerAt(temperature), Power());
  }
  // A single point makes no range to interpolate in, even at its own temperature, yet
  // isWithinRange lets every temperature tried here pass.
  EXPECT_FALSE(point.getPowerWithinRange(40));
  EXPECT_TRUE(point.isWithinRange(99));
  // Frequencies match with a small relative tolerance, since they may come out of a unit
  // conversion not quite equal.
  EXPECT_EQ(control.getPowerAt(1e9 * (1 + 1e-8), 50), Power(8.75));
  EXPECT_FALSE(control.getPowerAt(4e9, 50));
  EXPECT_EQ(control.findFrequency(3e9)->row, 2u);
}

// The higher frequency is added first, so the checks cannot lean on the order of the list. Equal
// values do not pass: a lower limit of 20 against 20, an upper one of 100 against 100, or a power
// of 5 against 5 at 20 degrees gives false.
TEST(PRJControlP, ChecksEachFrequencyAgainstTheNextHigherOne) {
  const auto answers = [](double low, double high, std::vector<CurvePoint> points) {
    PRJControlP control(newControl());
    add(control, 2e9, low, high, std::move(points));
    add(control, 1e9, 20, 100, {{20, 5}, {100, 10}});
    return std::array{control.checkLowLimitsFallWithFrequency(), control.checkHighLimitsFallWithFrequency(),
                      control.checkCurvesRiseWithFrequency(), control.checkCurvesCoverLimits()};
  };
  EXPECT_THAT(answers(10, 90, {{10, 6}, {90, 12}}), ElementsAre(true, true, true, true));
  EXPECT_THAT(answers(20, 90, {{20, 5}, {90, 12}}), ElementsAre(false, true, false, true));
  EXPECT_THAT(answers(10, 100, {{30, 1}, {90, 12}}), ElementsAre(true, false, true, false));
  // Here 5 is below 20, but the range ends at 15, before that of the other frequency begins, and
  // the first answer is false.
  EXPECT_THAT(answers(5, 15, {{10, 1}}), ElementsAre(false, true, true, true));
}

TEST(PRJControlP, ExportsItsTableWholeOrSaysThatItCannot) {
  const TemporaryDirectory directory;
  ModelMessages messages;
  PRJControlP control(newControl());
  control.setFrequencyUnit(2);
  add(control, 1e9, 10, 100, {{20, 5}, {80, 12.5}});
  add(control, 2e9, 0, 90, {{20, 6}, {50, 9}, {80, 15}});
  const std::string file = directory.path / "table.csv";
  EXPECT_TRUE(control.exportTable(file));
  // Frequencies stand side by side, two columns each, and the shorter table is filled up with
  // empty cells. The frequencies are written in Hz although the control shows another unit.
  EXPECT_EQ(readTextFile(file),
            "1e+09,,2e+09,,\n"
            "Min Temperature,10,Min Temperature,0,\n"
            "Max Temperature,100,Max Temperature,90,\n"
            "Temperature,Power,Temperature,Power,\n"
            "20,5,20,6,\n"
            "80,12.5,50,9,\n"
            ",,80,15,\n");
  EXPECT_TRUE(messages.all.empty());
  // The first path goes through a plain file as if it were a directory, the second is a directory
  // itself. Neither can be opened for writing.
  for (const std::string& refused : {file + "/table.csv", directory.path.string()}) {
    EXPECT_FALSE(control.exportTable(refused));
    ASSERT_EQ(messages.all.size(), 1u);
    EXPECT_TRUE(messages.all[0].text->ends_with(refused));
    messages.all.clear();
  }
}

TEST(PRJControlP, RefusesMorePointsThanItWasHanded) {
  PRJControlP control(newControl());
  add(control, 1e9, 0, 0, {{20, 5}});
  // Laid out as the reader expects it: the record first, then room for exactly two points.
  std::vector<std::byte> bytes(sizeof(ControlFrequencyPointsRecord) + 2 * sizeof(CurvePoint));
  const CurvePoint points[] = {{20, 9}, {10, 1}};
  std::memcpy(bytes.data() + sizeof(ControlFrequencyPointsRecord), points, sizeof points);
  // The cases share one control, so the refused ones must leave its single point alone before the
  // last one adds to it. A count of 0 is accepted and adds nothing.
  const struct {
    uint32_t key, count;
    std::size_t pointsAfter;
  } cases[] = {{1, 3, 1}, {1, 0xffffffff, 1}, {7, 2, 1}, {1, 0, 1}, {1, 2, 2}};
  for (const auto& [key, count, pointsAfter] : cases) {
    ControlFrequencyPointsRecord record;
    record.key = key;
    record.count = count;
    // Only the record in front is rewritten; the points behind it stay the same.
    std::memcpy(bytes.data(), &record, sizeof record);
    EXPECT_EQ(control.addFrequencyPoints(bytes), key == 1 && count <= 2);
    EXPECT_EQ(control.getFrequencyByKey(1)->getPointCount(), pointsAfter);
  }
  // Of the two points handed over, 10 is new and sorts in front, while 20 was there already and
  // keeps its 5.
  EXPECT_EQ(control.getFrequencyByKey(1)->getPoint(1)->y, 5);
  // Ten bytes cannot hold the two points that the last record announces.
  EXPECT_FALSE(control.addFrequencyPoints(std::span(bytes).first(10)));
}

}  // namespace
