// An application that refuses now and then: whatever it does, the model is what the accepted steps give.
#include <gtest/gtest.h>

#include <random>

#include "commands/AbstractDataSetCommand.h"
#include "commands/CommandManager.h"
#include "commands/ModifyGeometryPropertyCommand.h"
#include "commands/PlateSettings.h"
#include "support/CommittedMessages.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

namespace {

using zyncoreinterface::KeptData;
using zynscript::Outcome;

// Both managers share one of these. With isRandom set, about one question in three is refused and
// the answer stays in refused, so a test can ask after a step whether it was turned down. Without
// isRandom, refused is a plain switch that holds until the test changes it. The fixed seed gives
// the same run each time.
struct Mood {
  bool refuses() { return isRandom ? (refused = random() % 3 == 0) : refused; }
  std::mt19937 random{1};
  bool isRandom = false, refused = false;  // the last answer
};

struct Plates final : PlateManager {
  explicit Plates(Mood& mood) : mood(mood) {}
  // The mood is asked first, so a refused call never reaches PlateManager: no plate changes and
  // replaced stays as it came.
  bool setData(const Nodes& nodes, zyndata::DataSet& set, zyncoreinterface::KeptData& replaced) override {
    return !mood.refuses() && PlateManager::setData(nodes, set, replaced);
  }
  bool setData(const zyncoreinterface::KeptData& kept, zyncoreinterface::KeptData& replaced) override {
    return !mood.refuses() && PlateManager::setData(kept, replaced);
  }
  Mood& mood;
};

struct Settings final : zyninterface::GuiSolutionControlInterfaceManager {
  explicit Settings(Mood& mood) : mood(mood) { reload(); }
  zyndata::DataSet* getDataSet() override { return &held; }
  // Unlike Plates, this one refuses late: the values are applied and previous is filled before the
  // plate is put back. A command therefore has to go by the returned bool, not by whether it was
  // handed an old set.
  bool setData(zyndata::DataSet& next, std::unique_ptr<zyndata::DataSet>& previous) override {
    const bool isTaken = !mood.refuses();
    const Plate before = plate;
    auto old = std::make_unique<PlateDataSet>();
    FlagRecord record;
    apply(plate, next, *old, record);
    previous = std::move(old);
    if (!isTaken) plate = before;
    // Needed after a refusal too: held may still show the edit that was turned down, and has to
    // show the plate's values again before the next edit is made in it.
    reload();
    return isTaken;
  }
  void reload() { held.resetAllStates(), fill(plate, held); }

  Mood& mood;
  Plate plate;
  PlateDataSet held;
};

struct RefusedSteps : testing::Test {
  struct Application final : zyninterface::GuiInterfaceManager {
    Plates& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Settings& getGuiSolutionControlInterfaceManager() override { return settings; }
    // Stands before the managers, which are constructed with a reference to it.
    Mood mood;
    Plates geometry{mood};
    Settings settings{mood};
  };

  RefusedSteps() {
    commands.setLog([this](const zynscript::XMLNode& element) { log.push_back(element.getName()); });
  }
  Application application;
  Mood& mood = application.mood;
  PlateNode& lid = application.geometry.root.add("Lid");
  zyncmd::CommandManager commands{application};
  std::vector<std::string> log;
};

// The states are a second undo list, kept by the test: states[at] is the model after the steps now
// in force, and what follows it can be redone. A random mix of undo, redo and three kinds of
// change has to keep the model equal to states[at], whatever is refused.
TEST_F(RefusedSteps, LeaveTheModelThatTheAcceptedOnesGive) {
  using State = std::pair<Plate, Plate>;
  const auto state = [&] { return State(lid.plate, application.settings.plate); };
  std::vector<State> states{state()};
  std::size_t at = 0;
  mood.isRandom = true;
  for (int step = 0; step < 2000; ++step) {
    // From 1 to 50, which the setting accepts, so that the mood is the only reason for a step to
    // fail.
    const int rows = static_cast<int>(mood.random() % 50) + 1;
    const auto kind = mood.random() % 6;
    State expected = states[at];
    if (kind < 2) {
      const bool stepped = commands.undo();
      // At 0 there is nothing to undo, whatever the last answer was, hence the test of at before
      // refused. After a refusal at stays, so the same step must still be there for the next undo.
      EXPECT_EQ(stepped, at > 0 && !mood.refused);
      if (stepped) --at;
    } else if (kind < 3) {
      const bool stepped = commands.redo();
      // With three states and at 1, states[2] is left to redo; with at 2 nothing is.
      EXPECT_EQ(stepped, at + 1 < states.size() && !mood.refused);
      if (stepped) ++at;
    } else {
      if (kind == 3) {  // as the sheet does it, with what it has edited
        application.geometry.select({&lid});
        auto& edited = static_cast<PlateDataSet&>(*application.geometry.state.getDataSet());
        // The assignment inside the call gives the same number to the expected state and to the
        // edited property.
        edited.rows.setValue(expected.first.rows = rows);
        commands.registerCommand(std::make_unique<zyncmd::ModifyGeometryPropertyCommand>(edited.rows));
      } else if (kind == 4) {
        application.settings.held.rows.setValue(expected.second.rows = rows);
        commands.registerCommand(std::make_unique<ModifySettings>());
      } else {
        application.settings.held.name.setValue(expected.second.name = std::to_string(rows));
        commands.registerCommand(std::make_unique<ModifySettings>());
      }
      if (!mood.refused) {
        // A new step drops what could be redone. With four states and at 1, at becomes 2, resize
        // keeps states 0 and 1, and the push makes the new one states[2]. A refused step skips
        // this, so the redo steps must survive it.
        states.resize(++at);
        states.push_back(expected);
      }
    }
    // Checked after refused steps as well; it stops at the first difference, since later ones
    // would only follow from it.
    ASSERT_EQ(state(), states[at]) << step;
  }
  // Nothing is refused from here on, so undo returns false only once the stack is empty. One undo
  // too many would wrap at around and fail the check for 0.
  mood = {};
  while (commands.undo()) --at;
  EXPECT_EQ(at, 0u);
  EXPECT_EQ(state(), states[0]);
}

TEST_F(RefusedSteps, StayUnloggedAndFailWithTheNameOfTheirCommand) {
  constexpr const char* change =
      "<modify_geometry property_name='rows' new_value='9'><geometry_name name='Lid'/></modify_geometry>";
  ASSERT_EQ(ScriptRun(commands, change).last, Outcome::done);
  mood.refused = true;
  {
    const CommittedMessages messages;
    EXPECT_EQ(ScriptRun(commands, "<undo/>").last, Outcome::failed);
    ASSERT_EQ(messages.all.size(), 1u);
    EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 7));
    // The message names the command that could not be undone, not the undo itself.
    EXPECT_EQ(messages.all[0].text, "modify_geometry");
  }
  mood.refused = false;
  EXPECT_EQ(lid.plate.rows, 9);
  EXPECT_EQ(ScriptRun(commands, "<undo/>").last, Outcome::done);
  EXPECT_EQ(lid.plate.rows, 3);
  // Two undos were run, but only the accepted one is logged.
  EXPECT_EQ(log, (std::vector<std::string>{"modify_geometry", "undo"}));
}

