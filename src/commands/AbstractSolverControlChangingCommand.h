// The base of the commands that change the solver control settings, which their manager holds as one data set.
#pragma once

#include <memory>
#include <string_view>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class AbstractSolverControlChangingCommand : public zynscript::Command {
 public:
  using Command::Command;

  CommandDoResult doAction() override;
  void undoAction() override { performSwap(); }
  void redoAction() override { performSwap(); }
  bool holdsUndoData() const override { return keptDataSet_ != nullptr; }

 protected:
  // Makes or confirms the change on the manager's data set. False when it cannot be made, which is reported.
  virtual bool makeTheChange() = 0;
  void performSwap();

 private:
  std::unique_ptr<zyndata::DataSet> keptDataSet_;  // what undo or redo restores
};

}  // namespace zyncmd
