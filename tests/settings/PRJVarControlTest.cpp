/*
 * Tests the solver control of a variable, above all the stops that end a run by the value at a
 * monitor point. Edits go through pages: a page is filled from the control, its table is changed,
 * and applying it yields another page that undoes the change. After each step the tests compare
 * the visible rows, the use counts of the points and the messages to the listener. The remaining
 * tests cover direct calls without a page, deleted points, the dump and the default iterations.
 */
#include <gtest/gtest.h>

#include <functional>
#include <sstream>

#include "data/TypeCode.h"
#include "datasets/MonitorPointStopDataSet.h"
#include "settings/PRJVarControl.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingSolverListener.h"
#include "support/RecordingVisitor.h"
#include "support/SettingText.h"

using zyndata::MonitorPointStopDataSet;
using zyndata::MonitorPointTable;

namespace {

constexpr uint32_t temperature = 7;

using Names = std::vector<std::string>;

struct MonitorStops : testing::Test {
  FakeResolver resolver;
  RecordingSolverListener listener;
  zyndata::LogicalGroup group{"solver"};
  TestBlock inlet{"Inlet"}, chip{"Chip"}, outlet{"Outlet"};
  VarControlRecord record;
  // Members are built in the order of declaration, so the record and the resolver have to stand
  // above the control. It is also destroyed first, while the points that it uses still exist.
  PRJVarControl control{makeDefaultVarControlRecord(record, temperature), &resolver};

  using Page = std::unique_ptr<MonitorPointStopDataSet>;

  MonitorStops() {
    for (TestBlock* const point : {&inlet, &chip, &outlet}) {
      // A stop refers to its point by serial, so each point gets the number under which the
      // resolver knows it.
      point->setSerial(resolver.addObject(TypeCode::monitorPoint, point->getName(), point));
    }
  }
  Page page() {
    // The resolver's entries hold copies of the use counts. They are refreshed before a page is
    // built, because the page offers only points that are not in use yet.
    for (auto& entry : resolver.objects) entry.named.useCount = entry.object->getUseCount();
    return std::make_unique<MonitorPointStopDataSet>(MonitorPointStopDataSet::Host{group, &listener, &resolver});
  }
  Page filledPage() {
    auto set = page();
    control.fillMonitorPointStops(*set);
    return set;
  }
  // The page returned holds what was replaced; applying it undoes this change and returns the
  // redo.
  Page apply(MonitorPointStopDataSet& next) {
    auto previous = page();
    control.applyMonitorPointStops(next, *previous);
    return previous;
  }
  // The rows as the user sees them, with the uses of their points.
  Names rows() {
    const auto set = filledPage();
    Names rows;
    // A null row marks the end of the table.
    for (std::size_t i = 0; const zyndata::TableRow* const row = set->monitorPointTable.getRow(i); ++i) {
      const PRJTransfObj* const point = set->monitorPointTable.getMonitorPointOf(i);
      rows.push_back(textOf(*(*row)[0]) + ' ' + textOf(*(*row)[1]));
      // The row on offer has no point and so shows no count.
      if (point) rows.back() += " used " + std::to_string(point->getUseCount());
    }
    return rows;
  }
  // A null pointer leaves that cell as it is; otherwise the cell has to accept the text.
  static void setCells(zyndata::TableRow& row, const char* point, const char* value) {
    EXPECT_TRUE(!point || row[0]->setValueFromString(point));
    EXPECT_TRUE(!value || row[1]->setValueFromString(value));
  }
};

}  // namespace

