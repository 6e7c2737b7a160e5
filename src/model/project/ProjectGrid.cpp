/*
 * Gathers from the project what the calculation of the space grid needs, and builds the list of
 * time steps for transient projects. That list takes the limits of the period as key points, then
 * lets a visitor walk the tree, and has the time patches applied last.
 */
#include "model/project/ProjectGrid.h"

#include "grid/CalculateGrid.h"
#include "grid/PRJGrid.h"
#include "grid/TransientTimeGridVisitor.h"
#include "model/project/Project.h"

GridInput gridInputOf(Project& project) {
  const bool isThermal = currentProductMode().analysis != emAnalysis;
  GridInput input;
  input.root = project.geometricModel.getRootAssembly();
  input.domain = project.geometricModel.getDomain();
  input.griddingVersion = static_cast<int>(project.griddingVersion());
  input.twoDimensional = project.modelData.isTwoDimensional();
  input.quiet = project.griddingFlag;
  input.mostOverlaps = project.maxNumberOfOverlaps;
  // The input keeps pointers into the project, which must outlive it.
  input.thermalSmoothing = &project.thermalGridSmooth.getRecordData();
  // Electromagnetic analysis smooths by its own record but still gets the thermal one beside it.
  input.smoothing = isThermal ? input.thermalSmoothing : &project.emGridSmooth.getRecordData();
  input.patches = &project.gridPatches;
  input.switchedOff = &project.deactivatedKeypoints;
  return input;
}

std::unique_ptr<PRJGrid> calculateGrid(Project& project) { return calculateGrid(gridInputOf(project)); }

std::unique_ptr<PRJGridList> buildTimeGridList(Project& project) {
  if (!project.modelData.isTransient()) return nullptr;
  const PRJTransientControl& control = project.transientControl;
  auto steps = std::make_unique<PRJGridList>(control.getTotalStartTime(), control.getTotalEndTime(),
                                             control.getKeypointTolerance(), 0);
  const float start = control.getPeriodStartTime();
  // With a start of 10 and a duration of 5 the key points are 10 and 15.
  for (const float time : {start, start + control.getPeriodDuration()}) steps->insertKeyPointDefault(nullptr, time);
  if (PRJAssembly* const root = project.geometricModel.getRootAssembly()) {
    TransientTimeGridVisitor visitor(*steps);
    root->accept(visitor);
  }
  applyTimePatches(project, *steps);
  return steps;
}

void applyTimePatches(const Project& project, PRJGridList& steps) {
  AppliedPatch ignored;
  // The first index without a patch ends the loop.
  for (int i = 0; const PRJTimePatch* patch = project.timePatches.getPatch(i); ++i) {
    steps.applyPatchDistribution(patch->getRule(), ignored);
  }
}
