/*
 * Times what a GridSpaceAxis does with the lines of a denser reference axis: finding the nearest
 * one, merging them all, or taking over as many as a number or size of cells calls for. Space
 * holds both axes and stays constant. The cases that change an axis work on a copy of its own
 * axis, so each pass starts from the same coarse lines, and the copying is timed too.
 */
#include <vector>

#include "grid/PRJGridList.h"
#include "gridding/GridSpaceAxis.h"
#include "support/AtTwoSizes.h"

namespace {

PRJGridList evenLines(int64_t lines) {
  std::vector<float> positions;
  for (int64_t i = 0; i <= lines; ++i) positions.push_back(static_cast<float>(i) / lines);
  return PRJGridList(positions, 1);
}

// A space with a key point for every ten lines, and the axis that offers all of them.
struct Space {
  explicit Space(int64_t lines) : all(evenLines(lines)), keyPoints(evenLines(lines / 10)) {}
  // The lists have to be declared before the axes, since members are initialised in this order and
  // the axes are built from the lists.
  PRJGridList all, keyPoints;
  GridSpaceAxis reference{all}, own{keyPoints};
};

const AtTwoSizes searching("grid spaces/find the nearest line", 1'000, 30'000, [](benchmark::State& state) {
  const Space space(state.range());
  for (auto _ : state) {
    for (int64_t i = 1; i < state.range(); ++i) {
      // Asks for a place three tenths of a cell beyond line i, so that no search hits a line
      // exactly. With 1,000 lines, i = 5 asks for 0.0053.
      benchmark::DoNotOptimize(space.reference.findPointInRange((i + 0.3f) / state.range(), 0, 0, 1));
    }
  }
});

const AtTwoSizes merging("grid spaces/merge lines", 1'000, 30'000, [](benchmark::State& state) {
  const Space space(state.range());
  for (auto _ : state) {
    GridSpaceAxis axis = space.own;
    benchmark::DoNotOptimize(axis.mergePoints(space.reference));
  }
});

const AtTwoSizes numbering("grid spaces/ask for a number of cells", 1'000, 30'000, [](benchmark::State& state) {
  const Space space(state.range());
  for (auto _ : state) {
    GridSpaceAxis axis = space.own;
    axis.applyMinimumNumber(space.reference, state.range() / 2, 1e-7f);
    benchmark::DoNotOptimize(axis);
  }
});

const AtTwoSizes refining("grid spaces/ask for a cell size", 1'000, 30'000, [](benchmark::State& state) {
  const Space space(state.range());
  for (auto _ : state) {
    GridSpaceAxis axis = space.own;
    // For 1,000 lines this is 0.002, while the axis starts with intervals of 0.01 and the
    // reference has a line at every 0.001.
    axis.refineToMaximumSize(space.reference, 2.0f / state.range(), 1e-7f);
    benchmark::DoNotOptimize(axis);
  }
});

}  // namespace
