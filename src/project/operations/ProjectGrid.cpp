/*
 * Prepares the input of the grid generator from a project and starts it, and builds the time steps
 * of a transient solution. calculateGrid collects the input with gridInputOf, adds the optional
 * hooks for clusters and snapshots, and runs the generator. buildTimeGridList gathers key points
 * from the transient control and from the objects, then applies the time patches.
 */
#include "project/operations/ProjectGrid.h"

#include <utility>

#include "base/EnvironmentSetup.h"
#include "geometry/PRJOverAll.h"
#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/TransientTimeGridVisitor.h"
#include "project/Project.h"
#include "project/ProjectObserver.h"
#include "project/operations/ProjectDebugger.h"

// The smoothing, patches and switched-off key points are passed as pointers into the project, not
// copied, so a later change to them shows through the input.
GridInput gridInputOf(Project& project) {
  const bool isThermal = currentProductMode().analysis != emAnalysis;
  GridInput input;
  input.root = project.geometricModel.getRootAssembly();
  input.domain = project.geometricModel.getDomain();
  input.griddingVersion = static_cast<int>(project.griddingVersion());
  input.twoDimensional = project.modelData.isTwoDimensional();
  input.quiet = project.griddingFlag;
  input.mostOverlaps = project.maxNumberOfOverlaps;
  input.thermalSmoothing = &project.thermalGridSmooth.getRecordData();
  // This one follows the product, while the thermal smoothing above is given in any case. In a
  // thermal product both point to the same record.
  input.smoothing = isThermal ? input.thermalSmoothing : &project.emGridSmooth.getRecordData();
  input.patches = &project.gridPatches;
  input.switchedOff = &project.deactivatedKeypoints;
  return input;
}

namespace {

// What automatic gridding has made becomes part of the model, as if a user had made it.
void enterClusters(Project& project, std::unique_ptr<PRJAssembly> clusters) {
  // The assembly takes ownership here, so the observer is told through the pointer that addChild
  // returns.
  PRJAssembly* const entered = project.geometricModel.getRootAssembly()->addChild(std::move(clusters));
  project.state.modified = 1;
  if (project.state.observer) project.state.observer->objectAdded(*entered);
}

}  // namespace

std::unique_ptr<PRJGrid> calculateGrid(Project& project) {
  GridInput input = gridInputOf(project);
  // An unset variable compares unequal to the text, so clusters are kept just for the exact value
  // "true".
  if (readEnvironment("ZYNTEST_GRIDDING_REALIZE_GRIDS") == "true") {
    input.keepClusters = [&](std::unique_ptr<PRJAssembly> clusters) { enterClusters(project, std::move(clusters)); };
  }
  ProjectDebugger& debugger = ProjectDebugger::instance();
  if (debugger.isLevelOn(0)) {
    // The debug project must be filled before the generator starts, since snapshots are taken from
    // it during the run.
    debugger.initDebugProject(project);
    debugger.setDumpDirectory(".//");
    input.snapshots = &debugger;
  }
  return calculateGrid(input);
}

std::unique_ptr<PRJGridList> buildTimeGridList(Project& project) {
  if (!project.modelData.isTransient()) return nullptr;
  const PRJTransientControl& control = project.transientControl;
  auto steps = std::make_unique<PRJGridList>(control.getTotalStartTime(), control.getTotalEndTime(),
                                             control.getKeypointTolerance(), 0);
  const float start = control.getPeriodStartTime();
  // Both ends of the period become key points: a start of 10 s and a duration of 20 s give 10 and
  // 30.
  for (const float time : {start, start + control.getPeriodDuration()}) steps->insertKeyPointDefault(nullptr, time);
  if (PRJAssembly* const root = project.geometricModel.getRootAssembly()) {
    TransientTimeGridVisitor visitor(*steps);
    visitor.visit(*root);
  }
  // The patches come last, when the key points of the control and of the objects are all in the
  // list.
  applyTimePatches(project, *steps);
  return steps;
}

void applyTimePatches(const Project& project, PRJGridList& steps) {
  AppliedPatch ignored;
  // The list ends at the first index without a patch. What each application reports is not used.
  for (int i = 0; const PRJTimePatch* patch = project.timePatches.getPatch(i); ++i) {
    steps.applyPatchDistribution(patch->getRule(), ignored);
  }
}
