// The base of the commands that replace a whole block of settings, such as the units or the user's preferences. A class
// only says where its data set lives.
//
// The application makes one without arguments, once the user has edited the manager's data set. When it hands the
// command in, the arguments follow from what was changed, and the data set shows the project again. From then on the
// command is done as that of a script.
#pragma once

#include <memory>
#include <string_view>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class AbstractDataSetCommand : public zynscript::Command {
 public:
  explicit AbstractDataSetCommand(std::string_view name, zynscript::CommandArguments arguments = {},
                                  zynscript::CommandFlags flags = {});

  void settle() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return performSwap(); }
  bool redoAction() override { return performSwap(); }
  bool holdsUndoData() const override { return keptDataSet_ != nullptr; }

 protected:
  using DataSet = zyndata::DataSet;

  // The manager's own data set, or null.
  virtual DataSet* getDataSet() const = 0;
  // The same, as the project is: what a window has entered there since is no part of this command. Null, with a note,
  // also when what the command is to change there is not to be found any more.
  DataSet* getUneditedDataSet();
  // Says in the arguments what a window has changed in it.
  virtual void describeEdit(DataSet& edited);
  // Asked when the edit has to wait, of the data set as the window shows it then, and again when its turn comes. False,
  // with a note: what the user has edited is another one by now.
  virtual bool findAgain(DataSet& page);
  // Lets the manager apply a data set. `previous` receives what that replaced, where the manager hands it back.
  virtual bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) = 0;
  // The same, and keeps what was replaced for undo. Where that is nothing, there is no step.
  bool apply(DataSet& dataSet);

 private:
  bool performSwap();

  bool hasWaited_ = false;
  std::unique_ptr<DataSet> keptDataSet_;  // what undo or redo restores
};

}  // namespace zyncmd
