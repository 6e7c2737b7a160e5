/*
 * Checks which moments of transients become lines of a time grid. A TransientTimeGridVisitor walks
 * the model and puts them into the PRJGridList it was given, while the later tests call
 * insertKeyTimes directly, mostly with what keyTimesOf yields. The expected lists hold both ends
 * of the solution time, the moments at which a function starts or ends, and their repetitions if
 * the transient is periodic. What is switched off must add nothing.
 */
#include <gmock/gmock.h>

#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSourceCuboid.h"
#include "gridding/GridModel.h"
#include "gridding/KeyTimes.h"
#include "gridding/TransientTimeGridVisitor.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOFan.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/GridLineSupport.h"
#include "support/ModelMessages.h"

namespace {

using testing::ElementsAre;

PRJTransientP profile(float start, float end, bool periodic) {
  TransientAttributeRecord record;
  record.profile = 1;
  record.periodic = periodic;
  PRJTransientP transient(record);
  transient.addTimePoint(start, 0);
  transient.addTimePoint(end, 1);
  return transient;
}

TEST(TransientTimeGridVisitor, TimeStepsMeetTheMomentsAtWhichSourcesChange) {
  // Declared ahead of the attributes that take their addresses, so that they outlive them.
  PRJTransientP pulse = profile(0, 10, true), once = profile(2, 5, false), gust = profile(1, 3, false);
  PRJThermalP heat(ThermalAttributeRecord(), &pulse);
  PRJSourceP source{SourceAttributeRecord()};
  SourceAttributeRecord record;
  record.settings.variable = PRJSourceP::temperature;
  source.setFromRecord(record, &once);

  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 1, 1}, {1, 1, 1});
  block.attachAttribute(heat);
  auto* const region = model.root.addChild(makeCuboid<PRJSourceCuboid>("Source", {3, 3, 3}, {1, 1, 1}));
  region->attachAttribute(source);

  const auto steps = [&] {
    // A new list for each call, so that no line of an earlier state of the model remains.
    PRJGridList steps(0, 35, 1e-5f, 0);
    TransientTimeGridVisitor visitor(steps);
    visitor.visit(model.root);
    return positionsOf(steps);
  };
  EXPECT_THAT(steps(), ElementsAre(0, 2, 5, 10, 20, 30, 35));
  block.state.deactivated = 1;
  EXPECT_THAT(steps(), ElementsAre(0, 2, 5, 35));
  model.root.addChild(std::make_unique<PRJSolidPrism>())->attachAttribute(heat);
  EXPECT_THAT(steps(), ElementsAre(0, 2, 5, 10, 20, 30, 35));

  auto* const fan = model.root.addChild(std::make_unique<GOFan>(FanRecord(), &gust));
  EXPECT_THAT(steps(), ElementsAre(0, 1, 2, 3, 5, 10, 20, 30, 35));
  fan->state.deactivated = 1;
  EXPECT_THAT(steps(), ElementsAre(0, 2, 5, 10, 20, 30, 35));
}

// Parts, network nodes and whatever stands in a smart assembly.
TEST(TransientTimeGridVisitor, AllObjectsWithHeatCount) {
  PRJTransientP pulse = profile(2, 5, false);
  PRJThermalP heat(ThermalAttributeRecord(), &pulse);
  std::size_t compared = 0;
  for (const GeometryType& type : geometryTypes()) {
    SCOPED_TRACE(type.defaultName);
    ObjectRecord record;
    std::unique_ptr<PRJTransfObj> object = type.make(initGeometryRecord(record, type.typeCode, type.defaultName));
    if (!object->canAttachAttribute(AttributeType::thermal) || !object->attachAttribute(heat)) continue;
    PRJAssembly root;
    PRJComposite& around = *root.addChild(std::make_unique<SmartAssembly>());
    if (!around.addChild(std::move(object))) continue;
    PRJGridList steps(0, 35, 1e-5f, 0);
    TransientTimeGridVisitor(steps).visit(root);
    EXPECT_THAT(positionsOf(steps), ElementsAre(0, 2, 5, 35));
    ++compared;
  }
  // Without this the test would pass even if the loop had skipped every type.
  EXPECT_GT(compared, 10u);
}

