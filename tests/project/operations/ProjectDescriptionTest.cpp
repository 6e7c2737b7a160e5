/*
 * Checks what ProjectDescription tells about a project and takes in for it: the project record in
 * both directions, parked notes, indices and identities of attached attributes, the largest
 * junction count, and the surface that an object lies on. The description works on the project it
 * is built with and reads its present state, so a test may go on changing the project after
 * building it. Where nothing is found, the answers are noIndex, false, 0 or an empty serial.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "project/operations/ProjectDescription.h"
#include "records/RecordText.h"
#include "smartparts/electronics/GONetwork.h"

namespace {

TEST(ProjectDescription, SurvivesTheWayOutAndIn) {
  Project project(Project::Roots::standard);
  project.setNotes(std::make_unique<PRJNotes>("of the project"));
  ProjectRecord record;
  // Fills the numbers as well as the texts, so the fields that matter as numbers are set after it.
  std::memset(static_cast<void*>(&record), 'x', sizeof record);  // no text has its end
  record.title[3] = '\n';
  record.griddingVersion = 7;
  record.stateValue = 1;
  ProjectDescription description(project);
  description.setProjectRecord(record);
  EXPECT_FALSE(project.getGriddingVersionFlag());
  // The line break at place 3 became a blank, and the text stops at the size of its field: 3 + 1 +
  // 76 = 80 characters.
  EXPECT_EQ(project.projectData.getTitle(), "xxx " + std::string(76, 'x'));
  EXPECT_EQ(project.recordText1.size(), 32u);

  const ProjectRecord out = description.getProjectRecord();
  EXPECT_EQ(textIn(out.title), project.projectData.getTitle());
  EXPECT_EQ(textIn(out.text4), std::string(16, 'x'));
  EXPECT_EQ(out.identity.getName(), std::string(32, 'x'));
  EXPECT_EQ(out.identity.serial, zynserial(project.getSerial()));
  EXPECT_EQ(ZYNSerial(out.notesSerial), project.getNotes()->getSerial());
  EXPECT_EQ(ZYNSerial(out.rootSerial), project.geometricModel.getRootAssembly()->getSerial());
  // The number itself comes back as 7, although the flag made from it is false.
  EXPECT_EQ(out.griddingVersion, 7u);
  EXPECT_EQ(out.stateValue, 1u);
  // Made without the standard roots, so taking in a record must not depend on them.
  Project copy;
  ProjectDescription(copy).setProjectRecord(out);
  EXPECT_STREQ(copy.getName(), project.getName());
  EXPECT_EQ(copy.recordText3, project.recordText3);
}

TEST(ProjectDescription, AdoptsParkedNotes) {
  Project project;
  const zynserial owner{{1, 2, 3, 4}};
  // The notes wait under the serial of their owner until that serial is unregistered.
  project.parkedNotes[ZYNSerial(owner)] = std::make_unique<PRJNotes>("late");
  ProjectDescription description(project);
  // No notes are parked under this serial, so the project still has none.
  description.unregisterEntity(zynserial{{9}});
  EXPECT_EQ(project.getNotes(), nullptr);
  EXPECT_EQ(description.getNotesSerial(project), ZYNSerial());
  description.unregisterEntity(owner);
  EXPECT_EQ(project.getNotes()->getText(), "late");
  EXPECT_TRUE(project.parkedNotes.empty());
}

TEST(ProjectDescription, TellsWhichAttributeHangsWhere) {
  Project project(Project::Roots::standard);
  PRJSolidCuboid& block = *project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJSolidCuboid>());
  bool ignored;
  // Asked for first so that copper is not at the head of the list: its index of 1 can then not be
  // mistaken for 0.
  project.attributes.getDefaultMaterial("", TypeCode::heatSink, 0, ignored);
  PRJMaterialP& copper = *project.attributes.getDefaultMaterial("", TypeCode::heatSink, 1, ignored);
  SurfaceAttributeRecord record;
  PRJSurfaceP& paint = *project.attributeLibrary.add(std::make_unique<PRJSurfaceP>(initSurfaceRecord(record, "Paint")));
  block.attachAttribute(copper);
  block.attachAttribute(paint, 7);  // all faces

  const ProjectDescription description(project);
  const auto indexOf = [&](uint32_t type, int face) {
    return description.getAttachedAttributeIndex(block.getSerial(), type, face, 1);
  };
  EXPECT_EQ(indexOf(AttributeType::material, 0), 1u);
  EXPECT_EQ(indexOf(AttributeType::thermal, 0), ProjectDescription::noIndex);
  EXPECT_EQ(indexOf(AttributeType::gridConstraint, 0), ProjectDescription::noIndex);
  // The paint was added last, so its index is the size of the list less one. It is found at face 2
  // although it was attached for all faces.
  EXPECT_EQ(indexOf(AttributeType::surface, 2), project.attributeLibrary.list(AttributeType::surface).size() - 1);
  // Copper is in the library, but not in the list of this type.
  EXPECT_EQ(description.getAttributeIndex(copper.getIdentity(), AttributeType::transient), ProjectDescription::noIndex);

  EntityRecord identity;
  // The order matters: the first pass fills identity with the paint, so the second also proves
  // that a failed search empties it. Face 2 has no surface of its own, hence the false.
  for (const bool forAllFaces : {true, false}) {
    EXPECT_EQ(description.getAttachedAttributeIdentity(identity, block, AttributeType::surface, 2, 1, forAllFaces),
              forAllFaces);
    EXPECT_EQ(identity, forAllFaces ? paint.getIdentity() : EntityRecord());
  }
}

TEST(ProjectDescription, CountsTheJunctionsOfItsPackages) {
  Project project(Project::Roots::standard);
  const ProjectDescription description(project);
  EXPECT_EQ(description.getMaxNetworkNodeCount(), 1u);
  PRJAssembly& board = *project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJAssembly>());
  GONetwork& package = *board.addChild(std::make_unique<GONetwork>());
  board.addChild(std::make_unique<GONetwork>());
  // Two junctions, one with a high number, so that a count can be told from the highest number.
  for (const int junction : {2, 7}) package.setJunctionPower(junction, 1);
  // The two junctions and one more. The search goes below the board, and the empty second package
  // does not add to the largest.
  EXPECT_EQ(description.getMaxNetworkNodeCount(), 3u);
}

TEST(ProjectDescription, TellsWhatAnObjectLiesOn) {
  Project project(Project::Roots::standard);
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  const PRJSolidCuboid& block = *root.addChild(std::make_unique<PRJSolidCuboid>());
  PRJSolidCuboid& chip = *root.addChild(std::make_unique<PRJSolidCuboid>());
  // Derives the size from the block's transform, so the test names no default size.
  chip.setGlobalSize(block.getRelativeTransform().transformPoint({0.5, 0.5, 0.5}), 1);
  const ProjectDescription description(project);
  EntityRecord identity;
  int face = -1;
  EXPECT_EQ(description.findSurfaceContainer(chip.getSerial(), identity, face, 1e-6), 1);
  EXPECT_EQ(identity, block.getIdentity());
  // Nothing contains the root, so there is nothing it could lie on.
  EXPECT_EQ(description.findSurfaceContainer(root.getSerial(), identity, face, 1e-6), 0);
  EXPECT_EQ(description.findSurfaceBoundary(chip, identity, face, 1e-6), 0);

  PRJAssembly& turned = *root.addChild(std::make_unique<PRJAssembly>());
  turned.addChild(std::make_unique<PRJSolidCuboid>())->setPosition({0, -1, 0});
  PRJSolidCuboid& plate = *turned.addChild(std::make_unique<PRJSolidCuboid>());
  plate.setCollapse(1, 2);
  // The turn comes after each pass, so the passes see 0, 90, 180 and 270 degrees. Both cuboids
  // turn together, and the face must stay 3: it is told relative to the object and not to the
  // global axes.
  for (int quarters = 0; quarters < 4; ++quarters, turned.rotateAboutAxis('z', 90)) {
    EXPECT_EQ(description.findSurfaceContainer(plate.getSerial(), identity, face, 1e-6), 1);
    EXPECT_EQ(face, 3) << quarters;
  }
}

}  // namespace
