/*
 * Checks that an import without a file fails for numbers and texts alike, and that a chosen file
 * can be read either way.
 */
#include <gtest/gtest.h>

#include "data/CSVImportProperty.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using namespace zyndata;

TEST(CSVImportProperty, ReadsTheFileThatWasChosen) {
  CSVImportProperty import(0);
  CsvImportReader::NumberTable numbers;
  CsvImportReader::TextTable texts;
  EXPECT_FALSE(import.isFileNameChanged());
  EXPECT_FALSE(import.importNumbers(numbers));
  EXPECT_FALSE(import.importTexts(texts));

  const TemporaryDirectory folder;
  const std::string file = folder.path / "rows.csv";
  writeTextFile(file, "1,2.5\n3,4\n");
  import.setFileName(file);
  EXPECT_TRUE(import.isFileNameChanged());
  EXPECT_TRUE(import.importNumbers(numbers));
  // The same two rows are read twice: as numbers, and as texts that keep the characters of the
  // file, such as 2.5.
  EXPECT_EQ(numbers, (CsvImportReader::NumberTable{{1, 2.5}, {3, 4}}));
  EXPECT_TRUE(import.importTexts(texts));
  EXPECT_EQ(texts, (CsvImportReader::TextTable{{"1", "2.5"}, {"3", "4"}}));

  import.setFileName("");  // chosen, but no file
  EXPECT_TRUE(import.isFileNameChanged());
}
