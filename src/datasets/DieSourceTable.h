// What the two source tables of a die share. They are members of the die's data set, and a CSV file can replace all
// their rows.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "data/NumericValue.h"
#include "data/TableProperty.h"
#include "files/CsvImportReader.h"

namespace zyndata {

class DieSourceTable : public TableProperty {
 public:
  using CsvRows = CsvImportReader::TextTable;

  // Takes the file's numbers in the units shown at present. A file that cannot be read, that the data set's `validate`
  // refuses or that does not fit the table changes nothing, and the user is told why.
  bool importCsv(const std::string& fileName);
  const CsvRows& getCsvRows() const { return csvRows_; }  // what `validate` looks at; empty outside an import
  bool hasImportFailed() const { return importFailed_; }  // the last file could not be read

  void setModified() { state = ValueState::changed; }
  void deleteRow(std::size_t index) override;  // its change has a row without cells
  bool merge(const Property& other) override;
  // Shows the sources of one die of a selection that has others too, until new ones take their place.
  bool isMixed() const { return differs_ && state != ValueState::changed; }

 protected:
  DieSourceTable(DataSet& owner, unsigned id, std::string_view name);

  // How many fields each of the rows must have; 0: the table cannot take them.
  virtual std::size_t countColumns(const CsvRows& rows) const = 0;
  virtual void replaceRows(const CsvRows& rows) = 0;

  static Number& numberIn(const TableRow& row, std::size_t column) { return static_cast<Number&>(*row[column]); }

  DataSet& owner_;

 private:
  bool fits(const CsvRows& rows) const;
  bool hasCellsOf(const DieSourceTable& other) const;

  CsvRows csvRows_;
  bool importFailed_ = false, differs_ = false;
};

}  // namespace zyndata
