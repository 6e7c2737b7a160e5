/*
 * Tries what commands that change nodes have in common, with small commands derived from
 * AbstractGeometryChangingCommand. Change writes one property into the nodes it is given, into
 * those a script names, or into the selection. The fixture's manager runs the commands on a tree
 * of plates, and the tests read the rows of each plate, which start at 3. Logging, undo and redo,
 * names that fit several nodes, nodes that vanish and refusals each have their test.
 */
#include <gmock/gmock.h>

#include "commands/CommandManager.h"
#include "commands/NodeChangingCommand.h"
#include "support/CommittedMessages.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

using namespace zyncmd;
using zynscript::Outcome;

namespace {

// <change property_name=".." new_value=".."><geometry_name .../></change>
class Change : public AbstractGeometryChangingCommand {
 public:
  static constexpr std::string_view description_ = "change";

  // Without nodes the command is for the selection. The edited property goes in as an argument in
  // single-node mode, the same mode that make sets for a value read from a script.
  explicit Change(const zyndata::Property& edited) : NodeChangingCommand(description_) {
    zynscript::append<zynscript::NewValueCommandArgument>(fromSheet, edited, "new_value").setSingleXMLNodeMode();
  }
  // The nodes given here count, whatever is selected.
  Change(const Nodes& nodes, const zyndata::Property& edited) : NodeChangingCommand(description_, nodes) {
    zynscript::append<zynscript::NewValueCommandArgument>(fromSheet, edited, "new_value").setSingleXMLNodeMode();
  }
  explicit Change(CommandArguments given) : NodeChangingCommand(description_, std::move(given)) {}
  // Gives no command when the element holds no usable new value. The nodes it names are read into
  // the same list, with the value behind them.
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    auto value = zynscript::NewValueCommandArgument::constructFromXML(element, "new_value");
    CommandArguments read;
    zynscript::geometryXMLToCommandArguments(element, read);
    if (!value) return nullptr;
    value->setSingleXMLNodeMode();
    read.push_back(std::move(value));
    return std::make_unique<Change>(std::move(read));
  }
  // Writes the arguments into the values on show; a false answer means that the change could not
  // be made.
  bool makeTheChange(SelectionDependantState& values) override {
    return zynscript::argumentsTodataSet(arguments, *values.getDataSet());
  }
};
// No test names this object. It makes the change element known to scripts.
const zynscript::MakerOf<Change> changeMaker;

// Three nodes share the name Chip, two of them under the same parent, so neither the name nor the
// parent's name is enough to tell them apart.
struct NodeChanging : testing::Test {
  FakeApplication application;
  PlateNode& board = application.geometry.root.add("Board");
  PlateNode& lid = application.geometry.root.add("Lid");
  PlateNode& first = board.add("Chip");
  PlateNode& second = board.add("Chip");
  PlateNode& other = lid.add("Chip");

  // Declared after the application it refers to, so it is destroyed before it.
  CommandManager manager{application};
};

}  // namespace

TEST_F(NodeChanging, TheLogMeansTheSameNodeAmongNamesakes) {
  zynscript::XMLNode log("script");
  manager.setLog([&](const zynscript::XMLNode& element) { log.addChild(element); });
  // The second of the two Chips under Board is chosen on purpose: a log that wrote only names
  // would lead to the first.
  application.geometry.select({&second, &lid});
  auto& edited = static_cast<PlateDataSet&>(*application.geometry.state.getDataSet());
  edited.rows.setValue(7);
  manager.registerCommand(std::make_unique<Change>(edited.rows));
  EXPECT_EQ(second.plate.rows, 7);
  EXPECT_EQ(lid.plate.rows, 7);
  EXPECT_TRUE(manager.undo());
  EXPECT_EQ(second.plate.rows, 3);

  // With nothing selected, the replay has to find its nodes from the logged element alone.
  application.geometry.select({});
  // The first logged element is the change itself; whatever may be logged later is not replayed.
  ScriptRun replay(manager, zynscript::writeXML(log.getChildren()[0]));
  EXPECT_EQ(replay.last, Outcome::done) << replay.reason;
  EXPECT_EQ(first.plate.rows, 3);
  EXPECT_EQ(second.plate.rows, 7);
  EXPECT_EQ(other.plate.rows, 3);
  EXPECT_EQ(lid.plate.rows, 7);
  EXPECT_TRUE(manager.undo() && manager.redo() && manager.undo());
  EXPECT_EQ(second.plate.rows, 3);
  EXPECT_EQ(lid.plate.rows, 3);
}

// A name that fits three nodes and one that fits none must both stop the command before it touches
// a plate, each with its own reason.
TEST_F(NodeChanging, ANameThatFitsSeveralOrNoneChangesNothing) {
  const std::pair<std::string, std::string> cases[] = {
      {"Chip", "more than one geometry is named \"Chip\": name the whole path, as in "},
      {"Chop", "no geometry is named \"Chop\""}};
  for (const auto& [name, reason] : cases) {
    ScriptRun run(manager, "<change property_name='rows' new_value='9'><geometry_name name='" + name + "'/></change>");
    EXPECT_EQ(run.last, Outcome::nothingToActOn);
    // Only the beginning is compared, as the first message goes on with an example path.
    EXPECT_THAT(run.reason, testing::StartsWith(reason));
    EXPECT_TRUE(first.plate.rows == 3 && second.plate.rows == 3 && other.plate.rows == 3);
  }
  // Neither failed command may have left anything to undo.
  EXPECT_FALSE(manager.undo());
  ScriptRun run(manager, "<change property_name='rows' new_value='9'><geometry_name name='Lid'/></change>");
  EXPECT_EQ(run.last, Outcome::done);
  EXPECT_EQ(lid.plate.rows, 9);
}

