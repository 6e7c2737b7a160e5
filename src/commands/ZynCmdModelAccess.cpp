/*
 * Leads commands to the managers and handlers of the application and lets them report failures. A
 * command calls modelAccess, which looks up its entity, and goes on from there to a manager, a
 * handler or the values of the selection. Nothing found on the way is stored, so each call sees
 * the present state. The pointers to handlers and to the selected library can be null and need a
 * test at the caller.
 */
#include "commands/ZynCmdModelAccess.h"

#include "data/AttributeResolver.h"
#include "zynmessenger/Messenger.h"

namespace zyncmd {

using zyninterface::GuiMessageHandler;

UnitSettings ZynCmdModelAccess::getUnitSettings() const {
  const zyndata::AttributeResolver* const project = getGuiProjectInterfaceManager().getAttributeNotifier();
  // Without a project the default units apply, so callers need no test of their own.
  return project ? project->getUnitSettings() : UnitSettings{};
}

zyninterface::ActiveProcessHandler* ZynCmdModelAccess::getActiveProcessHandler() const {
  GuiMessageHandler* handler = getGuiCommsInterfaceManager().getGuiMessageHandler();
  return handler ? handler->getActiveProcessHandler() : nullptr;
}

zyninterface::ProjectControlMessageHandler* ZynCmdModelAccess::getProjectControlMessageHandler() const {
  GuiMessageHandler* handler = getGuiCommsInterfaceManager().getGuiMessageHandler();
  return handler ? handler->getProjectControlMessageHandler() : nullptr;
}

SelectionDependantState* ZynCmdModelAccess::getGeometrySelectionDependantStatePtr() const {
  return getGuiGeometryNodeInterfaceManager().getSelectionDependantStatePtr();
}

SelectionDependantState* ZynCmdModelAccess::getAttributeSelectionDependantStatePtr() const {
  return getGuiAttributeInterfaceManager().getSelectionDependantStatePtr();
}

SelectionDependantState* ZynCmdModelAccess::getLibrarySelectionDependantStatePtr() const {
  return getGuiLibraryInterfaceManager().getSelectionDependantStatePtr();
}

void ZynCmdModelAccess::getGeometrySelectionDependantState(const Nodes& nodes, SelectionDependantState& state) const {
  getGuiGeometryNodeInterfaceManager().getSelectionDependantState(nodes, state);
}

void ZynCmdModelAccess::getAttributeSelectionDependantState(const Nodes& attributes,
                                                            SelectionDependantState& state) const {
  getGuiAttributeInterfaceManager().getSelectionDependantState(attributes, state);
}

void ZynCmdModelAccess::getLibrarySelectionDependantState(const Nodes& entries, SelectionDependantState& state) const {
  getGuiLibraryInterfaceManager().getSelectionDependantState(entries, state);
}

zyninterface::GuiLibraryEntryInterface* ZynCmdModelAccess::getFirstSelectedLibrary() const {
  // The cast also answers null for a selected entry that is of another kind than a library.
  return dynamic_cast<zyninterface::GuiLibraryEntryInterface*>(getFirstSelectedLibraryEntry());
}

ZynCmdModelAccess* modelAccess(const zynscript::Command& command) {
  // The order matters: the access refers to the manager, which therefore has to be constructed
  // first and destroyed last. Both are made once, at the first call, and are shared by all
  // commands without an access of their own.
  static zyninterface::GuiInterfaceManager noApplication;
  static ZynCmdModelAccess toNothing(noApplication);
  // A missing entity and one of another type both end as null here, and so get the shared
  // fallback.
  auto* access = dynamic_cast<ZynCmdModelAccess*>(command.getEntity("ScriptModelAccess"));
  return access ? access : &toNothing;
}

// The answer is the same whatever the arguments, so that a command can report and leave in one
// statement: return fail(number).
CommandDoResult fail(int number, std::string_view text, int severity) {
  messenger::aout()
      .setSeverity(severity)
      .setErrorCode(messenger::getErrorNumber(15000, number))
      .appendMsg(text)
      .commitMessage();
  return CommandDoResult::failed;
}

}  // namespace zyncmd
