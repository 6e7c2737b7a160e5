#include <gtest/gtest.h>

#include <deque>
#include <limits>
#include <stdexcept>

#include "attributes/DequeCursor.h"
#include "attributes/OrderedCurve.h"

namespace {

std::vector<CurvePoint> pointsOf(const OrderedCurve& curve) { return {curve.points().begin(), curve.points().end()}; }

TEST(OrderedCurve, TreatsAnXThatIsThereAsTheCallWantsIt) {
  const struct {
    SameX rule;
    bool added;
    std::vector<CurvePoint> points;
  } cases[] = {{SameX::putInFront, true, {{1, 0}, {2, 5}, {2, 0}}},
               {SameX::replace, true, {{1, 0}, {2, 5}}},
               {SameX::keepOld, false, {{1, 0}, {2, 0}}}};
  for (const auto& [rule, added, points] : cases) {
    OrderedCurve curve;
    curve.add({2, 0}, rule);
    curve.add({1, 0}, rule);
    EXPECT_EQ(curve.add({2, 5}, rule), added);
    EXPECT_EQ(pointsOf(curve), points);
  }
}

TEST(OrderedCurve, SortsAWholeListAsIfAddedOneByOne) {
  const std::vector<CurvePoint> points = {{3, 1}, {1, 1}, {3, 2}, {std::numeric_limits<float>::quiet_NaN(), 1}, {0, 1}};
  OrderedCurve atOnce, oneByOne;
  atOnce.assign(points);
  for (const CurvePoint& point : points) oneByOne.add(point, SameX::putInFront);
  EXPECT_EQ(pointsOf(atOnce), (std::vector<CurvePoint>{{0, 1}, {1, 1}, {3, 2}, {3, 1}}));
  EXPECT_EQ(pointsOf(atOnce), pointsOf(oneByOne));

  EXPECT_EQ(atOnce.removeAtX(3), 2u);
  atOnce.removeAt(0);
  EXPECT_EQ(pointsOf(atOnce), (std::vector<CurvePoint>{{1, 1}}));
  EXPECT_THROW(atOnce.removeAt(1), std::range_error);
}

TEST(DequeCursor, WalksToTheEndOrToANull) {
  int a = 1, b = 2;
  std::deque<int*> numbers = {&a, &b};
  DequeCursor cursor(numbers);
  EXPECT_EQ(cursor.next(), &a);
  EXPECT_EQ(cursor.next(), &b);
  EXPECT_EQ(cursor.next(), nullptr);
  EXPECT_EQ(cursor.next(), nullptr);
}

}  // namespace
