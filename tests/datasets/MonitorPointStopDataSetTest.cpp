/*
 * Tests the table of temperatures at which monitor points stop a transient solution. The fixture
 * holds the model's list in stops and the points themselves in the resolver; filledPage() turns
 * the list into table rows, and apply() writes an edited page back and answers a page that undoes
 * it. rows() reads the model through a new page each time, so a check covers the way in and the
 * way out.
 */
#include <gtest/gtest.h>

#include "data/TypeCode.h"
#include "datasets/MonitorPointStopDataSet.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

using Rows = std::vector<std::pair<std::string, double>>;

struct MonitorPointStops : testing::Test {
  FakeResolver resolver;
  LogicalGroup group{"solver"};

  // As the model keeps them.
  std::vector<MonitorPointStop> stops;
  // Makes the point known to the resolver without giving it a stop; the answered serial is what a
  // stop refers to.
  ZYNSerial addPoint(const char* name) { return resolver.addObject(TypeCode::monitorPoint, name); }

  std::unique_ptr<MonitorPointStopDataSet> page() {
    return std::make_unique<MonitorPointStopDataSet>(MonitorPointStopDataSet::Host{group, nullptr, &resolver});
  }
  std::unique_ptr<MonitorPointStopDataSet> filledPage() {
    auto filled = page();
    filled->monitorPointTable.fill(stops);
    return filled;
  }
  std::unique_ptr<MonitorPointStopDataSet> apply(MonitorPointStopDataSet& now) {
    auto old = page();
    // The copy has to be made before take() changes stops, because keep() works out the undo rows
    // from the list before and the list after.
    const std::vector<MonitorPointStop> before = stops;
    take(now.monitorPointTable, stops);
    keep(old->monitorPointTable, before, stops);
    return old;
  }
  Rows rows() {
    const auto filled = filledPage();
    Rows rows;
    // getRow answers null past the last row, which ends the loop. An empty entry is added first so
    // that both cells can write straight into it: cell 0 the name, cell 1 the temperature.
    for (std::size_t i = 0; const TableRow* const row = filled->monitorPointTable.getRow(i); ++i) {
      rows.emplace_back("", 0);
      (*row)[0]->getValueString(rows.back().first);
      dynamic_cast<Number&>(*(*row)[1]).getValue(rows.back().second);
    }
    return rows;
  }
};

}  // namespace

TEST_F(MonitorPointStops, ComeBackAfterAnAddedAChangedAndADeletedRow) {
  stops = {{addPoint("Inlet"), 40}, {addPoint("Chip"), 85}};
  // Known by name but without a stop yet, so that the appended row can choose it.
  addPoint("Outlet");
  const Rows first = rows();
  ASSERT_EQ(first, (Rows{{"Inlet", 40}, {"Chip", 85}}));

  std::vector<std::unique_ptr<MonitorPointStopDataSet>> undo;
  auto now = filledPage();
  TableRow& added = now->monitorPointTable.appendRow();
  ASSERT_TRUE(added[0]->setValueFromString("Outlet"));
  ASSERT_TRUE(added[1]->setValueFromString("60"));
  undo.push_back(apply(*now));
  EXPECT_EQ(rows().back(), (std::pair<std::string, double>{"Outlet", 60}));

  now = filledPage();
  ASSERT_TRUE((*now->monitorPointTable.getRow(2))[1]->setValueFromString("65"));
  // The cell was changed directly; modifyRow then tells the table that row 2, the Outlet, is to be
  // written back.
  now->monitorPointTable.modifyRow(2);
  undo.push_back(apply(*now));
  now = filledPage();
  now->monitorPointTable.deleteRow(0);
  undo.push_back(apply(*now));
  EXPECT_EQ(rows(), (Rows{{"Chip", 85}, {"Outlet", 65}}));

  // Runs from the newest step to the oldest, since each undo page fits the list as its own step
  // left it: the Inlet returns, 65 becomes 60, then the Outlet's row goes.
  for (; !undo.empty(); undo.pop_back()) apply(*undo.back());
  EXPECT_EQ(rows(), first);
}

TEST_F(MonitorPointStops, KeepTheTemperatureOfAPointThatIsGone) {
  const ZYNSerial gone = addPoint("Chip"), there = addPoint("Inlet");
  // The Chip leaves the resolver while its serial stays in use in row 0.
  resolver.objects.erase(resolver.objects.begin());
  const auto set = page();
  set->monitorPointTable.fill({{gone, 85}, {there, 40}, {{}, 30}});
  const MonitorPointTable& table = set->monitorPointTable;
  ASSERT_EQ(table.getNumberOfRows(), 3u);
  // The selected row is the one without any point, not row 0, whose point has gone. Row 0 keeps
  // its 85 and is not forced to count as changed.
  EXPECT_EQ(table.getFirstSelectedRow(), 2);
  EXPECT_EQ(table.getMonitorPointOf(0), nullptr);
  EXPECT_FALSE((*table.getRow(0))[0]->forceChanged);
  const auto temperatureIn = [&](std::size_t row) { return cellOf<Number>(*table.getRow(row), 1).value; };
  EXPECT_EQ(temperatureIn(0), 85);
  EXPECT_EQ(table.getMonitorPointOf(1), resolver.getObject(there));
  EXPECT_EQ(temperatureIn(2), 30);
  // Index 3 is one past the last row and gives null as well.
  EXPECT_EQ(table.getMonitorPointOf(3), nullptr);
}

TEST_F(MonitorPointStops, AreShownForATransientSolutionOfTemperature) {
  const struct {
    bool temperatureSolved, transient, on;
    // The switch depends on the temperature being solved and on a transient solution, regardless
    // of its own value; when steady it can still be read. The table and its unit need all three
    // conditions.
    Visibility ofSwitch, ofTable;
  } cases[] = {{false, true, true, Visibility::hidden, Visibility::hidden},
               {true, false, true, Visibility::readOnly, Visibility::hidden},
               {true, true, false, Visibility::shown, Visibility::hidden},
               {true, true, true, Visibility::shown, Visibility::shown}};
  for (const auto& expected : cases) {
    const auto set = page();
    set->transient = expected.transient;
    set->transientMonitorPointStop.initValue(expected.on);
    set->updateVisibility(expected.temperatureSolved);
    EXPECT_EQ(set->transientMonitorPointStop.visibility, expected.ofSwitch);
    EXPECT_EQ(set->monitorPointTable.visibility, expected.ofTable);
    EXPECT_EQ(set->temperatureUnit.visibility, expected.ofTable);
  }
}
