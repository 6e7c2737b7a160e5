// For attributes with a table of rows, one of which is selected: the sheet shows what stands behind that one.
#pragma once

#include <cstddef>

#include "data/RowTable.h"

// Gives the entries of a field what the user has changed. `row` is the one that he has selected, and stays the same
// entry where others above it go. False: no row has changed.
template <class Row, class Table, class Field>
bool takeRowEdits(const zyndata::RowTable<Row, Table>& table, Field& field, int& row) {
  const bool isSameRow = row == field.selectedRow();
  if (!table.takeEdits(field.entries)) return false;
  const std::ptrdiff_t place = field.selectedRow();
  if (isSameRow && place >= 0) row = static_cast<int>(place);
  return true;
}
