/*
 * Relates the cells of one grid to those of another by position, and builds on that. Grid maps
 * hold for the cells of a grid the number of the grid that covers them; they are kept in the
 * grid's directory. Results of another solution are taken over by pairing the grids first.
 * Sampling carries a variable onto a target grid by taking the value of the source cell that holds
 * the target cell's centre. Cells are counted from 1 in grids and boxes, and from 0 in fields.
 */
#include "solution/ResultMapping.h"

#include "solution/FieldVariableCells.h"
#include "solution/GridMatches.h"
#include "solution/PDSolution.h"

// The entry at cell - 1 is the other grid's cell, counted from 1. Below its first line it is 0,
// and beyond its last it is one more than it has cells. With lines at 0, 1 and 2, the centres
// -0.5, 0.5, 1.5 and 2.5 give 0, 1, 2 and 3.
std::vector<int> findCellsOf(const PRJGrid& grid, const PRJGrid& other, int direction) {
  const PRJGridList& lines = *other.getGridList(direction);
  const int count = other.getNumCells(direction);
  std::vector<int> cells;
  for (int cell = 1; cell <= grid.getNumCells(direction); ++cell) {
    const float centre = grid.getCellCentre(cell, direction);
    if (centre < lines.getPosition(0)) {
      cells.push_back(0);
    } else {
      // Lines are counted from 0, so cell n lies between the lines n - 1 and n, and the index of
      // the line above is the cell's number.
      cells.push_back(centre > lines.getPosition(count) ? count + 1 : lines.findPointIndexAbove(centre));
    }
  }
  return cells;
}

// --- Maps

namespace {

PSDField makeField(const PRJGrid& grid) {
  const auto extent = [&](int direction) { return static_cast<std::size_t>(grid.getNumCells(direction)); };
  return {extent(1), extent(2), extent(3)};
}

void markGrid(const PRJGrid& grid, const PRJGrid& outer, PSDField& map) {
  const ZYNIntBox cells = outer.getObjectCellRange(grid.getBox(), PRJGrid::FaceIndex::ofLine);
  if (cells.valid) map.fillBox(static_cast<float>(grid.gridId), cells);
}

}  // namespace

PSDField makeGridMap(const PRJGrid& grid) {
  PSDField map = makeField(grid);
  map.fill(static_cast<float>(grid.gridId));
  // After the fill, which would otherwise wipe out the numbers of the subgrids.
  for (const auto& subgrid : grid.getSubgrids()) markGrid(*subgrid, grid, map);
  return map;
}

void addGridToMap(const PRJGrid& outer, const PRJGrid& grid, std::optional<PSDField>& map) {
  if (!map) {
    // Only the first call makes the map, and it gives the grid's number to the whole of it, also
    // to cells that the grid does not reach. Later calls mark just what their grids cover, over
    // what is there.
    map = makeField(outer);
    map->fill(static_cast<float>(grid.gridId));
  }
  for (const PRJGrid& each : grids(grid)) {
    ZYNDoubleBox common;
    if (outer.getBox().intersect(common, each.getBox())) markGrid(each, outer, *map);
  }
}

void buildGridMaps(PDSolution& solution) {
  const PRJGrid* const tree = solution.getGrid();
  if (!tree) return;
  for (const PRJGrid& grid : grids(*tree)) {
    // Replaces a map that the directory has already, whereas getGridMap makes one only where there
    // is none.
    if (PDMsp* const directory = solution.findMsp(grid.gridId)) directory->setGridMap(makeGridMap(grid));
  }
}

const PSDField* getGridMap(PDSolution& solution, int gridId) {
  PDMsp* const directory = solution.getMsp(gridId);
  if (!directory || directory->getGridMap()) return directory ? directory->getGridMap() : nullptr;
  const PRJGrid* const tree = solution.getGrid();
  if (!tree) return nullptr;
  for (const PRJGrid& grid : grids(*tree)) {
    if (grid.gridId == gridId) directory->setGridMap(makeGridMap(grid));
  }
  // Still null when the tree has no grid of this number.
  return directory->getGridMap();
}

// --- Another solution

int findMatchingMspIndex(PDSolution& solution, int gridId, PDSolution& source) {
  const auto matches = matchGrids(listGridPlaces(solution), listGridPlaces(source), MatchFor::mapping);
  const auto match = matches.find(gridId);
  // 0 stands for no match.
  return match == matches.end() ? 0 : match->second;
}

