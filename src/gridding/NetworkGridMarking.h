// Whether the network of a package lies in one grid. Where a local grid reaches into it or touches it, the solver
// cannot take the network as it is, and a tree of network nodes stands for the package (GONetwork.h).
#pragma once

struct ZYNDoubleBox;
class GridSpace;
class PRJGrid;
class PRJTransfObj;

bool isNetworkCut(const ZYNDoubleBox& network, GridSpace& root);
bool isNetworkCut(const ZYNDoubleBox& network, const PRJGrid& root);  // or a grid ends in the next cell beside it

// Tells all packages below an object whether that is so.
void markCutNetworks(PRJTransfObj& model, GridSpace& root);
void markCutNetworks(PRJTransfObj& model, const PRJGrid& root);
