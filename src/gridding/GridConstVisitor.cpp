/*
 * Puts the lines that grid constraints ask for into the root lines of the run. An object is
 * handled in two steps: its own constrained box, then a slab beside each face that inflates.
 * Objects made of primitives pass the walk on to these.
 */
#include "gridding/GridConstVisitor.h"

#include <algorithm>

#include "attributes/PRJGridConstraintP.h"
#include "gridding/GridRun.h"
#include "gridding/HeatSinkFins.h"
#include "gridding/RootLines.h"

// The third argument picks the macro for a class. Classes with a method written out below need one
// that defines none, or there would be two.
#define GRID_OBJECT(Class, spaces, constraints, ...) GRID_VISIT_##constraints(GridConstVisitor, Class)
#include "gridding/GridObjects.def"

void GridConstVisitor::visitGOHeatSink(GOHeatSink& sink) {
  layFinCells(run_, sink, finCellsOf(sink));
  sink.walkPrimitives(*this);
}

void GridConstVisitor::visitGOCylinder(GOCylinder& cylinder) {
  cylinder.isRealised() ? cylinder.walkPrimitives(*this) : visitWhole(cylinder);
}

void GridConstVisitor::visitGOSlopingPlate(GOSlopingPlate& plate) {
  plate.isRealised() ? plate.walkPrimitives(*this) : visitWhole(plate);
}

void GridConstVisitor::visitGOPCB(GOPCB& board) {
  // Only tests whether the board has constraints; layOutLines fetches them itself. The primitives
  // are visited either way.
  if (AxisConstraints own{}; board.collectGridConstraints(own)) layOutLines(board, nullptr);
  board.acceptPrimitives(*this);
}

void GridConstVisitor::visitGONetwork(GONetwork& package) {
  if (PRJTransfObj* const tree = package.getGridObject()) {
    // The inflation flags are read from the visited object, so the tree needs those of the
    // package.
    if (run_.rules.row().sinceVersion6) tree->grid.inflates = package.grid.inflates;
    tree->accept(*this);
  } else {
    package.walkPrimitives(*this);
  }
}

void GridConstVisitor::visitPRJTransfObj(PRJTransfObj& object) {
  if (AxisConstraints own{}; !object.collectGridConstraints(own)) return;
  const ZYNDoubleBox whole = object.getCachedGlobalBox(run_.boxes);
  if (whole.valid || !run_.rules.row().sinceVersion6) layOutLines(object, &whole);  // else nothing is in it
}

void GridConstVisitor::layOutLines(PRJTransfObj& object, const ZYNDoubleBox* whole) {
  PRJKeyPointList& lines = run_.rootLines;
  AxisLimits limits;
  for (int i = 0; i < 3; ++i) limits[i] = limitsOf(object.grid.axisSpaces[i]);
  lines.applyBoxConstraints(constrainedBoxOf(run_, object), constraintsByDirection(object), limits, whole);

  const ZYNDoubleBox bounds = object.getGlobalBounds(), extent = object.getGlobalExtent(), &domain = run_.root->box;
  for (int i = 0; i < 3; ++i) {
    const auto [constraint, reversed] = object.constraintAlong(indexToAxis(i));
    for (const Side side : {Side::low, Side::high}) {
      if (!constraint || !object.grid.inflates[i][side == Side::high]) continue;
      const auto width = static_cast<float>(object.getGridConstraintValue(side, indexToAxis(i), extent));
      // Written as a negation so that NaN is skipped too, along with zero and negative widths.
      if (!(width > 0) || nearlyZero(width)) continue;
      // A reversed constraint has its sides swapped: the slab at the high face then takes what is
      // meant for the low side.
      const auto beside = constraint->makeInflationConstraint(reversed ? oppositeSide(side) : side);
      AxisConstraints constraints{};
      // The other two axes stay null, so the slab adds lines along its own axis only.
      constraints[i] = beside.get();
      ZYNDoubleBox region = PRJGridConstraintP::makeInflationSlab(width, side, indexToAxis(i), bounds);
      if (run_.rules.row().sinceVersion6) {
        // A slab from 9 to 12 in a domain that ends at 10 becomes 9 to 10.
        for (double* const end : {&region.lo[i], &region.hi[i]}) *end = std::clamp(*end, domain.lo[i], domain.hi[i]);
      }
      lines.applyBoxConstraints(region, constraints, limits);
    }
  }
}
