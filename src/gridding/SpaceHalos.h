// The two lines that a local grid has beyond each of its faces, so that the solver finds neighbours for its outer
// cells.
#pragma once

class GridRun;

// Each side goes on like the grid that touches it with the narrowest cells, or like the one around it. Where the domain
// ends there are none. Throws GridBuildError when halo lines fall together; the user has read where.
void buildHalos(GridRun& run);
