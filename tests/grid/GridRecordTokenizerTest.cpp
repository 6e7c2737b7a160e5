#include <gmock/gmock.h>

#include "grid/GridRecordTokenizer.h"

namespace {

using testing::ElementsAre;

const std::string serialText = "00112233445566778899aabbccddeeff";

TEST(GridRecordTokenizer, KeepsTheRestOfTheLineAsTheLastToken) {
  GridRecordTokenizer tokenizer;
  tokenizer.setText("  1   0  ");
  EXPECT_TRUE(tokenizer.split(2));
  EXPECT_THAT(tokenizer.getTokens(), ElementsAre("1", "0  "));
  tokenizer.setText("two words");
  EXPECT_FALSE(tokenizer.split(3));
  EXPECT_THAT(tokenizer.getTokens(), ElementsAre("two", "words"));
  tokenizer.setText("one");
  EXPECT_FALSE(tokenizer.split(2));
}

TEST(GridRecordTokenizer, RemembersThatALineCouldNotBeRead) {
  GridRecordTokenizer tokenizer;
  EXPECT_EQ(tokenizer.readValue<int>(" 12abc"), 12);
  EXPECT_EQ(tokenizer.readValue<int>("1.5"), 1);
  EXPECT_EQ(tokenizer.readValue<float>("  2.50000000e-01"), 0.25f);
  const auto flags = tokenizer.readFlagPair("1 0");
  EXPECT_TRUE(flags && flags->first && !flags->second);
  EXPECT_FALSE(tokenizer.hasFailed());
  EXPECT_FALSE(tokenizer.readFlagPair("1"));
  EXPECT_TRUE(tokenizer.hasFailed());
  for (const char* text : {"", "nan", "inf", "1e39", "x1"}) {
    EXPECT_FALSE(GridRecordTokenizer::parseToken<float>(text)) << text;
  }
}

TEST(GridRecordTokenizer, ReadsPointLinesWithAndWithoutSerial) {
  const struct {
    std::string line;
    bool valid;
    std::string name;
    bool hasSerial;
  } cases[] = {
      {"FT    5.00000000e-01 " + serialText + " Heat sink\r\n", true, "Heat sink", true},
      {"FT    5.00000000e-01 Heat sink", true, "Heat sink", false},
      {"FT\t0.5\t " + serialText + "\tHeat sink", true, "Heat sink", true},
      {"FT 0.5 " + std::string(32, '0') + " Fin", true, std::string(32, '0') + " Fin", false},
      {"F 0.5 Fin", false, "", false},
      {"FT inf Fin", false, "", false},
      {"FT 0.5", false, "", false},
  };
  for (const auto& [line, valid, name, hasSerial] : cases) {
    const auto point = GridRecordTokenizer().readPointLine(line);
    ASSERT_EQ(point.has_value(), valid) << line;
    if (!point) continue;
    EXPECT_FALSE(point->gridPoint);
    EXPECT_TRUE(point->active);
    EXPECT_EQ(point->position, 0.5f);
    EXPECT_EQ(point->name, name);
    EXPECT_EQ(point->serial, hasSerial ? ZYNSerial(serialText) : ZYNSerial());
  }
}

}  // namespace
