/*
 * Checks the data set of a transient solution as a whole: its time patches, save times, functions
 * of time and plot of time steps. Changes made in one part are followed into the others, such as a
 * new time unit, the switch for the transient solution or the selected table rows. Functions
 * travel from the attribute map into a list, where marked items become charts that are sampled
 * through a resolver over the total time range. Times are stored in seconds, whatever unit is
 * displayed.
 */
#include <gmock/gmock.h>

#include "datasets/TransientListener.h"
#include "datasets/TransientSolutionDataSet.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Points = std::vector<std::pair<double, double>>;

// The last argument is what words[0] returns, so the three differ by 1, 2 and 3 in the key times
// below.
const ZYNSerial fan(0, 0, 0, 1), pulse(0, 0, 0, 2), sun(0, 0, 0, 3);

// A project with functions of time, which all rise from 1 to 2.
struct Functions final : AttributeResolver {
  std::vector<ZYNSerial> present{fan, pulse, sun};

  // The caller is given an address merely to tell present from absent. It points to a static byte
  // and not to a property, so it must not be dereferenced.
  Interface::IProperty* findAttribute(const ZYNSerial& serial, unsigned) const override {
    static char place;
    return std::ranges::count(present, serial) ? reinterpret_cast<Interface::IProperty*>(&place) : nullptr;
  }
  // The two points lie at the ends of the requested range, so a chart's points reveal which range
  // it was sampled over.
  std::vector<CurvePoint> sampleTransient(const ZYNSerial&, double start, double end) const override {
    return {{static_cast<float>(start), 1}, {static_cast<float>(end), 2}};
  }
  // One key time per function, shifted by its number: from a start of 10, pulse gives 12 and sun
  // gives 13.
  std::vector<double> getKeyTimes(const ZYNSerial& serial, double start, double) const override {
    return {start + serial.operator const zynserial&().words[0]};
  }
};

}  // namespace

TEST(TransientSolutionDataSet, ShowsAllTimesInOneUnitAndStoresSeconds) {
  TransientSolutionDataSet solution(nullptr);
  TransientTimePatchesDataSet& patches = solution.getTimePatchesDataSet();
  patches.setTimePatchesFromTimes(std::vector<double>{0, 120});
  solution.getSaveTimesListProperty().addSaveTime(60);
  solution.getPlot().setTimes({0, 120});
  // Comes after the times are filled in, so parts that already hold values must follow the new
  // unit: 120 seconds are then displayed as 2, and 60 as 1.
  ASSERT_TRUE(solution.getTimeUnitProperty().setValueFromString("min"));

  EXPECT_EQ(textOf(*patches.timePatchTable.getCell(0, 2)), "2");
  const ListPropertyItem& saved = *solution.getSaveTimesListProperty().getItems()[0];
  EXPECT_EQ(textOf(dynamic_cast<const DoubleListPropertyItem&>(saved).getValueProperty()), "1");
  EXPECT_EQ(solution.getPlot().getPlotCurve()->getPoint(1)->getDisplayedY(), 2);
  // The unit changes the display alone. The stored values are gathered here and must still be 60,
  // 120 and 120 seconds.
  std::vector<double> seconds;
  solution.getSaveTimesListProperty().getSaveTimes(seconds);
  seconds.push_back(patches.getTimePatches()[0]->end.value);
  seconds.push_back(solution.getPlot().getPlotCurve()->getPoint(1)->getY());
  EXPECT_THAT(seconds, ElementsAre(60, 120, 120));
}

TEST(TransientSolutionDataSet, PassesOnWhatConcernsItsParts) {
  struct Host final : TransientListener {
  } host;
  TransientSolutionDataSet solution(&host);
  SaveTimesListProperty& saveTimes = solution.getSaveTimesListProperty();
  EXPECT_EQ(solution.getProperty(105), &solution.getTransientOverallDataSet().transientSolution);
  EXPECT_EQ(solution.getProperty(200), &solution.getTimePatchesDataSet().timePatchTable);
  EXPECT_EQ(solution.getProperty(400), nullptr);
  EXPECT_EQ(layoutOf(solution).size(), 3u);

  // The flag reaches nested parts, down to the patch being edited, but leaves out the list of
  // functions.
  solution.setForceChangedAll(true);
  EXPECT_TRUE(solution.isForceChanged());
  EXPECT_TRUE(saveTimes.forceChanged);
  EXPECT_TRUE(solution.getTimePatchesDataSet().editorPatch.steps.forceChanged);
  EXPECT_FALSE(solution.getFunctionsData().getFunctionsList().forceChanged);
  saveTimes.markModified();
  solution.resetValidStates();
  EXPECT_EQ(saveTimes.state, ValueState::none);

  // The switch takes effect on the other parts through updateStates, which makes the end time and
  // the patch table read-only.
  solution.getTransientOverallDataSet().transientSolution.setValue(false);
  solution.updateStates();
  EXPECT_EQ(solution.getTransientOverallDataSet().totalEndTime.visibility, Visibility::readOnly);
  EXPECT_EQ(solution.getTimePatchesDataSet().timePatchTable.visibility, Visibility::readOnly);

  saveTimes.addSaveTime(1);
  // A clone keeps the listener but starts without the save times, so it is a fresh data set and
  // not a copy of the contents.
  const auto copy = solution.clone();
  auto& fresh = dynamic_cast<TransientSolutionDataSet&>(*copy);
  EXPECT_EQ(fresh.getTransientListener(), &host);
  EXPECT_THAT(fresh.getSaveTimesListProperty().getItems(), IsEmpty());
}

