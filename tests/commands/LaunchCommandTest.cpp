// Commands that wait for the application's other programs end with the first notice that counts, and only with it.
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/LaunchCommand.h"
#include "commands/ProcessStoppedEvent.h"
#include "commands/TransferToEdaBridgeCommand.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

namespace {

using zyninterface::ActiveProcessHandlerObserver;
using zyninterface::PCMessType;
using zynscript::AppType;
using zynscript::Outcome;

// Checks commands that start another program and stay pending until a notice about it arrives. The
// fakes count starts and sent boards, and their flags decide whether a program is usable at once,
// whether there is a handler to report on processes, and whether the board still exists. A test
// starts a script, delivers notices by hand in a chosen order, and looks after each one whether a
// command is still pending and how the script ended.
struct Bridge final : zyninterface::ProjectControlMessageHandler {
  void sendEDABoardToZynEDA(PRJTransfObj*) override { ++sent; }
  int sent = 0;
};

class Launching : public testing::Test {
 protected:
  // A start is counted even when it returns false. With isUsable false the command has to wait for
  // a notice; with true it is done without one.
  struct Comms final : FakeComms {
    bool startEDA() override { return ++started, isUsable; }
    bool startCommandCenter() override { return ++started, isUsable; }
    ActiveProcessHandler* getActiveProcessHandler() override { return hasHandler ? this : nullptr; }
    int started = 0;
    bool isUsable = false, hasHandler = true;
  };
  struct Projects final : zyninterface::GuiProjectInterfaceManager {
    Bridge* getProjectControlMessageHandler() override { return &bridge; }
    Bridge bridge;
  };
  struct Board final : PlateNode {
    using PlateNode::PlateNode;
    bool canTransferToEdaBridge() override { return isBoard; }
    bool isBoard = true;
  };
  struct Geometry final : zyninterface::GuiGeometryNodeInterfaceManager {
    zyncoreinterface::Nodes getRootNodes() override { return {&board}; }
    zyncoreinterface::Nodes findByName(const std::string& name) override {
      return name == "Board" ? getRootNodes() : zyncoreinterface::Nodes();
    }
    // Lookup by id obeys isThere while findByName does not, so a board can be found when the
    // command begins and be missing when it is needed later.
    zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId) override {
      return isThere ? &board : nullptr;
    }
    Board board{nullptr, "Board", 1};
    bool isThere = true;
  };
  struct Application final : zyninterface::GuiInterfaceManager {
    Comms& getGuiCommsInterfaceManager() override { return comms; }
    Projects& getGuiProjectInterfaceManager() override { return projects; }
    Geometry& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Comms comms;
    Projects projects;
    Geometry geometry;
  } application;
  // Declared after application, because it is built from a reference to it and must be destroyed
  // first.
  zyncmd::CommandManager commands{application};

  // Takes the notice as a pointer to a member function of the observer, so one helper can deliver
  // whichever notice a test needs, by default about the eda process.
  void tell(void (ActiveProcessHandlerObserver::*notice)(AppType), AppType process = AppType::eda) {
    application.comms.tell(notice, process);
  }
};

TEST_F(Launching, WaitsUntilTheProgramRunsOrFails) {
  constexpr const char* const eda = R"(<launch launch_type="eda"/>)";
  ScriptRun runs(commands, eda);
  EXPECT_TRUE(commands.getPendingCommand());
  // The end of a process does not answer a launch; the wait goes on until the process runs or
  // fails to start.
  tell(&ActiveProcessHandlerObserver::processDeactive);
  EXPECT_TRUE(commands.getPendingCommand());
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_FALSE(commands.getPendingCommand());
  EXPECT_EQ(runs.last, Outcome::done);

  ScriptRun fails(commands, eda);
  tell(&ActiveProcessHandlerObserver::processFailedToStart);
  EXPECT_EQ(fails.last, Outcome::failed);
  // A late notice finds no command waiting and must not revive the one that failed.
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_FALSE(commands.getPendingCommand());

  application.comms.hasHandler = false;
  EXPECT_EQ(ScriptRun(commands, eda).last, Outcome::failed);  // nobody would end the wait
  // There is still no handler here, so the command can be done only because the program is usable
  // at once.
  application.comms.isUsable = true;
  EXPECT_EQ(ScriptRun(commands, eda).last, Outcome::done);
  // The type is compared with its case: "eda" is known, "EDA" is not.
  EXPECT_EQ(ScriptRun(commands, R"(<launch launch_type="EDA"/>)").last, Outcome::incompleteElement);
}

