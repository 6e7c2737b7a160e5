// The base of the commands that change the solver control settings, which their manager holds as one data set.
#pragma once

#include "commands/AbstractDataSetCommand.h"

namespace zyncmd {

class AbstractSolverControlChangingCommand : public AbstractDataSetCommand {
 public:
  using AbstractDataSetCommand::AbstractDataSetCommand;

  CommandDoResult doAction() override;

 protected:
  // Makes the change on the manager's data set. False when it cannot be made, which is reported; the data
  // set is then as it was.
  virtual bool makeTheChange() = 0;

 private:
  DataSet* getDataSet() const override;
  bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) override;
};

}  // namespace zyncmd
