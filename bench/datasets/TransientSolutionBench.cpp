// Save times and patches of time come by the thousand, from scripts and from the key times of periodic functions.
#include "datasets/TransientSolutionDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

std::vector<double> secondsUpTo(int64_t count) {
  std::vector<double> times;
  for (int64_t second = 0; second < count; ++second) times.push_back(static_cast<double>(second));
  return times;
}

const AtTwoSizes savingTimes("transient solution/add save times", 1'000, 10'000, [](benchmark::State& state) {
  const std::vector<double> times = secondsUpTo(state.range());
  for (auto _ : state) {
    TransientSolutionDataSet solution(nullptr);
    solution.getSaveTimesListProperty().addSaveTimes(times);
  }
});

const AtTwoSizes layingOut("transient solution/lay out patches", 1'000, 10'000, [](benchmark::State& state) {
  const std::vector<double> times = secondsUpTo(state.range() + 1);
  for (auto _ : state) {
    TransientSolutionDataSet solution(nullptr);
    solution.getTimePatchesDataSet().setTimePatchesFromTimes(times);
  }
});

}  // namespace
