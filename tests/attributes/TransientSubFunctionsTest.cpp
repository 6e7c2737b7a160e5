/*
 * Checks curves over time against values worked out by hand. The first two tests build a function
 * from an attribute record through makeSubFunction, whose kind field selects the formula, and then
 * evaluate it, send it back into a record and print it. The last one gives PeriodicCurve a few
 * points and looks at the samples it repeats over a window. No state passes from one test to the
 * next.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

#include "attributes/PeriodicCurve.h"
#include "attributes/TransientSubFunctions.h"

namespace {

using testing::ElementsAre;
using testing::Pair;

SubFunctionAttributeRecord recordOf(uint32_t kind, float start = 0, float end = 10) {
  SubFunctionAttributeRecord record;
  record.kind = kind;
  record.start = start;
  record.end = end;
  return record;
}

TEST(TransientSubFunctions, AnswerTheFormulasOfTheirShapes) {
  struct Values {
    float baseLine, coefficient, parameter, zeroTime, fallTime;
  };
  // Growth beyond this is cut off: kind 1 with exponent 40 would give 1e120 at time 1000, far more
  // than a float holds, and answers 1e15 instead.
  constexpr float most = 1e15f;
  // The same five fields mean different things by kind. Kind 0 is a line, 1 + 2 * (5 - 3) = 5.
  // Kind 3 is a wave whose period is the parameter, so with 4 it peaks at 1 and dips at 3. Kind 5
  // rises for 1, holds for 2 and falls for 1, so at 3.5 it is halfway down from 4. Zero as a
  // period or width answers 0 and does not divide.
  const struct {
    uint32_t kind;
    Values values;
    std::vector<std::pair<float, float>> expected;
  } cases[] = {{0, {1, 2, 0, 3, 0}, {{3, 1}, {5, 5}, {1, -3}}},
               {1, {10, 1, 2, 0, 0}, {{-1, 0}, {0, 10}, {2, 14}}},
               {1, {10, 1, 40, 0, 0}, {{1e3f, most}}},
               {2, {7, 1, 0, 0, 0}, {{100, 7}}},
               {2, {1, 1, 2, 0, 0}, {{0, 3}}},
               {2, {0, 1, -2, 0, 0}, {{100, most}}},
               {3, {5, 1, 4, 0, 0}, {{1, 6}, {3, 4}}},
               {3, {5, 1, 0, 0, 0}, {{1, 0}}},
               {4, {0, 2, 5, 1, 0}, {{5, 2}, {6, 2 * std::exp(-1.f)}}},
               {4, {0, 2, 5, 0, 0}, {{5, 0}}},
               {5, {4, 0, 1, 2, 1}, {{0, 0}, {0.5f, 2}, {1, 4}, {2.9f, 4}, {3.5f, 2}, {4, 0}}},
               {5, {4, 0, 0, 2, 0}, {{0, 4}, {1, 4}, {2, 0}}},
               {6, {1, 0, 2, 0, 1}, {{0, 0}, {2, std::exp(-1.f) - std::exp(-2.f)}}}};
  for (const auto& [kind, values, expected] : cases) {
    SubFunctionAttributeRecord record = recordOf(kind);
    record.baseLine = values.baseLine;
    record.coefficient = values.coefficient;
    record.parameter = values.parameter;
    record.zeroTime = values.zeroTime;
    record.fallTime = values.fallTime;
    const auto function = makeSubFunction(record);
    for (const auto& [time, value] : expected) EXPECT_FLOAT_EQ(function->evaluate(time), value) << kind << ' ' << time;

    // The round trip through a record has to give an equal function, while the result of copy() is
    // expected to compare as different.
    SubFunctionAttributeRecord copied;
    const auto same = makeSubFunction(function->toRecord(copied));
    EXPECT_TRUE(function->isEqual(*same));
    EXPECT_FALSE(function->isEqual(*function->copy()));
    copied.parameter += 1;
    EXPECT_EQ(function->isEqual(*makeSubFunction(copied)), kind == 0);  // which has no such parameter
  }
  // An unknown kind or a start that is not a number gives a null pointer, so callers have to check
  // before they evaluate.
  EXPECT_EQ(makeSubFunction(recordOf(7)), nullptr);
  EXPECT_EQ(makeSubFunction(recordOf(0, std::nanf(""))), nullptr);
}

TEST(TransientSubFunctions, CountWithinTheirRangeButNotAtItsStart) {
  const auto function = makeSubFunction(recordOf(0));
  // The range is open at its start, without tolerance, and has a little slack at its end: 10.00009
  // still counts for an end of 10, but 10.0002 does not.
  const std::pair<float, bool> cases[] = {{0, false}, {1e-9f, true}, {10.00009f, true}, {10.0002f, false}};
  for (const auto& [time, isInside] : cases) EXPECT_EQ(function->isInRange(time), isInside) << time;
  std::ostringstream text;
  function->print(text);
  EXPECT_THAT(text.str(), testing::HasSubstr("              TEndValue = 1.000000e+01 Unit = 0\n"));
}

TEST(PeriodicCurve, RepeatsInAWindow) {
  // The period is the distance from the first to the last point, and the first point need not lie
  // at 0. Each of these three has its own: 2, 4 and 2.
  const TimePoint points[] = {{0, 0}, {1, 10}, {2, 0}}, late[] = {{10, 1}, {14, 2}}, early[] = {{-3, 0}, {-1, 4}};
  // Where one period ends and the next begins, the time appears twice, once with the last value
  // and once with the first. That keeps a jump vertical, as in the next check, where 4 drops to 0
  // at time 1.
  EXPECT_THAT(PeriodicCurve(points).sample(0.5, 2.5),
              ElementsAre(Pair(0.5, 5), Pair(1, 10), Pair(2, 0), Pair(2, 0), Pair(2.5, 5)));
  EXPECT_THAT(PeriodicCurve(early).sample(0, 2), ElementsAre(Pair(0, 2), Pair(1, 4), Pair(1, 0), Pair(2, 2)));
  // For points from 10 to 14, time 3 moves up by two periods to 11, and 15 moves down by one. The
  // end itself, 14, counts as the start of the next period.
  const std::pair<double, double> wrapped[] = {{3, 11}, {15, 11}, {10, 10}, {14, 10}};
  for (const auto& [time, inside] : wrapped) EXPECT_EQ(PeriodicCurve(late).wrapTime(time), inside);

  // Periods that could make the repetition endless or huge: one of length 0, and one of a
  // microsecond, which fits 3.6 billion times into 3600.
  const TimePoint still[] = {{5, 1}, {5, 2}}, quick[] = {{0, 0}, {1e-6, 1}};
  EXPECT_EQ(PeriodicCurve(still).sample(0, 10).size(), 2u);
  EXPECT_TRUE(PeriodicCurve(std::span(still).first(1)).sample(0, 10).empty());
  EXPECT_LE(PeriodicCurve(quick).sample(0, 3600).size(), mostRepeatedPoints + 4);
  // Near 1e20 neighbouring doubles are thousands apart, so adding a period of 1e-6 changes
  // nothing. A loop that steps by adding the period would not end here.
  EXPECT_THAT(PeriodicCurve(quick).sample(1e20, 1e20 + 1e6), testing::SizeIs(testing::Ge(2u)));
}

}  // namespace
