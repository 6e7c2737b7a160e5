/*
 * Checks the data sets behind two charts: one curve over time, and a rising and falling pair over
 * temperature. The tests put points into the curves, call the update or change handler as a window
 * would, and then compare points, visibility and value states. The falling curve depends on the
 * hysteresis switch, and much here turns on whether that switch was set by the user or merely
 * initialised. Handlers must run after the edit they react to.
 */
#include <gtest/gtest.h>

#include "datasets/TransientAttributeDataSet.h"
#include "datasets/TransientTimeCurveDataSet.h"
#include "support/SettingText.h"

using namespace zyndata;

namespace {

using Points = std::vector<std::pair<double, double>>;

}  // namespace

TEST(TransientTimeCurveDataSet, ShowsOneCurveInAscendingTime) {
  TimeUnit seconds;
  const UnitProxy unit(seconds);
  TransientTimeCurveDataSet curves("transientTimeChart", unit, 7);
  GraphProperty& graph = curves.getGraphProperty();
  curves.show(true);
  curves.show(true);
  EXPECT_EQ(graph.getCurves().size(), 1u);
  // The points go in with time 3 before time 1 and come back sorted, so callers need not order
  // them.
  curves.setCurve(Points{{3, 1}, {1, 2}});
  EXPECT_EQ(pointsOf(curves.ensureCurve()), (Points{{1, 2}, {3, 1}}));
  curves.setCurve({});
  EXPECT_EQ(curves.ensureCurve().getPointCount(), 0u);
  // Loading nothing differs from setting no points: it leaves one point at the origin.
  curves.load({});
  EXPECT_EQ(pointsOf(curves.ensureCurve()), (Points{{0, 0}}));
  EXPECT_EQ(graph.getCurves().size(), 1u);
  EXPECT_EQ(curves.clone(), nullptr);

  int refilled = 0;
  curves.setOwner([&refilled](CurveDataSet&) { ++refilled; });
  seconds.initValue(1);
  // An edited chart must not be refilled over the user's work, so the first update leaves the
  // owner uncalled. Once the forced change is cleared, the next update calls it once.
  curves.markCurvesEdited();
  curves.update();
  EXPECT_EQ(refilled, 0);
  EXPECT_EQ(seconds.state, ValueState::loaded);
  graph.setForceChanged(false);
  curves.update();
  EXPECT_EQ(refilled, 1);
  EXPECT_EQ(seconds.state, ValueState::loaded);  // nobody has loaded it anew
}

TEST(TemperatureCurveProperty, KeepsAFallingCurveThatTheUserHasDrawn) {
  TemperatureUnit unit;
  TemperatureCurveProperty chart(2178, unit);
  chart.ensureCurves();
  chart.ensureCurves();
  ASSERT_EQ(chart.getCurves().size(), 2u);
  GraphCurve &rising = *chart.getIncreasingCurve(), &falling = *chart.getDecreasingCurve();
  rising.appendPoints(Points{{20, 1}, {80, 2}});
  falling.appendPoint(0, 0);
  falling.setShown(false);

  // initValue sets the switch without counting as an edit, so the handler leaves the falling curve
  // hidden with its one point, whichever way the switch stands.
  for (const bool on : {true, false}) {
    chart.getHysteresisProperty().initValue(on);
    chart.onCurvesChanged();  // the hysteresis was not touched
    EXPECT_FALSE(falling.isShown());
    EXPECT_EQ(falling.getPointCount(), 1u);
  }
  // setValue does count as an edit. Switching on shows the falling curve and starts it as a copy
  // of the rising one, replacing the point at the origin.
  chart.getHysteresisProperty().setValue(true);
  chart.onCurvesChanged();
  EXPECT_TRUE(falling.isShown());
  EXPECT_EQ(pointsOf(falling), pointsOf(rising));

  // Moving the first point from (20, 1) to (30, 7) makes the falling curve the user's own.
  // Switching off and on again may hide and show it, but must not copy the rising curve once more.
  falling.modifyPoint(0, 30, 7);
  for (const bool on : {false, true}) {
    chart.getHysteresisProperty().setValue(on);
    chart.onCurvesChanged();
    EXPECT_EQ(falling.isShown(), on);
  }
  EXPECT_EQ(pointsOf(falling), (Points{{30, 7}, {80, 2}}));

  GraphCurve *first = nullptr, *second = nullptr;
  bool hysteresis = false;
  EXPECT_TRUE(chart.getChangedCurves(first, second, hysteresis));
  EXPECT_EQ(first, &rising);
  EXPECT_EQ(second, &falling);
  EXPECT_TRUE(hysteresis);
  // The same curves count as unchanged in this state, so the result depends on the chart's state
  // and not on the points alone.
  chart.state = ValueState::changedFromMixed;
  EXPECT_FALSE(chart.getChangedCurves(first, second, hysteresis));
}

// A window calls it after each edit, and keeps its data set meanwhile.
TEST(TemperatureCurveProperty, StartsTheFallingCurveOnce) {
  TemperatureUnit kelvin;
  const UnitProxy unit(kelvin);
  TransientTempCurveDataSet curves(&unit);
  // Hysteresis is on from the start and both curves are empty, so the first points of the rising
  // curve are what fills the falling one.
  curves.load({{}, {}, true});
  TemperatureCurveProperty& chart = curves.getChart();
  chart.getIncreasingCurve()->replacePoints(std::vector<ShownPoint>{{300, 1}, {350, 3}});
  chart.onCurvesChanged();
  EXPECT_EQ(pointsOf(*chart.getDecreasingCurve()), (Points{{300, 1}, {350, 3}}));
  // A single point is enough to make the curve the user's own; the second call must not bring back
  // the two copied points.
  chart.getDecreasingCurve()->replacePoints(std::vector<ShownPoint>{{300, 0.4}});
  chart.onCurvesChanged();
  EXPECT_EQ(pointsOf(*chart.getDecreasingCurve()), (Points{{300, 0.4}}));
}

// Temperatures 0.00001 apart at 300 count as the same, those 0.0001 apart do not. A double in the
// falling curve matters only while hysteresis is on, as the last two cases show with equal points.
TEST(TemperatureCurveProperty, RefusesATemperatureThatACurveInUseHasTwice) {
  const struct {
    Points rising, falling;
    bool hysteresis, editable;
  } cases[] = {{{}, {}, false, true},
               {{{300, 1}, {300.00001, 2}}, {}, false, false},
               {{{300, 1}, {300.0001, 2}}, {}, false, true},
               {{}, {{300, 1}, {300, 2}}, false, true},
               {{}, {{300, 1}, {300, 2}}, true, false}};
  for (const auto& expected : cases) {
    TemperatureCurveProperty chart(2178, nullptr);
    // Declared anew for each case, so an editable chart is also seen to leave the reason empty.
    std::string reason;
    EXPECT_TRUE(chart.isCurveEditable(reason));  // without curves
    chart.ensureCurves();
    chart.getIncreasingCurve()->appendPoints(expected.rising);
    chart.getDecreasingCurve()->appendPoints(expected.falling);
    chart.getHysteresisProperty().setValue(expected.hysteresis);
    EXPECT_EQ(chart.isCurveEditable(reason), expected.editable);
    EXPECT_EQ(reason, expected.editable ? "" : "nonUniqueTemperatureValues");
  }
}
