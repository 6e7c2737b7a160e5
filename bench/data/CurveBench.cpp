/*
 * Times storing points given out of order and reading them back, and replacing the points of a
 * curve. Both keep one CurveDataSet for all passes, so its construction is not timed.
 */
#include "data/CurveDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

constexpr int64_t small = 1'000, large = 100'000;
constexpr CurveSpec spec{"powerTemperatureChart", 147, "temperature", "power", 5, 1, false, true};

const AtTwoSizes loading("curves/load and read back", small, large, [](benchmark::State& state) {
  std::vector<CurvePoint> points(state.range());
  // 7919 shares no factor with 1,000 or 100,000, so every x from 0 up occurs once, out of order.
  // With 1,000 points they begin 0, 919, 838.
  for (std::size_t i = 0; i < points.size(); ++i) points[i] = {static_cast<float>((i * 7919) % points.size()), 1};
  CurveDataSet curves(spec, nullptr, nullptr);
  for (auto _ : state) {
    curves.store(points);
    GraphCurve* curve = nullptr;
    curves.getChangedCurve(curve);
    double sum = 0;
    for (const auto& point : curve->getPoints()) sum += point->getX() * point->getY();
    benchmark::DoNotOptimize(sum);
  }
});

const AtTwoSizes replacing("curves/replace", small, large, [](benchmark::State& state) {
  std::vector<ShownPoint> points(state.range());
  for (std::size_t i = 0; i < points.size(); ++i) points[i] = {static_cast<double>(i), 1};
  CurveDataSet curves(spec, nullptr, nullptr);
  for (auto _ : state) curves.ensureCurve().replacePoints(points);
});

}  // namespace
