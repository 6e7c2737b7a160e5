#include <gtest/gtest.h>

#include "data/NumericValue.h"
#include "data/Units.h"

using namespace zyndata;

TEST(NumericValue, IsShownAndEnteredInTheChosenUnit) {
  LengthUnit unit;
  Number width(1, "width", unit, above(0), atMost(1));
  ASSERT_TRUE(unit.setValueFromString("mm"));
  EXPECT_TRUE(width.setValue(5));
  double value = 0;
  EXPECT_TRUE(width.getModifiedValue(value));
  EXPECT_DOUBLE_EQ(value, 0.005);
  EXPECT_FALSE(width.setValue(1001));
  std::string text;
  width.getValueString(text);
  EXPECT_EQ(text, "5");
}
