// How grid spaces come into the tree of a run.
//
// Each object with a grid of its own offers a space, its box grown by its inflation. Local grids may lie inside one
// another or side by side. In gridding version 1 they must not overlap in part: where they do, their spaces first give
// up inflation, and if that is not enough, the one that came first stays, and the user reads which object goes without.
// Later versions let them overlap at first (SpaceTree.h).
#pragma once

class GridRun;
class GridSpace;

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

// Puts a new space into the tree of its run, as deep as it lies, by the rules of the gridding version. False: refused,
// and the tree is as it was. The run owns the space in any case.
bool insertSpace(GridSpace& space);
// The same below a root, which may be another space, for one that may overlap others. With it goes all that is in it.
bool insertSpace(GridSpace& root, GridSpace& space, const PlaceRules& rules = {});
// The same for all `run.inflationSpaces`, once the local grids have their places.
void insertInflationSpaces(GridRun& run);

// Each space learns how deep it lies, the next grid around it, and how small its cells may be: no larger than around
// it, and smaller where its object's constraints say so.
void propagateMinimumCellSizes(GridRun& run);
