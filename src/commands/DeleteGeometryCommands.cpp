#include "commands/DeleteGeometryCommands.h"

#include <utility>

#include "commands/SwapKept.h"

template class zynscript::MakerOf<zyncmd::DeleteGeometryCommand>;
template class zynscript::MakerOf<zyncmd::CutGeometryCommand>;

namespace zyncmd {

void RemovingGeometryCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes_, modelAccess(*this));
}

CommandDoResult RemovingGeometryCommand::doAction() {
  if (nodes_.empty()) return nothingFound;
  zyncoreinterface::Ids ids;
  for (const auto* node : std::exchange(nodes_, {})) ids.push_back(node->getId());
  zyncoreinterface::DataSets removed;
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const auto takeBack = [&] { return removed.empty() || manager.createNodes(removed); };
  if (!doOrTakeBack([&] { return remove(ids, removed); }, takeBack)) return CommandDoResult::failed;
  deleted_ = MadeNodes(std::move(ids), std::move(removed));
  return CommandDoResult::done;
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
