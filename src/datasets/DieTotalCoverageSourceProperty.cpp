/*
 * Holds a die's power as a grid of cells and converts it to and from a flat list, row by row.
 * Columns are set up before rows, because a row's cells follow the columns. The grow and shrink
 * methods resize the table in place and mark it changed, while an import rebuilds it and also sets
 * the two division counts. The free functions at the end link the table and its undo value to the
 * model's grid.
 */
#include "datasets/DieTotalCoverageSourceProperty.h"

#include "files/NumberText.h"

namespace zyndata {

DieTotalCoverageSourceProperty::DieTotalCoverageSourceProperty(DataSet& owner, unsigned id, std::string_view name,
                                                               UnitEnum& powerUnit, Count& numberInX, Count& numberInY)
    : DieSourceTable(owner, id, name),
      changedPowers(owner, id + changedRowsOffset, "changedPowers"),
      powerUnit_(powerUnit),
      numberInX_(numberInX),
      numberInY_(numberInY) {
  thirdTableOption_ = true;
  widthOfEachColumn_ = 70;
}

void DieTotalCoverageSourceProperty::clearTable() {
  deleteAllRows();
  deleteAllColumns();
}

bool DieTotalCoverageSourceProperty::addColumns(std::size_t count) {
  // Subtracting instead of adding keeps a huge count from overflowing the sum. It relies on the
  // table never having more than largestTable columns, since the difference is unsigned.
  if (count > largestTable - columns_.size()) return false;
  columns_.insert(columns_.end(), count, TableColumnSpecification("UNSEEN_STRING", powerUnit_));
  return true;
}

void DieTotalCoverageSourceProperty::setPowerValues(const std::vector<double>& values, std::size_t columns,
                                                    std::size_t rows) {
  clearTable();
  // The test for zero columns must stand before the remainder, which would divide by zero. Six
  // values in 3 columns and 2 rows pass; seven leave a remainder of 1, so the columns are made but
  // no row is. Dividing also avoids a product of columns and rows that could overflow.
  if (addColumns(columns) && columns > 0 && values.size() % columns == 0 && values.size() / columns == rows) {
    rows_.reserve(rows);
    // Each pass takes one row's values off the front, and the exact division above ensures that
    // the last slice is full.
    for (std::span<const double> rest = values; !rest.empty(); rest = rest.subspan(columns)) {
      fillRowFromValues(rest.first(columns), createRow());
    }
  }
  setLoaded();
}

bool DieTotalCoverageSourceProperty::fillRowFromValues(std::span<const double> values, TableRow& row) {
  // A row without cells is refused even if there are no values either.
  if (row.empty() || row.size() != values.size()) return false;
  for (std::size_t column = 0; column < row.size(); ++column) {
    numberIn(row, column).initValue(values[column]);
    numberIn(row, column).limits.setMinimum(0, LimitKind::inclusive);
  }
  return true;
}

void DieTotalCoverageSourceProperty::zeroRow(TableRow& row) {
  for (const Cell& cell : row) static_cast<Number&>(*cell).setValue(0);
}

// On false the caller's list is left as it was. Otherwise it holds the cells row by row, the order
// setPowerValues reads.
bool DieTotalCoverageSourceProperty::getPowerValues(std::vector<double>& values) const {
  if (state != ValueState::changed) return false;
  values.clear();
  values.reserve(rows_.size() * columns_.size());
  for (const auto& row : rows_) {
    for (const Cell& cell : *row) values.push_back(static_cast<const Number&>(*cell).value);
  }
  // Keeps the length at rows times columns even if a row has another number of cells, because take
  // hands out those two counts with the values.
  values.resize(rows_.size() * columns_.size());
  return true;
}

void DieTotalCoverageSourceProperty::scalePower(double factor) {
  for (const auto& row : rows_) {
    for (const Cell& cell : *row) {
      auto& power = static_cast<Number&>(*cell);
      power.setStoredValue(power.value * factor);
    }
  }
}

TableRow& DieTotalCoverageSourceProperty::addRow(std::size_t position) {
  TableRow& row = DieSourceTable::addRow(position);
  zeroRow(row);
  return row;
}

// Going from 2 to 4 columns appends cells 2 and 3 to each row, both at zero. If the limit refuses
// the new columns, nothing changes and the table is not marked. The column specifications come
// first because the cells are created from them.
void DieTotalCoverageSourceProperty::growColumns(std::size_t count) {
  const std::size_t before = columns_.size();
  if (count > before && !addColumns(count - before)) return;
  for (const auto& row : rows_) {
    row->reserve(columns_.size());
    for (std::size_t column = before; column < columns_.size(); ++column) {
      row->push_back(columns_[column].createCell());
      numberIn(*row, row->size() - 1).setValue(0);
    }
  }
  setModified();
}

void DieTotalCoverageSourceProperty::shrinkColumns(std::size_t count) {
  // Each list is compared with its own length, since a row may be shorter than the column list and
  // erasing from beyond its end would be undefined.
  const auto cutTo = [count](auto& list) {
    if (count < list.size()) list.erase(list.begin() + static_cast<std::ptrdiff_t>(count), list.end());
  };
  cutTo(columns_);
  for (const auto& row : rows_) cutTo(*row);
  setModified();
}

// May stop short of the count when the table takes no more rows, so the caller should look at the
// row count afterwards.
void DieTotalCoverageSourceProperty::growRows(std::size_t count) {
  while (rows_.size() < count && canAppendRow()) appendRow();
  setModified();
}

// Removes from the end, so the remaining rows keep their indexes. The loop runs only while there
// is a row, so the index cannot wrap below zero.
void DieTotalCoverageSourceProperty::shrinkRows(std::size_t count) {
  while (rows_.size() > count) deleteRow(rows_.size() - 1);
  setModified();
}

// The first line sets the width for all the others. Zero, for an empty file or one that is too
// wide, makes the base class refuse the import.
std::size_t DieTotalCoverageSourceProperty::countColumns(const CsvRows& rows) const {
  const std::size_t columns = rows.empty() ? 0 : rows.front().size();
  return columns <= largestTable ? columns : 0;
}

// The file has at least one line here and no more than largestTable fields in each, or
// countColumns would have given 0. So front() is valid and the columns fit into the cleared table.
void DieTotalCoverageSourceProperty::replaceRows(const CsvRows& rows) {
  clearTable();
  addColumns(rows.front().size());
  // The counts must follow the new table: 2 lines of 4 fields give 4 in X and 2 in Y.
  numberInX_.setValue(static_cast<int>(columns_.size()));
  numberInY_.setValue(static_cast<int>(rows.size()));
  rows_.reserve(rows.size());
  for (const auto& fields : rows) {
    const TableRow& row = appendRow();
    for (std::size_t column = 0; column < row.size(); ++column) {
      numberIn(row, column).setValue(doubleFromText(fields[column]));
    }
  }
}

void load(DieTotalCoverageSourceProperty& setting, const DiePowerGrid& grid) {
  setting.setPowerValues(grid.powers, grid.columns, grid.rows);
}

// Stores nothing for equal grids. The sizes kept are those from before the change, as the powers
// alone do not tell how they divide into rows.
void keep(DieTotalCoverageSourceProperty& setting, const DiePowerGrid& before, const DiePowerGrid& now) {
  if (!(before == now))
    setting.changedPowers.setStoredValue({{before.powers, now.powers}, before.columns, before.rows});
}

bool take(const DieTotalCoverageSourceProperty& setting, DiePowerGrid& grid) {
  // An undo change takes precedence over edits in the table and brings its own sizes, since the
  // table's may differ from them.
  if (setting.changedPowers.isModified()) {
    const DiePowerChange& change = setting.changedPowers.value;
    change.powers.takeBack(grid.powers);
    return grid.columns = change.columns, grid.rows = change.rows, true;
  }
  if (!setting.getPowerValues(grid.powers)) return false;
  grid.columns = setting.getColumns().size();
  grid.rows = setting.getNumberOfRows();
  return true;
}

}  // namespace zyndata
