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
bool sharesInnerFace(const GridSpace& grid, const BoxBounds& bounds);  // a box in the grid ends at such a face

// Gives a space, and the neighbours of what is in its child, the lines that go on at the faces of that child.
// `GridSpace::neighbours` has to be filled by then.
void addKeyLines(GridSpace& space, GridSpace& child);
