/*
 * These tests drive a graph, its curves and a curve data set through edits by hand, replacement,
 * file import and storing as a change. Points go in by addPoint and appendPoints in stored units,
 * which tell nobody, or by insertPoint, modifyPoint, removePoint and replacePoints, which take
 * displayed units and refresh the data set when they succeed. The Chart fixture counts those
 * refreshes, so a test can tell one accepted step from a refused one. A curve's limits have to be
 * taken from its points before edits are judged against them.
 */
#include <gtest/gtest.h>

#include "data/CurveDataSet.h"
#include "support/ModelMessages.h"
#include "support/SettingText.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using namespace zyndata;

namespace {

using Points = std::vector<std::pair<double, double>>;

// A chart in millimetres over watts, whose data set counts how often it is told of a change.
struct Chart : DataSet {
  Chart() {
    // Unit 2 is the millimetre, so a displayed 1500 is stored as 1.5. The power unit keeps its
    // default, under which the y values in these tests come out as they went in.
    length.initValue(2);
    graph.setXAxis({"width", length});
    graph.setYAxis({"power", power});
    // Connects the graph back to this object, which is how its edits reach refresh and its import
    // reaches validate.
    graph.setDataSet(*this);
  }
  void refresh() override { ++refreshed; }
  bool validate() override {
    // The rows have to be copied here, during the import, because the graph has none left once
    // importCsv has returned.
    rows = graph.getCsvRows();
    return acceptsRows;
  }
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}

  LengthUnit length;
  PowerUnit power;
  // Stands after the units because the axes refer to them; members are destroyed in reverse order,
  // so the graph goes first.
  GraphProperty graph{1, "chart"};
  int refreshed = 0;
  bool acceptsRows = true;
  std::vector<std::vector<double>> rows;
};

// The points (1, 7), (2, 5) and (3, 1) in metres.
GraphCurve& fallingCurve(Chart& chart) {
  GraphCurve& curve = chart.graph.selectCurve("falling", {3, 0});
  // Added out of order on purpose, since the tests address the points by their place in rising x.
  curve.addPoint(2, 5);
  curve.addPoint(1, 7);
  curve.addPoint(3, 1);
  // Takes 1 to 3 for x and 1 to 7 for y from the points. Later insertions are checked against
  // these ranges.
  curve.updateLimitsFromPoints();
  return curve;
}

}  // namespace

TEST(GraphCurve, StaysInOrderAndTellsItsChartOnceOfEachStep) {
  Chart chart;
  GraphCurve& curve = fallingCurve(chart);
  EXPECT_EQ(chart.refreshed, 0);
  GraphCurve* changed = nullptr;
  EXPECT_FALSE(chart.graph.getChangedCurve(changed));

  EXPECT_TRUE(curve.insertPoint(1500, 6));
  EXPECT_EQ(chart.refreshed, 1);
  EXPECT_EQ(pointsOf(curve), (Points{{1, 7}, {1.5, 6}, {2, 5}, {3, 1}}));
  // Point 1 is (1.5, 6). At x 2.5 it belongs behind (2, 5), so it trades places with it and its
  // index becomes 2.
  EXPECT_TRUE(curve.modifyPoint(1, 2500, 2));  // past its neighbour
  EXPECT_EQ(chart.refreshed, 2);
  EXPECT_EQ(pointsOf(curve), (Points{{1, 7}, {2, 5}, {2.5, 2}, {3, 1}}));
  // After that move index 1 means (2, 5), which leaves the moved point at index 1 for the check of
  // its displayed x.
  EXPECT_TRUE(curve.removePoint(1));
  EXPECT_EQ(chart.refreshed, 3);
  EXPECT_TRUE(chart.graph.getChangedCurve(changed));
  EXPECT_EQ(changed, &curve);
  EXPECT_EQ(curve.getPoint(1)->getDisplayedX(), 2500);

  const double none = std::numeric_limits<double>::quiet_NaN();
  // With three points left, index 3 is one past the end. That and a y that is not a number are
  // refused without a refresh, so the count stays at 3.
  EXPECT_FALSE(curve.modifyPoint(3, 1, 1));
  EXPECT_FALSE(curve.modifyPoint(1, 2000, none));
  EXPECT_FALSE(curve.removePoint(3));
  EXPECT_EQ(pointsOf(curve), (Points{{1, 7}, {2.5, 2}, {3, 1}}));
  EXPECT_EQ(chart.refreshed, 3);
}

