// Whether the network of a package lies in one grid. Where a local grid reaches into it or touches it, the solver cannot
// take the network as it is.
#pragma once

struct ZYNDoubleBox;
class GridSpace;
class PRJGrid;

bool isNetworkCut(const ZYNDoubleBox& network, GridSpace& root);
bool isNetworkCut(const ZYNDoubleBox& network, const PRJGrid& root);  // or a grid ends in the next cell beside it
