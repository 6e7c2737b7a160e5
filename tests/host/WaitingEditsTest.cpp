// While a command takes its time, the user goes on editing pages that still show the project as it was, and a script
// may come between. Each edit reaches what the user has seen, or is refused by name.
#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <numeric>
#include <sstream>

#include "EveryNode.h"
#include "ProjectWithTables.h"
#include "TimePatch.h"
#include "commands/AttributePropertyCommands.h"
#include "commands/CurveModifyCommand.h"
#include "commands/DeleteGeometryCommands.h"
#include "commands/DieSourceCommands.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/ModifySettingCommand.h"
#include "commands/ModifyTransientSolutionCommand.h"
#include "commands/SolverControlTableCommands.h"
#include "commands/TableGeometryCommands.h"
#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"
#include "project/AttributeRules.h"
#include "support/LongCommand.h"
#include "support/SettingsEdits.h"
#include "support/TemporaryDirectory.h"

namespace {

using zyndata::TableProperty;
using zynscript::XMLNode;
using Command = std::unique_ptr<zynscript::Command>;

// Of a window. Without a row it adds one, without a column it deletes the row.
template <class Create, class Delete, class Modify>
Command makeCommand(const TableProperty& table, std::optional<int> row, std::optional<int> column) {
  // The row is looked at first: without one, the column does not matter.
  if (!row) return std::make_unique<Create>(table);
  if (!column) return std::make_unique<Delete>(table, *row);
  return std::make_unique<Modify>(table, *row, *column);
}

// One table and the way to it. The kind ends the names of the script elements and, with the owner,
// decides which window shows the table. An empty owner means the solver page, which needs no
// selection. The name is the key among the settings there.
struct ShownTable {
  const char *kind, *owner, *name;
  Command (*makeCommand)(const TableProperty&, std::optional<int>, std::optional<int>);
};
using namespace zyncmd;
constexpr auto ofGeometry =
    makeCommand<TableCreateRowGeometryCommand, TableDeleteRowGeometryCommand, TableModifyRowGeometryCommand>;
constexpr auto ofAttribute =
    makeCommand<TableCreateRowAttributeCommand, TableDeleteRowAttributeCommand, TableModifyRowAttributeCommand>;
// The monitor points have to stay last, since the test of the three stops takes the last entry.
constexpr ShownTable tables[] = {{"geometry", "Network", "resistanceTable", ofGeometry},
                                 {"geometry", "Network", "capacitanceTable", ofGeometry},
                                 {"geometry", "Package", "generalResistanceTable", ofGeometry},
                                 {"geometry", "Package", "junctionPowerTable", ofGeometry},
                                 {"attribute", "Control", "controlFrequencyTable", ofAttribute},
                                 {"attribute", "Transient", "subFunctionTable", ofAttribute},
                                 {"solver_control", "", "monitorPointTable",
                                  makeCommand<TableCreateRowSolverControlCommand, TableDeleteRowSolverControlCommand,
                                              TableModifyRowSolverControlCommand>}};

// Remembers how the latest command ended and why. Before a command has ended it says done with an
// empty reason, and a second command overwrites what the first one left.
struct Answer final : zynscript::CommandObserver {
  void commandEnded(const XMLNode*, zynscript::Outcome outcome, const std::vector<std::string>& notes) override {
    last = outcome, reason = listNames(notes, 1000);
  }
  zynscript::Outcome last = zynscript::Outcome::done;
  std::string reason;
};

struct WaitingEdits : ProjectWithTables {
  // One change in two forms: the command that the window gives, and the script element. Row and
  // column follow makeCommand(): no row for a new one, no column for a deletion.
  struct Edit {
    Command command;
    XMLNode element{""};  // that does the same
    std::optional<int> row, column;
  };

