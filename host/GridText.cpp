#include "GridText.h"

#include <map>
#include <ostream>

#include "ScriptRunner.h"
#include "TreeText.h"
#include "base/ModelMessageSink.h"
#include "grid/PRJGrid.h"
#include "project/Project.h"
#include "project/operations/ProjectGrid.h"
#include "solution/PDSolution.h"

namespace {

// As it stands in the solution from now on. Null, with a message, where it cannot be kept.
std::unique_ptr<PRJGrid> store(PRJGrid& grid, Project& project, PDSolution& solution) {
  const bool isKept = solution.writeGridsAndSteps(grid, buildTimeGridList(project).get());
  std::unique_ptr<PRJGrid> stored = isKept ? solution.readGridCopy() : nullptr;
  if (!stored) {
    const std::string reason = isKept ? "The grid cannot be read from " + solution.getPath()
                               : solution.isInUse()
                                   ? "The solver is at work on the project's results: the grid is not kept."
                                   : "The grid cannot be written to " + solution.getPath();
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                           reason.c_str());
    return nullptr;
  }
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
    out << "  " << grid.getNumCells(1) << " x " << grid.getNumCells(2) << " x " << grid.getNumCells(3) << " cells\n";
    for (int i = 0; i < 3; ++i) {
      out << "  "
          << "xyz"[i];
      const PRJGridList& lines = *grid.getGridList(indexToAxis(i));
      for (int line = 0; line < lines.getNumPoints(); ++line) {
        const std::string position = shownLength(lines.getPosition(line), project);
        out << ' ' << (lines.isPointActive(line) ? position : '(' + position + ')');
      }
      out << ' ' << lengthUnitOf(project) << '\n';
    }
  }
}

bool printGridOf(std::ostream& out, Project& project, PDSolution* solution) {
  std::unique_ptr<PRJGrid> grid = calculateGrid(project);
  if (!grid) return true;
  std::unique_ptr<PRJGrid> stored = solution ? store(*grid, project, *solution) : nullptr;
  printGrids(out, stored ? *stored : *grid, project);
  return stored || !solution;
}
