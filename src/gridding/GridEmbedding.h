// The last step of a run in which local grids may overlap: neighbouring grids agree on their lines.
#pragma once

class GridRun;
class GridSpace;

// Lays the lines of the tree. Then, of two local grids that touch, the one that gains fewer cells takes over the lines
// of the other, and grids that have become useless go; this starts again until none goes. `ends` is the answer of
// `startSpaceLines`. Throws GridBuildError like `buildSpaceLines`, which calls it.
void embedLocalGrids(GridRun& run, const GridSpace& ends);
