/*
 * Runs DomainDetails against a project with standard roots and checks both parts of an answer: the
 * returned 1 or 0, and the status and flags left in project.state. The fixture clears the modified
 * flag and attaches a recording observer before the test body runs. Add calls write the serial of
 * what they made into the caller's record, and later calls find the object by that serial alone.
 * Many checks pass a serial that exists but belongs to another class, which has to be refused
 * without touching that object.
 */
#include <gmock/gmock.h>

#include "geometry/PRJInitialSubDomain.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "project/operations/DomainDetails.h"
#include "support/RecordingObserver.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DomainDetailsTest : public testing::Test {
 protected:
  Project project{Project::Roots::standard};
  RecordingObserver observer;
  DomainDetails details{project};

  DomainDetailsTest() {
    // Done after the project has built its roots, so that a later check for 0 speaks of the calls
    // in the test and not of the construction.
    project.state.modified = 0;
    project.state.observer = &observer;
  }
  template <class Object>
  Object& add() {
    // The root assembly owns the object, so the reference holds only while the object stays in the
    // tree.
    return *project.geometricModel.getRootAssembly()->addChild(std::make_unique<Object>());
  }
};

TEST_F(DomainDetailsTest, ChangePatchesBySerial) {
  TimePatchRecord patch;
  patch.identity.setName("Start");
  EXPECT_EQ(details.addTimePatch(patch), 1);
  EXPECT_EQ(project.state.gridOutOfDate, 1u);
  EXPECT_EQ(details.addTimePatch(patch), 0);  // its serial is taken
  TimePatchRecord changed = patch;
  // The copy keeps the serial, through which the stored patch is found. An empty name leaves
  // "Start" as it was, while the new end of 8 is taken.
  changed.identity.setName("");
  changed.values.end = 8;
  EXPECT_EQ(details.setTimePatch(changed), 1);
  EXPECT_EQ(details.getTimePatchRecord(changed), 1);
  EXPECT_EQ(changed.identity.getName(), "Start");
  EXPECT_EQ(changed.values.end, 8);
  EXPECT_EQ(details.deleteTimePatch(patch.identity.serial), 1);
  EXPECT_EQ(project.timePatches.getNumPatches(), 0u);
  // Empties the observer, so that the check after the grid patch covers the refused calls and that
  // addition only.
  observer.take();
  EXPECT_EQ(details.deleteTimePatch(patch.identity.serial), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::nothingToRemove);
  // A patch that is gone counts as missing when it is set or read, but as nothingToRemove when it
  // is deleted.
  EXPECT_EQ(details.setTimePatch(patch), 0);
  EXPECT_EQ(details.getTimePatchRecord(patch), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);

  GridPatchRecord lines;
  EXPECT_EQ(details.addGridPatch(lines), 1);
  EXPECT_TRUE(project.gridPatches.findPatch(lines.identity.serial));
  EXPECT_THAT(observer.take(), IsEmpty());
  // The serial became free with the deletion, so the same record can be added again.
  details.addTimePatch(patch);
  EXPECT_THAT(observer.take(), ElementsAre("time settings changed 2"));
}

