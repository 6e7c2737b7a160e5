/*
 * Changes the solver control settings through the one data set of their manager: doAction()
 * fetches the data set before makeTheChange() alters it and hands it to apply() afterwards.
 */
#include "commands/AbstractSolverControlChangingCommand.h"

#include "commands/SettingsDataSetCommands.h"

namespace zyncmd {

CommandDoResult AbstractSolverControlChangingCommand::doAction() {
  DataSet* const dataSet = getUneditedDataSet();
  if (!dataSet) return CommandDoResult::failed;
  // A refused change ends as notTaken, whereas a missing data set or a refusal by apply() ends as
  // failed.
  if (!makeTheChange()) {
    fail(7, getDescription());
    return CommandDoResult::notTaken;
  }
  return apply(*dataSet) ? CommandDoResult::done : CommandDoResult::failed;
}

zyndata::DataSet* AbstractSolverControlChangingCommand::getDataSet() const {
  return settings::solverControl.get(modelAccess(*this)->getGuiInterfaceManager());
}

bool AbstractSolverControlChangingCommand::setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) {
  return settings::solverControl.set(modelAccess(*this)->getGuiInterfaceManager(), dataSet, previous);
}

}  // namespace zyncmd
