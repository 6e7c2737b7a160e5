/*
 * Times what a smart part with many solids costs to build, box, move and copy, and what an array
 * of monitor points costs to build. A stack of slabs stands for the part in all cases but the
 * last, with the size of the case as its count.
 */
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "smartparts/GOMonitorArray.h"
#include "support/AtTwoSizes.h"
#include "support/SlabStack.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

std::unique_ptr<SlabStack> makeStack(int64_t count) {
  SlabStackRecord record;
  record.count = static_cast<uint32_t>(count);
  return std::make_unique<SlabStack>(record);
}

const AtTwoSizes building("smart part/build with a power", small, large, [](benchmark::State& state) {
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power");
  record.totalPower = 10;
  PRJThermalP power(record);
  const auto stack = makeStack(state.range());
  // Attached before the loop, so every rebuild has the power to deal with.
  stack->attachAttribute(power);
  for (auto _ : state) {
    stack->rebuildLater();
    benchmark::DoNotOptimize(stack->children().size());
  }
});

const AtTwoSizes boxing("smart part/box", small, large, [](benchmark::State& state) {
  const auto stack = makeStack(state.range());
  // Builds the slabs ahead of the loop, so that the first pass does not pay for them.
  stack->children();
  for (auto _ : state) benchmark::DoNotOptimize(stack->computeGlobalBoundingBox());
});

const AtTwoSizes moving("smart part/move", small, large, [](benchmark::State& state) {
  const auto stack = makeStack(state.range());
  stack->children();
  for (auto _ : state) stack->translate({1, 0, 0});
});

const AtTwoSizes copying("smart part/copy and build", small, large, [](benchmark::State& state) {
  const auto stack = makeStack(state.range());
  // The copy is a temporary, so its building and its destruction both fall into the pass.
  for (auto _ : state) benchmark::DoNotOptimize(stack->clone()->asComposite()->children().size());
});

const AtTwoSizes probing("monitor array/build", small, large, [](benchmark::State& state) {
  MonitorArrayRecord record;
  // The product of the counts is the size of the case: 10'000 gives 50 by 100 by 2.
  record.counts = {static_cast<int32_t>(state.range() / 200), 100, 2};
  GOMonitorArray array(record);
  for (auto _ : state) {
    array.rebuildLater();
    benchmark::DoNotOptimize(array.children().size());
  }
});

}  // namespace