TEST(TransientTimeGridVisitor, PassesOverWhatStandsInAnAssemblyThatIsOff) {
  PRJTransientP pulse = profile(2, 5, false);
  PRJThermalP heat(ThermalAttributeRecord(), &pulse);
  GridModel model;
  auto* const assembly = model.root.addChild(std::make_unique<PRJAssembly>());
  assembly->addChild(makeCuboid<PRJSolidCuboid>("Block", {1, 1, 1}, {1, 1, 1}))->attachAttribute(heat);
  const auto countSteps = [&] {
    PRJGridList steps(0, 35, 1e-5f, 0);
    TransientTimeGridVisitor(steps).visit(model.root);
    // The points 0, 2, 5 and 35 make 3 steps; with the assembly off only 0 and 35 remain, which is
    // 1.
    return steps.getNumPoints() - 1;
  };
  EXPECT_EQ(countSteps(), 3);
  assembly->state.deactivated = 1;
  EXPECT_EQ(countSteps(), 1);
  // Switched on again, so that the mask alone has to keep the block out.
  assembly->state.deactivated = 0;
  assembly->setAvailabilityMask(ignoredGeometry);
  EXPECT_EQ(countSteps(), 1);
}

TEST(KeyTimes, AreThoseOfEachFunctionOfATransient) {
  TransientAttributeRecord record;
  record.periodic = 1;
  PRJTransientP transient(record);
  for (const auto& [start, end] : {std::pair(1.f, 2.f), {4.f, 6.f}}) {
    SubFunctionAttributeRecord function;
    function.start = start;
    function.end = end;
    transient.addSubFunction(function);
  }
  GridModel model;
  PRJGridList steps(0, 12, 1e-5f, 0);
  insertKeyTimes(steps, model.addBlock("Block", {1, 1, 1}, {1, 1, 1}), keyTimesOf(transient));
  // The period runs from the earliest start to the latest end, 6 - 1 = 5. So 1, 2, 4 and 6 come
  // again as 6, 7, 9 and 11, and 6 and 11 appear once though two functions meet there.
  EXPECT_THAT(positionsOf(steps), ElementsAre(0, 1, 2, 4, 6, 7, 9, 11, 12));
}

// As its multiplier does, which repeats before its first period, too.
TEST(KeyTimes, ProfilesRepeatFromTheirEndOn) {
  GridModel model;
  PRJGridList steps(0, 35, 1e-5f, 0);
  insertKeyTimes(steps, model.addBlock("Block", {1, 1, 1}, {1, 1, 1}), keyTimesOf(profile(12, 20, true)));
  // The period is 20 - 12 = 8, and it goes backwards as well: 12 - 8 = 4 is in, while 20 + 2 * 8 =
  // 36 lies beyond the end.
  EXPECT_THAT(positionsOf(steps), ElementsAre(0, 4, 12, 20, 28, 35));
}

TEST(KeyTimes, RepeatHoweverLateASolutionBegins) {
  GridModel model;
  // Listens before the lines go in: the many periods that pass before 200,000 must not raise a
  // message.
  const ModelMessages messages;
  PRJGridList steps(200'000, 200'002, 1e-3f, 0);
  insertKeyTimes(steps, model.addBlock("Block", {1, 1, 1}, {1, 1, 1}), keyTimesOf(profile(0.5f, 1.5f, true)));
  EXPECT_THAT(positionsOf(steps), ElementsAre(200'000, 200'000.5f, 200'001.5f, 200'002));
  EXPECT_THAT(messages.all, testing::IsEmpty());
}

TEST(KeyTimes, FunctionsRepeatAfterTheirPeriod) {
  GridModel model;
  PRJSolidCuboid& block = model.addBlock("Block", {1, 1, 1}, {1, 1, 1});
  KeyTimes times{.isPeriodic = true, .period = 10, .functions = {{1, 2}, {5, 6}}};
  PRJGridList steps(0, 25, 1e-5f, 0);
  insertKeyTimes(steps, block, times);
  EXPECT_THAT(positionsOf(steps), ElementsAre(0, 1, 2, 5, 6, 11, 12, 15, 16, 21, 22, 25));
  // Point 1 is the first that came from the functions, and it carries the serial of the object
  // passed in.
  EXPECT_EQ(steps.getPointSerial(1), block.getSerial());

  const ModelMessages messages;
  PRJGridList hour(0, 3600, 1e-9f, 0);
  // A period this short would repeat 3.6e9 times within the hour. The functions then stand only
  // once, and one message names the block.
  times.period = 1e-6f;
  insertKeyTimes(hour, block, times);
  EXPECT_THAT(positionsOf(hour), ElementsAre(0, 1, 2, 5, 6, 3600));
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_THAT(*messages.all[0].text, testing::HasSubstr("Block"));
}

}  // namespace
