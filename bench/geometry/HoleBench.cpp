// The vents of a cabinet are panels with thousands of holes, and each follows its panel through every change.
#include "support/AtTwoSizes.h"
#include "support/HoleyWall.h"

namespace {

void fit(benchmark::State& state) {
  HoleyWall panel({1, 1, 0.01}, 3);
  for (int64_t i = 0; i < state.range(); ++i) panel.addChild(std::make_unique<PRJHole>(HoleRecord()));
  for (auto _ : state) panel.refit();
}

const AtTwoSizes fitting("holes/fit", 1'000, 10'000, fit);

}  // namespace
