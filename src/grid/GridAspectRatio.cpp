/*
 * Measures how unequal the cell widths in a tree of grids are: the widest cell along one axis over
 * the narrowest along another. A helper makes this ratio for a single grid and a numbered pair of
 * axes, and the queries run it over the tree and keep the greatest. The last query hands back the
 * whole ratio, so that its grid and the ends of both cells can be shown, not just the number.
 */
#include "grid/GridAspectRatio.h"

#include <algorithm>
#include <ostream>

#include "grid/PRJGrid.h"

void GridAspectRatio::set(int axisA, float a0, float a1, int axisB, float b0, float b1) {
  valid = true;
  numeratorLow = {axisA, a0}, numeratorHigh = {axisA, a1};
  denominatorLow = {axisB, b0}, denominatorHigh = {axisB, b1};
}

float GridAspectRatio::ratio() const {
  const float width = denominatorHigh.value - denominatorLow.value;
  return valid && width > 0 ? (numeratorHigh.value - numeratorLow.value) / width : 1.0f;
}

std::ostream& operator<<(std::ostream& out, const GridAspectRatio& ratio) {
  for (const auto& [axis, value] :
       {ratio.numeratorLow, ratio.numeratorHigh, ratio.denominatorLow, ratio.denominatorHigh}) {
    // The first entry is for an axis that is none of the three, whose index is -1.
    constexpr const char* letters[] = {"???", "X", "Y", "Z"};
    out << letters[axisToIndex(axis) + 1] << '=' << value << ' ';
  }
  return out << "=> " << ratio.ratio();
}

// --- Of a tree

namespace {

// The numerator's axis comes first. Pairs count from 1, so pair 1 is z over x.
constexpr std::array<std::array<int, 2>, 6> directionPairs{{{3, 1}, {2, 1}, {1, 3}, {1, 2}, {3, 2}, {2, 3}}};

GridAspectRatio ratioOf(const PRJGrid& grid, int pair) {
  const auto [a, b] = directionPairs[pair - 1];
  const PRJGridList::Cell largest = grid.getLargestCellSize(a), smallest = grid.getGridList(b)->getSmallestCellSize();
  GridAspectRatio ratio;
  ratio.grid = &grid;
  if (largest.size > 0 && smallest.size > 0) {
    ratio.set(a, largest.lower, largest.lower + largest.size, b, smallest.lower, smallest.lower + smallest.size);
  }
  return ratio;
}

}  // namespace

float PRJGrid::getAspectRatio(int pair) const {
  if (pair < 1 || pair > static_cast<int>(directionPairs.size())) return 1;
  float most = 0;
  // The result can be less than 1: cells at most 1 wide over cells at least 2 wide give 0.5.
  for (const PRJGrid& grid : grids(*this)) most = std::max(most, ratioOf(grid, pair).ratio());
  return most;
}

double PRJGrid::getMaxAspectRatio() const {
  float most = 0;
  for (int pair = 1; pair <= 6; ++pair) most = std::max(most, getAspectRatio(pair));
  return most;
}

GridAspectRatio PRJGrid::findWorstAspectRatio() const {
  // An invalid ratio counts as 1, so where nothing exceeds 1 the result stays invalid and has no
  // grid.
  GridAspectRatio worst;
  for (const int pair : {4, 2, 3, 1, 6, 5}) {  // of equal ratios the first one counts
    for (const PRJGrid& grid : grids(*this)) {
      if (const GridAspectRatio ratio = ratioOf(grid, pair); ratio.ratio() > worst.ratio()) worst = ratio;
    }
  }
  return worst;
}
