// How the tree of grid spaces changes once it stands. Spaces may overlap in it at first. Whatever the order in which
// they come, each stands as deep as it lies: below the smaller ones that contain it, above those inside it.
#pragma once

#include "gridding/GridSpace.h"

// Takes a space out of the tree; what was in it moves up. False when it stands in none.
bool removeDescendant(GridSpace& space);
void discardDescendants(GridSpace& root);

// Takes out the local grids that bring no line of their own, or have the very box of the grid around them. That one
// takes over their lines and objects. Whether any went.
bool removeRemovableGrids(GridRun& run);

// Spaces that were cut go, since their parts stand for them, and the others find their places anew. Afterwards all
// count as uncut. False when none had to move.
bool rebuildSpaceTree(GridRun& run);

// A space for a piece of another one, or for what it shares with others. It has the same creator and objects, and
// stands in no tree yet.
GridSpace& makePart(GridSpace& space, const ZYNDoubleBox& box, GridSpace::Part part);

// Each local grid, the innermost first, takes lines from the parts of grids that it has cut: where such a part touches
// it, the lines at the faces of the regions in that part.
void takeOverAbuttingRegionKeyPoints(GridRun& run);
