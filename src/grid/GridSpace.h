// A working region of the grid generator: a box with its own lines in each direction. The root space covers the domain.
// An object with a grid of its own has a space, which becomes a grid at the end; other spaces only lend their box. The
// spaces form a tree. An object is recorded in the innermost space with a grid that contains it.
//
// The run makes and owns all spaces (`GridRun::makeSpace`); every pointer here only looks.
//
// The working box is `grid.bounds`: it follows the faces when these snap onto lines, and spaces are compared by it. The
// next space around this one that gets a grid is `grid.space`.
#pragma once

#include <array>
#include <vector>

#include "grid/CompositeCutBox.h"
#include "grid/GridSpaceAxis.h"
#include "model/PRJTransfObj.h"

class GridRun;
class PRJKeyPointList;

class GridSpace : public PRJTransfObj {
 public:
  enum Kind { localized, auxiliary };         // gets a grid of its own, or only lends its box
  enum Part { whole, atomic, intersection };  // cut out of `origin`, or where that overlaps others
  enum Cut { uncut, hasCut, wasCut };         // wasCut: or its grid was rejected

  GridSpace(GridRun& run, const ZYNDoubleBox& box, PRJTransfObj* creator, Kind kind);
  GridSpace(GridRun& run, const PRJKeyPointList& lines);  // auxiliary, with the very lines of the lists

  GridRun& run;
  PRJTransfObj* creator;  // whose grid it is; null for helpers
  Kind kind;
  ZYNDoubleBox box;
  std::array<GridSpaceAxis, 3> axes;
  std::array<float, 3> minimumCellSize{};
  GridSpace* enclosing = nullptr;      // not `getParent`, which is a composite
  std::vector<GridSpace*> children;    // without gaps
  std::vector<PRJTransfObj*> objects;  // recorded here

  // Where local grids overlap, they are cut.
  Part part = whole;
  GridSpace* origin = nullptr;
  CompositeCutBox pieces;  // starts whole, over `box`
  Cut cut = uncut;
  std::vector<GridSpace*> cutters, cutTargets, intersections, intersected, neighbours;
  bool mayBeCut = false, boundaryMismatch = false;

  bool isLocalized() const { return kind == localized; }
  void addChild(GridSpace& child);
  // The object lies in this space; the owner, which gets a grid, records it.
  void attachObject(PRJTransfObj& object, GridSpace& owner);

  std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
  uint32_t getTypeCode() const override { return 1; }
  ZYNSerial getSourceSerial() const override { return creator ? creator->getSerial() : ZYNSerial(); }
  ZYNDoubleBox getLocalBoundingBox() override { return box; }
  Vector3D getRelativeOrigin() const override { return box.lowerCorner(); }
};
