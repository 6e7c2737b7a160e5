#include <cmath>
#include <vector>

#include "grid/PRJGrid.h"
#include "model/PRJTransfObj.h"
#include "support/AtTwoSizes.h"

namespace {

PRJKeyPointList evenLines(float low, float high, int cells) {
  std::vector<float> positions;
  for (int i = 0; i <= cells; ++i) {
    positions.push_back(low + static_cast<float>(i) * (high - low) / static_cast<float>(cells));
  }
  return PRJKeyPointList({positions, positions, positions});
}

// A hundred finer grids along the diagonal of a cube, and about so many cells in all.
const AtTwoSizes walking("grid tree/walk over the finest cells", 1'000'000, 10'000'000, [](benchmark::State& state) {
  constexpr int subgrids = 100;
  const int cells = static_cast<int>(std::cbrt(state.range()) / subgrids + 0.5) * subgrids;
  PRJGrid root(evenLines(0, subgrids, cells));
  for (int i = 0; i < subgrids; ++i) {
    const auto low = static_cast<float>(i);
    root.addSubgrid(std::make_unique<PRJGrid>(evenLines(low, low + 1, 2 * cells / subgrids)));
  }
  for (auto _ : state) {
    std::int64_t sum = 0;
    root.forEachFinestCell([&](const PRJGrid&, int i, int j, int k) { sum += i ^ j ^ k; });
    benchmark::DoNotOptimize(sum);
  }
});

const AtTwoSizes recording("grid tree/record and forget objects", 10'000, 100'000, [](benchmark::State& state) {
  struct Object : PRJTransfObj {
    std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
    uint32_t getTypeCode() const override { return 1; }
    ZYNDoubleBox getLocalBoundingBox() override { return {0, 1, 0, 1, 0, 1}; }
  };
  PRJGrid root(evenLines(0, 1, 10));
  for (auto _ : state) {
    std::vector<Object> objects(state.range());
    for (Object& object : objects) root.addObject(object);
  }
});

}  // namespace
