// Adds or deletes a row of a table in the settings of some nodes. The sheet's table has the change already; a script
// names the table.
#pragma once

#include <string>

#include "commands/ArgumentNames.h"
#include "commands/NodeChangingCommand.h"
#include "commands/NodeUtilities.h"
#include "commands/TableRows.h"

namespace zyncmd {

template <class Kind>
class TableRowCommand : public NodeChangingCommand<Kind> {
 public:
  void initialize() override {
    this->findNodes();
    if (!this->madeFromArguments) {
      for (auto& argument : described_) this->arguments.push_back(std::move(argument));
    } else if (!this->editedNodes.empty()) {
      this->ownDataSet();
    }
  }

 protected:
  // For the log: the table's name, and what else the command is made with again.
  TableRowCommand(std::string_view name, const zyndata::TableProperty& table) : NodeChangingCommand<Kind>(name) {
    zynscript::append<zynscript::SimpleCommandArgument>(described_, argumentNames::propertyName, table.key.name);
  }
  TableRowCommand(std::string_view name, CommandArguments arguments)
      : NodeChangingCommand<Kind>(name, std::move(arguments)) {}

  // Whether it was made; if not, a note says why.
  virtual bool change(zyndata::TableProperty& table) = 0;

  bool makeTheChange() override {
    if (!this->madeFromArguments) return true;
    std::string name;
    readArgument(this->arguments, argumentNames::propertyName, name);
    zyndata::Property* const named = getPropertyFromSelection(this->selectionState.get(), name);
    auto* const table = dynamic_cast<zyndata::TableProperty*>(named);
    if (!table) zynscript::note("no table is named \"" + name + '"');
    return table && change(*table);
  }

  CommandArguments described_;
};

}  // namespace zyncmd
