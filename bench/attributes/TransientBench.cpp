/*
 * Times evaluating a transient between its time points and sampling a window over its whole
 * length. Both build the profile through makeProfile before the loop and hold it const, so only
 * the reading is timed.
 */
#include "attributes/PRJTransientP.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 1'000, large = 100'000;

PRJTransientP makeProfile(int64_t points) {
  TransientAttributeRecord record;
  record.profile = 1;
  PRJTransientP transient(record);
  // The values climb from 0 to 6 and drop back to 0, so neighbouring points always differ.
  for (int64_t i = 0; i < points; ++i) transient.addTimePoint(static_cast<float>(i), static_cast<float>(i % 7));
  return transient;
}

const AtTwoSizes evaluating("transient/evaluateAtEachPoint", small, large, [](benchmark::State& state) {
  const PRJTransientP transient = makeProfile(state.range());
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(); ++i) {
      benchmark::DoNotOptimize(transient.evaluate(static_cast<float>(i) + 0.5f));
    }
  }
});

const AtTwoSizes charting("transient/windowChart", small, large, [](benchmark::State& state) {
  const PRJTransientP transient = makeProfile(state.range());
  for (auto _ : state) {
    benchmark::DoNotOptimize(transient.sampleWindow(0, static_cast<double>(state.range())).size());
  }
});

}  // namespace
