/*
 * Times three uses of a tree of grids: walking over its finest cells, finding the subgrids in a
 * box, and recording objects. The first two build a root and a diagonal of subgrids from evenLines
 * before the timed loop, which then only reads the tree. The third keeps one root for all passes,
 * while the objects it records live for a single pass.
 */
#include <cmath>
#include <vector>

#include "grid/PRJGrid.h"
#include "model/PRJTransfObj.h"
#include "support/AtTwoSizes.h"

namespace {

// With halos the two outer lines at either end lie beyond the face.
PRJKeyPointList evenLines(float low, float high, int cells, bool hasHalos = false) {
  std::vector<float> positions;
  for (int i = 0; i <= cells; ++i) {
    positions.push_back(low + static_cast<float>(i) * (high - low) / static_cast<float>(cells));
  }
  const auto list = [&](int direction) { return PRJGridList(positions, direction, hasHalos, hasHalos, hasHalos); };
  return {list(1), list(2), list(3)};
}

// A hundred finer grids along the diagonal of a cube, and about so many cells in all.
const AtTwoSizes walking("grid tree/walk over the finest cells", 1'000'000, 10'000'000, [](benchmark::State& state) {
  constexpr int subgrids = 100;
  // Rounds to a multiple of 100, so that the subgrid faces at whole numbers fall on lines of the
  // root. For 10,000,000 the cube root is about 215, which becomes 200 cells along an edge; each
  // subgrid then has 4 cells where the root has 2.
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

const AtTwoSizes cutting("grid tree/list the grids that a box cuts", 1000, 10'000, [](benchmark::State& state) {
  const auto subgrids = static_cast<int>(state.range());
  PRJGrid root(evenLines(0, static_cast<float>(subgrids), subgrids));
  for (int i = 0; i < subgrids; ++i) {
    const auto low = static_cast<float>(i);
    // For low = 3 the lines run from 2.5 to 4.5 in steps of 0.25. Two halo lines at either end put
    // the faces at 3 and 4, so neighbours touch at a corner while their halos overlap.
    root.addSubgrid(std::make_unique<PRJGrid>(evenLines(low - 0.5f, low + 1.5f, 8, true)));
  }
  const ZYNDoubleBox box = root.getBox();
  for (auto _ : state) benchmark::DoNotOptimize(root.collectSubgridsHoldingObject(box, 0));
});

const AtTwoSizes recording("grid tree/record and forget objects", 10'000, 100'000, [](benchmark::State& state) {
  struct Object : PRJTransfObj {
    std::unique_ptr<PRJTransfObj> clone() const override { return nullptr; }
    uint32_t getTypeCode() const override { return 1; }
    ZYNDoubleBox getLocalBoundingBox() override { return {0, 1, 0, 1, 0, 1}; }
  };
  PRJGrid root(evenLines(0, 1, 10));
  for (auto _ : state) {
    // The vector gets its full size at once, so no object moves after the root has been given a
    // reference to it. No call takes the objects out again: they are destroyed at the end of the
    // pass, while the root lives on.
    std::vector<Object> objects(state.range());
    for (Object& object : objects) root.addObject(object);
  }
});

}  // namespace
