// What scripts do to the rows of a table, in the settings of geometry, of attributes and of the solver alike.
#pragma once

#include <optional>

#include "data/TableProperty.h"
#include "zynscript/CommandArguments.h"

namespace zyncmd {

// A command on a table: its name in scripts, and its change of the table that the arguments name. False: it cannot be
// made, and a note says why.
struct TableRowEdit {
  std::string_view name;
  bool (*change)(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments);
  bool hasRow = true;       // it names one
  bool needsNames = false;  // an element that names no node makes no command
};

// False, while the table takes no further row.
bool appendRow(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments);
// One past the end is noted, and deleted where another of the edited objects has it. That counts as done.
bool deleteRow(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments);
bool selectRow(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments);  // that one alone

// The arguments for a table that a window has changed, and those of an element. False: it lacks the row.
void describeTable(zynscript::CommandArguments& arguments, const zyndata::TableProperty& table, std::optional<int> row);
bool readTable(zynscript::CommandArguments& arguments, const zynscript::XMLNode& element, const TableRowEdit& edit);
// Makes the change on the table that the arguments name, among those of a sheet, which may be null. A note says why
// not.
bool changeTable(const zyndata::PropertySheet* sheet, const zynscript::CommandArguments& arguments,
                 const TableRowEdit& edit);

}  // namespace zyncmd
