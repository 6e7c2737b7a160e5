/*
 * Checks the settings that make a value vary with time, with temperature, or with both. A small
 * model object fills a sheet, takes the edited sheet back and returns a data set that undoes the
 * edit. The time half holds a profile and a table of functions, and the one not in use must keep
 * its contents. The temperature half holds two curves with a switch, and a monitor point whose
 * name is looked up when it is read.
 */
#include <gmock/gmock.h>

#include "attributes/OrderedCurve.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/TypeCode.h"
#include "datasets/TransientAttributeDataSet.h"
#include "support/FakeResolver.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::Pair;

namespace {

// Plays the edited object. The functions and the selected row are not part of exchange; sheet puts
// them into the table directly.
struct Multiplier {
  // Sheets keep using this resolver after they are made, so they must not outlive the object.
  FakeResolver resolver;
  bool byTime = true, byTemperature = false, isProfile = true;
  OrderedCurve profile;
  TemperatureCurves temperature;
  ZYNSerial monitorPoint;
  std::vector<SubFunctionEntry> functions;
  int selected = -1;
  unsigned shape = 0;

  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<TransientAttributeDataSet&>(all);
    x(set.time.activateTime, byTime);
    x(set.time.type, isProfile);
    x(set.time.profileChart, profile);
    x(set.time.subFunctionType, shape);
    x(set.temperature.activateTemperature, byTemperature);
    x(set.temperature.associateMonitorPoint, monitorPoint);
    x(set.temperature.chart, temperature);
  }
  std::unique_ptr<TransientAttributeDataSet> sheet() {
    auto set = std::make_unique<TransientAttributeDataSet>(&resolver);
    set->time.subFunctionTable.fill(functions);
    set->time.subFunctionTable.selectRow(selected);
    fill(*this, *set);
    // This comes last, as the selected row, its shape and the switches together decide which
    // parameters appear.
    set->updateVisibility();
    return set;
  }
  std::unique_ptr<TransientAttributeDataSet> take(TransientAttributeDataSet& next) {
    // The undo set starts blank, and apply stores in it what the edit replaces.
    auto previous = std::make_unique<TransientAttributeDataSet>(&resolver);
    DataChangeRecord record;
    EXPECT_TRUE(apply(*this, next, *previous, record));
    return previous;
  }
};

}  // namespace

TEST(TransientAttributeDataSet, KeepsThePointsOfAProfileWhileAFunctionCounts) {
  Multiplier pulse;
  pulse.functions = {{"Rise", 0, 10, nullptr}};
  const CurvePoint points[] = {{0, 1}, {10, 2}};
  auto sheet = pulse.sheet();
  sheet->time.profileChart.store(points);
  pulse.take(*sheet);
  EXPECT_THAT(shownOn(*pulse.sheet()), ElementsAre("name", "activateTime", "type", "transientTimeChart",
                                                   "transientTimeChart", "periodic", "tStart", "tEnd"));
  // Both types are applied in turn; neither round may drop the one stored function, nor the two
  // points checked at the end.
  for (const unsigned type : {1, 0}) {
    sheet = pulse.sheet();
    sheet->time.type.setValue(type);
    pulse.take(*sheet);
    EXPECT_EQ(pulse.sheet()->time.subFunctionTable.getFilled().size(), 1u);
  }
  EXPECT_THAT(pointsOf(pulse.sheet()->time.profileChart.ensureCurve()), ElementsAre(Pair(0, 1), Pair(10, 2)));
}

TEST(TransientAttributeDataSet, ShowsTheParametersOfTheSelectedShapeAlone) {
  Multiplier function;
  function.isProfile = false;
  function.functions = {{"One", 0, 1, nullptr}, {"Two", 1, 2, nullptr}};
  // Row -1 means that nothing is selected, so not even the shape is offered. Shape 7 has just its
  // chart, without subFunctionType; the others add their own coefficients between the two.
  const struct {
    int row;
    unsigned shape;
    std::vector<std::string_view> parameters;
  } cases[] = {{-1, 4, {}},
               {1, 7, {"subFunctionTimeChart"}},
               {0, 0, {"subFunctionType", "baselineValue", "baselineTime", "coefficient", "subFunctionTimeChart"}},
               {1,
                4,
                {"subFunctionType", "gaussianACoefficient", "gaussianBCoefficient", "gaussianCCoefficient",
                 "subFunctionTimeChart"}},
               {1, 6, {"subFunctionType", "amplitude", "decay", "rise", "subFunctionTimeChart"}}};
  for (const auto& [row, shape, parameters] : cases) {
    function.selected = row;
    function.shape = shape;
    std::vector<std::string_view> expected{"name",    "activateTime",      "type",
                                           "overlap", "functionTimeChart", "subFunctionTable"};
    expected.insert(expected.end(), parameters.begin(), parameters.end());
    expected.insert(expected.end(), {"periodic", "tStart", "tEnd"});
    EXPECT_EQ(shownOn(*function.sheet()), expected);
  }
  // Switched off, the time half shrinks to its switch, although the functions and the selection
  // are still there.
  function.byTime = false;
  EXPECT_THAT(shownOn(*function.sheet()), ElementsAre("name", "activateTime"));
  const auto sheet = function.sheet();
  // The second cell of a row is a Number, which the cast relies on, and it refuses negative input.
  EXPECT_FALSE(static_cast<Number&>(*(*sheet->time.subFunctionTable.getRow(0))[1]).setValue(-1));
}

