// What scripts do to the rows of a table, in the settings of geometry, of attributes and of the solver alike.
#pragma once

#include "data/TableProperty.h"
#include "zynscript/Command.h"

namespace zyncmd {

// False, with a note, while the table takes no further row.
bool appendRow(zyndata::TableProperty& table);
// Deletes the row that the arguments name. One past the end is noted, and deleted where another of the edited objects
// has it.
void deleteRow(zyndata::TableProperty& table, const zynscript::CommandArguments& arguments);

}  // namespace zyncmd
