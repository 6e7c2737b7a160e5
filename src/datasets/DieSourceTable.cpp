#include "datasets/DieSourceTable.h"

#include "base/ModelMessageSink.h"
#include "data/DataSet.h"

namespace zyndata {

DieSourceTable::DieSourceTable(DataSet& owner, unsigned id, std::string_view name)
    : TableProperty(owner, id, name), owner_(owner) {
  setTableFlag(true);
  setRowsCountAsContent(false);
  setIncompleteRowsAllowed(true);
}

void DieSourceTable::deleteRow(std::size_t index) {
  if (TableRow* row = getRow(index)) row->clear();
  TableProperty::deleteRow(index);
}

bool DieSourceTable::fits(const CsvRows& rows) const {
  std::optional<std::size_t> bad = findMisshapenRow(rows);
  const std::size_t most = getMaximumNumberOfRows();
  if (rows.size() > most && bad.value_or(most) >= most) bad = most;
  if (!bad) return true;
  constexpr unsigned badRow = 5;
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, badRow,
                         std::to_string(*bad + 1).c_str());
  return false;
}

bool DieSourceTable::importCsv(const std::string& fileName) {
  CsvRows rows;
  importFailed_ = !CsvImportReader().readCsvImportFile(fileName, rows);
  if (importFailed_) return false;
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
