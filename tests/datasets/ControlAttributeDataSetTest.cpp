/*
 * Tests the frequency table, the curve chart and the summary of a control's data set, mainly that
 * edits can be undone and redone. Processor plays the model: sheet() builds a fresh data set from
 * the entries, a test edits it, and take() applies the edits and answers a data set that reverses
 * them. Passing that answer to take() again gives the next step, so undo and redo use the same
 * path.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "datasets/ControlAttributeDataSet.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::Pair;

namespace {

// What a control does with its data set.
struct Processor {
  FakeResolver resolver;
  std::vector<ControlEntry> entries;
  int selected = -1;
  // The last key given out. It is not lowered when an entry is deleted, so a later entry cannot
  // get the key of one that undo may bring back.
  unsigned lastKey = 0;

  std::unique_ptr<ControlAttributeDataSet> sheet() {
    auto set = std::make_unique<ControlAttributeDataSet>(&resolver);
    set->frequencyTable.fill(entries);
    set->frequencyTable.selectRow(selected);
    if (selected >= 0) set->showEntry("1GHz", entries[selected]);
    return set;
  }

  std::unique_ptr<ControlAttributeDataSet> take(ControlAttributeDataSet& now) {  // answers the undo data
    auto old = std::make_unique<ControlAttributeDataSet>(&resolver);
    // Copied before the edits are applied, because the undo data is made from the difference
    // between the old and new entries.
    const std::vector<ControlEntry> before = entries;
    // The qualification is needed: inside this member function a plain take would find the member
    // and not the free function.
    zyndata::take(now.frequencyTable, entries);
    for (ControlEntry& entry : entries) {
      // Key 0 marks a row that is new to the model. Rows that undo or redo brings back carry their
      // old key and keep it.
      if (entry.key == 0) entry.key = ++lastKey;
    }
    // The chart shows the selected entry only, so changed points go there. A test that draws a
    // curve must have set selected to a valid index.
    if (const auto points = now.powerTemperatureChart.getChangedPoints()) entries[selected].curve = *points;
    // Runs after the numbering, so that new entries are passed with their final keys.
    keep(old->frequencyTable, before, entries);
    return old;
  }

  std::vector<unsigned> keys() const {
    std::vector<unsigned> keys;
    for (const ControlEntry& entry : entries) keys.push_back(entry.key);
    return keys;
  }
};

// The cast is unchecked: the cell has to be a Number.
void setCell(TableProperty& table, std::size_t row, std::size_t column, double value) {
  static_cast<Number&>(*(*table.getRow(row))[column]).setValue(value);
}

}  // namespace

TEST(ControlAttributeDataSet, GivesADeletedFrequencyBackWithItsKeyAndCurve) {
  Processor processor;
  for (int i = 0; i < 3; ++i) {
    // One sheet per appended row, so the entries get the keys 1, 2 and 3 in three separate edits.
    const auto sheet = processor.sheet();
    sheet->frequencyTable.appendRow();
    processor.take(*sheet);
  }
  processor.selected = 1;
  const auto drawn = processor.sheet();
  const CurvePoint points[] = {{20, 5}, {80, 12}};
  drawn->powerTemperatureChart.store(points);
  EXPECT_TRUE(drawn->isModified());
  // Column 1 is the low value. Together with the curve it shows whether the deleted entry returns
  // complete or merely as a row with the right key.
  setCell(drawn->frequencyTable, 1, 1, 15);
  drawn->frequencyTable.modifyRow(1);
  processor.take(*drawn);
  const auto sheet = processor.sheet();
  sheet->frequencyTable.deleteRow(1);
  const auto undo = processor.take(*sheet);
  EXPECT_THAT(processor.keys(), ElementsAre(1, 3));
  const auto redo = processor.take(*undo);
  ASSERT_THAT(processor.keys(), ElementsAre(1, 2, 3));
  EXPECT_EQ(processor.entries[1].low, 15);
  EXPECT_THAT(processor.entries[1].curve, testing::ElementsAreArray(points));
  processor.take(*redo);
  EXPECT_THAT(processor.keys(), ElementsAre(1, 3));
}

TEST(ControlAttributeDataSet, TakesBackSeveralRowsOfOneEdit) {
  Processor processor;
  for (unsigned key = 1; key <= 5; ++key) {
    // Frequency and curve are both derived from the key, so an entry restored with the data of
    // another is noticed.
    processor.entries.push_back({.key = key, .frequency = key * 1e9, .curve = {{0, float(key)}, {9, float(key)}}});
  }
  processor.lastKey = 5;
  const auto sheet = processor.sheet();
  // The keys in the table go from 1 2 3 4 5 to 2 3 4 5, then gain a new row at the end. Row 1 is
  // now key 3; it is changed and deleted, and then key 2 goes as row 0. This leaves 4, 5 and the
  // new row, which becomes 6.
  sheet->frequencyTable.deleteRow(0);
  sheet->frequencyTable.appendRow();
  setCell(sheet->frequencyTable, 1, 0, 7e9);  // key 3
  sheet->frequencyTable.modifyRow(1);
  sheet->frequencyTable.deleteRow(1);
  sheet->frequencyTable.deleteRow(0);
  auto data = processor.take(*sheet);
  EXPECT_THAT(processor.keys(), ElementsAre(4, 5, 6));
  // Each round undoes and redoes. The second round shows that the data answered by a redo is as
  // good as the first undo, and that the new row returns as 6 instead of taking 7.
  for (int i = 0; i < 2; ++i) {
    data = processor.take(*data);
    ASSERT_THAT(processor.keys(), ElementsAre(1, 2, 3, 4, 5));
    for (const ControlEntry& entry : processor.entries) {
      // Key 3 was set to 7e9 before it was deleted, so undo has to return 3e9 and not the last
      // value seen.
      EXPECT_EQ(entry.frequency, entry.key * 1e9);
      EXPECT_EQ(entry.curve.at(0).y, entry.key);
    }
    data = processor.take(*data);
    EXPECT_THAT(processor.keys(), ElementsAre(4, 5, 6));
  }
}

TEST(ControlAttributeDataSet, OffersABlankRowForTheFirstFrequency) {
  Processor processor;
  // With no entries the table still has one row, whose frequency is empty and forced to changed.
  const auto isBlank = [&] {
    const auto sheet = processor.sheet();
    const TableRow* const row = sheet->frequencyTable.getRow(0);
    return sheet->frequencyTable.getNumberOfRows() == 1 && !(*row)[0]->hasValue() && (*row)[0]->forceChanged;
  };
  EXPECT_TRUE(isBlank());
  // A first entry comes either from appending or from typing into the blank row. The second way
  // changes the row twice before it is applied, which must still make a single entry.
  const std::function<void(TableProperty&)> waysToAdd[] = {[](TableProperty& table) { table.appendRow(); },
                                                           [](TableProperty& table) {
                                                             setCell(table, 0, 0, 2e9);
                                                             table.modifyRow(0);
                                                             setCell(table, 0, 2, 90);
                                                             table.modifyRow(0);
                                                           }};
  for (const auto& add : waysToAdd) {
    const auto sheet = processor.sheet();
    add(sheet->frequencyTable);
    const auto undo = processor.take(*sheet);
    ASSERT_EQ(processor.entries.size(), 1u);
    EXPECT_FALSE(isBlank());
    processor.take(*undo);
    EXPECT_TRUE(processor.entries.empty());
    EXPECT_TRUE(isBlank());
  }
  const auto sheet = processor.sheet();
  waysToAdd[1](sheet->frequencyTable);
  processor.take(*sheet);
  EXPECT_EQ(processor.entries[0].frequency, 2e9);
  // Only the frequency and the high value were typed; the low value of 10 is the one a new entry
  // starts with.
  EXPECT_EQ(processor.entries[0].low, 10);
  EXPECT_EQ(processor.entries[0].high, 90);
}

TEST(ControlAttributeDataSet, ShowsOneCurveToEditAndAllInTheSummary) {
  Processor processor;
  processor.entries = {{.key = 1, .low = 10, .high = 90, .curve = {{20, 5}, {80, 12}}}};
  processor.selected = 0;
  const auto sheet = processor.sheet();
  const GraphProperty& chart = sheet->powerTemperatureChart.getGraphProperty();
  EXPECT_EQ(chart.getTitle(), "1GHz");
  EXPECT_EQ(chart.getKeyedProperties().at(1).size(), 1u);
  EXPECT_EQ(textOf(*chart.getKeyedProperties().at(0)[0]), "90");
  // An owner that supplies nothing must not cost the chart its points when it updates.
  sheet->powerTemperatureChart.setOwner([](CurveDataSet&) {});  // the control is gone
  sheet->powerTemperatureChart.update();
  EXPECT_THAT(pointsOf(*chart.getSelectedCurve()), ElementsAre(Pair(20, 5), Pair(80, 12)));

  ControlCurvesDataSet& summary = sheet->controlSummary;
  // The second round shows that clearing also restarts the kinds given to the curves: they come
  // out the same as before.
  for (int round = 0; round < 2; ++round) {
    summary.clearCurves();
    for (int i = 0; i < 14; ++i) summary.setCurve(std::to_string(i), processor.entries[0].curve);
    // A name already in use replaces that curve, here with an empty one, so the count stays at 14
    // and the curve keeps its place.
    summary.setCurve("2", {});
    const auto& curves = summary.getGraphProperty().getCurves();
    ASSERT_EQ(curves.size(), 14u);
    EXPECT_EQ(curves[2]->getKind(), 3u);
    EXPECT_EQ(curves[2]->getPointCount(), 0u);
    EXPECT_EQ(curves[13]->getKind(), 0u);
  }
  summary.addLowLimitPoint(30, 6);
  EXPECT_EQ(summary.getGraphProperty().getKeyedPoints().at(1)[0]->getY(), 6);
  EXPECT_EQ(layoutOf(*sheet)[0],
            "attributeData_Control: name frequencyUnit controlSummary controlFrequencyTable powerTemperatureChart");

  sheet->markAllModified();
  EXPECT_TRUE(sheet->allEntriesModified);
  EXPECT_TRUE(chart.isModified());
  // The summary is for display, so marking the whole sheet as modified leaves its graph out.
  EXPECT_FALSE(summary.getGraphProperty().isModified());
}