  // As a window shows it.
  TableProperty& show(const ShownTable& of) {
    const auto dataSetOf = [&](auto& manager) {
      manager.select(manager.findByName(of.owner));
      return manager.getSelectionDependantStatePtr()->getDataSet();
    };
    zyndata::DataSet* const page =
        std::string_view(of.owner).empty()        ? host.getGuiSolutionControlInterfaceManager().getDataSet()
        : std::string_view(of.kind) == "geometry" ? dataSetOf(host.getGuiGeometryNodeInterfaceManager())
                                                  : dataSetOf(host.getGuiAttributeInterfaceManager());
    // Found by its key. The result is not checked against the end, so each entry of the list above
    // must name a setting that its page really has.
    const auto settings = zynscript::settingsOf(*page);
    return dynamic_cast<TableProperty&>(
        **std::ranges::find(settings, of.name, [](auto* one) { return one->key.name; }));
  }
  // What was entered there and not confirmed. The sheets of nodes are filled anew when they are shown.
  void forgetEntries() { host.getGuiSolutionControlInterfaceManager().getDataSet()->resetValidStates(); }
  // A table without content still shows one blank row. That one counts as none.
  static std::size_t countRows(const TableProperty& table) { return table.isBlank(0) ? 0 : table.getNumberOfRows(); }

