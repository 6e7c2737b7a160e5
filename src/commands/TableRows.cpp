#include "commands/TableRows.h"

#include <string>

#include "commands/ArgumentNames.h"
#include "zynscript/CommandArguments.h"

namespace zyncmd {
namespace {

void noteOf(const zyndata::TableProperty& table, const std::string& text) {
  zynscript::note('"' + std::string(table.key.name) + "\" " + text);
}

}  // namespace

bool appendRow(zyndata::TableProperty& table) {
  if (table.canAppendRow()) {
    table.appendRow();
    return true;
  }
  const bool isFull = table.getNumberOfRows() >= table.getMaximumNumberOfRows();
  noteOf(table, isFull ? "takes no more rows" : "has a last row that is not complete yet");
  return false;
}

void deleteRow(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments) {
  int row = -1;
  if (!readArgument(arguments, argumentNames::row, row) || row < 0) return;
  const auto index = static_cast<std::size_t>(row);
  if (table.isRowCountFixed()) return noteOf(table, "keeps its rows");
  if (table.getRow(index)) return table.deleteRow(index);
  noteOf(table, "has no row " + std::to_string(row));
  table.recordRowChange(index, false);
}

}  // namespace zyncmd
