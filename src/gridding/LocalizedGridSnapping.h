// The faces of local grids become lines of the domain. A face that comes too close to a line moves onto it, and the
// grid with it. One that loses its thickness by that is given up: the user reads whose, and what it held belongs to the
// grid around it.
#pragma once

class GridRun;
class GridSpace;

void snapLocalizedGrids(GridRun& run);
// The faces of one grid become lines, or move onto lines that are close: with `keepsMinimumCellSize` those that are
// closer than the grid's smallest cell, otherwise only those that stand at the same place.
void snapToLines(GridRun& run, GridSpace& space, bool keepsMinimumCellSize);
// Lines at the faces of local grids that the user has switched off come back, with a message or without.
void reactivateGridSpaceBounds(GridRun& run, bool report);
