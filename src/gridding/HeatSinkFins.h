// What a heat sink asks of the grid: cells between and across its fins, in whichever direction it is turned, and that
// each fin counts in the local grids that it reaches into.
#pragma once

#include <cstdint>
#include <vector>

#include "model/PRJTransfObj.h"

class GOHeatSink;
class GridRun;
class GridSpace;

struct FinCells {
  struct Gap {
    int axis;  // of the sink's own frame, across the gap
    PRJTransfObj *before, *after;
  };
  std::vector<Gap> gaps;
  std::vector<PRJTransfObj*> fins;
  uint32_t inGap = 1, inFin = 1;  // the least number of cells
  bool pins = false;              // cells across x as well as y
};

FinCells finCellsOf(GOHeatSink& sink);  // none of a compact one

// Lays the cells out in a space, which is `applyGridConstraintsToSpace` of the sink, or among the lines of the root.
void layFinCells(GridSpace& space, const PRJTransfObj& sink, const FinCells& cells);
void layFinCells(GridRun& run, const PRJTransfObj& sink, const FinCells& cells);

// The sink joins every space that one of its pieces reaches into, and the pieces follow its own space.
void nestFins(PRJComposite& sink);
