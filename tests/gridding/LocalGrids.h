// A model whose blocks have grids of their own, and a run over it.
#pragma once

#include <deque>
#include <vector>

#include "attributes/PRJGridConstraintP.h"
#include "gridding/GridDecomposer.h"
#include "gridding/GridModel.h"
#include "gridding/LocalizedGridSnapping.h"
#include "gridding/ObjectNesting.h"
#include "gridding/RootLines.h"
#include "gridding/SpaceInsertion.h"
#include "gridding/SpaceLines.h"

struct GridConstraints {
  std::deque<PRJGridConstraintP> constraints;  // outlive the objects that have them
};

struct LocalGridModel : GridConstraints, GridModel {
  // Along all axes: so many cells at least, and a region of this width beside each face.
  void constrain(PRJTransfObj& object, uint32_t cells, float inflation = 0) {
    GridConstraintAttributeRecord record;
    record.minimumNumber = cells;
    for (GridInflationRecord* side : {&record.lowSide, &record.highSide}) {
      side->inflationMode = 1;
      side->size = inflation;
      side->minimumNumber = 1;
    }
    constraints.emplace_back(record);
    for (int axis = 1; axis <= 3; ++axis) object.attachGridConstraint(constraints.back(), axis);
  }
};

inline GridSpace& makeSpace(GridRun& run, const ZYNDoubleBox& box, PRJTransfObj* creator = nullptr) {
  return run.makeSpace(box, creator ? creator : run.input.domain, GridSpace::localized);
}

// Offers the space of an object to the tree. Null: refused.
inline GridSpace* offerSpace(GridRun& run, PRJTransfObj& object) {
  ZYNDoubleBox box;
  run.root->box.intersectSolid(box, object.getInflatedBox());
  GridSpace& space = run.makeSpace(box, &object, GridSpace::localized);
  if (!insertSpace(space)) return nullptr;
  object.grid.localizedSpace = &space;
  return &space;
}

// All steps of a run, with spaces for some of the objects.
struct LocalGridRun : GridRun {
  LocalGridRun(const GridInput& input, const std::vector<PRJTransfObj*>& localized) : GridRun(input) {
    recordObjects(*this, GenSolGridVisitor::recordingOnly);
    for (PRJTransfObj* object : localized) spaces.push_back(offerSpace(*this, *object));
    findLimitingSpaces(*this);
    resolveOverlaps(*this);
    insertInflationSpaces(*this);
    propagateMinimumCellSizes(*this);
    nestObjects(*this);
    snapLocalizedGrids(*this);
  }
  void layLines() {
    layRootLines(*this);
    buildSpaceLines(*this);
  }

  std::vector<GridSpace*> spaces;  // in the order of the objects
};

inline std::vector<float> positionsOf(const GridSpaceAxis& axis) {
  std::vector<float> positions;
  for (const GridSpaceAxis::Line& line : axis.getLines()) positions.push_back(line.position);
  return positions;
}
