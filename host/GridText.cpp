/*
 * Lays the grid of a project, warns of what it loses, stores it in a solution if there is one, and
 * prints its lines. Storing goes first, so that what is printed is the grid as read back from the
 * solution, with the names put back by grid id. Where nothing is stored or it cannot be read back,
 * the calculated grid is printed instead.
 */
#include "GridText.h"

#include <algorithm>
#include <map>
#include <ostream>

#include "GridLosses.h"
#include "Printable.h"
#include "TreeText.h"
#include "base/ModelMessageSink.h"
#include "grid/PRJGrid.h"
#include "project/Project.h"
#include "project/operations/ProjectGrid.h"
#include "solution/PDSolution.h"
#include "solution/SolutionGrids.h"

namespace {

void post(unsigned severity, const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::files, severity, ModelMessageSink::wholeText, text.c_str());
}

std::string explainRefusal(PDSolution& solution) {
  if (solution.isReadOnly()) return "The results in " + solution.getPath() + " are only read: the grid is not kept.";
  const std::string place = solution.getLastError().text;  // before somebody else is asked for
  return solution.isInUse() ? "The solver is at work on the project's results: the grid is not kept."
                            : "The grid cannot be written to " + (place.empty() ? solution.getPath() : place);
}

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

bool keepGrid(const PRJGrid& grid, Project& project, PDSolution& solution) {
  // Counted before writing, as the fields that the new grid has no place for are gone afterwards.
  const std::size_t fields = countFields(solution);
  if (!solution.writeGridsAndSteps(grid, buildTimeGridList(project).get())) {
    post(ModelMessageSink::error, explainRefusal(solution));
    return false;
  }
  // Only once the grid is written: after a refusal the project still counts as out of date if it
  // did before.
  project.state.gridOutOfDate = 0;
  // The smaller count keeps the unsigned difference from wrapping: 5 fields before and 3 after
  // give 2 lost, 5 before and 7 after give 0.
  const std::size_t lost = fields - std::min(fields, countFields(solution));
  if (lost > 0) {
    post(ModelMessageSink::information,
         "The new grid has no place for " + std::to_string(lost) + " fields of the solver, which are gone.");
  }
  return true;
}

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
      // Goes through the lines that are switched off as well, so an axis can show more positions
      // than its cells need.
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
  // No grid is no failure here: nothing is printed or stored.
  if (!grid) return true;
  for (const std::string& loss : findGridLosses(project, *grid)) post(ModelMessageSink::warning, loss);
  // Without a solution there is nothing to refuse, so this is true. False comes only from a
  // refused write, and the grid is printed even then.
  const bool isKept = !solution || keepGrid(*grid, project, *solution);
  const std::unique_ptr<PRJGrid> stored = solution && isKept ? readBack(*grid, *solution) : nullptr;
  printGrids(out, stored ? *stored : *grid, project);
  return isKept;
}
