// A change in the settings of some nodes that is more than one new value. A window makes it when the data set of the
// selection has the change already, with arguments that describe it; for a script the command makes the change in a
// data set of its own.
#pragma once

#include <utility>

#include "commands/NodeChangingCommand.h"

namespace zyncmd {

template <class Kind>
class SheetEditCommand : public NodeChangingCommand<Kind> {
 public:
  void initialize() override {
    this->findNodes();
    if (!this->madeFromArguments) {
      for (auto& argument : described) this->arguments.push_back(std::move(argument));
    } else if (!this->editedNodes.empty()) {
      this->ownDataSet();
    }
  }

 protected:
  using NodeChangingCommand<Kind>::NodeChangingCommand;

  // As the arguments say. False: it cannot be made, and a note says why.
  virtual bool editSheet(SelectionDependantState& settings) = 0;

  bool makeTheChange() override {
    return !this->madeFromArguments || (this->selectionState && editSheet(*this->selectionState));
  }

  CommandArguments described;  // by a window, until the nodes are named
};

}  // namespace zyncmd
