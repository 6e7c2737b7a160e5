/*
 * Writes each grid below the root as a heading with its cell counts, followed by a line for each
 * axis with the positions of its grid lines and the unit.
 */
#include "GridText.h"

#include <ostream>

#include "data/Lengths.h"
#include "grid/PRJGrid.h"
#include "host/findings/Printable.h"
#include "project/Project.h"

void printGrids(std::ostream& out, const PRJGrid& root, const Project& project) {
  for (const PRJGrid& grid : grids(root)) {
    out << "Grid " << grid.gridId;
    if (*grid.getName()) out << "  " << printable(grid.getName());
    out << "  " << grid.getNumInteriorCells(1) << " x " << grid.getNumInteriorCells(2) << " x "
        << grid.getNumInteriorCells(3) << " cells\n";
    for (int i = 0; i < 3; ++i) {
      out << "  "
          << "xyz"[i];
      const PRJGridList& lines = *grid.getGridList(indexToAxis(i));
      // Both ends belong to the range: with interior indices 1 to 4, four positions are printed.
      for (int line = lines.getFirstInteriorIndex(); line <= lines.getLastInteriorIndex(); ++line) {
        const std::string position = shownLength(lines.getPosition(line), project);
        // A line at 0.5 that is switched off shows as (0.5), so it can still be told from one that
        // is not there.
        out << ' ' << (lines.isPointActive(line) ? position : '(' + position + ')');
      }
      out << ' ' << lengthUnitOf(project) << '\n';
    }
  }
}
