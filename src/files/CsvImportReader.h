// Reads the files from which users of programs fill curves and tables: one row a line, fields between separators, no
// header, no quoting, and as many fields in each line. What it rejects it tells the user, and answers false.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

class CsvImportReader {
 public:
  using TextTable = std::vector<std::vector<std::string>>;
  using NumberTable = std::vector<std::vector<double>>;

  explicit CsvImportReader(char separator = ',') : separators_(1, separator) {}

  // Drops lines that are wrong, instead of giving up and emptying the whole table.
  void setSkipBadLines(bool skip) { skipBadLines_ = skip; }

  // Both append to the table. Given no count of columns, the first line with fields sets it.
  bool readCsvImportFile(const std::string& fileName, TextTable& table, std::size_t expectedColumns = 0) const;
  // A cell that is no number becomes 0.
  bool readCsvNumbers(const std::string& fileName, NumberTable& table, std::size_t expectedColumns = 0) const;

 private:
  bool checkCsvLine(const std::string& line, std::vector<std::string>& row, std::size_t& expectedColumns,
                    std::size_t rowNumber) const;

  std::string separators_;  // each of them ends a field; several in a row count as one
  bool skipBadLines_ = false;
};
