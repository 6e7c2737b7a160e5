// A finished grid as the geometry in it sees it.
#pragma once

#include <cstdint>
#include <vector>

#include "base/ZYNBox.h"

class PRJTransfObj;

class GeomGridInterface {
 public:
  // The cells along direction 1, 2 or 3.
  virtual int getNumCells(int direction) const = 0;
  // The position in global metres of a line along direction 1, 2 or 3; the first one is line 0.
  virtual double getLinePosition(int line, int direction) const = 0;
  // The innermost sub-grid whose cells contain the box, or null. `side` says what a flat box may not lie on: 1 the
  // first cells, 3 the last ones, 0 neither.
  virtual GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox& box, int side) = 0;
  // The grids that hold the box together, from this one down.
  virtual std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox& box, int side) = 0;
  // The box of the cells that cover the given one.
  virtual ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) = 0;
  // Told by an object that knows this grid as its own, and goes.
  virtual void forget(PRJTransfObj& /*object*/) {}

 protected:
  ~GeomGridInterface() = default;
};