TEST_F(MonitorStops, AreEditedInTheSheetWithUndoAndRedo) {
  using Edit = std::function<void(MonitorPointTable&)>;
  const auto change = [](std::size_t index, const char* point, const char* value) {
    return [=](MonitorPointTable& table) {
      setCells(*table.getRow(index), point, value);
      // Cells that are set in an existing row count as an edit only once the row is marked as
      // modified.
      table.modifyRow(index);
    };
  };
  // The edits build on one another, so their order matters: each expects the rows that the one
  // before left behind. The 7 in "stop removed 7" is the code of the variable.
  const struct {
    const char* what;
    Edit edit;
    Names rows, heard;
  } edits[] = {{"the row on offer gets its point", change(0, "Inlet", "60"), {"Inlet 60 used 1"}, {"stop Inlet"}},
               {"a row is opened", [](MonitorPointTable& table) { table.appendRow(); }, {"Inlet 60 used 1", " 60"}, {}},
               {"a row is added behind the open one, without a temperature",
                [](MonitorPointTable& table) { setCells(table.appendRow(), "Chip", nullptr); },
                {"Inlet 60 used 1", "Chip 60 used 1"},
                {"stop Chip"}},
               {"two rows get the same point",
                [](MonitorPointTable& table) {
                  setCells(table.appendRow(), "Outlet", "70");
                  // Both rows name the same point; the later one wins, and one stop with 75 is
                  // left.
                  setCells(table.appendRow(), "Outlet", "75");
                },
                {"Inlet 60 used 1", "Chip 60 used 1", "Outlet 75 used 1"},
                {"stop Outlet"}},
               {"a temperature is changed",
                change(1, nullptr, "85"),
                {"Inlet 60 used 1", "Chip 85 used 1", "Outlet 75 used 1"},
                {"stop Chip"}},
               {"a row in the middle goes",
                [](MonitorPointTable& table) { table.deleteRow(1); },
                {"Inlet 60 used 1", "Outlet 75 used 1"},
                {"stop removed 7"}},
               {"the others go, too",
                [](MonitorPointTable& table) { table.deleteRow(1), table.deleteRow(0); },
                {" 25"},
                {"stop removed 7", "stop removed 7"}},
               {"the row on offer cannot go", [](MonitorPointTable& table) { table.deleteRow(0); }, {" 25"}, {}},
               {"and gets its point again", change(0, "Chip", "50"), {"Chip 50 used 1"}, {"stop Chip"}}};

  // states[0] is the start and states[i + 1] follows edit i, so undoing edit i has to lead back to
  // states[i].
  std::vector<Names> states = {rows()};
  EXPECT_EQ(states[0], Names{" 25"});
  std::vector<Page> undo;
  for (const auto& [what, edit, expected, heard] : edits) {
    const auto set = filledPage();
    edit(set->monitorPointTable);
    undo.push_back(apply(*set));
    states.push_back(rows());
    EXPECT_EQ(states.back(), expected) << what;
    EXPECT_EQ(listener.take(), heard) << what;
  }
  // The second round undoes with the pages that the redo of the first produced, so those have to
  // be as complete as the original ones.
  for (int round = 0; round < 2; ++round) {
    std::vector<Page> redo;
    for (std::size_t i = undo.size(); i-- > 0;) {
      redo.push_back(apply(*undo[i]));
      EXPECT_EQ(rows(), states[i]) << "before: " << edits[i].what;
    }
    undo.clear();
    for (std::size_t i = 0; i < redo.size(); ++i) {
      // The redo pages were collected from the last edit to the first, so they are read from the
      // back: with 3 edits, edit 0 is redo[2].
      undo.push_back(apply(*redo[redo.size() - 1 - i]));
      EXPECT_EQ(rows(), states[i + 1]) << "again: " << edits[i].what;
    }
  }
}

TEST_F(MonitorStops, LeaveTheirPointToNoOther) {
  // Returns the names of the points that a new row accepts, run together without a space.
  const auto offered = [this] {
    const auto set = page();
    const zyndata::TableRow& row = set->monitorPointTable.appendRow();
    std::string names;
    for (const char* const name : {"Inlet", "Chip"}) {
      if (row[0]->setValueFromString(name)) names += name;
      // Empties the cell again, so that the next name is not judged with the first point still
      // chosen.
      dynamic_cast<zyndata::NodeNameProperty&>(*row[0]).setNodeReference({}, &resolver);
    }
    return names;
  };
  EXPECT_TRUE(control.setTerminatorFor(inlet, 40, &listener));
  // A point can have one stop per control, so the second is refused and the 40 stays.
  EXPECT_FALSE(control.setTerminatorFor(inlet, 45));
  EXPECT_EQ(offered(), "Chip");
  EXPECT_TRUE(entityRefersTo(control, inlet));

  TerminatorRecord record;
  // The stop to remove is found by the serial of its point; no other field is set here.
  record.monitoredSerial = inlet.getSerial();
  EXPECT_TRUE(control.removeTerminator(record, &listener));
  EXPECT_FALSE(control.removeTerminator(record, &listener));
  EXPECT_EQ(offered(), "InletChip");
  EXPECT_FALSE(entityRefersTo(control, inlet));
  EXPECT_EQ(listener.take(), (Names{"stop Inlet", "stop removed 7"}));

  record.stopValue = 50;
  EXPECT_TRUE(control.setTerminator(record));
  double value = 0;
  // When nothing is removed, the value passed in stays untouched. Otherwise it receives the stop
  // value, 50 below.
  EXPECT_FALSE(control.removeTerminatorsOf(chip, value));
  EXPECT_EQ(value, 0);
  EXPECT_TRUE(control.removeTerminatorsOf(inlet, value));
  EXPECT_EQ(value, 50);
  EXPECT_EQ(inlet.getUseCount(), 0u);
}

