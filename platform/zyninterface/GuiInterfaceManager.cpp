#include "zyninterface/GuiInterfaceManager.h"

#include <algorithm>
#include <iterator>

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

// Each node stands before what is below it.
void appendWithContent(zynguinodes::GuiNode& node, Nodes& all) {
  if (auto* const known = dynamic_cast<GuiInterface*>(&node)) all.push_back(known);
  for (zynguinodes::GuiNode* const child : node.getChildren()) appendWithContent(*child, all);
}

Nodes allNodesOf(GuiNodeInterfaceManager& manager) {
  Nodes all;
  for (GuiInterface* const top : manager.getRootNodes()) appendWithContent(*top, all);
  return all;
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

Nodes GuiNodeInterfaceManager::findByName(const std::string& name) {
  Nodes all = allNodesOf(*this);
  std::erase_if(all, [&](const GuiInterface* node) { return node->getNodeName() != name; });
  return all;
}

GuiInterface* GuiNodeInterfaceManager::getGuiNodeInterface(GuiNodeId id) {
  const Nodes all = allNodesOf(*this);
  const auto found = std::ranges::find(all, id, &GuiInterface::getId);
  return found == all.end() ? nullptr : *found;
}

Nodes GuiAttributeInterfaceManager::getRootNodes() {
  Nodes all;
  for (const auto& type : zyncoreinterface::attributeInterfaceTypes) {
    std::ranges::copy(getAttributes(type.number), std::back_inserter(all));
  }
  return all;
}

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
