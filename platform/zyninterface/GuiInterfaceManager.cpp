#include "zyninterface/GuiInterfaceManager.h"

#include "zynscript/Command.h"

namespace zyninterface {
namespace {

const Nodes noNodes;
SolverMessageHandler* solverMessageHandler = nullptr;

// Stands in for a manager that the host does not have.
template <class Manager>
Manager& plain() {
  static Manager manager;
  return manager;
}

}  // namespace

GuiNodeInterfaceManager::~GuiNodeInterfaceManager() = default;
GuiProjectInterfaceManager::~GuiProjectInterfaceManager() = default;
GuiCommsInterfaceManager::~GuiCommsInterfaceManager() = default;
GuiSolutionControlInterfaceManager::~GuiSolutionControlInterfaceManager() = default;
GuiModelConfigInterfaceManager::~GuiModelConfigInterfaceManager() = default;
GuiUnitsInterfaceManager::~GuiUnitsInterfaceManager() = default;
GuiUserPreferencesInterfaceManager::~GuiUserPreferencesInterfaceManager() = default;
GuiConcentrationsInterfaceManager::~GuiConcentrationsInterfaceManager() = default;
GuiTransientSolutionInterfaceManager::~GuiTransientSolutionInterfaceManager() = default;
GuiCalibrationSetupInterfaceManager::~GuiCalibrationSetupInterfaceManager() = default;
GuiGroupInterfaceManager::~GuiGroupInterfaceManager() = default;
GuiZoomInInterfaceManager::~GuiZoomInInterfaceManager() = default;
GuiSystemMessageInterfaceManager::~GuiSystemMessageInterfaceManager() = default;

const Nodes& GuiNodeInterfaceManager::getSelection() { return noNodes; }
const Nodes& GuiLibraryInterfaceManager::getRootLibrary() { return noNodes; }
const Nodes& GuiLibraryInterfaceManager::getSelectedLibraries() { return noNodes; }

bool GuiCommsInterfaceManager::hasNoSolver() {
  zynscript::note("there is no solver");
  return false;
}

SolverMessageHandler* GuiMessageHandler::getSolverMessageHandler() { return solverMessageHandler; }
void GuiMessageHandler::setSolverMessageHandler(SolverMessageHandler* handler) { solverMessageHandler = handler; }

#define PLAIN(Manager) \
  Manager& GuiInterfaceManager::get##Manager() { return plain<Manager>(); }
PLAIN(GuiGeometryNodeInterfaceManager)
PLAIN(GuiAttributeInterfaceManager)
PLAIN(GuiLibraryInterfaceManager)
PLAIN(GuiProjectInterfaceManager)
PLAIN(GuiCommsInterfaceManager)
PLAIN(GuiSolutionControlInterfaceManager)
PLAIN(GuiModelConfigInterfaceManager)
PLAIN(GuiUnitsInterfaceManager)
PLAIN(GuiUserPreferencesInterfaceManager)
PLAIN(GuiConcentrationsInterfaceManager)
PLAIN(GuiTransientSolutionInterfaceManager)
PLAIN(GuiCalibrationSetupInterfaceManager)
PLAIN(GuiGroupInterfaceManager)
PLAIN(GuiZoomInInterfaceManager)
PLAIN(GuiSystemMessageInterfaceManager)
#undef PLAIN

}  // namespace zyninterface
