#include "commands/GridInflationCommands.h"

#include <unordered_set>

#include "commands/NodeUtilities.h"
#include "datasets/InflateDataSet.h"

template class zynscript::MakerOf<zyncmd::InflateGridCommand>;
template class zynscript::MakerOf<zyncmd::DeflateGridCommand>;

namespace zyncmd {

void GridInflationCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes_, modelAccess(*this));
  std::unordered_set<const zynguinodes::GuiNode*> known;
  std::erase_if(nodes_, [&](const auto* node) { return !known.insert(node).second; });  // named twice
}

CommandDoResult GridInflationCommand::doAction() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  zyndata::InflateDataSet set(access.getGuiProjectInterfaceManager().getAttributeNotifier());
  const CommandDoResult result = changeNodes(std::exchange(nodes_, {}), arguments, access, [&](Nodes& nodes) {
    return (access.getGuiGeometryNodeInterfaceManager().*inflation_.apply)(nodes, set, previousData_);
  });
  if (result == CommandDoResult::failed) previousData_.clear();
  flags.canBeUndone = holdsUndoData();  // where nothing was inflated, there is no step
  return result;
}

bool GridInflationCommand::undoAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  return swapKept(previousData_,
                  [&](const auto& kept, auto& replaced) { return (manager.*inflation_.swap)(kept, replaced); });
}

}  // namespace zyncmd