  // Changes what the window shows. Nothing: that is not possible there.
  std::optional<Edit> editAnything(const ShownTable& of) {
    // Does what the window does, in its order: first the page changes, then a command is made from
    // the page. Rows are numbered as the page showed them before the change.
    TableProperty& table = show(of);
    Edit edit;
    // Changes or deletes an existing row unless 0 is drawn, and otherwise appends one. Deletions
    // are the rarer of the two, so that the tables do not run empty.
    if (table.getRow(0) && below(5) > 0) {
      edit.row = static_cast<int>(below(table.getNumberOfRows()));
      const auto row = static_cast<std::size_t>(*edit.row);
      if (below(4) > 0) {
        edit.column = static_cast<int>(below(table.getRow(row)->size()));
        zyndata::Property& cell = *(*table.getRow(row))[static_cast<std::size_t>(*edit.column)];
        // A text that the cell refuses ends the attempt without a command.
        if (!cell.setValueFromString(textFor(cell))) return {};
        table.modifyRow(row);
      } else {
        table.deleteRow(row);
      }
    } else if (table.canAppendRow()) {
      table.appendRow();
    } else {
      return {};
    }
    // After a deletion the page no longer has the row, so the number passed here is the place it
    // had.
    edit.command = of.makeCommand(table, edit.row, edit.column);
    edit.element = XMLNode((edit.column ? "table_modify_row_"
                            : edit.row  ? "table_delete_row_"
                                        : "table_create_row_") +
                           std::string(of.kind));
    if (edit.column) {
      // A new value writes its own element, which spares this test from knowing how each kind of
      // cell is put into a script. The other two need only the table and the row.
      zynscript::NewTableValueCommandArgument value(table, *edit.row, *edit.column);
      value.setSingleXMLNodeMode();
      value.provideXMLForLog(edit.element);
    } else {
      edit.element.addAttribute("property_name", std::string(of.name));
      if (edit.row) edit.element.addAttribute("row", *edit.row);
    }
    const std::string owner = of.owner;
    if (!owner.empty()) edit.element.addChild(XMLNode(std::string(of.kind) + "_name")).addAttribute("name", owner);
    return edit;
  }
  // Writes the element, with another row number if one is given. That is needed where rows have
  // moved since the window was read. An element without a row attribute stays as it is.
  static std::string textOf(const XMLNode& element, std::optional<std::size_t> row = {}) {
    XMLNode moved(element.getName());
    for (const auto& [name, text, isPath] : element.getAttributes()) {
      moved.addAttribute(name, name == "row" && row ? std::to_string(*row) : text);
    }
    for (const XMLNode& child : element.getChildren()) moved.addChild(child);
    return zynscript::writeXML(moved);
  }
  // With a number in place of each serial: what is made once more has another one.
  static std::string state(HeadlessHost& of) {
    // Splitting at the quotes isolates each attribute value. The first serial met becomes 0, the
    // next new one 1, and one that comes again keeps its number, so references still count in the
    // comparison. A quote is added after the last part too, which is the same for all texts
    // compared.
    std::istringstream all(ProjectWithTables::state(of));
    std::map<std::string, std::size_t> serials;
    std::string text;
    for (std::string part; std::getline(all, part, '"'); text += '"') {
      const bool isSerial = part.size() == ZYNSerial::textLength && !ZYNSerial(part).isInvalid();
      text += isSerial ? std::to_string(serials.try_emplace(part, serials.size()).first->second) : part;
    }
    return text;
  }
  std::string state() { return state(host); }
  // Goes back until the project looks as before, which may take no step at all. The limit of nine
  // keeps a state that never comes back from undoing the whole preparation. A failure ends this
  // method only, not the test.
  void undoTo(const std::string& before) {
    for (int steps = 0; state() != before; ++steps) {
      ASSERT_LT(steps, 9);
      ASSERT_TRUE(commands.undo());
    }
  }
};

TEST_F(WaitingEdits, ReachTheRowsThatTheWindowHasShown) {
  std::string log;
  // Set before prepare(), so that the log contains the preparation and can be run from nothing at
  // the end.
  commands.setLog([&](const XMLNode& element) { log += zynscript::writeXML(element); });
  prepare();
  int taken = 0, refused = 0;
  for (int round = 0; round < 700; ++round) {
    const ShownTable& of = oneOf(tables);
    const std::string before = state();
    // Maps places in the project to rows of the window: the entry at place i is the row that the
    // window shows for it. A blank table has one entry as well, since its blank row can be filled.
    std::vector<int> rows(std::max(countRows(show(of)), std::size_t{1}));  // those that the window shows
    std::iota(rows.begin(), rows.end(), 0);
    const bool wasBlank = show(of).isBlank(0);

    LongCommand::begin(commands);
    std::optional<Edit> first = editAnything(of);
    if (first) commands.registerCommand(std::move(first->command));
    // Only the element of this edit is used, its command is dropped. It is made up from the page
    // that the window shows and then written as a script.
    std::optional<Edit> script = below(2) == 0 ? editAnything(of) : std::nullopt;
    forgetEntries();
    const ScriptRun between(commands, script ? textOf(script->element) : "");
    std::optional<Edit> second = editAnything(of);
    Answer answer;
    if (second) commands.registerCommand(std::move(second->command), &answer);
    LongCommand::end(commands);
    // What a script makes in place of a row that was deleted looks like it, as long as neither says what it is about.
    const bool isGone = first && second && !first->column && first->row == second->row && script;
    if (!first || !second || isGone) {
      undoTo(before);
      continue;
    }
    // The result of waiting. The round is then taken back and repeated by scripts at once, with
    // the rows counted by hand.
    const std::string now = state();
    undoTo(before);

    // Runs an element and learns from the number of rows what it did. With the rows 0, 1, 2 the
    // deletion of row 0 leaves 1, 2. A new row becomes -1, as the window has never shown it. If
    // the table was blank, the first row that is filled is the blank one and adds no entry.
    const auto follow = [&](const std::string& element, std::optional<int> row) {
      const std::size_t count = countRows(show(of));
      run(element);
      const std::size_t next = countRows(show(of));
      if (next < count && row && *row < static_cast<int>(rows.size())) rows.erase(rows.begin() + *row);
      if (next > count && !(wasBlank && count == 0)) rows.push_back(-1);
    };
    follow(textOf(first->element), first->row);
    if (script) follow(textOf(script->element), script->row);
    // Nothing has come into the blank table, or it is gone again, so the blank row of the window
    // is still the one to fill.
    if (wasBlank && countRows(show(of)) == 0) rows = {0};
    const std::string without = state();
    const std::string all = textOf(first->element) + (script ? textOf(script->element) : "") + textOf(second->element);
    // Where the row is now: if 1, 2 are left, row 2 of the window is at place 1, and the element
    // is written with row 1. If the row is gone, nothing is run, and the edit must have had no
    // effect.
    const auto place = std::ranges::find(rows, second->row.value_or(0));
    if (!second->row || place != rows.end()) {
      run(textOf(second->element, static_cast<std::size_t>(place - rows.begin())));
    }
    // Also counts an edit that rightly did nothing because its row had been deleted.
    if (now == state()) {
      ++taken;
    } else {
      ++refused;
      // An edit may be refused although it was possible, but then it must have changed nothing,
      // and the user must be told which table it was.
      EXPECT_EQ(difference(without, now), "") << all << answer.reason;
      EXPECT_THAT(answer.reason, testing::HasSubstr(of.name)) << all;
    }
  }
  // Refusing everything would satisfy the checks in the loop. This demands more than twenty
  // agreeing rounds for each one refused.
  EXPECT_GT(taken, 20 * refused) << refused;
  HeadlessHost again;
  CommandManager replay(again);
  // Rounds are not taken back at the end, so the tables keep changing, and the log of all of them
  // has to lead a fresh program to the same project.
  const ScriptRun run(replay, log);
  EXPECT_EQ(run.last, zynscript::Outcome::done) << run.reason;
  EXPECT_EQ(difference(state(), state(again)), "");
}

// Of three stops the user deletes the first, and then the second, which the window still shows there.
TEST_F(WaitingEdits, DeleteTheRowThatTheUserSees) {
  prepare();
  const ShownTable& stops = std::end(tables)[-1];
  // Enters one cell as the window does. A failed assertion leaves just this function.
  const auto enter = [&](std::size_t row, std::size_t column, const std::string& text) {
    TableProperty& table = show(stops);
    ASSERT_TRUE((*table.getRow(row))[column]->setValueFromString(text));
    table.modifyRow(row);
    commands.registerCommand(stops.makeCommand(table, static_cast<int>(row), static_cast<int>(column)));
  };
  // Reads until there is no further row, and writes each as point and temperature, such as "P3
  // 33".
  const auto pointsOf = [&] {
    std::vector<std::string> texts;
    const TableProperty& table = show(stops);
    for (std::size_t i = 0; const zyndata::TableRow* const row = table.getRow(i); ++i) {
      std::string point, temperature;
      (*row)[0]->getValueString(point), (*row)[1]->getValueString(temperature);
      texts.push_back(point + ' ' + temperature);
    }
    return texts;
  };
  LongCommand::begin(commands);  // the only row is blank, and is filled cell by cell
  enter(0, 0, "P3");
  enter(0, 1, "30");
  enter(0, 1, "33");
  LongCommand::end(commands);
  EXPECT_THAT(pointsOf(), testing::ElementsAre("P3 33"));
  // Makes P2 with 20 in row 1 and P1 with 10 in row 2, below P3 with 33.
  for (std::size_t row = 1; row < 3; ++row) {
    run("<table_create_row_solver_control property_name='monitorPointTable'/>");
    enter(row, 0, "P" + std::to_string(3 - row));
    enter(row, 1, std::to_string(30 - 10 * row));
  }
  LongCommand::begin(commands);
  // The numbers are those of the window. After the first deletion P2 is in row 0 and P1 in row 1,
  // so a command that used its number 1 as it is would delete P1.
  for (const int row : {0, 1}) {
    TableProperty& table = show(stops);
    table.deleteRow(static_cast<std::size_t>(row));
    commands.registerCommand(stops.makeCommand(table, row, std::nullopt));
  }
  // Row 2 is P1 in the window, but by the time of this command it is the only row left. The new
  // temperature has to find it there.
  enter(2, 1, "11");
  LongCommand::end(commands);
  EXPECT_THAT(pointsOf(), testing::ElementsAre("P1 11"));
}

// The windows of geometry and of attributes, and what they give for a chart and for a single value.
struct GeometryWindow {
  using Curves = CurveModifyGeometryCommand;
  using Value = ModifyGeometryPropertyCommand;
  static auto& managerOf(HeadlessHost& host) { return host.getGuiGeometryNodeInterfaceManager(); }
};
struct AttributeWindow {
  using Curves = CurveModifyAttributeCommand;
  using Value = ModifyAttributePropertyCommand;
  static auto& managerOf(HeadlessHost& host) { return host.getGuiAttributeInterfaceManager(); }
};

struct WaitingContents : ProjectWithTables {
  // A setting that is replaced as a whole: a chart that has a curve selected, or the source of a
  // die. Two edits of such a setting cannot be merged.
  static bool isContent(const zyndata::Property& setting) {
    const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(&setting);
    return (chart && chart->getSelectedCurve()) || dynamic_cast<const zyndata::DieSourceProperty*>(&setting);
  }
  // Null: the window cannot change it so.
  template <class Window>
  Command edit(zyncoreinterface::GuiInterface& node, std::size_t place, int way) {
    auto& manager = Window::managerOf(host);
    manager.select({&node});
    const auto settings = zynscript::settingsOf(*manager.getSelectionDependantStatePtr()->getDataSet());
    if (place >= settings.size() || !settings[place]->valid) return nullptr;
    zyndata::Property& setting = *settings[place];
    if (auto* const chart = dynamic_cast<zyndata::GraphProperty*>(&setting)) {
      if (!chart->getSelectedCurve()) return nullptr;
      chart->getSelectedCurve()->clearPoints();
      // Way 0 gives the points 10/8, 20/7 and 30/6, way 1 gives 10/7, 20/6 and 30/5.
      for (int x = 1; x < 4; ++x) chart->getSelectedCurve()->createPoint().set(10 * x, 9 - x - way);
      return std::make_unique<typename Window::Curves>(*chart);
    }
    if (auto* const entry = dynamic_cast<zyndata::DieSourceProperty*>(&setting)) {
      // Either a list of sources or a grid of powers. What is not the first is taken to be the
      // second. Both use commands for geometry, whichever window was passed.
      auto* const sources = dynamic_cast<zyndata::DieDiscreteSourceProperty*>(&entry->getTableProperty());
      auto* const grid = dynamic_cast<zyndata::DieTotalCoverageSourceProperty*>(&entry->getTableProperty());
      if (sources) {
        sources->setSources({{.xEnd = 0.001, .yEnd = 0.001, .power = way + 1.0, .name = "S"}});
        return std::make_unique<DieDiscreteSourceModifyGeometryCommand>(*entry);
      }
      grid->setPowerValues({way + 1.0, 2}, 2, 1);
      grid->getNumberInX().setValue(2);
      return std::make_unique<DieTotalCoverageModifyGeometryCommand>(*entry);
    }
    return changeValue(setting) ? std::make_unique<typename Window::Value>(setting) : nullptr;
  }

