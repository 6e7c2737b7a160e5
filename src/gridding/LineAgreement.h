// The last step of a run: local grids that touch agree on their lines.
#pragma once

class GridRun;
class GridSpace;

// Lays the lines of the tree. Then, of two local grids that touch, the one that gains fewer cells takes over the lines
// of the other, and grids that have become useless go; this starts again until none goes. Where local grids must not
// overlap, those that touch take over all lines of each other instead. `ends` is the answer of `startSpaceLines`.
// Throws GridBuildError like `buildSpaceLines`, which calls it.
void agreeOnLines(GridRun& run, const GridSpace& ends);