TEST_F(NodeChanging, TwoChangesOfOneNodeAreBothUndone) {
  // Changes one node twice in a single action, from 3 to 10 and from 10 to 20, and passes the same
  // previousData both times. If the second call replaced what the first one stored, undo would
  // stop at 10.
  struct Twice : AbstractGeometryChangingCommand {
    explicit Twice(Nodes nodes) : NodeChangingCommand("twice") { editedNodes = std::move(nodes); }
    CommandDoResult doAction() override {
      SelectionDependantState values;
      for (const int rows : {10, 20}) {
        // Reads the node again in each round, so the second change starts from the first one's
        // result.
        DataSet* const set = showValues(*editedNodes.front(), values);
        static_cast<PlateDataSet*>(set)->rows.setValue(rows);
        modelAccess(*this)->getGuiGeometryNodeInterfaceManager().setData(editedNodes, *set, previousData);
      }
      return CommandDoResult::done;
    }
  };
  manager.registerCommand(std::make_unique<Twice>(Nodes{&lid}));
  EXPECT_EQ(lid.plate.rows, 20);
  manager.undo();
  EXPECT_EQ(lid.plate.rows, 3);
  manager.redo();
  EXPECT_EQ(lid.plate.rows, 20);
  manager.undo();
  EXPECT_EQ(lid.plate.rows, 3);
}

TEST_F(NodeChanging, TheChangeStartsFromEachNodesOwnValues) {
  // Adds to the present value, so the result shows which values the command started from. Lid goes
  // from 3 to 5 and the Chip from 20 to 22; one value for both would give equal numbers.
  struct Widen : AbstractGeometryChangingCommand {
    explicit Widen(const Nodes& nodes) : NodeChangingCommand("widen", nodes) {}
    bool makeTheChange(SelectionDependantState& values) override {
      auto& rows = static_cast<PlateDataSet*>(values.getDataSet())->rows;
      return rows.setValue(rows.value + 2);
    }
  };
  // Board is selected but not given to the command, so its values must play no part.
  application.geometry.select({&board});
  first.plate.rows = 20;
  manager.registerCommand(std::make_unique<Widen>(Nodes{&lid, &first}));
  EXPECT_EQ(lid.plate.rows, 5);
  EXPECT_EQ(first.plate.rows, 22);
}

TEST_F(NodeChanging, ANodeMayGoBeforeTheCommandsTurn) {
  // Stays pending until the test ends it, which holds back the commands registered after it.
  struct Wait : zynscript::Command {
    Wait() : Command("wait") {}
    CommandDoResult doAction() override { return flagAsPendingCommand(), CommandDoResult::done; }
  };
  application.geometry.select({&board});
  auto& edited = static_cast<PlateDataSet&>(*application.geometry.state.getDataSet());
  edited.rows.setValue(7);
  // Both commands are made while Lid is still in the tree and learn of its removal only when their
  // turn comes.
  auto ofLid = std::make_unique<Change>(Nodes{&lid}, edited.rows),
       ofBoth = std::make_unique<Change>(Nodes{&first, &lid}, edited.rows);
  manager.registerCommand(std::make_unique<Wait>());
  manager.registerCommand(std::move(ofLid));
  manager.registerCommand(std::move(ofBoth));
  application.geometry.root.remove(lid);
  manager.pendingCommandFinished(CommandDoResult::done);
  // The command whose only node is gone must do nothing, and must not fall back on Board, which is
  // selected.
  EXPECT_EQ(board.plate.rows, 3);
  // The other command still changes the node that is left.
  EXPECT_EQ(first.plate.rows, 7);
}

TEST_F(NodeChanging, AChangeOfNothingIsNotLogged) {
  int logged = 0;
  manager.setLog([&](const zynscript::XMLNode&) { ++logged; });
  application.geometry.select({&board});
  auto& edited = static_cast<PlateDataSet&>(*application.geometry.state.getDataSet());
  auto change = std::make_unique<Change>(edited.rows);
  // The selection is emptied between making the command and running it, so it finds no node to act
  // on.
  application.geometry.select({});
  manager.registerCommand(std::move(change));
  EXPECT_EQ(logged, 0);
}

TEST_F(NodeChanging, ARefusedChangeIsAFailure) {
  // The manager refuses the data, which is told apart from a failure of the command itself.
  application.geometry.refuses = true;
  const std::string element = "<change property_name='rows' new_value='9'><geometry_name name='Lid'/></change>";
  EXPECT_EQ(ScriptRun(manager, element).last, Outcome::notTaken);
  application.geometry.refuses = false;

  // Does not say how to make a change, so it cannot succeed on any node.
  struct Impossible : AbstractGeometryChangingCommand {
    Impossible() : NodeChangingCommand("impossible") {}
  };
  CommittedMessages messages;
  application.geometry.select({&lid, &board});
  manager.registerCommand(std::make_unique<Impossible>());
  // Two nodes are selected, yet the failure is reported once, with the command's description as
  // its text.
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 7));
  EXPECT_EQ(messages.all[0].text, "impossible");
  EXPECT_FALSE(manager.undo());
}
