/*
 * Checks the airflow attribute of a fan: its derated values, its curve of pressure over flow, and
 * its edits through a sheet. The curve and the two axis values describe the same thing twice, so
 * many tests change one and look at the other. The attribute has no part of its own, so the Fan
 * struct joins it to a body whose name and rotation the exchange needs. Edits return sheets that
 * undo them.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/AttributeValues.h"
#include "attributes/PRJFanP.h"
#include "attributes/PRJTransientP.h"
#include "attributes/PartEdits.h"
#include "datasets/DataSetContext.h"
#include "datasets/FanDataSet.h"
#include "support/EnvironmentVariable.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"

using testing::ElementsAre;
using zyndata::Change;
using zyndata::FanDataSet;

namespace {

enum FlowType : uint32_t { fixedVolume, linear, byCurve };

// The two pairs differ on purpose, so that a test can tell which one was used. The axis pair gives
// the ends of the curve: {0, 50} and {0.02, 0}.
FanRecord fanRecord(uint32_t flowType) {
  FanRecord record;
  initRecord(record, "Fan");
  record.flowType = flowType;
  record.flowRate = 0.1f, record.pressure = 30;
  record.axisFlowRate = 0.02f, record.axisPressure = 50;
  return record;
}

// A fan as far as its attribute needs it.
struct Fan {
  // The exchange is given the body as well, because its name goes out with a new curve and its
  // rotation decides which flow directions are allowed.
  TestBlock body{"Fan"};
  PRJFanP air;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) { air.exchange(x, dynamic_cast<FanDataSet&>(set), body); }
};

}  // namespace

TEST(PRJFanP, FollowsTheFanLaws) {
  // Both variables replace a built-in number, so a value set on the machine would upset the
  // results below.
  const EnvironmentVariable noPower("ZYN_FAN_POWER_EXP", {}), noNoise("ZYN_FAN_NOISE_COEFF", {});
  FanRecord record = fanRecord(linear);
  record.deratingFactor = 0.5f, record.inputPower = 8, record.noise = 60, record.swirlSpeed = 10;
  // At half speed flow and swirl fall by 0.5, pressure by 0.5 squared, from 30 to 7.5, and power
  // by 0.5 cubed, from 8 to 1. Noise falls by 50 * log10(2), about 15.05.
  const PRJFanP fan(record);
  EXPECT_FLOAT_EQ(fan.getDeratedFlowRate(), 0.05f);
  EXPECT_FLOAT_EQ(fan.getDeratedPressure(), 7.5f);
  EXPECT_FLOAT_EQ(fan.getDeratedSwirlSpeed(), 5);
  EXPECT_FLOAT_EQ(fan.getDeratedPower(), 1);
  EXPECT_NEAR(fan.getDeratedNoise(), 44.95, 0.01);
  {
    const EnvironmentVariable power("ZYN_FAN_POWER_EXP", "2,5"), noise("ZYN_FAN_NOISE_COEFF", "loud");
    EXPECT_FLOAT_EQ(fan.getDeratedPower(), 2);  // the number that the text begins with
    // Text without a number counts as 0, which takes the whole correction away. For the power
    // above, "2,5" is read as 2, and 8 * 0.25 = 2.
    EXPECT_FLOAT_EQ(fan.getDeratedNoise(), 60);
  }
  EXPECT_EQ(fan.getFreeAreaRatio(), 1);
}

TEST(PRJFanP, KeepsTheEndsOfItsCurve) {
  PRJFanP fan(fanRecord(linear));
  EXPECT_THAT(curveOf(fan), ElementsAre(CurvePoint{0, 50}, CurvePoint{0.02f, 0}));
  EXPECT_EQ(fan.getFlowRate(), 0.1f);
  // A later point replaces one at the same flow, so 30 wins over 20 at 0.01, and 60 takes the
  // place of the old end value 50.
  fan.addCurvePoints(std::vector<CurvePoint>{{0.015f, 10}, {0.01f, 20}, {0.01f, 30}, {0, 60}});
  EXPECT_THAT(curveOf(fan),
              ElementsAre(CurvePoint{0, 60}, CurvePoint{0.01f, 30}, CurvePoint{0.015f, 10}, CurvePoint{0.02f, 0}));
  // There is no point 7, and the call does nothing. The next one removes the end at 0.02, so 0.015
  // becomes the last flow and goes into the record as the axis value.
  fan.removeCurvePointAt(7);
  fan.removeCurvePointAt(3);

  FanRecord read;
  EXPECT_EQ(fan.toRecord(read).axisFlowRate, 0.015f);
  EXPECT_EQ(read.axisPressure, 60);

  read.flowType = byCurve, read.axisFlowRate = 0.012f;
  // The axis values of the record win over the ends of the curve: the last point {0.015, 10}
  // becomes {0.012, 0}, and the point between stays.
  fan.setFromRecord(read);
  EXPECT_THAT(curveOf(fan), ElementsAre(CurvePoint{0, 60}, CurvePoint{0.01f, 30}, CurvePoint{0.012f, 0}));
  EXPECT_EQ(fan.getFlowRate(), 0.012f);
  fan.clearCurve();
  fan.addCurvePoint({0.01f, 7});
  fan.setFromRecord(read);  // one point has no two ends
  EXPECT_THAT(curveOf(fan), ElementsAre(CurvePoint{0, 60}, CurvePoint{0.012f, 0}));
}

TEST(PRJFanP, TakesEverySettingAndGivesItBack) {
  for (const uint32_t type : {fixedVolume, linear, byCurve}) {
    Fan fan{.air = PRJFanP(fanRecord(type))};
    fan.air.addCurvePoint({0.01f, 40});
    // The count is fixed, so a setting that falls out of the exchange for one kind of flow is
    // noticed here.
    EXPECT_EQ((editsOf<FanDataSet>(fan).countUndone()), 29) << type;
  }
}

TEST(PRJFanP, ChangesItsKindOfFlowWithItsValues) {
  Fan fan{.air = PRJFanP(fanRecord(linear))};
  fan.air.addCurvePoint({0.01f, 40});
  auto edits = editsOf<FanDataSet>(fan);
  const auto before = edits.read();
  const auto undo = edits.edit([](FanDataSet& set) {
    set.flowSpecification.setValue(2);
    set.pressureAtStagnation.setValue(80);
    // The new end lies below the middle point at 0.01, which therefore drops out of the curve. The
    // undo has to bring that point back as well as the two ends.
    set.flowRate.setValue(0.005);
    set.pressureUnit.setValue(3);
  });
  EXPECT_TRUE(edits.record.has(Change::parameter));
  EXPECT_FALSE(edits.record.has(Change::power));
  EXPECT_THAT(curveOf(fan.air), ElementsAre(CurvePoint{0, 80}, CurvePoint{0.005f, 0}));
  EXPECT_EQ(fan.air.getPressure(), 80);
  const auto after = edits.read();
  const auto redo = edits.apply(*undo);
  EXPECT_EQ(edits.read(), before);
  edits.apply(*redo);
  EXPECT_EQ(edits.read(), after);
}

TEST(PRJFanP, TellsWhoseCurveIsNew) {
  struct Context : DataSetContext {
    void fanCurveChanged(const EntityRecord& part, std::span<const CurvePoint> curve) override {
      name = part.getName();
      // The span is only a view of the points, so they are copied for the checks after the edit.
      points.assign(curve.begin(), curve.end());
    }
    std::string name;
    std::vector<CurvePoint> points;
  } context;
  Fan fan{.air = PRJFanP(fanRecord(fixedVolume))};
  auto edits = editsOf<FanDataSet>(fan);
  const auto undo = edits.edit([&](FanDataSet& set) {
    // The context has to be in the sheet before the edit is applied, since it is told of the curve
    // at that time.
    set.setContext(&context);
    set.curve.store(std::vector<CurvePoint>{{0, 60}, {0.01f, 40}, {0.03f, 0}});
  });
  EXPECT_EQ(context.name, "Fan");
  EXPECT_EQ(context.points.size(), 3u);
  FanRecord read;
  EXPECT_EQ(fan.air.toRecord(read).axisFlowRate, 0.03f);
  edits.apply(*undo);
  EXPECT_EQ(fan.air.toRecord(read).axisFlowRate, 0.02f);

  // A curve without points leaves both values alone.
  const auto back = edits.edit([](FanDataSet& set) {
    set.curve.ensureCurve().clearPoints();
    // Clearing the points directly does not mark the chart as edited, so without this the change
    // would not be applied.
    set.curve.getGraphProperty().setModified();
  });
  EXPECT_EQ(fan.air.getCurvePointCount(), 0u);
  EXPECT_EQ(fan.air.toRecord(read).axisPressure, 50);
  edits.apply(*back);
  EXPECT_EQ(fan.air.getCurvePointCount(), 2u);
}

TEST(PRJFanP, RefusesDirectionsThatARectangularFanHasNot) {
  // The numbers stand in the order of the model's own values and are passed on unchanged.
  enum : uint32_t { normal, angled, circular, swirl };
  const struct {
    uint32_t fanType, present, chosen, axis, result;
  } cases[] = {{1, normal, swirl, 0, normal},
               {1, normal, angled, 0, angled},
               {1, normal, angled, 1, normal},
               {1, angled, normal, 1, normal},
               {0, normal, swirl, 1, swirl}};
  // A rectangular fan, type 1 here, refuses swirl, and refuses an angled flow when its body is
  // turned about axis 1 but not about axis 0. It then keeps the direction it had. Going back to
  // normal is allowed, and the other type takes swirl.
  for (const auto& [fanType, present, chosen, axis, result] : cases) {
    FanRecord record = fanRecord(fixedVolume);
    record.fanType = fanType, record.flowDirection = present;
    Fan fan{.air = PRJFanP(record)};
    fan.body.setRotation({axis, 30});
    editsOf<FanDataSet>(fan).edit([&](FanDataSet& set) { set.flowType.setStoredFromModelValue(int(chosen)); });
    EXPECT_EQ(fan.air.getFlowDirection(), result) << fanType << chosen << axis;
  }
  FanRecord swirling = fanRecord(fixedVolume);
  swirling.flowDirection = swirl;
  Fan fan{.air = PRJFanP(swirling)};
  // The rule holds from the other side too: a fan that already swirls does not become rectangular.
  editsOf<FanDataSet>(fan).edit([](FanDataSet& set) { set.fanType.setStoredValue(1); });
  EXPECT_FALSE(fan.air.isRectangular());
}

TEST(PRJFanP, GoesThroughTheRecordOfItsPart) {
  TransientAttributeRecord day;
  PRJTransientP transient(initRecord(day, "Day"));
  FanRecord record = fanRecord(linear);
  record.flowRateUnit = 3, record.axisFlowRateUnit = 7, record.swirlAngle = 12, record.powerOn = 1;
  const PRJFanP fan(record, &transient);
  FanRecord read;
  // These values belong to the part and not to its airflow, so toRecord has to leave them as they
  // are.
  read.depth = 9, read.fanModel = 5, read.primitiveLocation = 1;
  read.baseMaterial.setName("Steel");
  fan.toRecord(read);
  EXPECT_EQ(read.depth, 9);
  EXPECT_EQ(read.fanModel, 5u);
  EXPECT_EQ(read.baseMaterial.getName(), "Steel");
  EXPECT_EQ(read.transient, transient.getIdentity());
  EXPECT_EQ(read.swirlAngle, 12);
  EXPECT_EQ(read.axisFlowRateUnit, 3u);  // the unit of the kind that is chosen

  const auto copy = fan.copy();
  EXPECT_TRUE(copy->isOtherEntity(fan));
  // The copy refers to the same transient and does not get one of its own, so the transient must
  // outlive both fans.
  EXPECT_EQ(copy->getTransient(), &transient);
  EXPECT_EQ(copy->getCurvePointCount(), 2u);
  std::ostringstream dump;
  copy->print(dump);
  EXPECT_NE(dump.str().find("\n    Fan-curve for NonLinear Fan\n               No. of Points = 2\n"
                            "             0 0.000000e+00 5.000000e+01 0.000000e+00 0.000000e+00\n"),
            std::string::npos)
      << dump.str();
  EXPECT_EQ(dump.str().find("Unit-Vector"), std::string::npos);
}
