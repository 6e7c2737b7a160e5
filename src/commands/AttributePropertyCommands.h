// The commands that change settings of attributes: one value, and the rows of a table.
#pragma once

#include "commands/ModifyPropertyCommand.h"
#include "commands/TableRowCommand.h"

namespace zyncmd {

class ModifyAttributePropertyCommand final : public ModifyPropertyCommand<AttributeKind> {
 public:
  static constexpr std::string_view description_ = "modify_attribute";

  // The setting has its new value in the data set of the present selection.
  explicit ModifyAttributePropertyCommand(const zyndata::Property& property);
  explicit ModifyAttributePropertyCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

class TableModifyRowAttributeCommand final : public ModifyPropertyCommand<AttributeKind> {
 public:
  static constexpr std::string_view description_ = "table_modify_row_attribute";

  TableModifyRowAttributeCommand(const zyndata::TableProperty& table, int row, int column);
  explicit TableModifyRowAttributeCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

inline constexpr TableRowEdit createRowOfAttribute{"table_create_row_attribute", appendRow, false, true},
    deleteRowOfAttribute{"table_delete_row_attribute", deleteRow, true, true},
    selectRowOfAttribute{"table_select_rows_attribute", selectRow, true, true};

class TableCreateRowAttributeCommand final : public TableRowCommand<AttributeKind, createRowOfAttribute> {
  using TableRowCommand::TableRowCommand;
};
class TableDeleteRowAttributeCommand final : public TableRowCommand<AttributeKind, deleteRowOfAttribute> {
  using TableRowCommand::TableRowCommand;
};
class TableSelectRowsAttributeCommand final : public TableRowCommand<AttributeKind, selectRowOfAttribute> {
  using TableRowCommand::TableRowCommand;
};

}  // namespace zyncmd
