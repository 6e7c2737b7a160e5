// How objects come into a grid run, and leave their lines in the domain. Each step is a function, and the order of a
// run is that of their calls.
#pragma once

#include "grid/PRJKeyPointList.h"
#include "gridding/GenSolGridVisitor.h"

class GridRun;
class PRJTransfObj;

// The root space records the objects of the model that take part. Those with grids of their own offer their spaces.
void recordObjects(GridRun& run, GenSolGridVisitor::Pass pass = GenSolGridVisitor::recording);
// `run.rootLines` gets the lines that objects and settings ask for.
void layRootLines(GridRun& run);

// --- Its steps that the base grid of the clustering shares

void startInflationBoxes(GridRun& run);
void addObjectBoxes(GridRun& run);          // the faces of objects, and of the regions beside them
void applyDomainConstraints(GridRun& run);  // the cells that the domain asks for

// The grid constraints of an object by direction of the room, however it is turned.
AxisConstraints constraintsByDirection(const PRJTransfObj& object);
// Where they hold: between its faces, as they stand among the lines.
ZYNDoubleBox constrainedBoxOf(GridRun& run, PRJTransfObj& object);
