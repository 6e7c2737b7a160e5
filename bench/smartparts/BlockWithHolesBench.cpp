// Vent panels have holes in rows and columns, thousands of them.
#include <cmath>

#include "smartparts/GOBlockWithHoles.h"
#include "support/AtTwoSizes.h"

namespace {

const AtTwoSizes building("vent panel/build", 30 * 30, 100 * 100, [](benchmark::State& state) {
  // Both sizes are squares, so the root gives whole rows: 900 gives 30, 10'000 gives 100.
  const auto rows = static_cast<int>(std::sqrt(static_cast<double>(state.range())));
  GOBlockWithHoles panel;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < rows; ++column) {
      HoleRecord hole;
      // Neighbours lie 1/rows apart and each hole is half as wide, so they do not touch: with 30
      // rows, a hole of 1/60 every 1/30.
      hole.planePosition = {(column + 0.25) / rows, (row + 0.25) / rows};
      hole.planeSize = {0.5 / rows, 0.5 / rows};
      panel.addHoleFromRecord(hole, nullptr, nullptr);
    }
  }
  for (auto _ : state) {
    panel.rebuildLater();
    benchmark::DoNotOptimize(panel.children().size());
  }
});

}  // namespace
