// How the cells of a grid meet those of the grids right in it, as programs write it for a solver that couples them: a
// file for each grid, with its record as in `GridTreeFile.h`, and a row for each cell that lies against a local grid.
#pragma once

#include "grid/GridTreeFile.h"

// Cells and directions of the file: cells count from 1, the directions are 0 x, 1 y and 2 z.
struct CellConnectivityRecord {
  int i = 0, j = 0, k = 0;      // the cell
  int subgrid = 0;              // the id of the grid that it lies against
  int direction = 0, side = 0;  // with which face of that grid it shares its own; side 1 is the high one
  int firstX = 0, lastX = 0, firstY = 0, lastY = 0, firstZ = 0, lastZ = 0;  // the cells there

  friend bool operator==(const CellConnectivityRecord&, const CellConnectivityRecord&) = default;
};

// Into "connectivity_space3" for the grid 3.
bool writeCellConnectivity(const PRJGrid& grid, std::string_view directory);

class CellConnectivityReader : public GridTreeReader {
 public:
  // The rows of a locked grid are taken as they stand.
  explicit CellConnectivityReader(const std::string& path, bool isLocked = false)
      : GridTreeReader(path), isLocked_(isLocked) {}

  // The next row of the grid that was read last; false at its end. `direction` and `sense` are those of the rows, and
  // keep their values where the file does not say otherwise.
  bool nextCell(int& direction, int& sense, CellConnectivityRecord& cell);

 private:
  bool isLocked_;
  int lastSense_ = 999;  // rows above 1 are not for us; before the first sense line there are none
};
