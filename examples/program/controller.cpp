// A program around the library. It opens the project "Controller", or makes it: a board with four chips of 2 W each.
// Then it lays the grid, says what that loses, and keeps it beside the project for the solver.
#include <zyncmd/commands/CommandManager.h>
#include <zyncmd/commands/ProjectSaveCommands.h>
#include <zyncmd/grid/PRJGrid.h>
#include <zyncmd/host/HostApplication.h>
#include <zyncmd/host/HostSolution.h>
#include <zyncmd/host/print/Messages.h>
#include <zyncmd/project/operations/NumberedRequests.h>
#include <zyncmd/records/ComponentRecord.h>
#include <zyncmd/records/PCBRecord.h>

#include <cstdlib>
#include <iostream>

struct News final : TreeWatcher {
  using TreeWatcher::TreeWatcher;
  void enter(PRJTransfObj& object) override { std::cout << object.getName() << " is new\n"; }
};

// Answers the serial of the new object. Without a parent it stands in the Root Assembly.
zynserial add(Project& project, const zynserial& parent, uint32_t type, const auto& part) {
  NumberedRequests requests(project);
  requests.rememberPart({type, part});
  ObjectRecord object;
  requests.create(parent, initGeometryRecord(object, type, part.identity.name), 0);
  return object.identity.serial;
}

int main() {
  setenv("ZYNUSERDIR", ".", 0);  // where its projects are
  const Messages messages(std::cerr);
  HostApplication application;
  zyncmd::CommandManager commands(application);
  HostProjectManager& projects = application.getGuiProjectInterfaceManager();
  if (!projects.loadProject("Controller")) {
    Project& project = application.open().project;
    const News news(project.objects);
    PCBRecord board;
    const zynserial made = add(project, {}, TypeCode::board, initBoardRecord(board, "Board", nullptr, {0.1, 0.06, 0}));
    ComponentRecord chips;
    chips.identity.setName("Chips");
    chips.numberInX = chips.numberInY = 2, chips.pitchInX = chips.pitchInY = 0.03f;
    chips.lengthX = chips.widthY = 0.02f, chips.heightZ = 0.002f;
    chips.discrete = 1, chips.power = 2;
    add(project, made, TypeCode::component, chips);
    const ProjectSaveData asNew("Controller", "", "", true, "", "", true);
    commands.registerCommand(std::make_unique<zyncmd::ProjectSaveAsCommand>(asNew));
  }
  Project& project = application.open().project;
  const MadeGrid made = makeAndKeepGrid(project, projects.getSolution());
  if (!made.isKept) return 1;  // nor is it without a solution, when the project could not be saved
  std::cout << made.grid->countCells() << " cells\n";
}
