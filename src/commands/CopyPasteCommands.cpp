/*
 * Copies nodes and pastes them by way of the node manager, which holds what was copied between the
 * two commands. Both find their nodes in initialize, named or selected, and let go of them once
 * doAction has run. Only pasting records new nodes, in pasted_, from which undo and redo work.
 */
#include "commands/CopyPasteCommands.h"

template class zynscript::MakerOf<zyncmd::CopyGeometryCommand>;
template class zynscript::MakerOf<zyncmd::PasteGeometryCommand>;

namespace zyncmd {

CopyGeometryCommand::CopyGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments), {.canBeUndone = false}) {}

std::unique_ptr<zynscript::Command> CopyGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeForNodesOrSelection<CopyGeometryCommand>(element);
}

void CopyGeometryCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes_, modelAccess(*this));
}

CommandDoResult CopyGeometryCommand::doAction() {
  // Having no nodes is reported as nothing to act on here, while pasting without targets counts as
  // a failure.
  if (nodes_.empty()) return CommandDoResult::nothingToActOn;
  const bool done = modelAccess(*this)->getGuiGeometryNodeInterfaceManager().copyNodes(nodes_);
  nodes_.clear();
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

PasteGeometryCommand::PasteGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> PasteGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeForNodesOrSelection<PasteGeometryCommand>(element);
}

void PasteGeometryCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, targets_, modelAccess(*this));
}

CommandDoResult PasteGeometryCommand::doAction() {
  if (targets_.empty()) return CommandDoResult::failed;
  const bool done = modelAccess(*this)->getGuiGeometryNodeInterfaceManager().pasteNodes(targets_, pasted_.nodes);
  targets_.clear();
  // The call to fail reports message 106 and supplies the result of the command too.
  return done ? CommandDoResult::done : fail(106);
}

}  // namespace zyncmd
