// Power maps of dies have thousands of rectangles.
#include <cmath>

#include "smartparts/GODie.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

const AtTwoSizes building("die/check and build", small, large, [](benchmark::State& state) {
  DieRecord record;
  record.dissipationType = 1;
  GODie die(record);
  // Drops the rows the die starts with, so that the number of rows is the size of the case.
  die.clearDiscreteRows();
  // Rounded up so that the columns suffice: 1'000 rectangles give 32 columns, and the last of the
  // 32 rows holds 8.
  const auto columns = static_cast<int64_t>(std::ceil(std::sqrt(state.range())));
  const double step = record.size.x / static_cast<double>(columns);
  for (int64_t i = 0; i < state.range(); ++i) {
    const double x = static_cast<double>(i % columns) * step, y = static_cast<double>(i / columns) * step;
    // Each rectangle fills 0.9 of its step, so neighbours do not touch.
    die.appendDiscreteRow({x, x + 0.9 * step, y, y + 0.9 * step, 1e-3, "Core"});
  }
  for (auto _ : state) {
    die.rebuildLater();
    benchmark::DoNotOptimize(die.children().size());
  }
});

}  // namespace
