// The commands on tables in the settings of geometry: a new row at the end, a row less, and the new value of a cell.
#pragma once

#include "commands/ModifyPropertyCommand.h"
#include "commands/TableRowCommand.h"

namespace zyncmd {

inline constexpr TableRowEdit createRowOfGeometry{"table_create_row_geometry", appendRow, false},
    deleteRowOfGeometry{"table_delete_row_geometry", deleteRow};

class TableCreateRowGeometryCommand final : public TableRowCommand<GeometryKind, createRowOfGeometry> {
  using TableRowCommand::TableRowCommand;
};
class TableDeleteRowGeometryCommand final : public TableRowCommand<GeometryKind, deleteRowOfGeometry> {
  using TableRowCommand::TableRowCommand;
};

inline constexpr std::string_view modifyRowOfGeometry{"table_modify_row_geometry"};

class TableModifyRowGeometryCommand final
    : public ModifyPropertyCommand<GeometryKind, zynscript::NewTableValueCommandArgument, modifyRowOfGeometry> {
  using ModifyPropertyCommand::ModifyPropertyCommand;
};

}  // namespace zyncmd