TEST(GraphCurve, AcceptsNewPointsBetweenItsEndsAlone) {
  Chart chart;
  GraphCurve& curve = fallingCurve(chart);
  // The ends are (1, 7) and (3, 1), and a new point must lie strictly between them in both
  // directions: x 3000 or 1000 and y 1 touch an end, y 8 is above it. The last x is 2.5 mm, which
  // is 0.0025 m and far below 1.
  const struct {
    double x, y;
    bool accepted;
  } cases[] = {{2500, 4, true},  {3000, 4, false}, {1000, 4, false},
               {2500, 8, false}, {2500, 1, false}, {2.5, 4, false}};
  for (const auto& point : cases) EXPECT_EQ(curve.insertPoint(point.x, point.y), point.accepted) << point.x;

  // Moving an end moves the limits with it: x now starts at 0.5 and y reaches 9. The next
  // insertion at (0.6, 8) would have been outside both old ranges.
  EXPECT_TRUE(curve.modifyPoint(0, 500, 9));
  EXPECT_TRUE(curve.insertPoint(600, 8));
  // The x of the last point but one, which came in as the accepted 2500.
  EXPECT_EQ(curve.getSecondXLimits().lower, 2.5);
  curve.setLimitsFollowPoints(false);
  // With following switched off, the range keeps the 0.5 of the earlier edit although this call
  // names 0.1.
  curve.modifyPoint(0, 100, 9);
  EXPECT_EQ(curve.getXRange().lower, 0.5);
}

TEST(GraphCurve, KeepsPointsOfEqualXInTheOrderInWhichTheyCame) {
  Chart chart;
  GraphCurve& curve = chart.graph.selectCurve("steps", {});
  // Needed because the insertion at x 1000 below falls on the lower end, which following limits
  // would refuse.
  curve.setLimitsFollowPoints(false);
  // The sort is stable and gives (1, 0), (1, 1), (2, 0), (2, 1). Both later additions at x 1 go
  // behind the points already there, and the edit of index 1 turns (1, 1) into (1, 9) without
  // moving it.
  curve.appendPoints(Points{{2, 0}, {1, 0}, {1, 1}, {2, 1}});
  curve.sortPoints();
  curve.addPoint(1, 2);
  curve.insertPoint(1000, 3);
  curve.modifyPoint(1, 1000, 9);
  EXPECT_EQ(pointsOf(curve), (Points{{1, 0}, {1, 9}, {1, 2}, {1, 3}, {2, 0}, {2, 1}}));
}

TEST(GraphCurve, IsReplacedInOneStep) {
  // While limits follow, the first and last points of the list become the ends and an inner point
  // may be dropped: (7, 9) lies above the 8 of its first end. A single point serves as both ends
  // and appears twice, and an empty list is refused. Without following, the list is merely sorted,
  // and an empty one clears the curve.
  const struct {
    bool limitsFollow;
    Points old, list, expected;
    bool accepted;
  } cases[] = {
      {true, {{1, 7}, {2, 5}, {3, 1}}, {{5000, 8}, {6000, 4}, {7000, 9}, {9000, 2}}, {{5, 8}, {6, 4}, {9, 2}}, true},
      {true, {}, {{1000, 5}, {1500, 3}, {2000, 0}}, {{1, 5}, {1.5, 3}, {2, 0}}, true},
      {true, {}, {{0, 4}, {300, 4}, {400, 0}, {500, 2}, {500, 0}}, {{0, 4}, {.3, 4}, {.5, 2}, {.5, 0}}, true},
      {true, {{1, 7}, {2, 5}}, {{4000, 3}}, {{4, 3}, {4, 3}}, true},
      {true, {{1, 7}, {2, 5}}, {}, {{1, 7}, {2, 5}}, false},
      {false, {{1, 7}, {2, 5}}, {{4000, 3}, {3000, 8}}, {{3, 8}, {4, 3}}, true},
      {false, {{1, 7}, {2, 5}}, {}, {}, true},
  };
  for (const auto& replaced : cases) {
    Chart chart;
    GraphCurve& curve = chart.graph.selectCurve("curve", {});
    curve.setLimitsFollowPoints(replaced.limitsFollow);
    curve.appendPoints(replaced.old);
    curve.updateLimitsFromPoints();
    EXPECT_EQ(curve.replacePoints(replaced.list), replaced.accepted);
    EXPECT_EQ(pointsOf(curve), replaced.expected);
    // One refresh for the whole list, however many points it holds, and none after a refusal.
    EXPECT_EQ(chart.refreshed, replaced.accepted ? 1 : 0);
  }
}

