// Results across the grids of a tree, and from one solution to another, for programs that go on from them.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "solution/PSDField.h"

class PDSolution;
class PRJGrid;

// For each cell of a grid along one direction the cell of another one that holds its centre. Those count from 1; 0 lies
// before the other grid, and the number after its last cell beyond it.
std::vector<int> findCellsOf(const PRJGrid& grid, const PRJGrid& other, int direction);

// --- Which grid has a cell: for each of them the id of the grid itself, or of the one right in it that lies there.

PSDField makeGridMap(const PRJGrid& grid);
void buildGridMaps(PDSolution& solution);                      // of all grids, kept by their directories
const PSDField* getGridMap(PDSolution& solution, int gridId);  // made at the first call; null without the grid
// Adds a grid and all in it to a map of the cells of `outer`.
void addGridToMap(const PRJGrid& outer, const PRJGrid& grid, std::optional<PSDField>& map);

// --- From one solution to another (see also `PDSolution::mapResultsFrom`)

// The grid of the source that belongs to the same object and lies at the same place; 0, the root, where there is none.
int findMatchingMspIndex(PDSolution& solution, int gridId, PDSolution& source);

// The results of a variable on the cells of another grid, from a grid of the solution and all in it, the finest last.
// The field's mask tells where the variable counts. What no grid covers keeps its value, at first 0.
void sampleFieldOntoGrid(PDSolution& solution, const PRJGrid& target, const PRJGrid& source, std::uint32_t code,
                         std::optional<PSDField>& field);
