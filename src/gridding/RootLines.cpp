#include "gridding/RootLines.h"

#include "gridding/GridConstVisitor.h"
#include "gridding/GridRun.h"
#include "gridding/GridSmoothing.h"
#include "gridding/LinesBySettings.h"
#include "gridding/LocalizedGridSnapping.h"
#include "model/PRJComposite.h"

AxisConstraints constraintsByDirection(const PRJTransfObj& object) {
  AxisConstraints constraints;
  for (int i = 0; i < 3; ++i) constraints[i] = object.constraintAlong(i + 1).constraint;
  return constraints;
}

ZYNDoubleBox constrainedBoxOf(GridRun& run, PRJTransfObj& object) {
  ZYNDoubleBox box = object.getInflationBoxForDimension(3).box, own = object.getInflationBox(3).box;
  own.valid = object.getCachedGlobalBox(run.boxes).valid;  // also a sheet that is thinner than a cell
  if (run.rules.row().sinceVersion6) uniteBoxes(box, own);
  return box;
}

void recordObjects(GridRun& run, GenSolGridVisitor::Pass pass) {
  PRJComposite* const root = run.input.root;
  if (!root) return;
  root->resetInflationBox(run.boxes);
  if (root->hasLocalizedGrid()) {
    GenSolGridVisitor switchingOff(run, GenSolGridVisitor::switchingOff);
    root->accept(switchingOff);
  }
  GenSolGridVisitor visitor(run, pass);
  root->accept(visitor);
}

void startInflationBoxes(GridRun& run) {
  if (!run.input.root) return;
  GenSolGridVisitor visitor(run, GenSolGridVisitor::finishing);
  run.input.root->accept(visitor);
}

namespace {

// The faces of an object, and before them those of the space around it in which its constraints ask for finer cells.
void addObjectBox(GridRun& run, PRJTransfObj& object) {
  std::array<SpaceLimits, 3> limits;
  std::array<const SpaceLimits*, 3> spaces{};
  for (int i = 0; i < 3; ++i) {
    if (!object.grid.axisSpaces[i]) continue;
    limits[i] = limitsOf(object.grid.axisSpaces[i]);
    spaces[i] = &limits[i];
  }
  const ZYNDoubleBox box = object.getCachedGlobalBox(run.boxes);
  if (!box.valid) return;  // nothing is in it
  const AxisConstraints constraints = constraintsByDirection(object);
  // Where its user gave it a grid of its own, that ends on lines already, unless it was cut.
  auto* const own = object.state.localizedGrid != 0 ? static_cast<GridSpace*>(object.grid.localizedSpace) : nullptr;
  const bool wasCut = own && !own->enclosing && run.rules.row().sinceVersion6;
  if (PRJTransfObj* const space = wasCut ? own : object.grid.inflationSpace) {
    run.rootLines.addBoxKeyPointsInSpace(space->getGlobalBox(), space, constraints, spaces);
  }
  // An object beside the domain leaves its lines in the directions in which they overlap.
  ZYNDoubleBox inside;
  run.root->box.intersectSolid(inside, box);
  run.rootLines.addBoxKeyPointsInSpace(inside, &object, constraints, spaces);
}

}  // namespace

void addObjectBoxes(GridRun& run) {
  for (const GridSpace* space : run.gridSpaces) {
    if (!space->isLocalized()) continue;
    for (PRJTransfObj* object : space->objects) {
      if (object->grid.givesKeyPoints) addObjectBox(run, *object);
    }
  }
}

// They hold between its ends.
void applyDomainConstraints(GridRun& run) {
  GridConstVisitor visitor(run);
  run.input.domain->resetInflationBox(run.boxes);
  run.input.domain->accept(visitor);
}

namespace {

void applyPatches(GridRun& run) {
  if (!run.input.patches) return;
  for (int direction = 1; direction <= 3; ++direction) applyGridPatches(run.rootLines, *run.input.patches, direction);
}

void applyObjectConstraints(GridRun& run) {
  GridConstVisitor visitor(run);
  if (run.input.root) run.input.root->accept(visitor);
}

// A flat model is one layer of cells.
void switchOffLayers(GridRun& run) {
  if (run.input.twoDimensional) run.rootLines.getGridList(3).deactivatePoints();
}

}  // namespace

void layRootLines(GridRun& run) {
  startInflationBoxes(run);
  addObjectBoxes(run);
  applyPatches(run);
  applyObjectConstraints(run);
  applyDomainConstraints(run);
  if (run.input.switchedOff) applyDeactivatedKeypoints(run.rootLines, *run.input.switchedOff);
  reactivateGridSpaceBounds(run, true);
  applyGridSizing(run.rootLines, run.smoothing, run.thermalSmoothing);
  if (run.input.switchedOff) validateDeactivatedKeypoints(run.rootLines, *run.input.switchedOff);
  smoothKeyPointList(run.rootLines, smoothingOf(run));
  switchOffLayers(run);
}