bool PDSolution::mapResultsFrom(PDSolution& source) {
  if (&source == this) return true;
  return changingAll([&] {
    const auto matches = matchGrids(listGridPlaces(*this), listGridPlaces(source), MatchFor::mapping);
    // The pairs are gathered while the grids are checked, and fields are mapped only after the
    // check has succeeded for the solution. A grid without a partner therefore stops it before the
    // first field is changed.
    std::vector<std::pair<PDMsp*, PDMsp*>> pairs;
    return forEachGrid([&](PDMsp* directory) {
             const auto match = matches.find(directory->getIndex());
             PDMsp* const other = source.findMsp(match == matches.end() ? 0 : match->second);
             pairs.emplace_back(directory, other);
             return other && directory->canMapFieldsFrom(*other);
           }) &&
           std::ranges::all_of(pairs, [](const auto& pair) { return pair.first->mapFieldsFrom(*pair.second); });
  });
}

namespace {

// Writes into the field only where the source grid has a cell under the target's, so what earlier
// grids put elsewhere stays. Without values for the variable the field remains as it was.
void sampleGrid(const PDMsp& directory, const PRJGrid& target, const PRJGrid& source, std::uint32_t code,
                PSDField& field) {
  ZYNDoubleBox common;
  if (!target.getBox().intersect(common, source.getBox())) return;
  // Not of what both share, which ends at the faces of a local grid: it has cells beyond them.
  const ZYNIntBox cells = target.getObjectCellRange(source.getBox(), PRJGrid::FaceIndex::ofLine);
  const std::optional<PSDField> values = directory.readCellCentredField(SnapShot::end, mapFieldVariableCode(code));
  if (!cells.valid || !values) return;
  constexpr std::uint32_t tagCategory = 10;
  // A tag of 9 is still fluid, one of 10 is solid.
  constexpr float lastFluidTag = 9;
  const std::optional<PSDField> tags = directory.readGeometryArray(tagCategory);

  const std::array<std::vector<int>, 3> matches = {findCellsOf(target, source, 1), findCellsOf(target, source, 2),
                                                   findCellsOf(target, source, 3)};
  // From 0; nothing where the other grid has no cell.
  const auto match = [&](int axis, int cell) -> std::optional<std::size_t> {
    const int found = matches[static_cast<std::size_t>(axis)][static_cast<std::size_t>(cell - 1)];
    // Sorts out the 0 and the number past the end that findCellsOf gives for centres outside. The
    // bound is the extent of the values that were read, as they are what is indexed.
    const bool isThere = found >= 1 && static_cast<std::size_t>(found) <= values->getExtent(axis);
    return isThere ? std::optional(static_cast<std::size_t>(found - 1)) : std::nullopt;
  };
  for (int k = cells.lo[2]; k <= cells.hi[2]; ++k) {
    for (int j = cells.lo[1]; j <= cells.hi[1]; ++j) {
      for (int i = cells.lo[0]; i <= cells.hi[0]; ++i) {
        const auto x = match(0, i), y = match(1, j), z = match(2, k);
        if (!x || !y || !z) continue;
        const auto at = [](int cell) { return static_cast<std::size_t>(cell - 1); };
        field(at(i), at(j), at(k)) = (*values)(*x, *y, *z);
        // Without tags the mask is left alone. As long as none has been set, maskAllows lets every
        // cell count.
        if (!tags) continue;
        const bool isSolid = (*tags)(*x, *y, *z) > lastFluidTag;
        // A variable of solids counts in solid cells, one of fluids in the others, and one that is
        // neither counts in both. With the tag 12, a variable of fluids gets its value here but a
        // mask of 0.
        const bool counts = isSolidOnlyVariable(code) ? isSolid : !isFluidOnlyVariable(code) || !isSolid;
        field.setMask(at(i), at(j), at(k), counts);
      }
    }
  }
}

}  // namespace

void sampleFieldOntoGrid(PDSolution& solution, const PRJGrid& target, const PRJGrid& source, std::uint32_t code,
                         std::optional<PSDField>& field) {
  // Begins with zeros, which stay where no grid gives a value. A field that is passed in is added
  // to, so several sources can be sampled one after the other; where two cover a cell, the later
  // one's value stands.
  if (!field) field = makeField(target);
  for (const PRJGrid& grid : grids(source)) {
    if (const PDMsp* const directory = solution.getMsp(grid.gridId)) sampleGrid(*directory, target, grid, code, *field);
  }
}
