// The commands that change settings of attributes: one value, and the rows of a table.
#pragma once

#include "commands/ModifyPropertyCommand.h"
#include "commands/TableRowCommand.h"

namespace zyncmd {

// Variables rather than literals, because a string literal cannot be a template argument.
inline constexpr std::string_view modifyAttribute{"modify_attribute"},
    modifyRowOfAttribute{"table_modify_row_attribute"};

// The inherited constructors keep the access they have in the base, although the using declaration
// stands in the private part of the class.
class ModifyAttributePropertyCommand final
    : public ModifyPropertyCommand<AttributeKind, zynscript::NewValueCommandArgument, modifyAttribute> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};
// Differs from the command above only in its name and in the class of the argument that carries
// the new value.
class TableModifyRowAttributeCommand final
    : public ModifyPropertyCommand<AttributeKind, zynscript::NewTableValueCommandArgument, modifyRowOfAttribute> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};

// Each entry ties a command name to the function that does the edit. Only the creating one sets
// the third member; the others take its default.
inline constexpr TableRowEdit createRowOfAttribute{"table_create_row_attribute", appendRow, false},
    deleteRowOfAttribute{"table_delete_row_attribute", deleteRow},
    selectRowOfAttribute{"table_select_rows_attribute", selectRow};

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
