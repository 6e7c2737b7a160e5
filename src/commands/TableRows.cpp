#include "commands/TableRows.h"

#include <string>

#include "commands/ArgumentNames.h"

namespace zyncmd {
namespace {

using zyndata::TableProperty;
using zynscript::append;
using zynscript::CommandArguments;
using zynscript::SimpleCommandArgument;

void noteOf(const TableProperty& table, const std::string& text) {
  zynscript::note('"' + std::string(table.key.name) + "\" " + text);
}

}  // namespace

bool appendRow(TableProperty& table, const CommandArguments&) {
  if (table.canAppendRow()) {
    table.appendRow();
    return true;
  }
  const bool isFull = table.getNumberOfRows() >= table.getMaximumNumberOfRows();
  noteOf(table, isFull ? "takes no more rows" : "has a last row that is not complete yet");
  return false;
}

bool deleteRow(TableProperty& table, const CommandArguments& arguments) {
  int row = -1;
  if (!readArgument(arguments, argumentNames::row, row) || row < 0) return true;
  const auto index = static_cast<std::size_t>(row);
  if (table.isRowCountFixed()) {
    noteOf(table, "keeps its rows");
  } else if (table.getRow(index)) {
    table.deleteRow(index);
  } else {
    noteOf(table, "has no row " + std::to_string(row));
    table.recordRowChange(index, false);
  }
  return true;
}

bool selectRow(TableProperty& table, const CommandArguments& arguments) {
  int row = -1;
  if (!readArgument(arguments, argumentNames::row, row)) return false;
  const bool exists = row == -1 || (row >= 0 && table.getRow(static_cast<std::size_t>(row)));
  exists ? table.selectRow(row) : noteOf(table, "has no row " + std::to_string(row));
  return exists;
}

void describeTable(CommandArguments& arguments, const TableProperty& table, std::optional<int> row) {
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, table.key.name);
  if (row) append<SimpleCommandArgument>(arguments, argumentNames::row, *row);
}

bool readTable(CommandArguments& arguments, const zynscript::XMLNode& element, const TableRowEdit& edit) {
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, element);
  if (!edit.hasRow) return true;
  append<SimpleCommandArgument>(arguments, argumentNames::row, element);
  int row;
  return element.getAttribute(argumentNames::row, row);
}

bool changeTable(const zyndata::PropertySheet* sheet, const CommandArguments& arguments, const TableRowEdit& edit) {
  std::string name;
  readArgument(arguments, argumentNames::propertyName, name);
  auto* const table = dynamic_cast<TableProperty*>(zynscript::getPropertyFromName(sheet, name));
  if (!table) zynscript::note("no table is named \"" + name + '"');
  return table && edit.change(*table, arguments);
}

}  // namespace zyncmd
