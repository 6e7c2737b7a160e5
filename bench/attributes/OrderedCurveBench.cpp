/*
 * Times adding points in rising order, assigning shuffled points, and looking up values, on curves
 * of 10,000 and 100,000 points. The first two build a new object in every pass, so creating and
 * destroying it counts as well; the lookup reuses one curve filled before the timing starts.
 */
#include <algorithm>
#include <random>
#include <vector>

#include "attributes/PRJTransientP.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

const AtTwoSizes adding("timeProfile/addInOrder", small, large, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJTransientP transient{TransientAttributeRecord()};
    for (int64_t i = 0; i < state.range(); ++i) transient.addTimePoint(static_cast<float>(i), 1);
    benchmark::DoNotOptimize(transient.getTimePoints().size());
  }
});

const AtTwoSizes assigning("curve/assignInAnyOrder", small, large, [](benchmark::State& state) {
  std::vector<CurvePoint> points(static_cast<std::size_t>(state.range()));
  for (std::size_t i = 0; i < points.size(); ++i) points[i].x = static_cast<float>(i);
  // The fixed seed gives the same order in every run, so timings stay comparable.
  std::shuffle(points.begin(), points.end(), std::mt19937(1));
  for (auto _ : state) {
    OrderedCurve curve;
    curve.assign(points);
    benchmark::DoNotOptimize(curve.points().data());
  }
});

const AtTwoSizes evaluating("curve/valueAtEachPoint", small, large, [](benchmark::State& state) {
  OrderedCurve curve;
  for (int64_t i = 0; i < state.range(); ++i) curve.add({static_cast<float>(i), 1}, SameX::putInFront);
  for (auto _ : state) {
    // The half step keeps each lookup off the stored points: 0.5, 1.5 and so on, with the last one
    // past the final point.
    for (int64_t i = 0; i < state.range(); ++i) benchmark::DoNotOptimize(curve.valueAt(static_cast<float>(i) + 0.5f));
  }
});

}  // namespace
