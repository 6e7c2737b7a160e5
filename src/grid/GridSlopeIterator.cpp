/*
 * Prepares the geometry of a cell for the iterators over sloped solids. The constructor takes the
 * slope plane from the solid; for each cell its low corner and size are then set from the grid
 * lines, before the derived class evaluates it.
 */
#include "grid/GridSlopeIterator.h"

#include "model/GeomGridInterface.h"

GridSlopeIterator::GridSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const SlopedShape& solid)
    : SSSAbstSlopeIterator(range, solid.toGlobalAxis(3).axis),
      slope_(getSlopeAxis() - 1),
      first_(getFirstCrossAxis() - 1),
      second_(getSecondCrossAxis() - 1),
      normal_(solid.getGlobalSlopeNormal()),
      onFace_(solid.getSlopePlane().getPoints()[0]),
      grid_(&grid) {}

void GridSlopeIterator::evaluateCell(const CellTriple& cell) {
  for (int i = 0; i < 3; ++i) {
    const int line = static_cast<int>(cell[i]), last = grid_->getNumCells(i + 1);
    const auto at = [&](int number) { return grid_->getLinePosition(number, i + 1); };
    low_[i] = at(line - 1);
    // Behind the last line, the cell is as wide as the one before it.
    size_[i] = line <= last ? at(line) - low_[i] : at(last) - at(last - 1);
  }
  evaluate();
}
