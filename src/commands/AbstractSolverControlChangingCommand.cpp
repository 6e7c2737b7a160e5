#include "commands/AbstractSolverControlChangingCommand.h"

#include "commands/SwapKept.h"

namespace zyncmd {

CommandDoResult AbstractSolverControlChangingCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiSolutionControlInterfaceManager();
  zyndata::DataSet* dataSet = manager.getDataSet();
  if (!makeTheChange()) return fail(7, getDescription());
  return dataSet && manager.setData(*dataSet, keptDataSet_) ? CommandDoResult::done : CommandDoResult::failed;
}

void AbstractSolverControlChangingCommand::performSwap() {
  swapKept(keptDataSet_, [this](const auto& kept, auto& replaced) {
    modelAccess(*this)->getGuiSolutionControlInterfaceManager().setData(*kept, replaced);
  });
}

}  // namespace zyncmd
