#include <gtest/gtest.h>

#include "commands/AbstractDataSetCommand.h"
#include "commands/CommandManager.h"
#include "commands/ExternalCommand.h"
#include "commands/ModifyLibraryPropertyCommand.h"
#include "commands/NodeChangingCommand.h"
#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "datasets/LocationDataSet.h"
#include "support/CommittedMessages.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

using namespace zyncmd;
using zynscript::AppType;
using zynscript::Outcome;
using zynscript::XMLNode;

namespace {

struct SentMessages {
  SentMessages() {
    zynscript::XMLMessageTransmitter::setSender([this](const auto& address, const XMLNode& element) {
      all.emplace_back(address.to, zynscript::writeXML(element));
    });
  }
  ~SentMessages() { zynscript::XMLMessageTransmitter::setSender({}); }
  std::vector<std::pair<AppType, std::string>> all;
};

}  // namespace

TEST(CommandManager, AReceivedCommandIsLoggedAndTheLogSendsItBack) {
  FakeApplication application;
  application.comms.running = {AppType::eda};
  CommandManager manager(application);
  XMLNode log("script");
  manager.setLog([&](const XMLNode& element) { log.addChild(element); });
  auto& receiver = *application.comms.getZynScriptReceiverObserver();
  const XMLNode board = zynscript::readXML("<move_board by='3'><part/></move_board>");

  receiver.commandReceived(AppType::mcad, board);  // does not run
  EXPECT_TRUE(log.getChildren().empty());
  receiver.commandReceived(AppType::eda, board);
  ASSERT_EQ(log.getChildren().size(), 1u);

  SentMessages sent;
  const std::string logged = zynscript::writeXML(log.getChildren()[0]);
  ScriptRun replay(manager, logged + "<external_command process='eda'/>");
  ASSERT_EQ(sent.all.size(), 1u);
  EXPECT_EQ(sent.all[0], std::pair(AppType::eda, zynscript::writeXML(board)));
  ASSERT_NE(manager.getPendingCommand(), nullptr);

  CommittedMessages messages;
  receiver.commandFinished(true);
  EXPECT_EQ(replay.last, Outcome::failed);  // the next element holds no command
  EXPECT_TRUE(messages.all.empty());
  EXPECT_EQ(log.getChildren().size(), 1u);

  ScriptRun again(manager, logged);
  receiver.commandFinished(false);
  EXPECT_EQ(again.last, Outcome::failed);
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 5));
}

TEST(CommandManager, AReportCountsForTheCommandThatItIsOf) {
  FakeApplication application;
  application.comms.running = {AppType::eda, AppType::mcad};
  CommandManager manager(application);
  auto& receiver = *application.comms.getZynScriptReceiverObserver();
  const auto send = [&](const std::string& process) {
    return std::make_unique<ScriptRun>(manager, "<external_command process='" + process + "'><a/></external_command>");
  };
  const auto stop = [&](AppType process) {
    application.comms.tell(&zyninterface::ActiveProcessHandlerObserver::processDeactive, process);
  };
  const auto dies = send("eda");
  stop(AppType::mcad);
  EXPECT_NE(manager.getPendingCommand(), nullptr);
  stop(AppType::eda);
  EXPECT_EQ(manager.getPendingCommand(), nullptr);
  EXPECT_EQ(dies->reason, "the other process has stopped");

  send("eda"), manager.interruptScript();
  const auto next = send("mcad");
  receiver.commandFinished(true);  // of the interrupted one
  EXPECT_NE(manager.getPendingCommand(), nullptr);
  receiver.commandFinished(true);
  EXPECT_EQ(manager.getPendingCommand(), nullptr);
  EXPECT_EQ(next->last, Outcome::done);

  send("eda"), manager.interruptScript();
  stop(AppType::eda);  // it will report nothing more
  const auto last = send("mcad");
  receiver.commandFinished(true);
  EXPECT_EQ(manager.getPendingCommand(), nullptr);
}