TEST_F(DomainDetailsTest, KeepTheDomainWhereSubDomainsAreMeant) {
  ObjectRecord record;
  initGeometryRecord(record, TypeCode::initialSubDomain, "Hot");
  EXPECT_EQ(details.addInitialSubDomain(record), 1);
  const zynserial hot = record.identity.serial, domain = project.getThermalDomain()->getSerial();
  EXPECT_EQ(details.setInitialValue(hot, 7, 80), 1);
  float value = 0;
  // The return value tells whether variable 7 has a value at all. The cast to a reference throws
  // if the object is of another class.
  EXPECT_TRUE(dynamic_cast<PRJInitialSubDomain&>(*project.findEntity(hot)).initialValues.getInitVarValue(7, value));
  EXPECT_EQ(value, 80);
  // The domain's serial is a valid one, but it does not name an initial sub-domain, so it is
  // answered like an absent object.
  EXPECT_EQ(details.setInitialValue(domain, 7, 80), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_EQ(details.deleteInitialSubDomain(domain), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::nothingToRemove);
  EXPECT_EQ(details.deleteInitialSubDomain(hot), 1);
  EXPECT_EQ(details.deleteInitialSubDomain(hot), 0);
  // Unlike time patches, initial sub-domains come and go without putting the grid out of date.
  EXPECT_EQ(project.state.gridOutOfDate, 0u);
}

TEST_F(DomainDetailsTest, SetFacesOfTheDomainAndOfCutOuts) {
  const PRJSolidCuboid& block = add<PRJSolidCuboid>();
  FaceTypeRecord record{block.getIdentity(), 2, BoundaryType::symmetry};
  // A solid block has no face types to set. Setting is refused without a status, whereas reading
  // reports missing.
  EXPECT_EQ(details.setFaceType(record), 0);
  EXPECT_EQ(project.state.modified, 0u);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  EXPECT_EQ(details.getFaceType(record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);

  record.identity = project.getThermalDomain()->getIdentity();
  EXPECT_EQ(details.setFaceType(record), 1);
  // A value that was never stored, so that symmetry can only come from the read.
  record.type = 9;
  EXPECT_EQ(details.getFaceType(record), 1);
  EXPECT_EQ(record.type, uint32_t{BoundaryType::symmetry});
  project.state.solutionOutOfDate = 0;
  record.type = 3;
  EXPECT_EQ(details.setFaceType(record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unknownFaceType);
  // The flag was cleared just before, so the refused type 3 has set it by itself.
  EXPECT_EQ(project.state.solutionOutOfDate, 1u);
}

TEST_F(DomainDetailsTest, SetPointsByTheirClass) {
  const PRJMonitorPoint& point = add<PRJMonitorPoint>();
  EXPECT_EQ(details.setMonitorPointMode(point.getSerial(), 2), 1);
  EXPECT_EQ(point.getMonitorMode(), 2u);
  // Mode 2 is accepted and 3 is not.
  EXPECT_EQ(details.setMonitorPointMode(point.getSerial(), 3), 0);
  EXPECT_EQ(details.setWirePoint(point.getSerial(), {}), 0);
}

TEST_F(DomainDetailsTest, LinkTheNodesOfANetwork) {
  PRJNetworkAssembly& network = add<PRJNetworkAssembly>();
  NodeIdLink pair;
  pair.first = network.addChild(std::make_unique<PRJNetworkNode>())->getIdentity();
  pair.second = network.addChild(std::make_unique<PRJNetworkNode>())->getIdentity();
  EXPECT_EQ(details.addNetworkNodePair(network.getSerial(), pair), 1);
  EXPECT_EQ(details.addNetworkNodePair(network.getSerial(), pair), 0);
  // A node cannot be linked to itself, nor can the same pair be added twice.
  EXPECT_EQ(details.addNetworkNodePair(network.getSerial(), {pair.first, pair.first, 1, std::nullopt}), 0);
  EXPECT_EQ(details.clearNetworkNodePairs(network.getSerial()), 1);
  EXPECT_TRUE(network.getNodePairs().empty());

  NetworkAssemblyRecord record;
  // Reads the whole record first, so that writing it back changes the name alone.
  EXPECT_EQ(details.getNetworkAssembly(network.getSerial(), record), 1);
  record.identity.setName("Package");
  EXPECT_EQ(details.setNetworkAssembly(network.getSerial(), record), 1);
  EXPECT_STREQ(network.getName(), "Package");
  EXPECT_EQ(project.state.modified, 0u);
  const zynserial domain = project.getThermalDomain()->getSerial();
  EXPECT_EQ(details.clearNetworkNodePairs(domain), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  EXPECT_EQ(details.setNetworkAssembly(domain, record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

}  // namespace