  // Changes each chart or the like of a node after something else on its page, and twice.
  template <class Window>
  void editEveryContent(zyncoreinterface::GuiInterface& node) {
    auto& manager = Window::managerOf(host);
    manager.select({&node});
    const auto settings = zynscript::settingsOf(*manager.getSelectionDependantStatePtr()->getDataSet());
    // Only places are kept, as each pair of edits below selects the node again.
    std::vector<std::size_t> contents;
    for (std::size_t i = 0; i < settings.size(); ++i) {
      if (settings[i]->valid && isContent(*settings[i])) contents.push_back(i);
    }
    for (const std::size_t content : contents) {
      // Nine pairs for each: the content itself twice, and eight times a setting drawn at random
      // before it, which may be one that cannot be changed.
      std::vector<std::size_t> firsts{content};
      for (int i = 0; i < 8; ++i) firsts.push_back(below(settings.size()));
      for (const std::size_t first : firsts) editBoth<Window>(node, first, content);
    }
  }
  template <class Window>
  void editBoth(zyncoreinterface::GuiInterface& node, std::size_t first, std::size_t second) {
    // Empties the list of what can be undone. Undoing until nothing is left then ends exactly at
    // the state taken next.
    commands.dropCommands();
    const std::string before = state();
    Answer answer;
    const auto undoTo = [&] {
      while (commands.undo()) {
      }
      EXPECT_EQ(difference(before, state()), "");
    };
    // Records only what is done while a command is under way. Run as a script, this log must lead
    // to the same state as the waiting commands.
    std::string log;
    commands.setLog([&log](const XMLNode& element) { log += zynscript::writeXML(element); });
    LongCommand::begin(commands);
    Command one = edit<Window>(node, first, 0), other;
    if (one) commands.registerCommand(std::move(one));
    // The second edit is made after the first was given but before it is carried out, so it starts
    // from a page without the first. Only this one reports to the answer.
    if ((other = edit<Window>(node, second, 1))) commands.registerCommand(std::move(other), &answer);
    LongCommand::end(commands);
    commands.setLog({});
    const std::string now = state();
    undoTo();
    const ScriptRun repeated(commands, log);
    EXPECT_EQ(difference(now, state()), "") << log << repeated.reason;
    undoTo();

    // The same edits once more with nothing under way, to have something to compare with.
    if (Command again = edit<Window>(node, first, 0)) commands.registerCommand(std::move(again));
    const std::string without = state();
    const std::string name = nameOf<Window>(node, second);
    // If the first edit has already changed this very content, the second was based on an outdated
    // one and must not replace it. The state then stays as the first edit left it. If the first
    // changed nothing, the second is still due.
    if (first != second || without == before) {
      if (Command again = edit<Window>(node, second, 1)) commands.registerCommand(std::move(again));
    }
    if (now == state()) {
      ++taken;
    } else {
      ++refused;
      // A refused edit leaves the project as the first one made it, and the reason names the
      // setting.
      EXPECT_EQ(difference(without, now), "") << name;
      EXPECT_THAT(answer.reason, testing::HasSubstr(name));
    }
    undoTo();
  }
  template <class Window>
  std::string nameOf(zyncoreinterface::GuiInterface& node, std::size_t place) {
    auto& manager = Window::managerOf(host);
    manager.select({&node});
    return std::string(zynscript::settingsOf(*manager.getSelectionDependantStatePtr()->getDataSet())[place]->key.name);
  }

