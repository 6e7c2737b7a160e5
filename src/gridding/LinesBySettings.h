// What the project's settings do to the lines that objects have left in a grid: patches and sizes add lines, and a list
// of the user's switches some off. Directions: 1 x, 2 y, 3 z.
#pragma once

#include <cstdint>
#include <span>

class PRJDeactiveKeypoints;
class PRJGridPatchList;
class PRJKeyPointList;
struct GridSmoothRecord;

// Adds (802) or removes (803) switched-off lines as the host asks for it: the words of the record are a direction, a
// number of positions, and the positions as single precision. False, and no change, for another code and for a record
// that is shorter than it says.
bool editDeactivatedKeypoints(PRJDeactiveKeypoints& switchedOff, uint32_t code, std::span<const uint32_t> record);
// Switches the lines off.
void applyDeactivatedKeypoints(PRJKeyPointList& lines, const PRJDeactiveKeypoints& switchedOff);
// Forgets those that are active again, and those whose key point has vanished; of these the user is told, once for each
// direction.
void validateDeactivatedKeypoints(const PRJKeyPointList& lines, PRJDeactiveKeypoints& switchedOff);

void applyGridPatches(PRJKeyPointList& lines, PRJGridPatchList& patches, int direction);

// Divides each direction by its largest size or its least number of cells. Largest sizes are always those of the
// thermal analysis.
void applyGridSizing(PRJKeyPointList& lines, const GridSmoothRecord& settings, const GridSmoothRecord& thermal);
