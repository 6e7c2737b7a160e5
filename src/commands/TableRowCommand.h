// Adds or deletes a row of a table in the settings of some nodes, or the like. A window makes it from the sheet's table
// that the user has changed; a script names the table.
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
    describeTable(this->fromSheet, table, row);
  }
  explicit TableRowCommand(CommandArguments arguments) : NodeChangingCommand<Kind>(edit.name, std::move(arguments)) {}

  static std::unique_ptr<zynscript::Command> make(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    const bool isComplete = readTable(arguments, element, edit);
    if (!Kind::readNames(element, arguments) || !isComplete) return nullptr;
    return std::make_unique<TableRowCommand>(std::move(arguments));
  }

 private:
  bool makeTheChange(SelectionDependantState& values) override {
    return changeTable(values.getPropertySheet(), readTableRow(this->arguments), edit);
  }
};

}  // namespace zyncmd
