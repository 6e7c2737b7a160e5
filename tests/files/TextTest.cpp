/*
 * Checks the text helpers: comparison and upper case, trimming, lists of names with a length
 * limit, and the time stamp.
 */
#include <gmock/gmock.h>

#include "files/Text.h"

TEST(Text, ComparesWithoutCase) {
  EXPECT_EQ(compareNoCase("abc", "ABC"), 0);
  EXPECT_EQ(compareNoCase("abc", "abd"), -1);
  EXPECT_EQ(compareNoCase("b", "A"), 1);
  EXPECT_EQ(compareNoCase("ab", "a"), 1);
  // Bytes compare as unsigned: 0xe9 comes after z, while as a signed char it would be negative and
  // come first.
  EXPECT_EQ(compareNoCase("\xe9", "z"), 1);
  std::string text = "aZ\xe9 1";
  EXPECT_EQ(toUpperInPlace(text), "AZ\xe9 1");
}

TEST(Text, TrimsBlanksAtTheEnd) {
  EXPECT_EQ(trimTrailingBlanks(" ab  "), " ab");
  EXPECT_EQ(trimTrailingBlanks("    "), "");
  // Only blanks are trimmed, so a tab stays.
  EXPECT_EQ(trimTrailingBlanks("a\t"), "a\t");
}

TEST(Text, ListsEachNameOnce) {
  EXPECT_EQ(listNames({"Chip", "Board", "Chip", "Chip"}), "3 x Chip, Board");
  // "2 x Chip" has 8 characters and fits into 10, with Board it would be 15. The dots are added
  // beyond the limit.
  EXPECT_EQ(listNames({"Chip", "Chip", "Board"}, 10), "2 x Chip, ...");
}

TEST(Text, ListsWhatWasLikelyMeantFirst) {
  const std::vector<std::string> settings = {"name", "sizeX", "finHeight", "heat_sink", "finCount", "totalPower"};
  const auto choices = [&](std::string_view text) {
    return listChoices(text, settings, [](const auto&) { return "m"; });
  };
  EXPECT_EQ(choices("banana"), "name, sizeX, finHeight, heat_sink, finCount, totalPower");
  // Likely names move to the front and get the mark, the best one first; the others keep their
  // order.
  EXPECT_EQ(choices("FinCont"), "finCount (m), finHeight (m), name, sizeX, heat_sink, totalPower");
  EXPECT_THAT(choices("heatsink"), testing::StartsWith("heat_sink (m), "));
  EXPECT_THAT(choices("power"), testing::StartsWith("totalPower (m), name, "));
  EXPECT_EQ(choices(""), choices("?"));
  // Without a function for the mark, the likely name sizeX still comes first but is not marked.
  EXPECT_EQ(listChoices("x", settings, {}, 12), "sizeX, name, ...");
}

TEST(Text, DateAndTimeTakeSixteenCharacters) {
  EXPECT_THAT(currentDateTimeString(), testing::MatchesRegex("....-..-.. ..:.."));
}
