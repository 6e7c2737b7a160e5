/*
 * These tests cover how a number or count passes between its stored value, its displayed value and
 * its text, and what it refuses on the way. Values are converted to the stored unit before the
 * limits are checked, and a refused value leaves number and state as they were. Comparisons work
 * to about seven digits.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <locale>

#include "data/NumericValue.h"
#include "data/Units.h"

using namespace zyndata;

TEST(NumericValue, IsShownAndEnteredInTheChosenUnit) {
  LengthUnit unit;
  // The limits are in metres: 5 mm is stored as 0.005, while 1001 mm is 1.001 and too large.
  Number width(1, "width", unit, above(0), atMost(1));
  ASSERT_TRUE(unit.setValueFromString("mm"));
  EXPECT_TRUE(width.setValue(5));
  double value = 0;
  EXPECT_TRUE(width.getModifiedValue(value));
  EXPECT_DOUBLE_EQ(value, 0.005);
  EXPECT_TRUE(width.getValue(value));
  EXPECT_DOUBLE_EQ(value, 5);
  EXPECT_TRUE(width.displayedValueEquals(5));
  EXPECT_FALSE(width.setValue(1001));

  width.resetState();  // without a value, the text is still that of the stored one
  std::string text, stored;
  width.getValueString(text);
  width.getStoredValueString(stored);
  EXPECT_EQ(text, "5");
  EXPECT_EQ(stored, "0.005");

  std::vector<Property*> related;
  width.collectRelatedProperties(related);
  EXPECT_EQ(related, std::vector<Property*>{&unit});

  // Changing the copy to metres must leave the original at index 2, and the copy's proxy must name
  // the copy itself.
  LengthUnit copy = unit;  // keeps a proxy of its own
  copy.setValueFromString("m");
  EXPECT_EQ(unit.getUnitIndex(), 2u);
  EXPECT_EQ(&static_cast<const UnitProxy*>(copy)->getUnit(), &copy);
}

TEST(NumericValue, RefusesWhatItsLimitsExclude) {
  const double inf = INFINITY, nan = NAN;
  // Without limits of its own a number still has the range of a float, about 3.4e38 either way. An
  // inclusive limit tolerates the seventh digit, so atMost(1) takes 1.0000001 but not 1.001. An
  // exclusive one refuses such near values, and at 0 there is no tolerance.
  const struct {
    Limit first, second;
    std::vector<double> accepted, refused;
  } cases[] = {
      {{}, {}, {0, 1e30, -1e30}, {3.5e38, -3.5e38, inf, nan}},
      {atLeast(0), {}, {0, 1}, {-1e-9, nan}},
      {above(0), below(2), {1e-9, 1.99}, {0, 2, 2.0000001}},
      {atLeast(0), atMost(1), {1, 1.0000001}, {1.001}},
  };
  for (const auto& [first, second, accepted, refused] : cases) {
    Number number(1, "number", nullptr, first, second);
    for (double value : accepted) EXPECT_TRUE(number.setValue(value)) << value;
    const double kept = number.value;
    // Reset by hand because the accepted values have changed the state; a refusal that touched it
    // would show.
    number.state = ValueState::loaded;
    for (double value : refused) EXPECT_FALSE(number.setValue(value)) << value;
    EXPECT_EQ(number.value, kept);
    EXPECT_EQ(number.state, ValueState::loaded);
  }
  Number unlimited(1, "unlimited");
  // Removing both limits also lifts the float range, so 1e300 passes, though a value that is not a
  // number still fails.
  unlimited.limits.setMinimum(0, LimitKind::none);
  unlimited.limits.setMaximum(0, LimitKind::none);
  EXPECT_TRUE(unlimited.setValue(1e300));
  EXPECT_FALSE(unlimited.setValue(nan));
}

TEST(NumericValue, CountRefusedByItsLimitsKeepsValueAndState) {
  // The lower limit is exclusive, so 1 itself is refused and 2 is the smallest count.
  Count steps(1, "steps", nullptr, above(1), atMost(10000));
  steps.initValue(5);
  for (int refused : {1, 0, 10001}) EXPECT_FALSE(steps.setValue(refused));
  EXPECT_FALSE(steps.setValueFromString("10001"));
  EXPECT_EQ(steps.value, 5);
  EXPECT_EQ(steps.state, ValueState::loaded);
  // Leading blanks and a word after the number do not matter.
  EXPECT_TRUE(steps.setValueFromString(" 10000 steps"));
  EXPECT_EQ(steps.value, 10000);
}

TEST(NumericValue, EqualToSevenDigits) {
  Number number(1, "number"), near(1, "number"), far(1, "number");
  number.initValue(1);
  near.initValue(1.0000001);
  far.initValue(1.000001);
  EXPECT_TRUE(number.valueEquals(near));
  EXPECT_FALSE(number.isLessThan(near));
  EXPECT_FALSE(number.valueEquals(far));
  EXPECT_TRUE(number.isLessThan(far));
  // The tolerance is relative, so nothing but zero itself, with either sign, equals zero.
  EXPECT_FALSE(equalNumbers(0, 1e-300));
  EXPECT_TRUE(equalNumbers(0, -0.0));
}

TEST(NumericValue, IsWrittenAndReadWithAPointUnderAnyLocale) {
  struct Comma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
  };
  // Under this locale a plain stream would write 1234567 as 1.234.567. The locale object owns the
  // facet and deletes it.
  const std::locale before = std::locale::global(std::locale(std::locale::classic(), new Comma));
  // Text shows at most fifteen significant digits, hence the shortened row of threes.
  const struct {
    const char* entered;
    const char* shown;
  } texts[] = {{"0.5", "0.5"},
               {"1234567", "1234567"},
               {"0.333333333333333333", "0.333333333333333"},
               {"1e20", "1e+20"},
               {"1e-7", "1e-07"}};
  for (const auto& [entered, shown] : texts) {
    Number number(1, "number");
    EXPECT_TRUE(number.setValueFromString(entered)) << entered;
    std::string text;
    number.getValueString(text);
    EXPECT_EQ(text, shown);
  }
  Count count(1, "count");
  count.setValue(1234567);
  std::string text;
  count.getValueString(text);
  EXPECT_EQ(text, "1234567");
  // The global locale belongs to the whole process, so it must be put back for the tests that
  // follow.
  std::locale::global(before);
}
