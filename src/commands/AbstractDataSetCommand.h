// The base of the commands that replace a whole block of settings, such as the units or the user's preferences. A class
// only says where its data set lives.
//
// The application makes one without arguments, once the user has edited the manager's data set: the arguments then
// follow from what was changed.
#pragma once

#include <memory>
#include <string_view>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class AbstractDataSetCommand : public zynscript::Command {
 public:
  using Command::Command;

  CommandDoResult doAction() override;
  bool undoAction() override { return performSwap(); }
  bool redoAction() override { return performSwap(); }
  bool holdsUndoData() const override { return keptDataSet_ && keptDataSet_->isModified(); }

 protected:
  using DataSet = zyndata::DataSet;

  // The manager's own data set, or null.
  virtual DataSet* getDataSet() const = 0;
  // Lets the manager apply a data set. `previous` receives what that replaced, where the manager hands it back.
  virtual bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) = 0;
  // The same, and keeps what was replaced for undo.
  bool apply(DataSet& dataSet) { return setData(dataSet, keptDataSet_); }

 private:
  bool performSwap();

  std::unique_ptr<DataSet> keptDataSet_;  // what undo or redo restores
};

}  // namespace zyncmd