  int taken = 0, refused = 0;
};

// A sheet for several nodes shows the chart of one.
TEST_F(WaitingContents, ReplaceThoseOfSeveralNodesWhereNoneHasChanged) {
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::Nodes fans;
  for (const char* const name : {"Inlet", "Outlet", "Spare"}) {
    create("fan", "Root Assembly", "Fan", name);
    fans.push_back(manager.findByName(name).at(0));
  }
  // Replaces the points of the chart shown for these nodes by 0/y and 1/0, so that y tells the
  // edits apart.
  const auto editChart = [&](const zyncoreinterface::Nodes& nodes, int y) {
    manager.select(nodes);
    const auto settings = zynscript::settingsOf(*manager.getSelectionDependantStatePtr()->getDataSet());
    auto& chart = dynamic_cast<zyndata::GraphProperty&>(
        **std::ranges::find(settings, "fanChart", [](auto* one) { return one->key.name; }));
    chart.getSelectedCurve()->clearPoints();
    chart.getSelectedCurve()->createPoint().set(0, y);
    chart.getSelectedCurve()->createPoint().set(1, 0);
    return std::make_unique<CurveModifyGeometryCommand>(chart);
  };
  Answer ofTwo, ofThree;
  LongCommand::begin(commands);
  // The first edit reaches two of the three fans. The second was made for all three while their
  // old charts were shown, and it is not taken, as two of those charts have changed meanwhile.
  commands.registerCommand(editChart({fans[0], fans[1]}, 5), &ofTwo);
  commands.registerCommand(editChart(fans, 6), &ofThree);
  LongCommand::end(commands);
  EXPECT_EQ(ofTwo.last, zynscript::Outcome::done);
  EXPECT_EQ(ofThree.last, zynscript::Outcome::notTaken);
  EXPECT_THAT(ofThree.reason, testing::HasSubstr("\"fanChart\" changed"));

  LongCommand::begin(commands);
  manager.select({fans[0]});
  // A fan that is gone is no changed chart, so the others get the new one. It does not matter
  // either that their charts differ by now, since none has changed after it was shown.
  commands.registerCommand(std::make_unique<DeleteGeometryCommand>());
  commands.registerCommand(editChart(fans, 7), &ofThree);
  LongCommand::end(commands);
  EXPECT_EQ(ofThree.last, zynscript::Outcome::done) << ofThree.reason;
}

TEST_F(WaitingContents, ReplaceOnlyWhatTheWindowHasShown) {
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [&](auto& node) { editEveryContent<GeometryWindow>(node); });
  auto& manager = host.getGuiAttributeInterfaceManager();
  for (const AttributeRule& rule : attributeRules) {
    if (rule.isForHost) editEveryContent<AttributeWindow>(*manager.createAttribute(rule.type, false));
  }
  // Makes sure that edits were compared at all, as both loops would also pass if no node had any
  // content.
  EXPECT_GT(taken, 100);
}

