// Where something ends at the face of a local grid, the lines at its edges go on in the grid around that one. Where
// other local grids cover the whole face, these take the lines instead.
//
// For developers "ZYNTEST_KEYLINE_STRATEGY" chooses, once a process: 0 leaves out the lines of objects, 2 looks for
// covered faces of spaces, too.
#pragma once

#include <array>

#include "grid/BoxOverlap.h"

class GridSpace;

// By axis: the box ends at a face of the grid at which the domain does not end. In a flat model that is never z.
std::array<bool, 3> findInnerFaces(const GridSpace& grid, const BoxBounds& bounds);
bool sharesInnerFace(const GridSpace& grid, const BoxBounds& bounds);  // of a box in the grid

// The lines that a space takes because of one of its children. `neighbours` of all spaces are linked.
void addKeyLines(GridSpace& space, GridSpace& child);
