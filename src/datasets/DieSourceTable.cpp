/*
 * Does the work common to a die's source tables: CSV import, row deletion and comparison across a
 * selection. An import reads the file, lets the data set validate it, checks its shape and only
 * then has the derived class replace its rows. The derived class also says how many fields a line
 * must have.
 */
#include "datasets/DieSourceTable.h"

#include <algorithm>

#include "base/ModelMessageSink.h"
#include "data/DataSet.h"

namespace zyndata {

DieSourceTable::DieSourceTable(DataSet& owner, unsigned id, std::string_view name)
    : TableProperty(owner, id, name), owner_(owner) {
  setTableFlag(true);
  setRowsCountAsContent(false);
  setIncompleteRowsAllowed(true);
}

// The cells go before the row does, so the base class deletes an empty row. An index without a row
// skips the clearing.
void DieSourceTable::deleteRow(std::size_t index) {
  if (TableRow* row = getRow(index)) row->clear();
  TableProperty::deleteRow(index);
}

bool DieSourceTable::merge(const Property& other) {
  const auto* const table = dynamic_cast<const DieSourceTable*>(&other);
  // Once set, the flag stays set through later merges. A property of another type does not affect
  // it.
  differs_ = differs_ || (table && !hasCellsOf(*table));
  return mergePresence(other);
}

bool DieSourceTable::hasCellsOf(const DieSourceTable& other) const {
  const auto sameCell = [](const Cell& a, const Cell& b) { return a->valueEquals(*b); };
  // Tables with different numbers of rows or cells are unequal as well.
  return std::ranges::equal(rows_, other.rows_,
                            [&](const auto& a, const auto& b) { return std::ranges::equal(*a, *b, sameCell); });
}

bool DieSourceTable::fits(const CsvRows& rows) const {
  const std::size_t columns = countColumns(rows), most = std::min(rows.size(), getMaximumNumberOfRows());
  std::size_t fitting = 0;
  while (columns > 0 && fitting < most && rows[fitting].size() == columns) ++fitting;
  // Otherwise the first row that does not fit is reported, counted from 1: if the second has a
  // wrong number of fields, fitting is 1 and the message says 2. With too many rows it is the
  // first beyond the maximum.
  if (columns > 0 && fitting == rows.size()) return true;
  constexpr unsigned badRow = 5;
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, badRow,
                         std::to_string(fitting + 1).c_str());
  return false;
}

bool DieSourceTable::importCsv(const std::string& fileName) {
  CsvRows rows;
  importFailed_ = !CsvImportReader().readCsvImportFile(fileName, rows);
  if (importFailed_) return false;
  // Must be filled before validate runs, as the data set looks at these rows through getCsvRows.
  csvRows_ = std::move(rows);
  const bool accepted = owner_.validate() && fits(csvRows_);
  if (accepted) {
    replaceRows(csvRows_);
    setModified();
  }
  csvRows_ = {};
  return accepted;
}

}  // namespace zyndata
