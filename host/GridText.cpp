#include "GridText.h"

#include <ostream>

#include "ScriptRunner.h"
#include "base/ModelMessageSink.h"
#include "files/NumberText.h"
#include "grid/PRJGrid.h"
#include "model/project/Project.h"
#include "model/project/ProjectGrid.h"
#include "solution/PDSolution.h"

namespace {

// Null where it cannot be kept.
std::unique_ptr<PRJGrid> store(const PRJGrid& grid, Project& project, PDSolution& solution) {
  if (!solution.writeGridTree(grid) || !solution.writeTimeGrid(buildTimeGridList(project).get())) return nullptr;
  std::unique_ptr<PRJGrid> stored = solution.readGridCopy();
  if (!stored) return nullptr;
  for (PRJGrid& each : grids(*stored)) {  // the files know their objects, not the names
    const PRJTransfObj* const object = project.objects.find(each.sourceSerial);
    if (object) each.setName(object->getName());
  }
  return stored;
}

}  // namespace

void printGridOf(std::ostream& out, Project& project, PDSolution* solution) {
  std::unique_ptr<PRJGrid> grid = calculateGrid(project);
  if (!grid) return;
  if (solution) {
    if (std::unique_ptr<PRJGrid> stored = store(*grid, project, *solution)) {
      grid = std::move(stored);
    } else {
      ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                             "The grid cannot be kept in the project's solution. Perhaps the solver is at work there.");
    }
  }
  printGrids(out, *grid);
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
