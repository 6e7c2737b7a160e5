// How grid spaces and objects come into the tree of a run.
//
// Each object with a grid of its own offers a space, its box grown by its inflation. Local grids may lie inside one
// another or side by side. In gridding version 1 they must not overlap in part: where they do, their spaces first give
// up inflation, and if that is not enough, the one that came first stays, and the user reads which object goes without.
// Later versions let them overlap at first (SpaceTree.h).
#pragma once

#include <vector>

#include "base/ZYNBox.h"

class GridRun;
class GridSpace;
class PRJTransfObj;

struct PlaceRules {
  // Where local grids must not overlap:
  bool refuseOverlap = false;   // of two spaces with a grid
  bool refuseTouching = false;  // the same across a face
  // Where they may. Otherwise a space goes below the one that has its box.
  bool refuseSameBox = false;
  bool refuseSameCreator = false;    // where the box is the same, too
  bool requireDecomposable = false;  // the creator of the space with the same box can be cut
  bool anyKindAdopts = false;        // auxiliary spaces take others in
};

// What becomes of a space among the children of another: it goes into one of them, or stands beside them and takes in
// those that lie inside it.
struct Place {
  GridSpace* into = nullptr;
  std::vector<GridSpace*> inside = {};
  const GridSpace* rival = nullptr;  // both cannot be: refused
  int overlaps = 0;                  // children that it overlaps in part
};
Place findPlace(const GridSpace& parent, const GridSpace& space, const PlaceRules& rules);

// Puts a new space into the tree of its run, as deep as it lies. False: refused, and the tree is as it was. The run
// owns the space in any case.
bool insertSpace(GridSpace& space);
// The same for all `run.inflationSpaces`, once the local grids have their places.
void insertInflationSpaces(GridRun& run);

// Each space learns how deep it lies, the next grid around it, and how small its cells may be: no larger than around
// it, and smaller where its object's constraints say so.
void propagateMinimumCellSizes(GridRun& run);

// The object joins the innermost space that contains the box, and the grid of that one records it.
void insertObject(GridSpace& root, PRJTransfObj& object, const ZYNDoubleBox& box);
