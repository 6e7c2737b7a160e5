// The end of a grid run: the lines that it has laid become grids.
#pragma once

#include <memory>

class GridRun;
class PRJGrid;

// The grid of the domain. With `buildSpaceLines` done, every local grid of the space tree is a grid in it, and the
// tree has a substitute.
std::unique_ptr<PRJGrid> makeGrids(const GridRun& run);

// Up to gridding version 5: where a sub-grid begins or ends one cell away from the end of its parent, that cell is
// halved. The lines come from the substitute, or go into it.
void addExtraBleedingLines(PRJGrid& root);
