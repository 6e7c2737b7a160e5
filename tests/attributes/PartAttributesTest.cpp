/*
 * Checks the attributes of the parts from three sides: through their data sets, through their
 * records and by direct calls. `editsOf` joins an attribute to a data set type, so that a test can
 * read all settings, change some and apply the set that undoes the change. Several tests rely on
 * one principle: a part takes or writes only the fields that are its own, and leaves the others in
 * the caller's record as they were.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/AttributeValues.h"
#include "attributes/PRJCRACUnitP.h"
#include "attributes/PRJEMVentP.h"
#include "attributes/PRJFixedFlowP.h"
#include "attributes/PRJPCBPrimitiveP.h"
#include "attributes/PRJRackP.h"
#include "attributes/PRJRecircDevP.h"
#include "attributes/PRJSupplyRectangleP.h"
#include "attributes/PartEdits.h"
#include "datasets/FixedFlowDataSet.h"
#include "datasets/OpeningDataSet.h"
#include "datasets/RecirculationDataSet.h"
#include "hostdata/CoolerDataSet.h"
#include "hostdata/RackDataSet.h"
#include "support/FakeResolver.h"
#include "support/RecordingVisitor.h"

using testing::ElementsAre;
using zyndata::Change;

namespace {

template <class Record>
Record recordOf(const char* name) {
  Record record;
  return initRecord(record, name);
}

std::string dumpOf(const PRJEntity& attribute) {
  std::ostringstream text;
  attribute.print(text);
  return text.str();
}

// Returns the identity by value, so it outlives the group made here.
EntityRecord group(const char* name) {
  PRJCRACGroup made;
  made.setName(name);
  return made.getIdentity();
}

}  // namespace

TEST(PartAttributes, TakeEverySettingAndGiveItBack) {
  PRJRackP rack(recordOf<RackRecord>("Rack"));
  // The counts are the settings that each part takes, so they change when a data set gains or
  // loses one. Cooler and device get a curve point first, so that their curves are not at their
  // initial state.
  EXPECT_EQ((editsOf<zyndata::RackDataSet>(rack).countUndone()), 15);
  PRJCRACUnitP cooler(recordOf<CRACUnitRecord>("Cooler"));
  cooler.addCapacityPoint({20, 5000});
  EXPECT_EQ((editsOf<zyndata::CoolerDataSet>(cooler).countUndone()), 23);
  PRJRecircDevP device(recordOf<RecircDevRecord>("Device"));
  device.addCurvePoint({0.004f, 20});
  EXPECT_EQ((editsOf<zyndata::RecirculationDataSet>(device).countUndone()), 45);
  PRJSupplyRectangleP supply(recordOf<SupplyOpeningRecord>("Supply"));
  EXPECT_EQ((editsOf<zyndata::SupplyDataSet>(supply).countUndone()), 12);
  PRJFixedFlowP flow(recordOf<FixedFlowRecord>("Flow"));
  EXPECT_EQ((editsOf<zyndata::FixedFlowDataSet>(flow).countUndone()), 12);
}

TEST(PartAttributes, KeepFlowPressureAndCurveTogether) {
  RecircDevRecord record = recordOf<RecircDevRecord>("Device");
  record.volumeFlowRate = 0.5f, record.pressure = 40;
  PRJRecircDevP device(record);
  // The curve starts at zero flow with the pressure, (0, 40), and ends at the flow rate, 0.5.
  device.addCurvePoint({0.3f, 20});
  // Falls on the flow where the curve ends and gives that point a pressure of 5 instead of adding
  // another one.
  device.addCurvePoint({0.5f, 5});
  EXPECT_THAT(curveOf(device), ElementsAre(CurvePoint{0, 40}, CurvePoint{0.3f, 20}, CurvePoint{0.5f, 5}));

  auto edits = editsOf<zyndata::RecirculationDataSet>(device);
  const auto before = edits.read();
  const auto undo = edits.edit([](zyndata::RecirculationDataSet& set) {
    set.volumeFlowRate.setValue(0.25);
    set.pressure.setValue(60);
  });
  // The new pressure moves the first point to 60. The flow of 0.25 cuts off the point at 0.3 and
  // becomes the new end, which keeps its pressure of 5.
  EXPECT_THAT(curveOf(device), ElementsAre(CurvePoint{0, 60}, CurvePoint{0.25f, 5}));
  // The point at 0.3 that was cut off must come back too, so the undo set has to hold the whole
  // curve and not just flow and pressure.
  edits.apply(*undo);
  EXPECT_EQ(edits.read(), before);

  record.volumeFlowRate = 0.6f;
  device.setFromRecord(record);  // does not run by its curve
  EXPECT_EQ(device.getCurvePoint(2).x, 0.5f);
  // Now the device runs by its curve, so the flow of the record counts: the end moves to (0.6, 0),
  // and the point at 0.3 stays.
  record.flowType = 3;
  device.setFromRecord(record);
  EXPECT_THAT(curveOf(device), ElementsAre(CurvePoint{0, 40}, CurvePoint{0.3f, 20}, CurvePoint{0.6f, 0}));
  record.flowType = 1, record.treatment.flowSpeed = 2;
  device.setFromRecord(record);
  // The record still has a flow rate of 0.6, but for type 1 only the speed is answered.
  EXPECT_EQ(device.getFlowRate(), 0);
  EXPECT_EQ(device.getFlowSpeed(), 2);
}

TEST(PartAttributes, KeepTheDropAtTheEndOfACurveWhoseFlowIsGivenAgain) {
  RecircDevRecord record = recordOf<RecircDevRecord>("Device");
  record.volumeFlowRate = 0.5f, record.pressure = 40;
  PRJRecircDevP device(record);
  // Unlike addCurvePoint above, this keeps two points at the same flow: the curve falls from 20 to
  // 0 at 0.5.
  device.insertCurvePoint({0.5f, 20});
  auto edits = editsOf<zyndata::RecirculationDataSet>(device);
  // The flow set is the one the device already has. Treating it as a new end would merge the two
  // points at 0.5 and lose the drop.
  edits.edit([](zyndata::RecirculationDataSet& set) { set.volumeFlowRate.setValue(0.5); });
  EXPECT_THAT(curveOf(device), ElementsAre(CurvePoint{0, 40}, CurvePoint{0.5f, 20}, CurvePoint{0.5f, 0}));
}

TEST(PartAttributes, TakeALongMeasuredCurveInOneStep) {
  std::vector<CurvePoint> measured;
  // The flows fall from 10 to 0.001, so the points arrive in the reverse of the curve's order.
  for (int i = 0; i < 10000; ++i) measured.push_back({0.001f * float(10000 - i), float(i)});
  PRJRackP rack(recordOf<RackRecord>("Rack"));
  rack.addCurvePoints(measured);
  // The same flows again replace their points, so the count does not grow.
  rack.addCurvePoints(measured);
  EXPECT_EQ(rack.getCurvePointCount(), 10002u);  // with the two that it began with
  EXPECT_EQ(rack.getVolumeFlowRate(), 10);
}

TEST(PartAttributes, GoThroughTheRecordOfTheirPart) {
  RecircDevRecord record = recordOf<RecircDevRecord>("Device"), read;
  record.sensorLengthUnit = 4, record.secondSensorUnit = 5, record.operatingPressure = 7;
  record.thermostatLocation = {1, 2, 3};
  record.treatment.percentageFiltration[14] = 30, record.treatment.desiredTemperatureUnit = 2;
  // Fills the whole name and leaves no terminating zero, so reading it has to stop at the 32
  // characters of the field.
  std::fill(std::begin(record.treatment.ambient.name), std::end(record.treatment.ambient.name),
            'a');  // without its end
  // Values that differ from those in `record`, to show which fields toRecord leaves to the caller:
  // these two stay, the others checked below are written.
  read.sensorLengthUnit = 8, read.thermostatLocation = {9, 9, 9};
  const PRJRecircDevP device(record);
  device.toRecord(read);
  EXPECT_EQ(read.identity, device.getIdentity());
  EXPECT_EQ(read.sensorLengthUnit, 8u);
  EXPECT_EQ(read.thermostatLocation[0], 9);
  EXPECT_EQ(read.secondSensorUnit, 5u);
  EXPECT_EQ(read.operatingPressure, 7);
  EXPECT_EQ(read.treatment.desiredTemperatureUnit, 2u);
  EXPECT_EQ(read.treatment.ambient.getName(), std::string(32, 'a'));
  // Filters are counted from 1, so 15 is the element [14] set above; 0 and 16 are out of range and
  // answer 0.
  EXPECT_EQ(device.getPercentageFiltration(15), 30);
  EXPECT_EQ(device.getPercentageFiltration(0) + device.getPercentageFiltration(16), 0);

  SupplyOpeningRecord opening = recordOf<SupplyOpeningRecord>("Supply");
  opening.size = {3, 4, 0}, opening.flow.supplyDirection = 4, opening.flow.turbDiss = 6;
  PRJSupplyRectangleP supply(recordOf<SupplyOpeningRecord>("Other"));
  supply.setFromRecord(opening);
  SupplyOpeningRecord written;
  EXPECT_EQ(supply.toRecord(written).flow.supplyDirection, 4u);
  // setFromRecord takes the flow but not the identity, and the size of 3 does not get through
  // either.
  EXPECT_EQ(written.identity.getName(), "Other");
  EXPECT_EQ(written.size[0], 1);
  EXPECT_EQ(supply.getTurbulenceValue(6) + supply.getTurbulenceValue(7), 6);

  PerforatedPlateRecord plate = recordOf<PerforatedPlateRecord>("Plate"), vented;
  plate.holeSize = 0.01f, plate.lossCoefficient = 5, vented.lossCoefficient = 8;
  // The vent is a temporary that is gone after this line, so the copy has to stand on its own.
  const auto vent = PRJEMVentP(plate).copy();
  EXPECT_EQ(vent->toRecord(vented).holeSize, 0.01f);
  // A vent does not write the loss coefficient: the caller's 8 stays, although the plate gave 5.
  EXPECT_EQ(vented.lossCoefficient, 8);
}

TEST(PartAttributes, AreVisitedAsWhatTheyAre) {
  RecordingVisitor visitor;
  PRJRackP rack(recordOf<RackRecord>("Rack"));
  PRJSupplyRectangleP supply(recordOf<SupplyOpeningRecord>("Supply"));
  PRJPCBPrimitiveP board({}, {1, 2}, {3, 4});
  // Called through the base class, so the visit depends on the object's own type. The supply has
  // no visit of its own and arrives as a PRJProperty.
  for (PRJProperty* const attribute : std::initializer_list<PRJProperty*>{&rack, &supply, &board}) {
    attribute->accept(visitor);
  }
  EXPECT_THAT(visitor.calls, ElementsAre("visitPRJRackP", "visitPRJProperty", "visitPRJPCBPrimitiveP"));
  EXPECT_EQ(rack.getTypeCode(), PRJProperty::ownedByPart);
  EXPECT_EQ(supply.getTypeCode(), 22u);
  // A negative side takes the height of the second pair, 4, and 0 that of the first, 2.
  EXPECT_EQ(board.copy()->getComponentHeight(-1), 4);
  EXPECT_EQ(board.getComponentHeight(0), 2);
}

TEST(PRJRackP, ShowsItsSharedSettingsTheOtherWayRound) {
  PRJRackP rack(recordOf<RackRecord>("Rack"));
  auto edits = editsOf<zyndata::RackDataSet>(rack);
  EXPECT_FALSE(edits.sheet()->sharedSettings.value);
  edits.edit([](zyndata::RackDataSet& set) { set.sharedSettings.setValue(true); });
  RackRecord read;
  // The record stores the opposite of what the sheet shows: turning the setting on there writes
  // isOff as 0.
  EXPECT_EQ(rack.toRecord(read).sharedSettings.isOff, 0u);
  EXPECT_EQ(rack.getThermalType(), 5u);
  EXPECT_EQ(rack.getPower(), 0);
}

TEST(PRJCRACUnitP, SaysWithWhomItGoesTogether) {
  enum : uint32_t { fixedVolume = 0, alone = 4, together = 5 };
  const EntityRecord north = group("North"), south = group("South");
  // Sets the group whatever the flow type is, so that combinations which do not belong together
  // can be built as well.
  const auto unitOf = [](uint32_t flowType, const EntityRecord& group, float minimum, uint32_t location = 0) {
    CRACUnitRecord record = recordOf<CRACUnitRecord>("Cooler");
    record.flowType = flowType, record.temperatureControl.minimumFlowRate = minimum;
    record.unitSettings.setPointLocation = location;
    PRJCRACUnitP unit(record);
    unit.setGroup(GroupKind::cooler, group);
    return unit;
  };
  const PRJCRACUnitP unit = unitOf(together, north, 1);
  EXPECT_TRUE(unit.isGroupCompatible(unitOf(together, north, 1)));
  // Two units that run together in one group must agree on the minimum flow rate. Another group,
  // or a unit with another flow type, lifts that condition, as the next two checks show.
  EXPECT_FALSE(unit.isGroupCompatible(unitOf(together, north, 2)));
  EXPECT_TRUE(unit.isGroupCompatible(unitOf(together, south, 2)));
  EXPECT_TRUE(unitOf(fixedVolume, north, 1).isGroupCompatible(unitOf(together, north, 2)));

  EntityRecord found;
  // The unit does have a group, but its flow type keeps it from answering one.
  EXPECT_FALSE(unitOf(alone, north, 1).getCRACGroupIdentity(found));
  EXPECT_TRUE(unit.getCRACGroupIdentity(found));
  EXPECT_EQ(found, north);

  EXPECT_TRUE(unit.isGroupSettingValid());
  // A unit that runs alone may not have a group, while one with a fixed volume may if its set
  // point location is 1 and not 0.
  EXPECT_FALSE(unitOf(alone, north, 1).isGroupSettingValid());
  EXPECT_TRUE(unitOf(alone, {}, 1).isGroupSettingValid());
  EXPECT_FALSE(unitOf(fixedVolume, north, 1, 0).isGroupSettingValid());
  EXPECT_TRUE(unitOf(fixedVolume, north, 1, 1).isGroupSettingValid());
}

TEST(PRJCRACUnitP, KeepsItsCapacityByTemperature) {
  PRJCRACUnitP unit(recordOf<CRACUnitRecord>("Cooler"));
  zyndata::TemperatureUnit temperature("temperature");
  zyndata::PowerUnit power("power");
  zyndata::CapacityCurveDataSet chart(nullptr, temperature, power);
  unit.fillCurveDataSet(chart);
  EXPECT_EQ(chart.ensureCurve().getPointCount(), 1u);  // (0, 0)
  // Sorted by temperature, and the last value given at one wins: (25, 5) replaces (25, 2). The
  // temperature curves of a transient keep the first instead.
  for (const CurvePoint point : {CurvePoint{30, 3}, {20, 1}, {25, 2}, {25, 5}}) unit.addCapacityPoint(point);
  EXPECT_EQ(unit.getCapacityPointCount(), 3u);
  EXPECT_EQ(unit.findCapacityPoint(25).y, 5);
  // Three points have the indices 0 to 2, so this removes nothing.
  unit.removeCapacityPointAt(3);
  unit.removeCapacityPointsAt(20);
  const auto copy = unit.copy();
  EXPECT_EQ(copy->getCapacityPoint(0), (CurvePoint{25, 5}));
  EXPECT_EQ(copy->getPower(), 50000);
}

TEST(PRJRecircDevP, TakesItsHeatExchangerOrItsCurveAlone) {
  PRJRecircDevP device(recordOf<RecircDevRecord>("Device"));
  auto edits = editsOf<zyndata::RecirculationDataSet>(device);
  const auto before = edits.read();
  const auto next = edits.sheet();
  // Collects what both calls below replace, so that one set can take the two partial changes back.
  zyndata::RecirculationDataSet previous(nullptr);
  next->secondaryTemperature.setValue(12);
  // Belongs to neither the heat exchanger nor the curve, so it must not reach the device:
  // flowSpeed stays 0.
  next->velocity.setValue(9);
  next->fanCurve.store(std::vector<CurvePoint>{{0, 70}, {1, 0}});
  device.applyHeatExchangerDataSet(*next, previous, edits.record);
  device.applyCurveDataSet(next->fanCurve, previous.fanCurve);
  RecircDevRecord read;
  EXPECT_EQ(device.toRecord(read).treatment.secondaryTemperature, 12);
  EXPECT_EQ(read.treatment.flowSpeed, 0);
  // The pressure follows the first point of the new curve, (0, 70).
  EXPECT_EQ(read.pressure, 70);
  edits.apply(previous);
  // The roles are swapped: the old curve is applied, and the set that brought the new one receives
  // what it replaces.
  device.applyCurveDataSet(previous.fanCurve, next->fanCurve);
  EXPECT_EQ(edits.read(), before);
}

TEST(PRJRecircDevP, DumpsWhatItDoes) {
  RecircDevRecord record = recordOf<RecircDevRecord>("Device");
  record.treatment.inflowOfPrimaryFluid = 2;
  PRJRecircDevP device(record);
  auto edits = editsOf<zyndata::RecirculationDataSet>(device);
  // The 2 in the record shows as off in the sheet.
  EXPECT_FALSE(edits.sheet()->inflowOfPrimaryFluid.value);
  EXPECT_NE(dumpOf(device).find("\n    Ambient \n"), std::string::npos);
  // No filter has a percentage here, so the dump leaves the filtration out.
  EXPECT_EQ(dumpOf(device).find("filtration"), std::string::npos);
  EntityRecord outside;
  outside.setName("Outside");
  device.setInflowAmbient(outside);
  edits.edit([](zyndata::RecirculationDataSet& set) { set.thermostatTransientSolutionOnly.setValue(true); });
  // The change record starts empty at each edit, so the geometry flag comes from the thermostat
  // setting alone.
  EXPECT_TRUE(edits.record.has(Change::geometry));
  EXPECT_TRUE(device.hasThermostat());
  EXPECT_NE(dumpOf(device).find("\n    Ambient Outside\n"), std::string::npos);
}

TEST(PRJFixedFlowP, AnswersOnlyTheFlowThatIsGiven) {
  FixedFlowRecord record = recordOf<FixedFlowRecord>("Flow");
  record.flowRate = 3, record.flowSpeed = 4, record.flowType = 1, record.flowDirection = 1;
  PRJFixedFlowP flow(record);
  // The record gives both a flow of 3 and a speed of 4; type 1 selects the speed, and the volume
  // flow answers 0.
  EXPECT_EQ(flow.getVolumeFlowRate(), 0);
  EXPECT_EQ(flow.getFlowSpeed(), 4);
  flow.setGroup(GroupKind::hotAisle, group("Warm"));
  // Null is allowed and leaves the ambient's line in the dump without a name.
  flow.setAmbient(nullptr);
  const std::string dump = dumpOf(flow);
  EXPECT_NE(
      dump.find("Flow Direction = Angled\n        Unit-Vector:\n[ 0.000000e+00, 0.000000e+00, 1.000000e+00 ]\n\n"),
      std::string::npos)
      << dump;
  EXPECT_NE(dump.find("\nAmbient=\nCold Aisle Group=\nHot Aisle Group=Warm\n"), std::string::npos);
  // The numbers lie at the limits: 5 and 12 count while 4 and 13 do not, and 93 counts while 94
  // does not.
  for (const int variable : {5, 12, 84, 93}) EXPECT_TRUE(PRJFixedFlowP::isSpecifiedVariable(variable));
  for (const int variable : {4, 13, 94}) EXPECT_FALSE(PRJFixedFlowP::isSpecifiedVariable(variable));
}
