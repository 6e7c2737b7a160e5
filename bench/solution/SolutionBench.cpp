/*
 * Times the mapping of a field between two solutions and the writing and reading of a grid tree.
 * Solutions are directories in the temporary directory, made by makeSolution and removed by each
 * case after its loop.
 */
#include <filesystem>

#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"
#include "support/AtTwoSizes.h"

namespace {

PRJKeyPointList linesOf(int cells, bool carriesBoundaryFlags = false) {
  std::vector<float> positions;
  // A number of cells needs one line more: 2 cells give 0, 0.5 and 1, the same in all three
  // directions.
  for (int i = 0; i <= cells; ++i) positions.push_back(static_cast<float>(i) / static_cast<float>(cells));
  return PRJKeyPointList({positions, positions, positions}, carriesBoundaryFlags);
}

std::unique_ptr<PDSolution> makeSolution(const char* name) {
  auto solution = std::make_unique<PDSolution>((std::filesystem::temp_directory_path() / name).string());
  solution->build();
  return solution;
}

const AtTwoSizes mapping("solution/map a field", 30 * 30 * 30, 200 * 200 * 200, [](benchmark::State& state) {
  const auto from = makeSolution("from.bench"), to = makeSolution("to.bench");
  // Rounded, since the cube root may fall just below the whole number and a plain cast would then
  // lose a cell.
  const int cells = static_cast<int>(std::lround(std::cbrt(state.range())));
  from->writeGridTree(PRJGrid(linesOf(cells)));
  // One cell more in each direction, so the cells of the two grids do not coincide.
  to->writeGridTree(PRJGrid(linesOf(cells + 1)));
  const auto extent = static_cast<std::size_t>(cells);
  from->getMsp(0)->writeField(SnapShot::end, 7, PSDField(extent, extent, extent));
  for (auto _ : state) to->mapResultsFrom(*from);
  from->remove();
  to->remove();
});

const AtTwoSizes trees("solution/write and read a grid tree", 100, 1000, [](benchmark::State& state) {
  PRJGrid root(linesOf(10));
  // Starts at 1 because the root counts as a grid: size 100 makes 99 subgrids.
  for (int i = 1; i < state.range(); ++i) {
    root.addSubgrid(std::make_unique<PRJGrid>(linesOf(10, true))).gridId = i;
  }
  const auto solution = makeSolution("tree.bench");
  for (auto _ : state) {
    solution->writeGridTree(root);
    solution->reloadGrid();
  }
  solution->remove();
});

}  // namespace
