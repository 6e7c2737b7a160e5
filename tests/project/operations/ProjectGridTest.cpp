/*
 * Checks what calculateGrid and buildTimeGridList derive from the settings and objects of a
 * project. The fixture supplies a domain from 0 to 10 with one cuboid, and a test changes the
 * settings before it asks for a grid, since the grid is worked out from what the project holds at
 * the time of the call. Two tests go on to look at what happens around a grid: how its object list
 * follows the object tree, and what automatic gridding leaves in the model.
 */
#include <gmock/gmock.h>

#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "grid/PRJGrid.h"
#include "project/Project.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/ProjectGrid.h"
#include "support/EnvironmentVariable.h"
#include "support/RecordingObserver.h"

namespace {

using testing::ElementsAre;

std::vector<float> positionsOf(const PRJGridList& list) {
  std::vector<float> positions;
  list.getInteriorPositions(positions);
  return positions;
}

struct ProjectGrid : testing::Test {
  ProjectGrid() {
    project.getThermalDomain()->setGlobalSize({10, 10, 10}, 0);
    project.getThermalDomain()->setGlobalPosition({0, 0, 0});
    project.geometricModel.getRootAssembly()->addChild(
        std::make_unique<PRJSolidCuboid>(EntityRecord(), Vector3D{2, 2, 2}, Vector3D{2, 2, 2}));
  }
  Project project{Project::Roots::standard};
};

TEST_F(ProjectGrid, FollowsTheSettingsOfTheProject) {
  EXPECT_THAT(positionsOf(*calculateGrid(project)->getGridList(1)), ElementsAre(0, 2, 4, 10));

  GridPatchRecord patch;
  patch.direction = 2;
  patch.values.start = 4, patch.values.end = 10;
  patch.values.stepType = 1, patch.values.cellCount = 3;
  project.gridPatches.addPatch(std::make_unique<PRJGridPatch>(patch));
  ModelDataRecord model;
  model.dimensionality = 0;
  project.modelData.setRecord(model);
  const auto grid = calculateGrid(project);
  EXPECT_THAT(positionsOf(*grid->getGridList(2)), ElementsAre(0, 2, 4, 6, 8, 10));
  EXPECT_FALSE(grid->getGridList(3)->isPointActive(1));

  Project empty(Project::Roots::none);
  EXPECT_EQ(calculateGrid(empty), nullptr);
}

TEST_F(ProjectGrid, ForgetsWhatIsDeletedOrReplaced) {
  const auto grid = calculateGrid(project);
  std::array<PRJTransfObj*, 3> blocks{};
  for (PRJTransfObj*& block : blocks) {
    block = project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJSolidCuboid>());
    // The blocks come after the calculation, so they are handed to the grid by hand. The cuboid of
    // the fixture is not in the list that is compared at the end.
    grid->addObject(*block);
  }
  ObjectTree tree(project);
  EXPECT_EQ(tree.deleteObject(blocks[0]->getSerial()), 1);
  EXPECT_TRUE(tree.convertObject(*blocks[1], TypeCode::blockWithHoles));
  EXPECT_THAT(grid->getObjects(), ElementsAre(blocks[2]));
}

// Its regions are gone with the run, unless a developer wants to see them.
TEST_F(ProjectGrid, AutomaticGriddingLeavesTheModelAlone) {
  const EnvironmentVariable on("ZYNTEST_GRIDDING_USE_CLUSTERING", "true");
  GridSmoothRecord smoothing;
  for (auto& direction : smoothing.directions) direction.maximumSize = 5;  // percent
  project.thermalGridSmooth.setRecord(smoothing);
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  root.addChild(std::make_unique<PRJSolidCuboid>(EntityRecord(), Vector3D{7, 7, 7}, Vector3D{0.1, 0.1, 0.1}));
  RecordingObserver host;
  project.state.observer = &host;
  EXPECT_FALSE(calculateGrid(project)->getSubgrids().empty());
  // The two children are the cuboid of the fixture and the small one added above, so no region was
  // left behind.
  EXPECT_EQ(root.getNumberOfChildren(), 2u);
  EXPECT_THAT(host.heard, ElementsAre());

  const EnvironmentVariable keep("ZYNTEST_GRIDDING_REALIZE_GRIDS", "true");
  calculateGrid(project);
  ASSERT_EQ(root.getNumberOfChildren(), 3u);
  EXPECT_THAT(host.heard, ElementsAre("object added GRID_CLUSTER"));
  // Positions count from 1: the third child is the new group, and the region lies inside it. The
  // observer heard of the group alone, yet the region can be found by its serial, and the root can
  // remove it although it is no direct child.
  const PRJTransfObj& region = *root.findChildByPosition(3)->asComposite()->children().front();
  EXPECT_EQ(project.objects.find(region.getSerial()), &region);
  EXPECT_NE(root.removeChild(region.getSerial()), nullptr);
}

TEST_F(ProjectGrid, ATransientProjectHasItsTimeSteps) {
  EXPECT_EQ(buildTimeGridList(project), nullptr);
  ModelDataRecord model;
  model.transient = 1;
  project.modelData.setRecord(model);
  TransientControlRecord control;
  control.totalEndTime = 10;
  control.periodStartTime = 1, control.periodDuration = 2;
  project.transientControl.setRecord(control);
  TimePatchRecord patch;
  patch.values.start = 3, patch.values.end = 10;
  patch.values.stepType = 1, patch.values.cellCount = 7;
  project.timePatches.addPatch(std::make_unique<PRJTimePatch>(patch));
  EXPECT_THAT(positionsOf(*buildTimeGridList(project)), ElementsAre(0, 1, 3, 4, 5, 6, 7, 8, 9, 10));
}

}  // namespace
