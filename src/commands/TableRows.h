// What scripts do to the rows of a table, in the settings of geometry, of attributes and of the solver alike.
#pragma once

#include <optional>
#include <string>

#include "data/TableProperty.h"
#include "zynscript/CommandArguments.h"

namespace zyncmd {

// What the arguments of such a command name.
struct TableRowName {
  std::string table;
  int row = -1;
};

// A command on a table: its name in scripts, and its change of the table. False: it cannot be made, and a note says
// why.
struct TableRowEdit {
  std::string_view name;
  bool (*change)(zyndata::TableProperty& table, int row);
  bool hasRow = true;  // it names one
};

bool appendRow(zyndata::TableProperty& table, int row);  // false, while the table takes no further one
bool deleteRow(zyndata::TableProperty& table, int row);
bool selectRow(zyndata::TableProperty& table, int row);  // that one alone

// The arguments for a table that a window has changed, and those of an element. False: it lacks the row.
void describeTable(zynscript::CommandArguments& arguments, const zyndata::TableProperty& table, std::optional<int> row);
bool readTable(zynscript::CommandArguments& arguments, const zynscript::XMLNode& element, const TableRowEdit& edit);
TableRowName readTableRow(const zynscript::CommandArguments& arguments);
// Makes the change on the table of that name among those of a sheet, which may be null. A note says why not.
bool changeTable(const zyndata::PropertySheet* sheet, const TableRowName& named, const TableRowEdit& edit);

}  // namespace zyncmd
