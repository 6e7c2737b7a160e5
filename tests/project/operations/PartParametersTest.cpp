/*
 * Checks that PartParameters finds a part by its serial and changes the right value in it: curves,
 * pressures, powers, die sources and network data. The calls return 1 when the request is accepted
 * and 0 when the serial leads to no part that fits. Accepted does not mean changed: a value that
 * is already there, or one that the part cannot use, also returns 1. Marks and observer notes show
 * whether something really changed, so tests clear the marks before they look.
 */
#include <cmath>

#include "geometry/PRJNetwork.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "project/operations/PartParameters.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GOFan.h"
#include "smartparts/GORack.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/electronics/GONetwork.h"
#include "support/RecordedModel.h"

namespace {

class PartParametersTest : public RecordedModel {
 protected:
  // The parent owns the new part; the reference stays good as long as the part is in the tree.
  // Parts that need a second record, such as fans and dies, are built in their tests.
  template <class Object>
  Object& add(PRJComposite& parent) {
    return *parent.addChild(std::make_unique<Object>(ObjectRecord()));
  }

  PartParameters parameters{project};
};

TEST_F(PartParametersTest, ReachDevicesAndTheirOpenings) {
  GOCRACUnit& unit = add<GOCRACUnit>(root());
  GORack& rack = add<GORack>(root());
  // Both openings are children of the unit. Calls with their serials have to reach the unit
  // itself.
  const zynserial extract = add<GOExtractRectangle>(unit).getSerial(),
                  supply = add<GOSupplyRectangle>(unit).getSerial();
  EXPECT_EQ(parameters.addFanCurvePoint(rack.getSerial(), {0.1f, 30}), 1);
  EXPECT_EQ(parameters.addCRACCapacityPoint(unit.getSerial(), {25, 9000}), 1);
  EXPECT_EQ(unit.getRecircAttribute().findCapacityPoint(25).y, 9000);
  // A rack takes a fan curve point but no capacity point. This refusal leaves the status at none,
  // so only the returned 0 tells of it.
  EXPECT_EQ(parameters.addCRACCapacityPoint(rack.getSerial(), {25, 9000}), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);

  clearMarks();
  EXPECT_EQ(parameters.addFanCurvePoint(supply, {0.1f, 30}), 0);
  EXPECT_EQ(marks(), "");
  // The pressure is reached through the extract and the power through the supply. With the
  // pressure, the supply is refused below.
  EXPECT_EQ(parameters.setOperatingPressure(extract, 12), 1);
  EXPECT_EQ(unit.getOperatingPressure(), 12);
  EXPECT_EQ(parameters.setCRACUnitValue(supply, 800), 1);
  EXPECT_EQ(unit.getRecircAttribute().getRequestedPower(), 800);
  // Two values changed, but the mark is there once.
  EXPECT_EQ(marks(), "m");
  clearMarks();
  // The same values again are accepted, and nothing is marked.
  EXPECT_EQ(parameters.setOperatingPressure(extract, 12), 1);
  EXPECT_EQ(parameters.setCRACUnitValue(supply, 800), 1);
  EXPECT_EQ(marks(), "");
  EXPECT_EQ(parameters.setOperatingPressure(supply, 12), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_EQ(parameters.setCRACUnitValue(rack.getSerial(), 1), 0);
  // A supply alone is not enough: its parent has to be a unit of the right type, and a rack is
  // not.
  EXPECT_EQ(parameters.setCRACUnitValue(add<GOSupplyRectangle>(rack).getSerial(), 1), 0);
}

TEST_F(PartParametersTest, ReachFans) {
  GOFan& fan = *root().addChild(std::make_unique<GOFan>(ObjectRecord(), FanRecord()));
  const zynserial serial = fan.getSerial();
  // The test counts from here and does not assume that a new fan has no curve points.
  const std::size_t before = fan.getFanAttribute()->getCurvePointCount();
  EXPECT_EQ(parameters.addFanCurvePoint(serial, {0.004f, 30}), 1);
  const CurvePoint points[] = {{0.005f, 20}, {0.004f, 25}};
  EXPECT_EQ(parameters.setFanCurve(serial, points), 1);
  // Three points were given, but 0.004 came twice, so the count rises by 2 and not by 3.
  EXPECT_EQ(fan.getFanAttribute()->getCurvePointCount(), before + 2);
  EXPECT_EQ(parameters.clearFanCurve(serial), 1);
  // Asks only that there are fewer points, not that none are left.
  EXPECT_LT(fan.getFanAttribute()->getCurvePointCount(), before + 2);
  EXPECT_EQ(parameters.setOperatingPressure(serial, 12), 1);
  EXPECT_EQ(fan.getFanAttribute()->getOperatingPressure(), 12);
  clearMarks();
  EXPECT_EQ(parameters.setOperatingPressure(serial, 12), 1);
  EXPECT_EQ(marks(), "");
}

TEST_F(PartParametersTest, ReachTheSourcesOfADie) {
  DieRecord record;
  record.dissipationType = 1;
  GODie& die = *root().addChild(std::make_unique<GODie>(ObjectRecord(), record));
  die.setName("Die");
  const zynserial serial = die.getSerial();
  EXPECT_EQ(parameters.addDieSource(serial, {0, 0.001, 0, 0.001, 2, std::string(39, 'n')}), 1);
  EXPECT_EQ(die.getDiscreteRows().back().name, std::string(32, 'n'));  // as it is stored
  observer.take();
  EXPECT_EQ(parameters.clearDieSources(serial), 1);
  EXPECT_THAT(observer.take(), testing::ElementsAre("die sources clearing Die"));
  EXPECT_EQ(parameters.addDieSource(serial, {0, 0.001, 0, 0.001, 2, "Core"}), 1);
  EXPECT_EQ(parameters.setDieValues(serial, std::array{3.}), 1);
  EXPECT_EQ(parameters.setDieValues(serial, std::array{4., 5.}), 1);  // more than there are
  // The second call offered 4 and 5 for a single source. It returned 1 but changed nothing, so the
  // 3 of the first call stands.
  EXPECT_EQ(die.getDiscreteRows()[0].power, 3);
  // Goes to the cells of total coverage, not to the discrete rows.
  EXPECT_EQ(parameters.addDieValue(serial, 7), 1);
  EXPECT_EQ(die.getTotalCoverageCells(), std::vector<double>{7});
  // With this source type setDieValues writes the cells instead of the rows: the 7 gives way to 4
  // and 5.
  record.sourceType = 1;
  die.setFromRecord(record);
  EXPECT_EQ(parameters.setDieValues(serial, std::array{4., 5.}), 1);
  EXPECT_EQ(die.getTotalCoverageCells(), (std::vector<double>{4, 5}));
}

TEST_F(PartParametersTest, ReachNetworksAndTheirNodes) {
  PRJNetworkAssembly& network = add<PRJNetworkAssembly>(root());
  PRJNetworkNode &a = add<PRJNetworkNode>(network), &b = add<PRJNetworkNode>(network);
  EXPECT_EQ(parameters.setNetworkNodeValue(a.getSerial(), 1, 0.5), 1);
  EXPECT_EQ(a.getFixedValue(), 0.5);
  EXPECT_EQ(parameters.setNetworkNodeValue(a.getSerial(), 2, NAN), 1);  // which counts for nothing then
  EXPECT_FALSE(a.hasFixedValue());
  const NodeIdLink pair{a.getIdentity(), b.getIdentity(), 3, std::nullopt};
  EXPECT_EQ(parameters.addNetworkAssemblyNodePair(network.getSerial(), pair), 1);
  EXPECT_EQ(network.getNodePairCount(), 1u);
  clearMarks();
  // The first option is the capacitance unit, which stays 0 here; the second is the resistance
  // unit, which takes the 2.
  EXPECT_EQ(parameters.setNetworkAssemblyFirstOption(network.getSerial(), 2), 1);  // there is no such unit
  EXPECT_EQ(parameters.setNetworkAssemblySecondOption(network.getSerial(), 2), 1);
  EXPECT_EQ(network.getCapacitanceUnit(), 0u);
  EXPECT_EQ(network.getResistanceUnit(), 2u);
  EXPECT_EQ(marks(), "m");
  // A node is not accepted in place of its network.
  EXPECT_EQ(parameters.setNetworkAssemblyFirstOption(a.getSerial(), 1), 0);
}

TEST_F(PartParametersTest, ReachTheNetworksOfPackages) {
  GONetwork& package = add<GONetwork>(root());
  package.setName("U1");
  const zynserial serial = package.getSerial();
  EXPECT_EQ(parameters.addNetworkLink(serial, {0, 1, 3, 0, 5}), 1);
  EXPECT_THAT(observer.take(), testing::ElementsAre("network link changing U1", "network changed U1"));
  // The same link with its ends swapped: 0, 1 to 3, 0 is also found as 3, 0 to 0, 1, and its
  // resistance goes from 5 to 6.
  EXPECT_EQ(parameters.setNetworkLinkValue(serial, {3, 0, 0, 1, 6}), 1);
  EXPECT_EQ(package.getNetwork()->getLinkAt(0).resistance, 6);
  EXPECT_EQ(parameters.setNetworkNode(serial, {2, 1.5f}), 1);
  EXPECT_EQ(parameters.replaceNetworkNode(serial, {1, 2}), 1);
  EXPECT_EQ(package.getLinks().size(), 1u);  // of a junction that came back
  // The 1 is a place in the list and not a junction number: junction 1 is the one that stays.
  EXPECT_EQ(parameters.removeNetworkNodeAt(serial, 1), 1);
  EXPECT_EQ(package.getJunctions(), (std::vector<NetworkJunctionSpec>{{1, 2}}));
  // The link is found by its ends alone; the last number is 0 here although the resistance is 6.
  EXPECT_EQ(parameters.removeNetworkLink(serial, {0, 1, 3, 0, 0}), 1);
  EXPECT_EQ(package.getLinks().size(), 0u);
  EXPECT_EQ(parameters.setNetworkNode(root().getSerial(), {1, 2}), 0);
  EXPECT_EQ(parameters.getNetworkPartWord(serial, 2), 1u);  // the general model
  EXPECT_EQ(parameters.getNetworkPartWord(serial, 3), 0u);
}

}  // namespace