// The mood accepts everything here; it is the value 500 that fails. The step with 8 has been
// undone before that, so a failed command that was stacked would show in undo, and one that
// cleared the redo steps would show in redo.
TEST_F(RefusedSteps, AValueThatTheSettingRefusesLeavesTheStacksAlone) {
  const auto set = [&](const char* value) {
    return ScriptRun(commands, "<modify_settings><new_value property_name='rows' new_value='" + std::string(value) +
                                   "'/></modify_settings>")
        .last;
  };
  EXPECT_EQ(set("8"), Outcome::done);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(set("500"), Outcome::failed);
  EXPECT_FALSE(commands.undo());
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(application.settings.plate.rows, 8);
}

// An application that finds out that a node is locked once it has listed all that it would change.
struct LockedPlates final : PlateManager {
  // Fills replaced for every node before it answers, so a false result comes with a full list that
  // belongs to no change.
  bool list(const Nodes& nodes, KeptData& replaced) {
    for (const auto* const node : nodes) replaced.push_back({node->getId(), std::make_unique<PlateDataSet>()});
    return std::ranges::find(nodes, locked) == nodes.end();
  }
  bool setData(const Nodes& nodes, zyndata::DataSet& set, KeptData& replaced) override {
    // The first listing goes to a local, because PlateManager fills replaced itself when the call
    // is accepted. On a refusal the second call fills replaced and returns false again.
    KeptData listed;
    return list(nodes, listed) ? PlateManager::setData(nodes, set, replaced) : list(nodes, replaced);
  }
  bool setData(const KeptData& kept, KeptData& replaced) override {
    const auto isLocked = [this](const auto& entry) { return entry.id == locked->getId(); };
    return std::ranges::none_of(kept, isLocked) && PlateManager::setData(kept, replaced);
  }
  bool attachAttribute(zyncoreinterface::GuiInterface& node, zyninterface::GuiAttributeInterface*,
                       KeptData& replaced) override {
    return list({&node}, replaced);
  }
  bool modifyNodes(Nodes& nodes, zyninterface::ModifyItem&, KeptData& replaced) override {
    return list(nodes, replaced);
  }
  bool inflateGrid(Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) override {
    return list(nodes, replaced);
  }
  PlateNode &box = root.add("Box"), *locked = &root.add("Lid");
};

TEST(LockedNodes, HoldUpNoStep) {
  struct : zyninterface::GuiInterfaceManager {
    LockedPlates& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    LockedPlates geometry;
  } application;
  const Plate& box = application.geometry.box.plate;
  zyncmd::CommandManager commands{application};
  const std::string both = "<geometry_name name='Box'/><geometry_name name='Lid'/>";
  EXPECT_EQ(
      ScriptRun(commands, "<modify_geometry property_name='rows' new_value='9'>" + both + "</modify_geometry>").last,
      Outcome::done);
  // A call that names both nodes is turned down, so the 9 can reach Box only through one without
  // Lid.
  EXPECT_EQ(box.rows, 9);
  // Kept data with an entry for Lid would be refused, so what the refused call listed must not
  // have got into the step.
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(box.rows, 3);
  for (const std::string& refused :
       {"<inflate_grid>" + both + "</inflate_grid>",
        "<graphical_modify_geometry>" + both +
            "<scale x='1' y='1' z='1'/><translation x='1' y='0' z='0'/></graphical_modify_geometry>",
        std::string("<modify_geometry_attachment><geometry_name name='Lid'/><attribute_name type='thermal' name='Any'/>"
                    "</modify_geometry_attachment>")}) {
    EXPECT_EQ(ScriptRun(commands, refused).last, Outcome::failed) << refused;
    EXPECT_FALSE(commands.undo()) << refused;
  }
  // The undone change is still there to redo after three failed commands, none of which may have
  // cleared it.
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(box.rows, 9);
}

}  // namespace
