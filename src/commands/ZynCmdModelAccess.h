// The way of every command to the application: modelAccess(*this)->getGuiProjectInterfaceManager().saveProject().
//
// No command keeps a manager; each operation that needs one asks again.
#pragma once

#include <memory>
#include <string_view>
#include <utility>

#include "base/UnitSettings.h"
#include "zynscript/CommandArguments.h"
#include "zynscriptmodel/ScriptModelAccess.h"

namespace zyncmd {

using zyncoreinterface::Nodes;
using zyncoreinterface::SelectionDependantState;
using zynscript::CommandDoResult;

// The entity "ScriptModelAccess" as the command library knows it.
class ZynCmdModelAccess : public zynscriptmodel::ScriptModelAccess {
 public:
  using ScriptModelAccess::ScriptModelAccess;

  auto& getGuiGeometryNodeInterfaceManager() const { return gui().getGuiGeometryNodeInterfaceManager(); }
  auto& getGuiAttributeInterfaceManager() const { return gui().getGuiAttributeInterfaceManager(); }
  auto& getGuiLibraryInterfaceManager() const { return gui().getGuiLibraryInterfaceManager(); }
  auto& getGuiProjectInterfaceManager() const { return gui().getGuiProjectInterfaceManager(); }
  auto& getGuiCommsInterfaceManager() const { return gui().getGuiCommsInterfaceManager(); }
  auto& getGuiSolutionControlInterfaceManager() const { return gui().getGuiSolutionControlInterfaceManager(); }
  auto& getGuiModelConfigInterfaceManager() const { return gui().getGuiModelConfigInterfaceManager(); }
  auto& getGuiCalibrationSetupInterfaceManager() const { return gui().getGuiCalibrationSetupInterfaceManager(); }
  auto& getGuiUserPreferencesInterfaceManager() const { return gui().getGuiUserPreferencesInterfaceManager(); }

  UnitSettings getUnitSettings() const;  // that the project has chosen

  // Null where the application has no such handler.
  zyninterface::ActiveProcessHandler* getActiveProcessHandler() const;
  zyninterface::ProjectControlMessageHandler* getProjectControlMessageHandler() const;

  // What the property sheets edit at present; null when there is nothing.
  SelectionDependantState* getGeometrySelectionDependantStatePtr() const;
  SelectionDependantState* getAttributeSelectionDependantStatePtr() const;
  SelectionDependantState* getLibrarySelectionDependantStatePtr() const;
  // Fill a state of the caller's own with the values of exactly these nodes.
  void getGeometrySelectionDependantState(const Nodes& nodes, SelectionDependantState& state) const;
  void getAttributeSelectionDependantState(const Nodes& attributes, SelectionDependantState& state) const;
  void getLibrarySelectionDependantState(const Nodes& entries, SelectionDependantState& state) const;

  zyninterface::GuiLibraryEntryInterface* getFirstSelectedLibrary() const;  // null when none is selected

 private:
  zyninterface::GuiInterfaceManager& gui() const { return getGuiInterfaceManager(); }
};

// Never null: a command that is not bound to a manager finds an application that refuses everything.
ZynCmdModelAccess* modelAccess(const zynscript::Command& command);

// Makes a command that acts on the nodes that its element names.
template <class C>
std::unique_ptr<C> makeForNodes(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  const bool areNamed = zynscript::geometryXMLToCommandArguments(element, arguments);
  return areNamed ? std::make_unique<C>(std::move(arguments)) : nullptr;
}
// The same, or on what is selected where the element has no children.
template <class C>
std::unique_ptr<C> makeForNodesOrSelection(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  const bool isComplete = zynscript::geometryXMLOrSelectionToCommandArguments(element, arguments);
  return isComplete ? std::make_unique<C>(std::move(arguments)) : nullptr;
}

// Reports to the user, with the number of the case, and answers "failed".
CommandDoResult fail(int number, std::string_view text = {}, int severity = 3);

}  // namespace zyncmd