TEST(GraphProperty, KnowsItsCurvesByNameAndEditsTheFirstSelectedOne) {
  GraphProperty graph(1, "chart");
  EXPECT_EQ(graph.getSelectedCurve(), nullptr);
  // Adding a curve does not select it, which is why the curve added second is the selected one
  // below.
  GraphCurve& derived = graph.addCurve("modifiedCurve", {2, 0});
  GraphCurve& given = graph.selectCurve("specifiedCurve", {3, 1});
  // A known name returns the existing curve and ignores the style passed with it, so kind and tag
  // stay 3 and 1.
  EXPECT_EQ(&graph.selectCurve("specifiedCurve", {7, 7}), &given);
  EXPECT_EQ(given.getKind(), 3u);
  EXPECT_EQ(given.getTag(), 1u);
  EXPECT_EQ(graph.getSelectedCurve(), &given);
  graph.selectCurve("modifiedCurve", {});
  EXPECT_EQ(graph.getSelectedCurve(), &derived);
  // The order is that in which the curves were created, not selected, so selecting the older curve
  // last still puts it first.
  EXPECT_EQ(graph.getSelectedCurves(), (std::vector{&derived, &given}));
  graph.removeCurve("modifiedCurve");
  graph.removeCurve("no such curve");
  EXPECT_EQ(graph.getSelectedCurves(), std::vector{&given});
}

TEST(GraphProperty, OwnsMarkersWithOneNumberOrTwo) {
  Chart chart;
  // Without an x number the marker has a y value alone. The graph takes ownership of the numbers
  // handed to it.
  chart.graph.addPoint(nullptr, std::make_unique<Number>(166, "coolerLoad", chart.power));
  chart.graph.addKeyedPoint(std::make_unique<Number>(150, "tLow"), std::make_unique<Number>(152, "power"), 1);
  chart.graph.addKeyedProperty(std::make_unique<Number>(157, "tLow"), 1);
  const GraphPoint& load = *chart.graph.getPoints().front();
  EXPECT_FALSE(load.hasX());
  EXPECT_EQ(load.getYName(), "coolerLoad");
  EXPECT_EQ(chart.graph.getKeyedPoints().at(1).size(), 1u);
  chart.graph.clearAll();
  EXPECT_TRUE(chart.graph.getKeyedProperties().empty());

  // The null entry must be gone afterwards, which shows that the call replaces the contents of the
  // vector instead of appending.
  std::vector<Property*> related{nullptr};
  chart.graph.collectRelatedProperties(related);
  EXPECT_EQ(related, (std::vector<Property*>{&chart.length, &chart.power}));

  // The starting values differ from both results, so a call that left an output untouched would
  // show, also for type 10, which has no topic.
  unsigned flag = 7;
  std::string topic = "before";
  chart.graph.setGraphType(1);
  chart.graph.getHelpTopic(flag, topic);
  EXPECT_EQ(flag, 1u);
  EXPECT_EQ(topic, "Dialog_CoolerCapacity");
  chart.graph.setGraphType(10);
  chart.graph.getHelpTopic(flag, topic);
  EXPECT_EQ(flag, 0u);
  EXPECT_EQ(topic, "");
}

