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
  bool refuseOverlap = false;   // Two spaces with grids of their own may not overlap in part.
  bool refuseTouching = false;  // Two spaces with grids of their own may not share a face.
  // A space may not have the box of another one. Otherwise it goes below that one.
  bool refuseSameBox = false;
  bool refuseSameCreator = false;    // It may not if both are spaces of one object.
  bool requireDecomposable = false;  // It may not if the object of the other one cannot be cut.
  bool anyKindAdopts = false;        // Auxiliary spaces, too, take in the spaces that lie inside them.
};

// Puts a new space into the tree of its run, as deep as it lies, by the rules of the gridding version. False: refused,
// and the tree is as it was. The run owns the space in any case.
bool insertSpace(GridSpace& space);
// Puts a space, which may overlap others, below a root of the caller's choice, with all that is in it. False: refused.
bool insertSpace(GridSpace& root, GridSpace& space, const PlaceRules& rules = {});
// Puts all `run.inflationSpaces` into the tree, once the local grids have their places.
void insertInflationSpaces(GridRun& run);

// Each space learns how deep it lies, the next grid around it, and how small its cells may be: as small as in the space
// around it, or smaller where its object's constraints say so.
void propagateMinimumCellSizes(GridRun& run);