TEST_F(Launching, BelievesTheCommandCenterAlone) {
  ScriptRun script(commands, R"(<launch launch_type="commandCenter"/>)");
  // Neither a running process nor another message from project control ends this wait; it takes
  // commandCenterReady.
  tell(&ActiveProcessHandlerObserver::processRunning);
  application.comms.projectControl.tell(PCMessType::exportEnded);
  EXPECT_TRUE(commands.getPendingCommand());
  application.comms.projectControl.tell(PCMessType::commandCenterReady);
  EXPECT_FALSE(commands.getPendingCommand());
  EXPECT_EQ(script.last, Outcome::done);
}

TEST_F(Launching, LetsAScriptWaitForTheEndOfAProcess) {
  ScriptRun script(commands, R"(<process_stopped_event process_type="eda"/>)");
  tell(&ActiveProcessHandlerObserver::processDeactive, AppType::mcad);
  EXPECT_TRUE(commands.getPendingCommand());
  tell(&ActiveProcessHandlerObserver::processDeactive);
  EXPECT_FALSE(commands.getPendingCommand());
  EXPECT_EQ(script.last, Outcome::done);
}

TEST_F(Launching, AnEndSinceTheScriptBeganCountsOnce) {
  constexpr const char* const end = R"(<process_stopped_event process_type="eda"/>)";
  ScriptRun first(commands, "<catalog/>");
  tell(&ActiveProcessHandlerObserver::processDeactive);  // before the next script
  // Three commands in a row: a launch, then two waits for the end of the same process. The
  // std::string in the middle is needed, as two character pointers cannot be added.
  ScriptRun script(commands, R"(<launch launch_type="commandCenter"/>)" + std::string(end) + end);
  // This end comes while the launch is still pending. It is remembered and meets the first of the
  // two waits as soon as the launch is done, but it is used up by that, so the second wait stays.
  // The end told before this script does not help the second wait either.
  tell(&ActiveProcessHandlerObserver::processDeactive);
  application.comms.projectControl.tell(PCMessType::commandCenterReady);
  EXPECT_TRUE(commands.getPendingCommand());  // the second one, for an end that is to come
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_TRUE(commands.getPendingCommand());
  tell(&ActiveProcessHandlerObserver::processDeactive);
  EXPECT_FALSE(commands.getPendingCommand());
  EXPECT_EQ(script.last, Outcome::done);
}

TEST_F(Launching, AnInterruptedScriptSendsNoBoard) {
  ScriptRun script(commands, R"(<transfer_to_eda_bridge><geometry_name name="Board"/></transfer_to_eda_bridge>)");
  commands.interruptScript();
  // The notice that would have sent the board comes after the interruption, so nothing may be left
  // listening for it.
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_EQ(application.projects.bridge.sent, 0);
}

TEST_F(Launching, SendsABoardOnceTheBridgeRuns) {
  constexpr const char* const transfer =
      R"(<transfer_to_eda_bridge><geometry_name name="Board"/></transfer_to_eda_bridge>)";
  ScriptRun sends(commands, transfer);
  EXPECT_EQ(application.projects.bridge.sent, 0);
  tell(&ActiveProcessHandlerObserver::processRunning);
  // The repeated notice must not send the board again: the count stays at 1.
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_EQ(application.projects.bridge.sent, 1);
  EXPECT_EQ(sends.last, Outcome::done);

  ScriptRun isGone(commands, transfer);
  application.geometry.isThere = false;  // deleted while the bridge starts
  tell(&ActiveProcessHandlerObserver::processRunning);
  EXPECT_EQ(isGone.last, Outcome::failed);
  // The board exists again and the bridge is usable at once, so isBoard alone can make the next
  // transfer fail.
  application.geometry.isThere = application.comms.isUsable = true;
  application.geometry.board.isBoard = false;
  EXPECT_EQ(ScriptRun(commands, transfer).last, Outcome::failed);
  // An element without a board is refused before the bridge is started, so the count of starts
  // must not move.
  const int before = application.comms.started;
  EXPECT_EQ(ScriptRun(commands, "<transfer_to_eda_bridge/>").last, Outcome::incompleteElement);
  EXPECT_EQ(application.comms.started, before);
  EXPECT_EQ(application.projects.bridge.sent, 1);
}

}  // namespace
