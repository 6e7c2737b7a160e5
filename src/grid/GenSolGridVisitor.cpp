#include "grid/GenSolGridVisitor.h"

#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "grid/GridRun.h"
#include "model/PRJComposite.h"

void GenSolGridVisitor::record(PRJTransfObj& object) { run_.root->objects.push_back(&object); }

void GenSolGridVisitor::visitPRJTransfObj(PRJTransfObj& object) {
  GridState& grid = object.grid;
  if (pass_ == finishing) {
    grid.bounds.fill({1e30f, 1e30f});
    grid.thinFlags = 0;
    return;
  }
  grid.localizedSpace = grid.inflationSpace = nullptr;
  record(object);
}

// An object of its own, if the running product has it.
void GenSolGridVisitor::visitWhole(PRJTransfObj& object) { object.PRJTransfObj::accept(*this); }

void GenSolGridVisitor::visitPRJComposite(PRJComposite& composite) {
  AxisConstraints constraints{};
  if (pass_ != recording || !composite.collectGridConstraints(constraints)) return;
  composite.grid.givesKeyPoints = false;  // its content has the faces
  record(composite);
}

void GenSolGridVisitor::visitPRJSolidCuboid(PRJSolidCuboid& cuboid) { visitWhole(cuboid); }
void GenSolGridVisitor::visitPRJSourceCuboid(PRJSourceCuboid& cuboid) { visitWhole(cuboid); }
void GenSolGridVisitor::visitPRJNetworkCuboid(PRJNetworkCuboid& cuboid) { visitWhole(cuboid); }

// A region is a place for attributes and has no faces of its own.
void GenSolGridVisitor::visitPRJRegionCuboid(PRJRegionCuboid& cuboid) {
  AxisConstraints constraints{};
  if (cuboid.state.localizedGrid != 0 || cuboid.collectGridConstraints(constraints)) visitWhole(cuboid);
}
