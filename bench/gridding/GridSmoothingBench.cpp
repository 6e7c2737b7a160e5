#include "grid/PRJKeyPointList.h"
#include "gridding/GridSmoothing.h"
#include "gridding/LinesBySettings.h"
#include "records/GridSmoothRecord.h"
#include "settings/PRJDeactiveKeypoints.h"
#include "support/AtTwoSizes.h"

namespace {

// Thin layers between thick ones in x, so that about every other line calls for a new one.
std::vector<float> layers(int64_t lines) {
  std::vector<float> positions;
  for (int64_t i = 0; i < lines; ++i) positions.push_back(static_cast<float>(i / 2 * 10 + i % 2));
  return positions;
}

const AtTwoSizes smoothing("grid smoothing/smooth layers", 1'000, 30'000, [](benchmark::State& state) {
  const std::vector<float> x = layers(state.range()), ends{x.front(), x.back()};
  GridSmoothRecord settings;
  settings.directions[0].smoothingValue = 30;
  // By its extent alone the domain would be too large for such layers.
  const GridSmoothing smoothing{settings, {100, 100, 100}, true};
  for (auto _ : state) {
    PRJKeyPointList lines(std::array<std::span<const float>, 3>{x, ends, ends});
    smoothKeyPointList(lines, smoothing);
    benchmark::DoNotOptimize(lines);
  }
});

const AtTwoSizes checking("grid smoothing/check switched-off lines", 1'000, 30'000, [](benchmark::State& state) {
  const std::vector<float> x = layers(state.range()), ends{x.front(), x.back()};
  PRJKeyPointList lines(std::array<std::span<const float>, 3>{x, ends, ends});
  PRJDeactiveKeypoints switchedOff;
  switchedOff.addKeypoints(1, std::span(x).subspan(1, x.size() - 2));
  for (auto _ : state) {
    applyDeactivatedKeypoints(lines, switchedOff);
    validateDeactivatedKeypoints(lines, switchedOff);
  }
});

}  // namespace
