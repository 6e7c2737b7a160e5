#include "GridText.h"

#include <ostream>

#include "ScriptRunner.h"
#include "files/NumberText.h"
#include "grid/PRJGrid.h"
#include "model/project/ProjectGrid.h"

void printGridOf(std::ostream& out, Project& project) {
  if (const auto grid = calculateGrid(project)) printGrids(out, *grid);
}

void printGrids(std::ostream& out, const PRJGrid& root) {
  for (const PRJGrid& grid : grids(root)) {
    out << "Grid " << grid.gridId;
    if (*grid.getName()) out << "  " << printable(grid.getName());
    out << "  " << grid.getNumCells(1) << " x " << grid.getNumCells(2) << " x " << grid.getNumCells(3) << " cells\n";
    for (int i = 0; i < 3; ++i) {
      out << "  "
          << "xyz"[i];
      const PRJGridList& lines = *grid.getGridList(indexToAxis(i));
      for (int line = 0; line < lines.getNumPoints(); ++line) {
        const std::string position = toString(lines.getPosition(line));
        out << ' ' << (lines.isPointActive(line) ? position : '(' + position + ')');
      }
      out << '\n';
    }
  }
}
