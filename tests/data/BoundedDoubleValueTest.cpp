/*
 * Checks how a bounded number is turned into a slider step and back, either spread evenly between
 * its limits or placed in a table of entries. The step has to stay the same whichever unit the
 * value is shown in.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "data/BoundedDoubleValue.h"
#include "data/Units.h"

namespace {

using namespace zyndata;

TEST(BoundedDoubleValue, SpreadsItsStepsBetweenTheLimits) {
  BoundedDoubleValue smoothing(1, "smoothing", nullptr, atLeast(0), atMost(50));
  // 51 steps from 0 to 50 lie 50 / (51 - 1) = 1 apart, so step 8 stands for the value 8.
  smoothing.numberOfSteps = 51;
  // A half goes down, so 7.5 gives 7 and 7.6 gives 8. Values below the range and NaN give 0, and a
  // value above it gives 51, one past the step of the upper limit.
  const struct {
    double value;
    unsigned step;
  } cases[] = {{7.4, 7}, {7.5, 7}, {7.6, 8}, {50, 50}, {0, 0}, {-9, 0}, {1e30, 51}, {NAN, 0}};
  for (const auto& [value, step] : cases) {
    smoothing.setValue(value);
    EXPECT_EQ(smoothing.getStep(), step) << value;
  }
  EXPECT_EQ(smoothing.value, 0);
  EXPECT_EQ(smoothing.getStepValue(8), 8);
  BoundedDoubleValue free(2, "free");
  EXPECT_TRUE(free.setValue(5));
  EXPECT_EQ(free.getStep(), 0u);
}

TEST(BoundedDoubleValue, StandsAtTheEntriesOfATable) {
  constexpr double rising[] = {1, 2, 4, 8}, falling[] = {8, 4, 2, 1};
  // The step counts the entries that the value lies strictly beyond, but reaching the last entry
  // gives the full 4. In the rising table 3 lies beyond 1 and 2 and gets 2, while 8 gets 4.
  const struct {
    double value;
    unsigned inRising, inFalling;
  } cases[] = {{0.5, 0, 4}, {1, 0, 4}, {1.5, 1, 3}, {2, 1, 2}, {3, 2, 2}, {8, 4, 0}, {9, 4, 0}};
  for (const auto& [value, inRising, inFalling] : cases) {
    BoundedDoubleValue up(1, "up"), down(2, "down");
    up.numberOfSteps = down.numberOfSteps = 4;
    down.descendingTable = true;
    up.setValueAndStep(rising, value);
    down.setValueAndStep(falling, value);
    EXPECT_EQ(up.getStep(), inRising) << value;
    EXPECT_EQ(down.getStep(), inFalling) << value;
    EXPECT_EQ(up.getStepValue(4), 8);
  }
}

TEST(BoundedDoubleValue, StandsAtTheSamePlaceInEveryUnit) {
  LengthUnit unit;
  BoundedDoubleValue size(1, "size", unit, atLeast(0), atMost(1));
  size.numberOfSteps = 11;
  const std::unique_ptr<Property> copy = size.clone();
  // The limits stay 0 to 1 in metres, so 11 steps are 0.1 apart and 0.3 m is step 3, whether
  // entered as 0.3, as 300 mm or in inches.
  for (const auto& [index, shown] : {std::pair(0u, 0.3), {2u, 300.0}, {4u, 0.3 / 0.0254}}) {
    unit.setValue(index);
    EXPECT_TRUE(size.setValue(shown));
    EXPECT_EQ(size.getStep(), 3u) << index;
    EXPECT_NEAR(size.getStepValue(3), shown, 1e-9);
  }
  EXPECT_TRUE(copy->copyValue(size));
  EXPECT_EQ(static_cast<BoundedDoubleValue&>(*copy).getStep(), 3u);
}

}  // namespace
