#include "commands/NodeChangingCommand.h"

#include <algorithm>
#include <utility>

#include "commands/LibraryNameCommandArgument.h"
#include "commands/NodeNotes.h"
#include "commands/SwapKept.h"

namespace zyncmd {

zyninterface::GuiNodeInterfaceManager& GeometryKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiGeometryNodeInterfaceManager();
}

void GeometryKind::nameNodes(Nodes& nodes, CommandArguments& arguments, const ZynCmdModelAccess* access) {
  zynscriptmodel::initializeFindableNodeCommand(false, arguments, nodes, access);
}

zyninterface::GuiNodeInterfaceManager& AttributeKind::manager(const ZynCmdModelAccess& access) {
  return access.getGuiAttributeInterfaceManager();
}

GuiInterface* AttributeKind::find(const zynscript::CommandArgument& argument, const ZynCmdModelAccess* access) {
  const auto* const named = dynamic_cast<const Name*>(&argument);
  return named ? named->getGuiAttributeInterface(access->getGuiAttributeInterfaceManager()) : nullptr;
}

void AttributeKind::nameNodes(Nodes& attributes, CommandArguments& arguments, const ZynCmdModelAccess* access) {
  zynscriptmodel::initializeFindableAttributeCommand(false, arguments, attributes, access);
}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name) : Command(name) {}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name, const Nodes& nodes)
    : Command(name), given_(nodes) {}

template <class Kind>
NodeChangingCommand<Kind>::NodeChangingCommand(std::string_view name, CommandArguments arguments)
    : Command(name, std::move(arguments)) {}

// What was edited in the sheet goes along with the command, and the next edit begins anew.
template <class Kind>
void NodeChangingCommand<Kind>::settle() {
  if (fromSheet.empty()) return;
  auto* const sheet = Kind::manager(*modelAccess(*this)).getSelectionDependantStatePtr();
  for (const auto& argument : fromSheet) {
    auto* const newValue = dynamic_cast<zynscript::NewValueCommandArgument*>(argument.get());
    if (newValue && sheet && sheet->getDataSet()) newValue->tellApart(zynscript::settingsOf(*sheet->getDataSet()));
  }
  if (!hasToWait()) return;
  showSelectionIn(sheet);
  hasWaited_ = findAgain(Kind::manager(*modelAccess(*this)).getSelection());
}

template <class Kind>
bool NodeChangingCommand<Kind>::findAgain(const Nodes& nodes) {
  SelectionDependantState sheet;
  Kind::manager(*modelAccess(*this)).getSelectionDependantState(nodes, sheet);
  if (!sheet.getDataSet()) return true;
  const std::vector<zyndata::Property*> settings = zynscript::settingsOf(*sheet.getDataSet());
  return zynscript::findAgain(fromSheet, settings) && zynscript::findAgain(arguments, settings);
}

template <class Kind>
void NodeChangingCommand<Kind>::showSelectionIn(SelectionDependantState* sheet) const {
  auto& manager = Kind::manager(*modelAccess(*this));
  if (sheet) manager.getSelectionDependantState(manager.getSelection(), *sheet);
}

template <class Kind>
CommandDoResult NodeChangingCommand<Kind>::doAction() {
  const Nodes nodes = std::exchange(editedNodes, {});
  if (nodes.empty()) {
    flags.shouldBeLogged = false;  // an element without names could not be done again
    const bool isGone = !given_.isEmpty() || modelAccess(*this)->isSelectionGone();
    return madeFromArguments || isGone ? CommandDoResult::nothingToActOn : CommandDoResult::done;
  }
  auto& manager = Kind::manager(*modelAccess(*this));
  // Asked for before anything changes, or it would be filled twice.
  SelectionDependantState* const sheet = isEditOfSheet_ ? manager.getSelectionDependantStatePtr() : nullptr;
  SelectionDependantState values;
  NodeNotes notes;
  std::vector<const zynscript::CommandArgument*> changed;
  const bool isFound = !hasWaited_ || findAgain(nodes);
  bool canBeMade = false;
  for (std::size_t i = 0; isFound && i < nodes.size(); ++i) {
    const bool isTaken = notes.of(nodes[i]->getNodeName(), [&] {
      if (!showValues(*nodes[i], values) || !makeTheChange(values)) return false;
      canBeMade = true;
      return doAndList(previousData, [&] { return manager.setData({nodes[i]}, *values.getDataSet(), previousData); });
    });
    if (!isTaken) continue;
    if (changed.empty()) completeArguments(*nodes[i]);
    changed.push_back(i < names_.size() ? names_[i] : nullptr);
  }
  notes.passOn();
  // Or the sheet would go on showing what was edited there, taken or refused.
  showSelectionIn(sheet);
  logOnly(changed);
  if (!changed.empty()) return endAs(CommandDoResult::done);
  if (!isFound || (!canBeMade && reportsRefusal)) fail(7, getDescription());
  return CommandDoResult::notTaken;
}

template <class Kind>
CommandDoResult NodeChangingCommand<Kind>::endAs(CommandDoResult result) {
  if (result == CommandDoResult::failed) previousData.clear();
  flags.canBeUndone = flags.canBeUndone && holdsUndoData();
  return result;
}

template <class Kind>
void NodeChangingCommand<Kind>::findNodes() {
  const auto* const access = modelAccess(*this);
  isEditOfSheet_ = !fromSheet.empty();
  if (madeFromArguments) {
    for (const auto& argument : arguments) {
      auto* const node = Kind::find(*argument, access);
      if (!node) continue;
      editedNodes.push_back(node);
      names_.push_back(argument.get());
    }
    return;
  }
  if (!given_.find(Kind::manager(*access), editedNodes)) return;
  const std::size_t before = arguments.size();
  Kind::nameNodes(editedNodes, arguments, access);
  for (std::size_t i = before; i < arguments.size(); ++i) names_.push_back(arguments[i].get());
  std::ranges::move(std::exchange(fromSheet, {}), std::back_inserter(arguments));
}

template <class Kind>
DataSet* NodeChangingCommand<Kind>::showValues(GuiInterface& node, SelectionDependantState& values) const {
  Kind::manager(*modelAccess(*this)).getSelectionDependantState({&node}, values);
  return values.getDataSet();
}

template <class Kind>
void NodeChangingCommand<Kind>::logOnly(const std::vector<const zynscript::CommandArgument*>& names) {
  auto next = names.begin();
  std::erase_if(arguments, [&](const auto& argument) {
    if (!dynamic_cast<const typename Kind::Name*>(argument.get())) return false;
    const bool isKept = next != names.end() && *next == argument.get();
    if (isKept) ++next;
    return !isKept;
  });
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
