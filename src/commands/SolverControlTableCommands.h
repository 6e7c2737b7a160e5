// The commands that add a row to a table of the solver's settings, or delete one. A window makes them with the table
// that the user has changed; a script names it.
#pragma once

#include "commands/AbstractSolverControlChangingCommand.h"
#include "commands/TableRows.h"

namespace zyncmd {

template <const TableRowEdit& edit>
class SolverControlTableCommand : public AbstractSolverControlChangingCommand {
 public:
  static constexpr std::string_view description_ = edit.name;

  explicit SolverControlTableCommand(const zyndata::TableProperty& changed, std::optional<int> row = {})
      : AbstractSolverControlChangingCommand(edit.name) {
    describeTable(arguments, changed, row);
  }
  explicit SolverControlTableCommand(zynscript::CommandArguments arguments)
      : AbstractSolverControlChangingCommand(edit.name, std::move(arguments)) {}

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    zynscript::CommandArguments arguments;
    const bool isComplete = readTable(arguments, element, edit);
    return isComplete ? std::make_unique<SolverControlTableCommand>(std::move(arguments)) : nullptr;
  }

 private:
  void describeEdit(DataSet&) override {}  // it was given
  bool makeTheChange() override {
    auto& manager = modelAccess(*this)->getGuiSolutionControlInterfaceManager();
    return changeTable(manager.getPropertySheet(), readTableRow(arguments), edit);
  }
};

inline constexpr TableRowEdit createRowOfSolver{"table_create_row_solver_control", appendRow, false},
    deleteRowOfSolver{"table_delete_row_solver_control", deleteRow};

class TableCreateRowSolverControlCommand final : public SolverControlTableCommand<createRowOfSolver> {
  using SolverControlTableCommand::SolverControlTableCommand;
};
class TableDeleteRowSolverControlCommand final : public SolverControlTableCommand<deleteRowOfSolver> {
  using SolverControlTableCommand::SolverControlTableCommand;
};

}  // namespace zyncmd