TEST(TransientAttributeDataSet, GivesBackBothTemperatureCurvesWithTheirSwitches) {
  Multiplier fan;
  // The lists are the increasing and the decreasing curve, and the flag is the hysteresis switch;
  // without it the decreasing curve is there but not shown.
  fan.temperature = {{{20, 1}, {80, 2}}, {{0, 0}}, false};
  const TemperatureCurves before = fan.temperature, after{{{30, 3}}, {{10, 1}, {40, 4}}, true};
  const auto sheet = fan.sheet();
  EXPECT_FALSE(sheet->temperature.chart.getChart().getDecreasingCurve()->isShown());
  // Filling a sheet is not an edit, so no changed curves are reported until store is called.
  EXPECT_FALSE(sheet->temperature.chart.getChangedCurves());
  sheet->temperature.activateTemperature.setValue(true);
  sheet->temperature.chart.store(after);
  const auto undo = fan.take(*sheet);
  EXPECT_EQ(fan.temperature, after);
  EXPECT_TRUE(fan.sheet()->temperature.chart.getChart().getDecreasingCurve()->isShown());
  // Undoing has to restore curves, hysteresis flag and activation switch together, and what it
  // returns must redo all of it.
  const auto redo = fan.take(*undo);
  EXPECT_EQ(fan.temperature, before);
  EXPECT_FALSE(fan.byTemperature);
  fan.take(*redo);
  EXPECT_EQ(fan.temperature, after);

  sheet->temperature.chart.load(before);
  sheet->temperature.chart.load(after);  // the second load counts as well
  EXPECT_TRUE(sheet->temperature.chart.getChart().getHysteresisProperty().value);
  sheet->temperature.chart.update();  // nobody is there to fill it
  // The single point is that of the second load, as the first one brought two; update leaves it
  // alone.
  EXPECT_EQ(sheet->temperature.chart.getChart().getIncreasingCurve()->getPointCount(), 1u);
}

TEST(TransientAttributeDataSet, NamesAMonitorPointWhileItIsThere) {
  Multiplier valve;
  valve.byTemperature = true;
  valve.monitorPoint = valve.resolver.addObject(TypeCode::monitorPoint, "Outlet", nullptr, 1);
  const auto sheet = valve.sheet();
  EXPECT_EQ(textOf(sheet->temperature.associateMonitorPoint), "Outlet");
  // Emptying the list makes the point unknown for a while. The setting keeps its serial, so the
  // name returns with the objects.
  const auto objects = std::exchange(valve.resolver.objects, {});
  EXPECT_EQ(textOf(sheet->temperature.associateMonitorPoint), "noAssociation");
  valve.resolver.objects = objects;
  EXPECT_EQ(textOf(sheet->temperature.associateMonitorPoint), "Outlet");
  // Choosing this text is a real edit, unlike the missing name above: it writes an invalid serial,
  // and the undo set brings the old one back.
  ASSERT_TRUE(sheet->temperature.associateMonitorPoint.setValueFromString("noAssociation"));
  const auto undo = valve.take(*sheet);
  EXPECT_TRUE(valve.monitorPoint.isInvalid());
  valve.take(*undo);
  EXPECT_EQ(valve.monitorPoint, objects[0].named.serial);
}

TEST(TransientAttributeDataSet, OpensTheHalfThatIsSwitchedOn) {
  const struct {
    bool byTime, byTemperature;
    unsigned mode;
  } cases[] = {{true, false, 0}, {false, true, 1}, {true, true, 5}, {false, false, 5}};
  for (const auto& [byTime, byTemperature, mode] : cases) {
    TransientAttributeDataSet set(nullptr);
    set.time.activateTime.value = byTime;
    set.temperature.activateTemperature.value = byTemperature;
    PropertySheet sheet;
    // Mode 5 serves as a mark: the sheet is moved to 0 or 1 when exactly one half is on, and keeps
    // 5 when both or neither are.
    sheet.setMode(5);
    set.fillPropertySheet(sheet);
    EXPECT_EQ(sheet.getMode(), mode);
  }
  TransientAttributeDataSet set(nullptr);
  EXPECT_EQ(layoutOf(set)[1],
            "multiplierVsTemperature_Transient: name activateTemperature associateMonitorPoint "
            "transientTemperatureChart");
}
