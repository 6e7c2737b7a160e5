#include "commands/DeleteGeometryCommands.h"

#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::DeleteGeometryCommand>;
template class zynscript::MakerOf<zyncmd::CutGeometryCommand>;

namespace zyncmd {

void RemovingGeometryCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes_, modelAccess(*this));
}

CommandDoResult RemovingGeometryCommand::doAction() {
  if (nodes_.empty()) return nothingFound;
  for (const auto* node : nodes_) ids_.push_back(node->getId());
  nodes_.clear();
  const bool isDone =
      doOrTakeBack([this] { return remove(ids_, removed_); }, [this] { return removed_.empty() || undoAction(); });
  return isDone ? CommandDoResult::done : CommandDoResult::failed;
}

bool RemovingGeometryCommand::undoAction() {
  return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().createNodes(removed_);
}

bool RemovingGeometryCommand::redoAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::DataSets again;
  return doOrTakeBack([&] { return manager.deleteNodes(ids_, &again); },
                      [&] { return again.empty() || manager.createNodes(again); });
}

DeleteGeometryCommand::DeleteGeometryCommand() : RemovingGeometryCommand(description_) {}

DeleteGeometryCommand::DeleteGeometryCommand(zynscript::CommandArguments arguments)
    : RemovingGeometryCommand(description_, std::move(arguments)) {
  nothingFound = CommandDoResult::nothingToActOn;
}

std::unique_ptr<zynscript::Command> DeleteGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeForNodes<DeleteGeometryCommand>(element);
}

bool DeleteGeometryCommand::remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) {
  return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().deleteNodes(ids, &removed);
}

CutGeometryCommand::CutGeometryCommand() : RemovingGeometryCommand(description_) {}

CutGeometryCommand::CutGeometryCommand(zynscript::CommandArguments arguments)
    : RemovingGeometryCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> CutGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeForNodesOrSelection<CutGeometryCommand>(element);
}

bool CutGeometryCommand::remove(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) {
  return modelAccess(*this)->getGuiGeometryNodeInterfaceManager().cutNodes(ids, removed);
}

}  // namespace zyncmd
