// The CSV file from which a chart or a table is filled. The name stays chosen until the setting's states are reset.
#pragma once

#include "data/StringProperty.h"
#include "files/CsvImportReader.h"

namespace zyndata {

class CSVImportProperty : public Property {
 public:
  explicit CSVImportProperty(unsigned id) : Property(id, "csvImport", ValueType::list) {}

  void setFileName(const std::string& name) { fileName_.setValue(name); }
  bool isFileNameChanged() const { return fileName_.isModified(); }

  // Append to the rows; false without a chosen file, or when it does not hold a proper table.
  bool importNumbers(CsvImportReader::NumberTable& rows) const {
    std::string name;
    return fileName_.getModifiedValue(name) && reader_.readCsvNumbers(name, rows);
  }
  bool importTexts(CsvImportReader::TextTable& rows) const {
    std::string name;
    return fileName_.getModifiedValue(name) && reader_.readCsvImportFile(name, rows);
  }

 private:
  StringProperty fileName_{0, "csvImportFileName"};
  CsvImportReader reader_;
};

}  // namespace zyndata
