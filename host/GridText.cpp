#include "GridText.h"

#include <ostream>

#include "ScriptRunner.h"
#include "files/NumberText.h"
#include "geometry/PRJOverAll.h"
#include "grid/CalculateGrid.h"
#include "grid/PRJGrid.h"
#include "model/PRJAssembly.h"

namespace {

// Geometry without thickness gets some room.
ZYNDoubleBox makeDomainAround(PRJAssembly& root) {
  constexpr double room = 0.01;
  ZYNDoubleBox box = root.computeGlobalBoundingBox();
  for (int i = 0; i < 3; ++i) {
    if (!nearlyEqual(box.lo[i], box.hi[i])) continue;
    box.lo[i] -= room / 2;
    box.hi[i] += room / 2;
  }
  return box;
}

}  // namespace

void printGridOf(std::ostream& out, PRJAssembly& root) {
  const ZYNDoubleBox box = makeDomainAround(root);
  if (!box.valid) {
    out << "No grid, since there is no geometry\n";
    return;
  }
  EntityRecord identity;
  identity.setName("System");
  PRJOverAll domain(identity, box.lowerCorner(), box.size());
  GridInput input;
  input.root = &root;
  input.domain = &domain;
  printGrids(out, *calculateGrid(input));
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
