/*
 * Checks a curve that keeps its points in order of x: how points enter, leave and are read, and
 * how the curve goes through a chart and back. Heater and HeaterDataSet form the small pair that
 * the exchange works on, one with the curve and one with its chart. A heater fills a sheet, the
 * sheet is edited and applied, and a second sheet takes the old values, which are applied in turn
 * as the undo. The cursor over a deque is checked alone.
 */
#include <gtest/gtest.h>

#include <deque>
#include <limits>
#include <stdexcept>

#include "attributes/AttributeValues.h"
#include "attributes/DequeCursor.h"
#include "attributes/OrderedCurve.h"
#include "data/CurveDataSet.h"
#include "data/Exchange.h"
#include "data/Plate.h"

namespace {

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

TEST(OrderedCurve, TakesAWholeListInAnyOrder) {
  OrderedCurve curve;
  // The NaN is dropped, while the two points at 3 stay in the order given, so a step in the curve
  // survives.
  curve.assign(std::vector<CurvePoint>{{3, 1}, {1, 1}, {3, 2}, {std::numeric_limits<float>::quiet_NaN(), 1}, {0, 1}});
  EXPECT_EQ(pointsOf(curve), (std::vector<CurvePoint>{{0, 1}, {1, 1}, {3, 1}, {3, 2}}));

  EXPECT_EQ(curve.removeAtX(3), 2u);
  curve.removeAt(0);
  EXPECT_EQ(pointsOf(curve), (std::vector<CurvePoint>{{1, 1}}));
  EXPECT_THROW(curve.removeAt(1), std::range_error);
}

// Outside its points the curve follows the slope of its end segment: at 150, 20 + 50 * 0.1 = 25.
// If the two end points share an x, the outermost value holds instead, here 1 on the left and 4 on
// the right.
TEST(OrderedCurve, GoesOnBeyondItsEndsAsItEnds) {
  const struct {
    std::vector<CurvePoint> points;
    float x, value;
  } cases[] = {{{}, 5, 0},
               {{{20, 3}}, -100, 3},
               {{{0, 10}, {100, 20}}, 50, 15},
               {{{0, 10}, {100, 20}}, -50, 5},
               {{{0, 10}, {100, 20}}, 150, 25},
               {{{0, 10}, {50, 0}, {100, 20}}, 75, 10},
               {{{0, 1}, {0, 2}, {10, 3}, {10, 4}}, -5, 1},
               {{{0, 1}, {0, 2}, {10, 3}, {10, 4}}, 5, 2.5},
               {{{0, 1}, {0, 2}, {10, 3}, {10, 4}}, 15, 4}};
  for (const auto& [points, x, value] : cases) {
    OrderedCurve curve;
    curve.assign(points);
    EXPECT_EQ(curve.valueAt(x), value) << x;
  }
}

struct HeaterDataSet : zyndata::Cloned<HeaterDataSet, zyndata::DataSet> {
  // Must stay in front of power, which is handed it on construction, because members are built in
  // the order of declaration.
  zyndata::TemperatureUnit temperatureUnit{*this, 6};
  zyndata::CurveDataSet power{
      {"powerTemperatureChart", 147, "temperature", "power", 5, 1, false, true}, temperatureUnit, nullptr};
  void fillPropertySheet(zyndata::PropertySheet&) override {}
};

struct Heater {
  OrderedCurve power;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    x(dynamic_cast<HeaterDataSet&>(all).power, power, Flag::parameter);
  }
};

TEST(OrderedCurve, IsEditedInAChartAndComesBackWithItsSteps) {
  Heater heater;
  const std::vector<CurvePoint> step = {{10, 0}, {20, 0}, {20, 5}, {20, 7}};
  heater.power.assign(step);
  HeaterDataSet shown, old, redo;
  FlagRecord record;
  fill(heater, shown);
  EXPECT_FALSE(apply(heater, shown, old, record));  // nothing was edited
  EXPECT_TRUE(shown.power.ensureCurve().removePoint(0));
  EXPECT_TRUE(apply(heater, shown, old, record));
  EXPECT_EQ(pointsOf(heater.power), (std::vector<CurvePoint>{{20, 0}, {20, 5}, {20, 7}}));
  EXPECT_TRUE(apply(heater, old, redo, record));
  EXPECT_EQ(pointsOf(heater.power), step);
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
