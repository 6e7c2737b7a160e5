// Grid lines are smoothed once they are placed: further lines come in, so that neighbouring cells do not differ too
// much in width, nor the cells of one direction from the finest of another. How hard that is done is a level for each
// direction. Small parts of the domain are never divided.
#pragma once

#include <array>

#include "base/Vector3D.h"

class GridRun;
class GridSpace;
class PRJKeyPointList;
struct GridSmoothRecord;

struct GridSmoothing {
  const GridSmoothRecord& settings;
  Vector3D extent;      // of the domain, in metres; a direction without any is not smoothed, nor compared with
  bool isFlat = false;  // neither is z then
};

GridSmoothing smoothingOf(const GridRun& run);

// The largest quotient of two neighbouring widths, for each direction. False, and no change, when smoothing is off.
bool getAxisLevelValues(const GridSmoothRecord& settings, std::array<double, 3>& ratioLimits);

// False when smoothing is off. New lines are grid points in the middle of a cell.
bool smoothKeyPointList(PRJKeyPointList& lines, const GridSmoothing& smoothing);

// New lines of a space are lines of `candidates`: those nearest to the middle of a cell.
void smoothGridSpace(GridSpace& space, const GridSpace& candidates, const GridSmoothing& smoothing);