TEST(CommandManager, NoCommandPassesOverAWordThatItDoesNotKnow) {
  FakeApplication application;
  application.geometry.select({&application.geometry.root});
  CommandManager manager(application);
  std::vector<std::string> names = zynscript::CommandMaker::getNames();
  names.insert(names.end(), {"undo", "redo"});
  for (const std::string& name : names) {
    const ScriptRun attribute(manager, '<' + name + " made_up='1'/>");
    EXPECT_NE(attribute.reason.find("the attribute \"made_up\""), std::string::npos) << name << attribute.reason;
    if (name == ExternalCommand::description_) continue;               // whose child is for another process
    if (name == ModifyLibraryPropertyCommand::description_) continue;  // whose children are paths, whatever their names
    const ScriptRun child(manager, '<' + name + "><made_up/></" + name + '>');
    EXPECT_NE(child.reason.find("the element \"made_up\""), std::string::npos) << name << child.reason;
  }
}

TEST(CommandManager, ACompletionNoticeEndsNoOtherPendingCommand) {
  struct Export : zynscript::Command {
    Export() : Command("export") {}
    CommandDoResult doAction() override { return flagAsPendingCommand(), CommandDoResult::done; }
  };
  FakeApplication application;
  CommandManager manager(application);
  manager.registerCommand(std::make_unique<Export>());
  application.comms.getZynScriptReceiverObserver()->commandFinished(true);
  EXPECT_NE(manager.getPendingCommand(), nullptr);
}

TEST(CommandManager, NamesOfAScriptMeanTheAttributesThatItMade) {
  FakeApplication application;
  CommandManager manager(application);
  application.attributes.add(AttributeType::thermal, "Hot");
  FakeAttribute& made = application.attributes.add(AttributeType::thermal, "Hot");
  ScriptIdManager::setId("mine", made.getId());

  const zynscriptmodel::AttributeNameCommandArgument named(zynscript::readXML("<attribute_name name='mine'/>"));
  EXPECT_EQ(named.getGuiAttributeInterface(application.attributes), &made);

  auto* names = zynscript::NewValueCommandArgument::getPreProcessorInterface();
  const zyndata::AttachmentProperty attachment(1, "thermal", AttributeType::thermal, nullptr);
  std::string value = "mine";
  unsigned index = 0;
  EXPECT_TRUE(names->preProcessNewValue(attachment, value, index));
  EXPECT_EQ(value, "Hot");
  EXPECT_EQ(index, 1u);
  value = "mine";
  EXPECT_FALSE(names->preProcessNewValue(attachment, value, index));
  index = 0;
  EXPECT_FALSE(names->preProcessNewValue(zyndata::Number(2, "size"), value, index));
  EXPECT_EQ(value, "mine");

  // A name that the script gave to an attribute of another type means nothing here.
  FakeAttribute& material = application.attributes.add(AttributeType::material, "mine");
  const zynscriptmodel::AttributeNameCommandArgument other(
      zynscript::readXML("<attribute_name type='material' name='mine'/>"));
  EXPECT_EQ(other.getGuiAttributeInterface(application.attributes), &material);
  names->preProcessNewValue(zyndata::AttachmentProperty(1, "material", AttributeType::material, nullptr), value, index);
  EXPECT_EQ(value, "mine");
  application.attributes.attributes.pop_back();

  // What the log writes finds the same one; the next script knows nothing of the name.
  XMLNode log("log");
  zynscriptmodel::AttributeNameCommandArgument(made, application.attributes).provideXMLForLog(log);
  manager.invalidateBuffer();
  EXPECT_EQ(zynscriptmodel::AttributeNameCommandArgument(log.getChildren()[0])
                .getGuiAttributeInterface(application.attributes),
            &made);
  EXPECT_EQ(named.getGuiAttributeInterface(application.attributes), nullptr);
}

TEST(CommandManager, ScriptsKeepTheirNamesBesideAnotherManager) {
  struct Name : zynscript::Command {
    explicit Name(zynguinodes::GuiNodeId id) : Command("name"), id(id) {}
    CommandDoResult doAction() override { return ScriptIdManager::setId("mine", id), CommandDoResult::done; }
    zynguinodes::GuiNodeId id;
  };
  FakeApplication application, other;
  FakeAttribute& made = application.attributes.add(AttributeType::thermal, "Hot");
  CommandManager manager(application);
  const zynscriptmodel::AttributeNameCommandArgument named(zynscript::readXML("<attribute_name name='mine'/>"));
  {
    CommandManager another(other);
    manager.registerCommand(std::make_unique<Name>(made.getId()));
    EXPECT_EQ(named.getGuiAttributeInterface(application.attributes), &made);
  }
  EXPECT_EQ(named.getGuiAttributeInterface(application.attributes), &made);
}

