/*
 * Checks what a transient answers over time, from functions with ranges or from a profile of
 * points. Both helpers build it from a record first and add the contents afterwards. Evaluation,
 * windows, key times and charts each treat gaps, ends and repetitions in their own way: `evaluate`
 * holds the end values of a profile, for example, while `sampleWindow` falls to 0 outside it.
 */
#include <gmock/gmock.h>

#include "attributes/PRJTransientP.h"

namespace {

using testing::ElementsAre;
using testing::Pair;

// Constant functions over their ranges.
struct Piece {
  float start, end, value;
};
// The kind stays at its default, for which baseLine alone gives the value throughout the range.
PRJTransientP makeFunction(std::initializer_list<Piece> pieces, uint32_t overlap = 0, bool periodic = false) {
  TransientAttributeRecord record;
  record.overlap = overlap;
  record.periodic = periodic;
  PRJTransientP transient(record);
  for (const auto& [start, end, value] : pieces) {
    SubFunctionAttributeRecord function;
    function.start = start;
    function.end = end;
    function.baseLine = value;
    EXPECT_TRUE(transient.addSubFunction(function));
    // After addSubFunction the record's serial names the function in the transient. placeOf
    // answers the size of the list for a serial it does not find.
    EXPECT_NE(transient.getSubFunctions().placeOf(function.identity.serial), transient.getSubFunctions().size());
  }
  return transient;
}

PRJTransientP makeProfile(std::initializer_list<CurvePoint> points, bool periodic = false) {
  TransientAttributeRecord record;
  record.profile = 1;
  record.periodic = periodic;
  PRJTransientP transient(record);
  for (const auto& [time, multiplier] : points) transient.addTimePoint(time, multiplier);
  return transient;
}

TEST(PRJTransientP, CombinesTheFunctionsThatOverlap) {
  // Overlap 0 adds and 1 multiplies: at time 4 the values 2 and 3 give 5 or 6. The gap at 7 gives
  // 0 both ways, but after the last function, at 11, a product answers 1.
  const struct {
    uint32_t overlap;
    std::vector<std::pair<float, float>> expected;
  } cases[] = {{0, {{0, 2}, {1, 2}, {4, 5}, {5.5f, 3}, {7, 0}, {9, 4}, {11, 0}}},
               {1, {{0, 2}, {1, 2}, {4, 6}, {5.5f, 3}, {7, 0}, {9, 4}, {11, 1}}}};
  for (const auto& [overlap, expected] : cases) {
    const PRJTransientP transient = makeFunction({{0, 5, 2}, {3, 6, 3}, {8, 10, 4}}, overlap);
    for (const auto& [time, value] : expected) EXPECT_EQ(transient.evaluate(time), value) << time;
  }
  // The sum is 1.5e15 and is limited to 1e15 at the end. Limiting after each function would give
  // 1e15 - 1e14 = 9e14.
  EXPECT_EQ(makeFunction({{0, 5, 8e14f}, {0, 5, 8e14f}, {0, 5, -1e14f}}).evaluate(1), 1e15f);
  EXPECT_EQ(makeFunction({}, 1).evaluate(1), 1);
  EXPECT_EQ(makeFunction({{2e10f, 3e10f, 1}}).getStartTime(), 2e10f);
}

TEST(PRJTransientP, RepeatsAlikeNearAndFarFromZero) {
  const PRJTransientP function = makeFunction({{0, 2, 5}, {2, 4, 7}}, 0, true);
  const PRJTransientP profile = makeProfile({{0, 1}, {10, 3}}, true);
  // The period is 4 for the functions and 10 for the profile. Negative k checks that times before
  // 0 wrap upwards: -3 must fall on 1.
  for (const int k : {-1000, -1, 0, 1, 1000}) {
    EXPECT_EQ(function.evaluate(4.f * k + 1), 5) << k;
    EXPECT_EQ(function.evaluate(4.f * k + 3), 7) << k;
    EXPECT_FLOAT_EQ(profile.evaluate(10.f * k + 5), 2) << k;
    EXPECT_EQ(profile.evaluate(10.f * k), 3) << k;  // the last value counts where two periods meet
  }
  EXPECT_TRUE(profile.coversInterval(-1e10f, 1e10f));
}

TEST(PRJTransientP, FollowsItsProfileBetweenThePoints) {
  const PRJTransientP profile = makeProfile({{0, 1}, {10, 3}});
  // Halfway between the points the value is 1 + 2 * 5 / 10 = 2. Before the first and after the
  // last point the end values hold.
  const std::pair<float, float> cases[] = {{5, 2}, {-4, 1}, {12, 3}, {0, 1}, {10, 3}};
  for (const auto& [time, value] : cases) EXPECT_EQ(profile.evaluate(time), value) << time;
  // A single point makes no profile, not even at its own time.
  EXPECT_EQ(makeProfile({{5, 1}}).evaluate(5), 0);
  EXPECT_EQ(makeProfile({}).getEndTime(), 0);
  EXPECT_FALSE(profile.coversInterval(0, 11));
}

TEST(PRJTransientP, ShowsAWindowFromItsStartToItsEnd) {
  const PRJTransientP profile = makeProfile({{10, 1}, {20, 2}});
  // A jump is two pairs at the same time, the value before it first. Outside the profile the
  // window shows 0.
  EXPECT_THAT(profile.sampleWindow(0, 100),
              ElementsAre(Pair(0, 0), Pair(10, 0), Pair(10, 1), Pair(20, 2), Pair(20, 0), Pair(100, 0)));
  EXPECT_THAT(profile.sampleWindow(12, 14),
              ElementsAre(Pair(12, testing::DoubleNear(1.2, 1e-6)), Pair(14, testing::DoubleNear(1.4, 1e-6))));
  EXPECT_THAT(profile.sampleWindow(15, 30), ElementsAre(Pair(15, 1.5), Pair(20, 2), Pair(20, 0), Pair(30, 0)));
  // A window that ends exactly on the profile's ends shows no jumps there.
  EXPECT_THAT(profile.sampleWindow(10, 20), ElementsAre(Pair(10, 1), Pair(20, 2)));
  EXPECT_THAT(profile.sampleWindow(30, 40), ElementsAre(Pair(30, 0), Pair(40, 0)));
  EXPECT_TRUE(profile.sampleWindow(5, 5).empty());

  const PRJTransientP function = makeFunction({{0, 100, 3}});
  const auto inside = function.sampleWindow(10, 20);
  // A window inside a function is sampled in 1000 equal steps, with both ends.
  EXPECT_EQ(inside.size(), 1001u);
  EXPECT_THAT(inside.front(), Pair(10, 3));
  EXPECT_THAT(inside.back(), Pair(20, 3));
}

TEST(PRJTransientP, NamesItsKeyTimes) {
  const PRJTransientP periodic = makeFunction({{0, 2, 1}, {2, 5, 1}}, 0, true);
  EXPECT_THAT(periodic.collectKeyTimes(), ElementsAre(0, 2, 5));
  // The period is 5, so 7 is 5 + 2, followed by 10, 10 + 2 and 15.
  EXPECT_THAT(periodic.collectWindowKeyTimes(7, 16), ElementsAre(7, 10, 12, 15));
  EXPECT_THAT(makeFunction({{0, 2, 1}, {4, 5, 1}}).collectWindowKeyTimes(2, 4.5), ElementsAre(2, 4));
  // One point spans no time, so there is no period to step by.
  EXPECT_TRUE(makeProfile({{3, 1}}, true).collectWindowKeyTimes(0, 10).empty());
  // A profile names its first and last time only, here even though both lie outside the window.
  EXPECT_THAT(makeProfile({{3, 1}, {4, 1}, {6, 1}}).collectWindowKeyTimes(0, 1), ElementsAre(3, 6));

  EXPECT_EQ(makeFunction({{0, 10, 1}}).sampleChart().size(), 501u);
  const auto five = makeFunction({{0, 10, 1}}, 0, true).sampleChart();
  // Each of the five repetitions has 100 steps with both its ends, so the times where two meet
  // come twice.
  EXPECT_EQ(five.size(), 5 * 101u);
  EXPECT_THAT(five.back(), Pair(50, 1));

  // Repetitions that begin later: the chart still shows five of them, with every step where it is.
  const auto later = makeFunction({{5, 7.013f, 1}, {7.013f, 10, 2}}, 0, true).sampleChart();
  EXPECT_EQ(later.back().first, 25);
  // The period is 5, so the step at 7.013 also shows at 2.013, where the first function ends with
  // value 1.
  EXPECT_THAT(later, testing::Contains(Pair(testing::DoubleNear(2.013, 1e-5), 1)));
}

TEST(PRJTransientP, OwnsItsFunctions) {
  PRJTransientP transient = makeFunction({{1, 2, 1}, {3, 7, 2}}, 0, true);
  // From the earliest start to the latest end: 7 - 1.
  EXPECT_EQ(transient.getPeriod(), 6);
  SubFunctionAttributeRecord second;
  transient.getSubFunctionRecord(1, second);
  EXPECT_TRUE(transient.hasEqualSubFunction(second));
  const auto copy = transient.copy();
  EXPECT_TRUE(transient.removeSubFunction(second.identity.serial));
  EXPECT_FALSE(transient.removeSubFunction(second.identity.serial));
  EXPECT_EQ(transient.getEndTime(), 2);
  EXPECT_EQ(copy->getSubFunctions().size(), 2u);
  EXPECT_EQ(copy->evaluate(5), 2);

  second.kind = 9;
  EXPECT_FALSE(transient.addSubFunction(second));
  transient = *copy;
  // Assignment takes the functions over but leaves the transient its own serial.
  EXPECT_NE(transient.getSerial(), copy->getSerial());
  EXPECT_EQ(transient.getEndTime(), 7);
  // Functions go with a new record, and without any the period is a huge number and not 0, so it
  // can still be divided by.
  transient.setFromRecord(TransientAttributeRecord());
  EXPECT_TRUE(transient.getSubFunctions().empty());
  EXPECT_EQ(transient.getPeriod(), 2e15f);
}

}  // namespace
