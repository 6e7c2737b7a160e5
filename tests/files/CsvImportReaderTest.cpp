/*
 * Writes small CSV texts to a temporary file, reads them back and compares the table, the return
 * value and the reported messages. One path and one message list serve a whole test, so a loop has
 * to rewrite the file and clear the messages before it reads again.
 */
#include <gmock/gmock.h>

#include "files/CsvImportReader.h"
#include "support/DecimalComma.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using testing::ElementsAre;

namespace {

struct CsvImport : testing::Test {
  std::vector<std::string> reports() const {
    std::vector<std::string> texts;
    for (const ModelMessage& message : messages.all) {
      EXPECT_EQ(message.category, 18000u);
      texts.push_back(std::to_string(message.number) + " " + message.text.value_or(""));
    }
    return texts;
  }

  TemporaryDirectory folder;
  std::string path = folder.path / "import.csv";
  ModelMessages messages;
};

}  // namespace

TEST_F(CsvImport, FieldsAndRejections) {
  using Table = CsvImportReader::TextTable;
  // Separators with nothing between them make no field, so "1,,2" has two, but a blank between two
  // separators is rejected. Quotes do not protect a comma: 'b,c' becomes two fields.
  const struct {
    const char* text;
    Table table;
    std::vector<std::string> reports;
  } cases[] = {
      {"", {}, {}},
      {"1, 2 ,3\r\n4,5,6\n", {{"1", "2", "3"}, {"4", "5", "6"}}, {}},
      {"1,,2\n,1,2,\n1,2, ", {{"1", "2"}, {"1", "2"}, {"1", "2"}}, {}},
      {"\na,'b,c'", {{}, {"a", "'b", "c'"}}, {}},
      {"1,2,3\n1, ,2\n", {}, {"2 2"}},
      {"x,y\n1,2,3\n", {}, {"3 2"}},
      {"x,y\n\n", {}, {"3 2"}},
  };
  for (const auto& c : cases) {
    messages.all.clear();
    writeTextFile(path, c.text);
    Table table;
    EXPECT_EQ(CsvImportReader().readCsvImportFile(path, table), c.reports.empty()) << c.text;
    EXPECT_EQ(table, c.table) << c.text;
    EXPECT_EQ(reports(), c.reports) << c.text;
  }
}

TEST_F(CsvImport, BadLinesCanBeSkipped) {
  writeTextFile(path, "1,2\n3\n4, ,5\n6,7");
  CsvImportReader reader;
  reader.setSkipBadLines(true);
  CsvImportReader::TextTable table;
  EXPECT_TRUE(reader.readCsvImportFile(path, table));
  EXPECT_THAT(table, ElementsAre(ElementsAre("1", "2"), ElementsAre("6", "7")));
  EXPECT_THAT(reports(), ElementsAre("3 2", "2 2"));
}

TEST_F(CsvImport, NumbersDoNotDependOnTheLocale) {
  const DecimalComma locale;
  writeTextFile(path, "time;power\n1,5;2.5\n1e3;1e999");
  // The row with 7 stays, as rows are added behind it. Texts and 1e999, too large for a double,
  // become 0.
  CsvImportReader::NumberTable table{{7}};
  EXPECT_FALSE(CsvImportReader(';').readCsvNumbers(path, table));
  EXPECT_THAT(table, ElementsAre(ElementsAre(7), ElementsAre(0, 0), ElementsAre(1.5, 2.5), ElementsAre(1000, 0)));
  EXPECT_THAT(reports(), ElementsAre("6 1 <time>", "6 1 <power>", "6 3 <1e999>"));
}

TEST_F(CsvImport, WhatIsNoCsvFileLeavesTheTable) {
  // Its second line has one character more than a million.
  writeTextFile(path, "1,2\n" + std::string(1'000'001, 'x'));
  CsvImportReader::TextTable table{{"before"}};
  for (const std::string& file : {path, std::string("/dev/zero"), folder.path.string(), path + ".missing"}) {
    messages.all.clear();
    EXPECT_FALSE(CsvImportReader().readCsvImportFile(file, table));
    EXPECT_THAT(table, ElementsAre(ElementsAre("before")));
    EXPECT_THAT(reports(), ElementsAre("1 " + file));
  }
}
