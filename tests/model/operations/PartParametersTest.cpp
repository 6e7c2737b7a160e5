/*
 * Changes parameters of cooling units, racks and flow networks through PartParameters, which finds
 * its target by serial number. The calls answer 1 when the request was accepted and 0 when the
 * target does not fit. An accepted request need not change anything, so the tests also read the
 * object itself and the marks that RecordedModel collects.
 */
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "model/operations/PartParameters.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GORack.h"
#include "smartparts/GOSupplyRectangle.h"
#include "support/RecordedModel.h"

namespace {

class PartParametersTest : public RecordedModel {
 protected:
  // The parent owns the new object; the reference is good for as long as the parent keeps it.
  template <class Object>
  Object& add(PRJComposite& parent) {
    return *parent.addChild(std::make_unique<Object>(ObjectRecord()));
  }

  PartParameters parameters{project};
};

TEST_F(PartParametersTest, ReachDevicesAndTheirOpenings) {
  GOCRACUnit& unit = add<GOCRACUnit>(root());
  GORack& rack = add<GORack>(root());
  const zynserial extract = add<GOExtractRectangle>(unit).getSerial(),
                  supply = add<GOSupplyRectangle>(unit).getSerial();
  EXPECT_EQ(parameters.addFanCurvePoint(rack.getSerial(), {0.1f, 30}), 1);
  EXPECT_EQ(parameters.addCRACCapacityPoint(unit.getSerial(), {25, 9000}), 1);
  EXPECT_EQ(unit.getRecircAttribute().findCapacityPoint(25).y, 9000);
  // A rack has no capacity curve. The request is refused, but the project status stays none.
  EXPECT_EQ(parameters.addCRACCapacityPoint(rack.getSerial(), {25, 9000}), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);

  clearMarks();
  // The openings lead to the unit they belong to: pressure is set through the extract and the
  // power through the supply.
  EXPECT_EQ(parameters.setOperatingPressure(extract, 12), 1);
  EXPECT_EQ(unit.getOperatingPressure(), 12);
  EXPECT_EQ(parameters.setCRACUnitValue(supply, 800), 1);
  EXPECT_EQ(unit.getRecircAttribute().getRequestedPower(), 800);
  EXPECT_EQ(marks(), "m");
  clearMarks();
  // The same values again are accepted but change nothing, so no mark appears.
  EXPECT_EQ(parameters.setOperatingPressure(extract, 12), 1);
  EXPECT_EQ(parameters.setCRACUnitValue(supply, 800), 1);
  EXPECT_EQ(marks(), "");
  // The supply does not give access to the pressure, and this refusal does set the status.
  EXPECT_EQ(parameters.setOperatingPressure(supply, 12), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_EQ(parameters.setCRACUnitValue(rack.getSerial(), 1), 0);
  // The kind of opening is not enough: this supply sits in a rack and not in a cooling unit.
  EXPECT_EQ(parameters.setCRACUnitValue(add<GOSupplyRectangle>(rack).getSerial(), 1), 0);
}

TEST_F(PartParametersTest, ReachNetworksAndTheirNodes) {
  PRJNetworkAssembly& network = add<PRJNetworkAssembly>(root());
  PRJNetworkNode &a = add<PRJNetworkNode>(network), &b = add<PRJNetworkNode>(network);
  EXPECT_EQ(parameters.setNetworkNodeValue(a.getSerial(), 1, 0.5), 1);
  EXPECT_EQ(a.getFixedValue(), 0.5);
  // Kind 2 accepts the value but leaves the node without a fixed one, so the 0.5 set through kind
  // 1 is gone.
  EXPECT_EQ(parameters.setNetworkNodeValue(a.getSerial(), 2, 0.7), 1);
  EXPECT_FALSE(a.hasFixedValue());
  const NodeIdLink pair{a.getIdentity(), b.getIdentity(), 3, std::nullopt};
  EXPECT_EQ(parameters.addNetworkAssemblyNodePair(network.getSerial(), pair), 1);
  EXPECT_EQ(network.getNodePairCount(), 1u);
  clearMarks();
  EXPECT_EQ(parameters.setNetworkAssemblyFirstOption(network.getSerial(), 2), 1);  // there is no such unit
  EXPECT_EQ(parameters.setNetworkAssemblySecondOption(network.getSerial(), 2), 1);
  EXPECT_EQ(network.getCapacitanceUnit(), 0u);
  EXPECT_EQ(network.getResistanceUnit(), 2u);
  // The first option was answered with 1 yet left the capacitance unit at 0; the single mark goes
  // with the resistance unit.
  EXPECT_EQ(marks(), "m");
  EXPECT_EQ(parameters.setNetworkAssemblyFirstOption(a.getSerial(), 1), 0);
}

}  // namespace
