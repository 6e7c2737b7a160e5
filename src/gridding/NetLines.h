// What an imported net asks of the grid. Its power lies in the cells of a raster, so the grid has lines at the faces of
// the layers with power, at the edges of the regions in them, and at the sides of the vias.
#pragma once

#include <array>

class GridRun;
class PRJBasePoint;
class PRJQXNet;

// How close its lines may come to others, along the axes of the net.
using NetTolerances = std::array<float, 3>;

// Adds them to the lines of the domain. The run also keeps them for the local grids that the net reaches into
// (`GridSpace::addNetKeyPoints`). Where a constraint names no smallest cell, the tolerance of the net before holds.
void layNetLines(GridRun& run, PRJQXNet& net, NetTolerances& tolerances);

// Whether a line goes back to the net, its layers or its vias, perhaps among others.
bool ownsPoint(PRJQXNet& net, const PRJBasePoint& point);
bool childOwnsPoint(PRJQXNet& net, const PRJBasePoint& point);  // a layer or vias came to a line that was there
