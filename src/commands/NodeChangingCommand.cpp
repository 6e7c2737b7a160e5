#include "commands/NodeChangingCommand.h"

#include <utility>

#include "commands/SwapKept.h"

namespace zyncmd {

zyninterface::GuiNodeInterfaceManager& GeometryKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiGeometryNodeInterfaceManager();
}

zyninterface::GuiNodeInterfaceManager& AttributeKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiAttributeInterfaceManager();
}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name) : Command(name) {}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name, const Nodes& nodes) : Command(name) {
  for (const auto* node : nodes) given_.push_back(node->getId());
}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name, CommandArguments arguments)
    : Command(name, std::move(arguments)), madeFromArguments(true) {}

template <class Kind>
CommandDoResult NodeChangingCommand<Kind>::doAction() {
  if ((madeFromArguments || !given_.empty()) && editedNodes.empty()) return CommandDoResult::nothingToActOn;
  if (editedNodes.empty()) flags.shouldBeLogged = false;  // an element without names could not be done again
  CommandDoResult result = makeTheChange() ? CommandDoResult::done : fail(7, getDescription());
  if (!editedNodes.empty()) {
    auto& manager = Kind::manager(*modelAccess(*this));
    SelectionDependantState* const sheet = selectionState ? nullptr : manager.getSelectionDependantStatePtr();
    SelectionDependantState* const state = sheet ? sheet : selectionState.get();
    DataSet* const dataSet = state ? state->getDataSet() : nullptr;
    // When it refuses, the manager has said why.
    const bool isTaken =
        result == CommandDoResult::done && dataSet && manager.setData(editedNodes, *dataSet, previousData);
    if (!isTaken) result = CommandDoResult::failed;
    // Or the next command would apply what was edited in the sheet once more, taken or refused.
    if (sheet && dataSet) manager.getSelectionDependantState(manager.getSelection(), *sheet);
  }
  editedNodes.clear();
  selectionState.reset();
  return result;
}

template <class Kind>
void NodeChangingCommand<Kind>::findNodes() {
  for (const auto id : given_) {
    if (auto* node = Kind::manager(*modelAccess(*this)).getGuiNodeInterface(id)) editedNodes.push_back(node);
  }
  if (!given_.empty() && editedNodes.empty()) return;  // gone: what is selected does not take their place
  Kind::findNodes(madeFromArguments, arguments, editedNodes, modelAccess(*this));
}

template <class Kind>
DataSet* NodeChangingCommand<Kind>::ownDataSet() {
  selectionState = std::make_unique<SelectionDependantState>();
  Kind::manager(*modelAccess(*this)).getSelectionDependantState(editedNodes, *selectionState);
  return selectionState->getDataSet();
}

template <class Kind>
bool NodeChangingCommand<Kind>::performSwap() {
  return swapKept(previousData, [this](const KeptData& kept, KeptData& replaced) {
    return Kind::manager(*modelAccess(*this)).setData(kept, replaced);
  });
}

template class NodeChangingCommand<GeometryKind>;
template class NodeChangingCommand<AttributeKind>;
template class NodeChangingCommand<LibraryKind>;

}  // namespace zyncmd