TEST(TransientFunctionsData, DrawsThePickedFunctionsThatAreStillThere) {
  Functions project;
  TransientSolutionDataSet solution(nullptr, &project);
  // Sets the range that the functions are sampled over, here 5 to 60.
  solution.getTransientOverallDataSet().totalStartTime.initValue(5);
  solution.getTransientOverallDataSet().totalEndTime.initValue(60);
  TransientAttributeMap& attributes = solution.getTransientAttributeMap();
  for (const ZYNSerial& serial : {sun, fan, pulse}) attributes.addTransientAttribute(serial, "function");
  TransientFunctionsData& functions = solution.getFunctionsData();
  attributes.fillFunctionsData(functions);
  const auto& items = functions.getFunctionsList().getItems();
  ASSERT_EQ(items.size(), 3u);
  // Filling the list marks nothing, so no chart is built until items are picked.
  functions.buildCurves();
  EXPECT_THAT(functions.getCurveDataSets(), IsEmpty());

  // The picks must include fan, since one chart is left once the project has lost it. The list
  // therefore does not keep the order sun, fan, pulse in which the functions were added.
  functions.getFunctionsList().markItems(std::vector{items[2]->getId(), items[0]->getId()});
  functions.buildCurves();
  ASSERT_EQ(functions.getCurveDataSets().size(), 2u);
  TransientTimeCurveDataSet& chart = *functions.getCurveDataSets()[0];
  EXPECT_EQ(pointsOf(chart.ensureCurve()), (Points{{5, 1}, {60, 2}}));

  // The chart reads the range anew on each update, so its last point moves from 60 to 90 without
  // building the charts again.
  solution.getTransientOverallDataSet().totalEndTime.setValue(90);
  chart.update();
  EXPECT_EQ(pointsOf(chart.ensureCurve()), (Points{{5, 1}, {90, 2}}));
  project.present = {pulse, sun};
  chart.update();  // keeps what it shows
  EXPECT_EQ(pointsOf(chart.ensureCurve()), (Points{{5, 1}, {90, 2}}));
  // Unlike an update, building drops charts whose function is gone, and the function can no longer
  // be found either.
  functions.buildCurves();
  EXPECT_EQ(functions.getCurveDataSets().size(), 1u);
  EXPECT_EQ(functions.findFunction(fan), nullptr);

  std::vector<double> times;
  // Fan is no longer in the project and adds no 11; pulse and sun give 10 + 2 and 10 + 3.
  attributes.collectKeyTimes(times, 10, 20);
  EXPECT_THAT(times, ElementsAre(12, 13));
}

TEST(TransientSolutionPlot, DrawsABarForEachStepAndThoseOfTheSelectionAgain) {
  TransientSolutionDataSet solution(nullptr);
  TransientSolutionPlot& plot = solution.getPlot();
  EXPECT_EQ(plot.getPlotCurve(), nullptr);
  // Each step becomes a bar as high as the step is long: 0 to 1 has height 1, and 1 to 3 has
  // height 2. That takes four points per step, and one more on the axis closes the curve, nine in
  // all.
  plot.setTimes({0, 1, 3});
  EXPECT_EQ(pointsOf(*plot.getPlotCurve()),
            (Points{{0, 0}, {0, 1}, {1, 1}, {1, 0}, {1, 0}, {1, 2}, {3, 2}, {3, 0}, {3, 0}}));
  EXPECT_EQ(plot.getHighlightedCurve()->getPointCount(), 0u);

  TransientTimePatchesDataSet& patches = solution.getTimePatchesDataSet();
  // The patch runs from 1 to the given end, and the step from 1 to 3 must lie within it. An end
  // short by 0.0000001 is tolerated, one short by 0.01 is not.
  for (const auto& [end, highlighted] :
       std::vector<std::pair<double, bool>>{{3, true}, {2.9999999, true}, {2.99, false}}) {
    patches.setTimePatchesFromTimes(std::vector<double>{1, end});
    patches.timePatchTable.selectRow(0);
    plot.redraw();
    EXPECT_EQ(pointsOf(*plot.getHighlightedCurve()), highlighted ? (Points{{1, 0}, {1, 2}, {3, 2}, {3, 0}}) : Points{});
  }
  patches.setTimePatchesFromTimes(std::vector<double>{0, 9, 1, 2});  // the second one lies backwards
  patches.timePatchTable.setSelectedRows({0, 1, 2});
  // Takes over the three rows selected above. The patch from 0 to 9 covers the step from 3 to 9,
  // while 3 to 10 and -1 to 1 each reach beyond it.
  plot.refreshIntervals();
  EXPECT_TRUE(plot.isStepHighlighted(3, 9));
  EXPECT_FALSE(plot.isStepHighlighted(3, 10));
  EXPECT_FALSE(plot.isStepHighlighted(-1, 1));
  // One time makes no step, so the closing point is all that remains.
  plot.setTimes({4});
  EXPECT_EQ(pointsOf(*plot.getPlotCurve()), (Points{{4, 0}}));
  // This list of 10,001 equal times draws nothing at all, not even the closing point that a single
  // time gets.
  plot.setTimes(std::vector<double>(10'001, 1));
  EXPECT_EQ(plot.getPlotCurve()->getPointCount(), 0u);
}
