// The faces of local grids become lines of the domain. A face that comes too close to a line moves onto it, and the
// grid with it. One that loses its thickness by that is given up: the user reads whose, and what it held belongs to the
// grid around it.
#pragma once

class GridRun;

void snapLocalizedGrids(GridRun& run);
// Lines at the faces of local grids that the user has switched off come back, with a message.
void reactivateGridSpaceBounds(GridRun& run);