TEST_F(MonitorStops, SurviveTheirPointAndItsReturn) {
  control.setTerminatorFor(inlet, 40);
  control.setTerminatorFor(chip, 85);
  const auto points = resolver.objects;
  // The inlet was registered first, so it is the first entry. The control keeps its stop although
  // the resolver no longer finds the point.
  resolver.objects.erase(resolver.objects.begin());  // a user deletes the inlet
  const auto set = filledPage();
  set->monitorPointTable.deleteRow(0);
  const auto undo = apply(*set);
  EXPECT_EQ(rows(), Names{"Chip 85 used 1"});
  // Undo restores the stop while its point is still missing; the row is complete again once the
  // resolver knows the inlet.
  apply(*undo);
  resolver.objects = points;
  EXPECT_EQ(rows(), (Names{"Inlet 40 used 1", "Chip 85 used 1"}));
}

TEST_F(MonitorStops, AreSwitchedOnWithoutBeingTouched) {
  control.setTerminatorFor(inlet, 40);
  const auto set = filledPage();
  set->transientMonitorPointStop.setValue(true);
  const auto undo = apply(*set);
  EXPECT_EQ(control.isTransientMonitoring(), 1u);
  // Only the control reports a change, not the stop, which was filled into the page but not
  // edited.
  EXPECT_EQ(listener.take(), Names{"control 7"});
  apply(*undo);
  EXPECT_EQ(control.isTransientMonitoring(), 0u);
  EXPECT_EQ(rows(), Names{"Inlet 40 used 1"});
}

TEST(PRJVarControl, KeepsItsRecordAndIsDumped) {
  VarControlRecord record;
  makeDefaultVarControlRecord(record, 104);
  record.identity.setName("Potential control");
  record.hostWords = {1, 2, 3};
  PRJVarControl control(record);
  VarControlRecord read;
  // These differ from the words in the control's record, which shows that reading leaves the
  // caller's host words alone.
  read.hostWords = {4, 5, 6};
  control.getRecord(read);
  EXPECT_EQ(read.innerIterations, 1000u);
  EXPECT_EQ(read.hostWords, (std::array<uint32_t, 3>{4, 5, 6}));
  EXPECT_EQ(read.identity.getName(), "Potential control");

  std::ostringstream dump;
  control.print(dump);
  EXPECT_EQ(dump.str(),
            "Variable: 104\nFTSType : 0\nFTSValue: 1e+14\nTermR   : 0\nTRuserVal:1e-10\nTermPrecision: 0\n"
            "FalseDTPrecision: 0\nTransient Monitoring0\n");

  TestBlock point;
  control.setTerminatorFor(point, 30);
  RecordingVisitor visitor;
  control.accept(visitor);
  // Accepting a visitor visits the control alone; its stops need this separate call.
  control.acceptTerminators(visitor);
  EXPECT_EQ(visitor.calls, (std::vector<std::string>{"visitPRJVarControl", "visitPRJVarTerminator"}));
}

TEST(PRJVarControl, StartsWithTheIterationsOfItsVariable) {
  // The neighbours 12 and 13, 83 and 84, and 93 and 94 mark where the number changes. Only the
  // first pair names its type, and the braces after it follow.
  for (const auto& [code, iterations] : {std::pair(1u, 50u),
                                         {2, 1},
                                         {7, 100},
                                         {12, 100},
                                         {13, 1},
                                         {83, 1},
                                         {84, 100},
                                         {93, 100},
                                         {94, 1},
                                         {104, 1000}}) {
    VarControlRecord record;
    EXPECT_EQ(makeDefaultVarControlRecord(record, code).innerIterations, iterations) << code;
  }
}
