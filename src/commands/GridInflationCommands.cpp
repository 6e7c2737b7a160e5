#include "commands/GridInflationCommands.h"

#include <unordered_set>

#include "commands/NodeNotes.h"
#include "commands/NodeUtilities.h"
#include "datasets/InflateDataSet.h"
#include "model/PRJTransfObj.h"

template class zynscript::MakerOf<zyncmd::InflateGridCommand>;
template class zynscript::MakerOf<zyncmd::DeflateGridCommand>;

namespace zyncmd {
namespace {

using zyncoreinterface::GuiInterface;

}  // namespace

void GridInflationCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(madeFromArguments, arguments, nodes_, modelAccess(*this));
  std::unordered_set<const GuiInterface*> known;
  std::erase_if(nodes_, [&](const GuiInterface* node) { return !known.insert(node).second; });  // named twice
}

CommandDoResult GridInflationCommand::doAction() {
  if (nodes_.empty()) return CommandDoResult::failed;
  leaveOthersOut();
  if (nodes_.empty()) return CommandDoResult::notTaken;
  const ZynCmdModelAccess& access = *modelAccess(*this);
  zyndata::InflateDataSet set(access.getGuiProjectInterfaceManager().getAttributeNotifier());
  const bool done = (access.getGuiGeometryNodeInterfaceManager().*inflation_.apply)(nodes_, set, previousData_);
  nodes_.clear();
  flags.canBeUndone = holdsUndoData();  // where nothing was inflated, there is no step
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

// Of several, those that can have a grid constraint are inflated, and logged.
void GridInflationCommand::leaveOthersOut() {
  NodeNotes notes;
  std::unordered_set<const zynguinodes::GuiNode*> others;
  for (GuiInterface* const node : nodes_) {
    const bool isInflated = notes.of(node->getNodeName(), [&] {
      const PRJTransfObj* const object = node->asGeometry() ? node->asGeometry()->getPrjTransfObj() : nullptr;
      if (!object || object->offersAttribute(AttributeType::gridConstraint)) return true;
      zynscript::note("takes no grid constraint");
      return false;
    });
    if (!isInflated) others.insert(node);
  }
  notes.passOn();
  std::erase_if(nodes_, [&](const GuiInterface* node) { return others.contains(node); });
  if (!others.empty()) keepInLog(nodes_, arguments, *modelAccess(*this));
}

bool GridInflationCommand::undoAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  return swapKept(previousData_,
                  [&](const auto& kept, auto& replaced) { return (manager.*inflation_.swap)(kept, replaced); });
}

}  // namespace zyncmd
