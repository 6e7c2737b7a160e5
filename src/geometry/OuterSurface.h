// The surface that solids show which stand together as one body: their faces, without what two of them share. A power
// that is given per area leaves through it.
#pragma once

#include <span>
#include <vector>

class PRJTransfObj;

// That of each solid, in square metres. A plate has one side, and covers nothing.
std::vector<double> getOuterAreas(std::span<PRJTransfObj* const> solids);
