// Runs a case and prints as "ratio" how many times as long it takes as a plain program that goes through the same data:
//
//   const AgainstPlain reading("map/read", [](AgainstPlain::Runs& runs) {
//     const MapFile file;
//     runs.compare([&] { file.read(); }, "wc -w " + file.name);
//   });
#pragma once

#include <benchmark/benchmark.h>
#include <stdlib.h>

#include <chrono>
#include <string>

class AgainstPlain {
 public:
  class Runs {
   public:
    explicit Runs(benchmark::State& state) : state_(state) {}

    // In turns, so that both meet the same machine.
    template <class Act>
    void compare(const Act& act, const std::string& command) {
      double seconds = 0, plainSeconds = 0;
      for (auto _ : state_) {
        seconds += secondsOf(act);
        state_.PauseTiming();
        plainSeconds += secondsOf([&] {
          if (system((command + " > /dev/null").c_str()) != 0) state_.SkipWithError(command.c_str());
        });
        state_.ResumeTiming();
      }
      state_.counters["ratio"] = seconds / plainSeconds;
    }

   private:
    template <class Act>
    static double secondsOf(const Act& act) {
      const auto start = std::chrono::steady_clock::now();
      act();
      return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }

    benchmark::State& state_;
  };

  AgainstPlain(const std::string& name, void (*run)(Runs&)) {
    benchmark::RegisterBenchmark(name.c_str(), [run](benchmark::State& state) {
      Runs runs(state);
      run(runs);
    })->Unit(benchmark::kMillisecond);
  }
};
