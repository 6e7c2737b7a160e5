// The blocks of a project's settings, each with the name under which it is stored, in the order in which visitors see
// them. A new block adds its row: it is then visited and stored, and the tests fill it.
#pragma once

#include <string_view>

#include "project/Project.h"

template <class Visit>
void forEachSettingsBlock(Project& project, Visit visit) {
  visit("gravity", project.gravity);
  visit("reducedModel", project.solverExport);
  visit("model", project.modelData);
  visit("solver", project.overallControl);
  visit("systemGrid", project.thermalGridSmooth);
  visit("electromagneticSystemGrid", project.emGridSmooth);
  visit("turbulence", project.turbulence);
  visit("transientControl", project.transientControl);
  visit("deactivatedKeypoints", project.deactivatedKeypoints);
  visit("electromagneticSolver", project.emcSolverControl);
  visit("electromagneticSolverDetails", project.emcAdvancedControl);
  visit("cellCombining", project.emcCellCombining);
  visit("broadbandEmission", project.emcBroadbandEmission);
  visit("farField", project.farField);
  visit("cylindricalSurface", project.cylindricalSurface);
  visit("electromagneticModel", project.emModelData);
  visit("outputLists", project.emcOutputLists);
  visit("saveTimes", project.transientSaveTimes);
}
