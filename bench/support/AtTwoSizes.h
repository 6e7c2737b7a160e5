// Runs a case at two sizes and prints what one element costs at each: where it costs more at the larger size, the work
// grows faster than the model. The case finds its size in `state.range()` and times its loop:
//
//   const AtTwoSizes copying("entities/copy", 10'000, 100'000, [](benchmark::State& state) {
//     const std::vector<PRJEntity> originals(state.range());
//     for (auto _ : state) benchmark::DoNotOptimize(std::vector<PRJEntity>(originals));
//   });
#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>
#include <string>

class AtTwoSizes {
 public:
  AtTwoSizes(const std::string& name, int64_t small, int64_t large, void (*run)(benchmark::State&)) {
    using benchmark::Counter;
    benchmark::RegisterBenchmark(name.c_str(),
                                 [run](benchmark::State& state) {
                                   run(state);
                                   state.counters["each"] =
                                       Counter(state.range(), Counter::kIsIterationInvariantRate | Counter::kInvert);
                                 })
        ->Arg(small)
        ->Arg(large)
        ->Unit(benchmark::kMillisecond);
  }
};
