// The lines of spaces that are parts of others.
#pragma once

#include "gridding/GridSpace.h"

// What `GridSpace::distributeAxis` does in a part: of a number of cells it gets its share. When that fails, the part is
// marked as a mismatch, and the others go on.
void distributeAxisOfPart(GridSpace& part, const ZYNDoubleBox& region, int index, const GridSpace::Cells& cells,
                          float minimumGap, const ZYNDoubleBox* whole);

// Up to version 3 what two grids share is laid out before the tree is rebuilt, with the lines of all that touches it.
void buildIntersectionGrids(GridSpace& root);
