/*
 * Cuts each line at the separators, trims the fields and appends them to the table as a row.
 * Numbers take the same way through a table of texts, and are converted only after the whole file
 * has been read.
 */
#include "files/CsvImportReader.h"

#include <boost/algorithm/string/trim.hpp>
#include <boost/tokenizer.hpp>

#include "base/ModelMessageSink.h"
#include "files/NumberText.h"
#include "files/OSFile.h"

namespace {

enum Rejection { unreadableFile = 1, emptyField = 2, wrongFieldCount = 3, noNumber = 6 };

constexpr std::size_t longestLine = 1'000'000;  // no CSV file has longer ones

bool reject(Rejection why, const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, why, text.c_str());
  return false;
}

}  // namespace

bool CsvImportReader::readCsvImportFile(const std::string& fileName, TextTable& table,
                                        std::size_t expectedColumns) const {
  OSFile file(fileName);
  if (!file.isRegularFile() || !file.open(FileMode::read, true)) return reject(unreadableFile, fileName);
  const std::size_t before = table.size();
  std::size_t rowNumber = 1;
  std::string line;
  // One character more than allowed is asked for, so that a line that is too long shows by its
  // size and ends the loop.
  while (file.readLine(line, longestLine + 1) && line.size() <= longestLine) {
    std::vector<std::string> row;
    if (checkCsvLine(line, row, expectedColumns, rowNumber)) {
      table.push_back(std::move(row));
      ++rowNumber;
    } else if (!skipBadLines_) {
      table.clear();
      return false;
    }
  }
  // Only the end of the file is success. Otherwise the rows of this file go, and those the caller
  // had before stay.
  if (file.isEndOfFile()) return true;
  table.resize(before);
  return reject(unreadableFile, fileName);
}

bool CsvImportReader::checkCsvLine(const std::string& line, std::vector<std::string>& row, std::size_t& expectedColumns,
                                   std::size_t rowNumber) const {
  // Separators in a row make no empty field, so "1,,2" has two fields. One of blanks is still
  // found: "1, ,2" is rejected, while in "1,2, " the last is ignored.
  const boost::tokenizer fields(line, boost::char_separator<char>(separators_.c_str()));
  for (auto field = fields.begin(); field != fields.end();) {
    std::string text = boost::trim_copy(*field, std::locale::classic());
    const bool isLast = ++field == fields.end();
    if (!text.empty()) {
      row.push_back(std::move(text));
    } else if (!isLast) {
      return reject(emptyField, toString(rowNumber));
    }
  }
  // Holds for the lines that follow in this file; a line without fields leaves it 0.
  if (expectedColumns == 0) expectedColumns = row.size();
  return row.size() == expectedColumns || reject(wrongFieldCount, toString(rowNumber));
}

bool CsvImportReader::readCsvNumbers(const std::string& fileName, NumberTable& table,
                                     std::size_t expectedColumns) const {
  TextTable texts;
  if (!readCsvImportFile(fileName, texts, expectedColumns)) return false;
  bool allNumbers = true;
  for (std::size_t i = 0; i < texts.size(); ++i) {
    std::vector<double>& row = table.emplace_back();
    row.reserve(texts[i].size());
    for (const std::string& cell : texts[i]) {
      const std::optional<double> value = parseCsvNumber(cell);
      // Conversion goes on after a rejected cell, so that each one is reported, and the 0 keeps
      // later cells in their columns.
      if (!value) allNumbers = reject(noNumber, toString(i + 1) + " <" + cell + ">");
      row.push_back(value.value_or(0));
    }
  }
  return allNumbers;
}