TEST(GraphProperty, ReplacesACurveByAFileOrLeavesItAsItWas) {
  using Rows = std::vector<std::vector<double>>;
  // A good file is read in displayed units and sorted: 2000,0 becomes (2, 0) and goes last. A
  // refusal by the data set gives no message. A word in place of a number gives 6, a missing
  // column or a value too large gives 5, and an empty file gives 4.
  const struct {
    const char* text;
    bool dataSetAccepts;
    std::optional<Points> expected;
    unsigned message;
  } cases[] = {
      {"2000,0\n0,500\n1000,300\n", true, Points{{0, 500}, {1, 300}, {2, 0}}, 0},
      {"0,500\n1000,300\n", false, {}, 0},
      {"0,500\n1000,three\n", true, {}, 6},
      {"500\n300\n", true, {}, 5},
      {"0,500\n1000,1e300\n", true, {}, 5},  // more than the model can hold
      {"", true, {}, 4},
  };
  const TemporaryDirectory folder;
  const std::string file = folder.path / "curve.csv";
  Chart chart;
  // This axis has no unit, so 500 in the file stays 500 in the curve.
  chart.graph.setYAxis({"pressure"});
  GraphCurve& curve = chart.graph.addCurve("curve", {});
  for (const auto& import : cases) {
    SCOPED_TRACE(import.text);
    ModelMessages messages;
    writeTextFile(file, import.text);
    curve.clearPoints();
    // The one point that has to survive a failed import; the refresh count is reset after it is in
    // place.
    curve.addPoint(9, 9);
    chart.refreshed = 0;
    chart.acceptsRows = import.dataSetAccepts;
    EXPECT_EQ(chart.graph.importCsv(file, curve), import.expected.has_value());
    EXPECT_EQ(pointsOf(curve), import.expected.value_or(Points{{9, 9}}));
    EXPECT_EQ(chart.refreshed, import.expected ? 1 : 0);
    EXPECT_TRUE(chart.graph.getCsvRows().empty());
    if (import.message) {
      ASSERT_EQ(messages.all.size(), 1u);
      EXPECT_EQ(messages.all.front().number, import.message);
    }
  }
  EXPECT_EQ(chart.rows, Rows{});  // the last file was the empty one
}

TEST(CurveDataSet, KeepsThePreviousCurveAsAChange) {
  constexpr CurveSpec spec{"powerTemperatureChart", 147, "temperature", "power", 5, 1, false, true};
  TemperatureUnit temperature;
  PowerUnit power;
  CurveDataSet curves(spec, temperature, power);
  GraphCurve* changed = nullptr;
  EXPECT_EQ(curves.getProperty(147), &curves.getGraphProperty());
  EXPECT_EQ(curves.getGraphProperty().getSelectedCurve(), nullptr);

  curves.load({});
  // Loading nothing still leaves a curve with one point at the origin.
  EXPECT_EQ(pointsOf(curves.ensureCurve()), (Points{{0, 0}}));
  curves.load(std::vector<CurvePoint>{{40, 1}, {20, 3}});
  EXPECT_EQ(pointsOf(curves.ensureCurve()), (Points{{20, 3}, {40, 1}}));
  EXPECT_FALSE(curves.getChangedCurve(changed));
  // Unlike load, store marks the curve as changed, so getChangedCurve now hands it out.
  curves.store(std::vector<CurvePoint>{{30, 2}});
  ASSERT_TRUE(curves.getChangedCurve(changed));
  EXPECT_EQ(pointsOf(*changed), (Points{{30, 2}}));

  temperature.initValue(1);
  curves.update();  // without an owner
  EXPECT_EQ(temperature.state, ValueState::loaded);
  // The owner is called back by update and loads the points again. The pointer obtained earlier
  // still reaches the curve, as it is refilled and not replaced.
  curves.setOwner([](CurveDataSet& set) { set.load(std::vector<CurvePoint>{{50, 5}}); });
  curves.update();
  EXPECT_EQ(pointsOf(*changed), (Points{{50, 5}}));

  const auto copy = curves.clone();
  auto& fresh = dynamic_cast<CurveDataSet&>(*copy);
  EXPECT_TRUE(fresh.getGraphProperty().getCurves().empty());
  // The copy starts without curves but refers to the same unit object, so the units must outlive
  // both data sets.
  EXPECT_EQ(fresh.getGraphProperty().getXAxisUnit(), &temperature);
  fresh.getGraphProperty().setModified();  // marked as changed before there is a curve
  // Asking for the changed curve creates it under its default name if there is none yet.
  EXPECT_TRUE(fresh.getChangedCurve(changed));
  EXPECT_EQ(changed->getName(), "specifiedCurve");
}
