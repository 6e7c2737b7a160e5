// The commands on tables in the settings of geometry: a new row at the end, a row less, and the new value of a cell.
#pragma once

#include "commands/ModifyPropertyCommand.h"
#include "commands/TableRowCommand.h"

namespace zyncmd {

class TableCreateRowGeometryCommand final : public TableRowCommand<GeometryKind> {
 public:
  static constexpr std::string_view description_ = "table_create_row_geometry";

  explicit TableCreateRowGeometryCommand(const zyndata::TableProperty& table);
  explicit TableCreateRowGeometryCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool change(zyndata::TableProperty& table) override { return appendRow(table); }
};

class TableDeleteRowGeometryCommand final : public TableRowCommand<GeometryKind> {
 public:
  static constexpr std::string_view description_ = "table_delete_row_geometry";

  TableDeleteRowGeometryCommand(const zyndata::TableProperty& table, int row);
  explicit TableDeleteRowGeometryCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  bool change(zyndata::TableProperty& table) override { return deleteRow(table, arguments), true; }
};

class TableModifyRowGeometryCommand final : public ModifyPropertyCommand<GeometryKind> {
 public:
  static constexpr std::string_view description_ = "table_modify_row_geometry";

  TableModifyRowGeometryCommand(const zyndata::TableProperty& table, int row, int column);
  explicit TableModifyRowGeometryCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);
};

}  // namespace zyncmd