using Solution = zyndata::TransientSolutionDataSet;
using EditPage = std::function<void(Solution&)>;

// A program with a time setup and a log of its own. The log function holds a pointer to this
// object, so it must not be copied or moved.
struct TransientPage {
  HeadlessHost host;
  CommandManager commands{host};
  std::string log;

  TransientPage() {
    commands.setLog([this](const XMLNode& element) { log += zynscript::writeXML(element); });
    // Gives each case something to start from: an end time of 9, the patch "Old" and a save time
    // of 3. It is part of the log too.
    const ScriptRun prepared(commands,
                             "<modify_transient_solution><overall solution_enabled='true' total_end_time='9'/>" +
                                 timePatch("Old", 0) + "<save_time save_time_value='3'/></modify_transient_solution>");
    EXPECT_EQ(prepared.last, zynscript::Outcome::done) << prepared.reason;
  }
  // Changes the page and then gives the command, which is not told what was changed and has to
  // find that out from the page.
  void edit(const EditPage& change, Answer* answer = nullptr) {
    change(*host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet());
    commands.registerCommand(std::make_unique<ModifyTransientSolutionCommand>(), answer);
  }
  // Compares what the log would say about the whole solution, so each value written there counts.
  std::string state() {
    XMLNode solution("solution");
    TransientSolutionCommandArgument(*host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet())
        .provideXMLForLog(solution);
    return zynscript::writeXML(solution);
  }
};

