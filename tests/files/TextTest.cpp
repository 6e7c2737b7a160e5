#include <gmock/gmock.h>

#include "files/Text.h"

TEST(Text, ComparesWithoutCase) {
  EXPECT_EQ(compareNoCase("abc", "ABC"), 0);
  EXPECT_EQ(compareNoCase("abc", "abd"), -1);
  EXPECT_EQ(compareNoCase("b", "A"), 1);
  EXPECT_EQ(compareNoCase("ab", "a"), 1);
  EXPECT_EQ(compareNoCase("\xe9", "z"), 1);
  std::string text = "aZ\xe9 1";
  EXPECT_EQ(toUpperInPlace(text), "AZ\xe9 1");
}

TEST(Text, TrimsBlanksAtTheEnd) {
  EXPECT_EQ(trimTrailingBlanks(" ab  "), " ab");
  EXPECT_EQ(trimTrailingBlanks("    "), "");
  EXPECT_EQ(trimTrailingBlanks("a\t"), "a\t");
}

TEST(Text, DateAndTimeTakeSixteenCharacters) {
  EXPECT_THAT(currentDateTimeString(), testing::MatchesRegex("....-..-.. ..:.."));
}