TEST(CommandManager, TurnsNoNodeWithoutAModelObject) {
  FakeApplication application;
  CommandManager manager(application);
  const ScriptRun run(manager, R"(<rotate_geometry axis="x_axis" direction="clockwise">
                                    <geometry_name name="Root Assembly"/></rotate_geometry>)");
  EXPECT_EQ(run.reason, "what takes no room has no centre to turn about");
}

// Some applications show folders among their geometry.
TEST(CommandManager, TurnsAndCopiesGeometryAlone) {
  struct Folders final : PlateManager {
    Nodes getRootNodes() override { return {&folder}; }
    Nodes findByName(const std::string&) override { return {&folder}; }
    FakeAttribute folder{{7, 1}, "Folder"};
  };
  struct : zyninterface::GuiInterfaceManager {
    Folders& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Folders geometry;
  } application;
  CommandManager manager(application);
  const std::string folder = "<geometry_name name='Folder'/>";
  for (const std::string& element :
       {"<rotate_geometry axis='x_axis' direction='clockwise'>" + folder + "</rotate_geometry>",
        "<mirror_create_geometry plane='x_axis' position='0'>" + folder + "</mirror_create_geometry>",
        "<align_geometry direction1='x_axis' destination='minimum'><source_geometry name='Folder'/>" + folder +
            "</align_geometry>"}) {
    EXPECT_EQ(ScriptRun(manager, element).last, Outcome::failed) << element;
  }
}

TEST(CommandManager, TellsNothingOfANodeThatTheApplicationDoesNotFindAgain) {
  struct Plates final : PlateManager {
    zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId) override { return nullptr; }
    void getSelectionDependantState(const Nodes&, zyncoreinterface::SelectionDependantState& state) override {
      auto set = std::make_unique<zyndata::LocationDataSet>(nullptr);
      set->localizeGrid.initValue(false);
      state.setDataSet(std::move(set));
    }
  };
  struct : zyninterface::GuiInterfaceManager {
    Plates& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Plates geometry;
  } application;
  CommandManager manager(application);
  const ScriptRun run(manager, R"(<localize_grid_geometry><geometry_name name="Root Assembly"/>
                                  </localize_grid_geometry>)");
  EXPECT_EQ(run.last, Outcome::done);
}

TEST(CommandManager, LivesWithoutAnyOfTheApplicationsManagers) {
  struct Rename : AbstractGeometryChangingCommand {
    Rename() : NodeChangingCommand("rename") {}
    bool makeTheChange(SelectionDependantState&) override { return true; }
  };
  struct Units : AbstractDataSetCommand {
    using AbstractDataSetCommand::AbstractDataSetCommand;
    auto& units() const { return modelAccess(*this)->getGuiInterfaceManager().getGuiUnitsInterfaceManager(); }
    DataSet* getDataSet() const override { return units().getDataSet(); }
    bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) override {
      return units().setData(dataSet, previous);
    }
  };
  zyninterface::GuiInterfaceManager nothing;
  CommandManager manager(nothing);
  CommittedMessages messages;
  EXPECT_EQ(Units("unbound").doAction(), CommandDoResult::failed);
  manager.registerCommand(std::make_unique<Rename>());
  manager.registerCommand(std::make_unique<Units>("units"));
  EXPECT_EQ(ScriptRun(manager, "<start start_type='solver'/>").last, Outcome::failed);
  EXPECT_EQ(ScriptRun(manager, "<external_command process='eda'><a/></external_command>").last, Outcome::failed);
}

TEST(CommandManager, PartsTakeTheirRegistrationsBack) {
  FakeApplication application;
  {
    CommandManager manager(application);
    EXPECT_NE(application.comms.getZynScriptReceiverObserver(), nullptr);
  }
  EXPECT_EQ(application.comms.getZynScriptReceiverObserver(), nullptr);
  EXPECT_EQ(zynscript::NewValueCommandArgument::getPreProcessorInterface(), nullptr);
  EXPECT_EQ(zynscriptmodel::AttributeNameCommandArgument::getAttributeNameFromIdInterface(), nullptr);
}
