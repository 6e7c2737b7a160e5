#include "commands/AbstractSolverControlChangingCommand.h"

namespace zyncmd {

CommandDoResult AbstractSolverControlChangingCommand::doAction() {
  DataSet* const dataSet = getDataSet();
  if (!makeTheChange()) return fail(7, getDescription());
  return dataSet && apply(*dataSet) ? CommandDoResult::done : CommandDoResult::failed;
}

zyndata::DataSet* AbstractSolverControlChangingCommand::getDataSet() const {
  return modelAccess(*this)->getGuiSolutionControlInterfaceManager().getDataSet();
}

bool AbstractSolverControlChangingCommand::setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) {
  return modelAccess(*this)->getGuiSolutionControlInterfaceManager().setData(dataSet, previous);
}

}  // namespace zyncmd
