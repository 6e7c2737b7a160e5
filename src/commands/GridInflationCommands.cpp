#include "commands/GridInflationCommands.h"

#include "datasets/InflateDataSet.h"

namespace zyncmd {
namespace {

const zynscript::MakerOf<InflateGridCommand> inflateMaker;
const zynscript::MakerOf<DeflateGridCommand> deflateMaker;

}  // namespace

void GridInflationCommand::initialize() {
  zynscriptmodel::initializeFindableNodeCommand(!arguments.empty(), arguments, nodes_, modelAccess(*this));
}

CommandDoResult GridInflationCommand::doAction() {
  if (nodes_.empty()) return CommandDoResult::failed;
  const ZynCmdModelAccess& access = *modelAccess(*this);
  zyndata::InflateDataSet set(access.getGuiProjectInterfaceManager().getAttributeNotifier());
  const bool done = (access.getGuiGeometryNodeInterfaceManager().*inflation_.apply)(nodes_, set, previousData_);
  nodes_.clear();
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

bool GridInflationCommand::undoAction() {
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  return swapKept(previousData_,
                  [&](const auto& kept, auto& replaced) { return (manager.*inflation_.swap)(kept, replaced); });
}

}  // namespace zyncmd
