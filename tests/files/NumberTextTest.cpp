/*
 * Checks how numbers are read from the start of a text and written back as short text. Reading
 * stops at the first character that does not fit, and the cases settle what comes out when nothing
 * fits or the value is out of range.
 */
#include <gtest/gtest.h>

#include <limits>

#include "files/NumberText.h"

TEST(NumberText, LeadingDouble) {
  // Too large a value gives none, while one too small gives 0. "1,5" ends at the comma and "0x10"
  // at the x.
  const struct {
    const char* text;
    std::optional<double> value;
  } cases[] = {{"1.5", 1.5},  {" \t+2e3 m", 2000}, {"-.5x", -0.5},    {"12abc", 12},
               {"0x10", 0},   {"1e-400", 0},       {"-1e-400", -0.0}, {"4.9e-324", 4.9e-324},
               {"1e999", {}}, {"nan", {}},         {"-inf", {}},      {"", {}},
               {"+-1", {}},   {"abc", {}},         {"1,5", 1}};
  for (const auto& c : cases) EXPECT_EQ(leadingDouble(c.text), c.value) << c.text;
}

TEST(NumberText, LeadingInteger) {
  EXPECT_EQ(leadingInteger(" +12abc"), 12);
  EXPECT_EQ(leadingInteger("-9223372036854775808"), std::numeric_limits<std::int64_t>::min());
  EXPECT_EQ(leadingInteger("9223372036854775808"), std::nullopt);
  EXPECT_EQ(leadingInteger("x1"), std::nullopt);
  EXPECT_EQ(unsignedLongFromText("12abc"), 12u);
  // This is 2^32, one more than 32 bits can hold.
  EXPECT_EQ(unsignedLongFromText("4294967296"), 0u);
  EXPECT_TRUE(isUnsignedLongText(" 7"));
  EXPECT_FALSE(isUnsignedLongText("-7"));
}

TEST(NumberText, DecimalComma) {
  EXPECT_EQ(doubleFromText("1,5"), 1.5);
  // After a point, the comma ends the number.
  EXPECT_EQ(doubleFromText("1.234,5"), 1.234);
  EXPECT_EQ(doubleFromText("abc"), 0);
}

TEST(NumberText, ToString) {
  // Six significant digits, with an exponent below 0.0001 or from a million on.
  const std::pair<double, const char*> cases[] = {
      {0.1, "0.1"},       {100, "100"},        {1.0 / 3, "0.333333"}, {0.00001, "1e-05"}, {1234567, "1.23457e+06"},
      {0.0001, "0.0001"}, {-1e-300, "-1e-300"}};
  for (const auto& [value, text] : cases) EXPECT_EQ(toString(value), text);
  EXPECT_EQ(toString(0.1f), "0.1");
  EXPECT_EQ(toString(-42), "-42");
  EXPECT_EQ(toString(std::size_t{4294967295}), "4294967295");
  EXPECT_EQ(toStringFullPrecision(1.0 / 3), "0.333333333333333");
  EXPECT_EQ(toStringFullPrecision(1e20), "1e+20");
}
