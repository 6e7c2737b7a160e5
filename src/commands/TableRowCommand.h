// Adds or deletes a row of a table in the settings of some nodes, or the like. The sheet's table has the change
// already; a script names the table.
#pragma once

#include "commands/NodeChangingCommand.h"
#include "commands/TableRows.h"

namespace zyncmd {

template <class Kind, const TableRowEdit& edit>
class TableRowCommand : public NodeChangingCommand<Kind> {
 public:
  static constexpr std::string_view description_ = edit.name;

  explicit TableRowCommand(const zyndata::TableProperty& table, std::optional<int> row = {})
      : NodeChangingCommand<Kind>(edit.name) {
    describeTable(described_, table, row);
  }
  explicit TableRowCommand(CommandArguments arguments) : NodeChangingCommand<Kind>(edit.name, std::move(arguments)) {}

  void initialize() override {
    this->findNodes();
    if (!this->madeFromArguments) {
      for (auto& argument : described_) this->arguments.push_back(std::move(argument));
    } else if (!this->editedNodes.empty()) {
      this->ownDataSet();
    }
  }

  static std::unique_ptr<zynscript::Command> make(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    const bool isComplete = readTable(arguments, element, edit);
    Kind::readNames(element, arguments);
    return isComplete ? std::make_unique<TableRowCommand>(std::move(arguments)) : nullptr;
  }

 private:
  bool makeTheChange() override {
    if (!this->madeFromArguments) return true;
    return changeTable(this->selectionState ? this->selectionState->getPropertySheet() : nullptr, this->arguments,
                       edit);
  }

  CommandArguments described_;
};

}  // namespace zyncmd
