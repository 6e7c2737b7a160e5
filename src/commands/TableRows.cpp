/*
 * Carries out one edit on a table of a property sheet. For a script, readTable turns the element
 * into arguments, readTableRow turns these into a table name and a row, and changeTable finds the
 * table and calls the edit's function. For a table already at hand, describeTable writes the same
 * arguments. An edit that cannot be made answers false and leaves its reason in a note.
 */
#include "commands/TableRows.h"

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

bool appendRow(TableProperty& table, int) {
  if (table.canAppendRow()) {
    table.appendRow();
    return true;
  }
  // The table has just refused, so a count below the maximum leaves the last row as the reason: 5
  // rows of 5 are full, 3 of 5 wait for the last one to be completed.
  const bool isFull = table.getNumberOfRows() >= table.getMaximumNumberOfRows();
  noteOf(table, isFull ? "takes no more rows" : "has a last row that is not complete yet");
  return false;
}

bool deleteRow(TableProperty& table, int row) {
  if (table.isRowCountFixed()) {
    noteOf(table, "keeps its rows");
    return false;
  }
  table.deleteRow(static_cast<std::size_t>(row));
  const bool existed = table.isModified();  // an empty one may stand there for the first entry alone
  if (!existed) noteOf(table, "has no row " + std::to_string(row));
  return existed;
}

bool selectRow(TableProperty& table, int row) {
  // -1 stands for no row and goes to the table unchecked. Other negative numbers must fail before
  // the cast, which would turn them into huge positions.
  const bool exists = row == -1 || (row >= 0 && table.getRow(static_cast<std::size_t>(row)));
  exists ? table.selectRow(row) : noteOf(table, "has no row " + std::to_string(row));
  return exists;
}

void describeTable(CommandArguments& arguments, const TableProperty& table, std::optional<int> row) {
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, table.key.name);
  if (row) append<zynscript::RowCommandArgument>(arguments, argumentNames::row, table.key.name, *row);
}

bool readTable(CommandArguments& arguments, const zynscript::XMLNode& element, const TableRowEdit& edit) {
  append<SimpleCommandArgument>(arguments, argumentNames::propertyName, element);
  if (!edit.hasRow) return true;
  append<SimpleCommandArgument>(arguments, argumentNames::row, element);
  // Just the answer counts here. The number is dropped, since readTableRow takes it from the
  // arguments later.
  int row;
  return element.getAttribute(argumentNames::row, row);
}

TableRowName readTableRow(const CommandArguments& arguments) {
  TableRowName named;
  readArgument(arguments, argumentNames::propertyName, named.table);
  readArgument(arguments, argumentNames::row, named.row);
  return named;
}

bool changeTable(const zyndata::PropertySheet* sheet, const TableRowName& named, const TableRowEdit& edit) {
  auto* const table = zynscript::findOnSheet<TableProperty>(sheet, named.table, "table");
  return table && edit.change(*table, named.row);
}

}  // namespace zyncmd