// Each pair of edits is followed by a third one, which is always possible.
TEST(WaitingTransientPage, ChangesOnlyWhatTheUserHasChanged) {
  const auto addPatch = [](const char* name) {
    return [name](Solution& page) { page.getTimePatchesDataSet().createNewTimePatch(name, 2, 3); };
  };
  const auto saveAt = [](double time) {
    return [=](Solution& page) { page.getSaveTimesListProperty().addSaveTime(time); };
  };
  const auto endAt = [](double time) {  // in seconds, whatever is shown
    return [=](Solution& page) { page.getTransientOverallDataSet().totalEndTime.setStoredValue(time); };
  };
  const auto showIn = [](const char* unit) {
    return [=](Solution& page) { EXPECT_TRUE(page.getTimeUnitProperty().setValueFromString(unit)); };
  };
  // Touches a value that no other edit does, to show that a refused edit does not hold up the next
  // one.
  const EditPage last = [](Solution& page) { page.getTransientOverallDataSet().periodDuration.setStoredValue(7); };
  // Changes the unit, the end time and the patches, but not the save times: 0.05 minutes are 3
  // seconds, the time already there. That is why a save time can still be added after this script,
  // and a patch cannot.
  const std::string script = "<modify_transient_solution><overall time_unit='min' total_end_time='3'/>" +
                             timePatch("Old", 0) + timePatch("New", 1) +
                             "<save_time save_time_value='0.05'/></modify_transient_solution>";
  // Two edits, a script between them, and what the second is told if it is refused. Single values
  // are never refused, and the later one wins: 30 and then 40 gives 40. A list is replaced as a
  // whole, so it is refused if it has changed since it was shown.
  const struct {
    EditPage first, second;
    std::string between{}, refusal{};
  } cases[] = {{addPatch("A"), endAt(30)},
               {addPatch("A"), saveAt(4)},
               {endAt(30), endAt(40)},
               {showIn("min"), endAt(30)},
               {endAt(30), showIn("min")},
               {showIn("min"), addPatch("A")},
               {showIn("min"), showIn("hr")},
               {addPatch("A"), addPatch("B"), "", "the list of time patches changed"},
               {saveAt(4), saveAt(5), "", "the list of save times changed"},
               {saveAt(4), endAt(30), script},
               {endAt(30), addPatch("A"), script, "the list of time patches changed"},
               {endAt(30), saveAt(4), script}};
  for (const auto& [first, second, between, refusal] : cases) {
    TransientPage quick, slow;
    SCOPED_TRACE(std::to_string(&first - &cases[0].first) + refusal);
    quick.edit(first);
    EXPECT_EQ(ScriptRun(quick.commands, between).last, zynscript::Outcome::done);
    // What should be refused is left out here, so the slow page has to look as if it had never
    // been asked for.
    if (refusal.empty()) quick.edit(second);
    quick.edit(last);

    Answer answer;
    LongCommand::begin(slow.commands);
    slow.edit(first);
    const ScriptRun run(slow.commands, between);
    slow.edit(second, &answer);
    slow.edit(last);
    LongCommand::end(slow.commands);
    EXPECT_EQ(slow.state(), quick.state());
    EXPECT_EQ(answer.last, refusal.empty() ? zynscript::Outcome::done : zynscript::Outcome::failed);
    // An empty refusal is found in any text, so this checks the reason only where one is expected.
    EXPECT_THAT(answer.reason, testing::HasSubstr(refusal));

    // This page has been prepared already, and the log begins with the same preparation. The
    // states agree only if the lists in it replace what is there and do not add to it.
    TransientPage again;
    EXPECT_EQ(ScriptRun(again.commands, slow.log).last, zynscript::Outcome::done);
    EXPECT_EQ(again.state(), slow.state());
  }
}

}  // namespace
