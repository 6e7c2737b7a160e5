#include "GridText.h"

#include <algorithm>
#include <map>
#include <ostream>

#include "base/ModelMessageSink.h"
#include "data/Lengths.h"
#include "grid/PRJGrid.h"
#include "host/HostSolution.h"
#include "host/findings/GridLosses.h"
#include "host/findings/Printable.h"
#include "project/Project.h"
#include "project/operations/ProjectGrid.h"
#include "solution/PDSolution.h"
#include "solution/SolutionGrids.h"

namespace {

// As it stands in the solution from now on; null where that cannot be read.
std::unique_ptr<PRJGrid> readBack(PRJGrid& grid, PDSolution& solution) {
  std::unique_ptr<PRJGrid> stored = solution.readGridCopy();
  if (!stored) return nullptr;
  std::map<int, const char*> names;  // which the files do not have
  for (const PRJGrid& each : grids(grid)) names[each.gridId] = each.getName();
  for (PRJGrid& each : grids(*stored)) each.setName(names[each.gridId]);
  return stored;
}

}  // namespace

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
      for (int line = lines.getFirstInteriorIndex(); line <= lines.getLastInteriorIndex(); ++line) {
        const std::string position = shownLength(lines.getPosition(line), project);
        out << ' ' << (lines.isPointActive(line) ? position : '(' + position + ')');
      }
      out << ' ' << lengthUnitOf(project) << '\n';
    }
  }
}

bool printGridOf(std::ostream& out, Project& project, PDSolution* solution) {
  const std::unique_ptr<PRJGrid> grid = calculateGrid(project);
  if (!grid) return true;
  for (const std::string& loss : findGridLosses(project, *grid)) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText,
                           loss.c_str());
  }
  const bool isKept = !solution || keepGrid(*grid, project, *solution);
  const std::unique_ptr<PRJGrid> stored = solution && isKept ? readBack(*grid, *solution) : nullptr;
  printGrids(out, stored ? *stored : *grid, project);
  return isKept;
}
