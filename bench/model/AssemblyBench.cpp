/*
 * Times an assembly of up to 100,000 blocks as it is filled, copied, measured for its bounding box
 * and emptied. One helper fills it with blocks in a row. Copying and boxing do this once ahead of
 * the loop, so only their own work is timed, while filling and removing build a new assembly each
 * round.
 */
#include "model/PRJAssembly.h"
#include "support/AtTwoSizes.h"
#include "support/ModelObjects.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

void fill(PRJAssembly& assembly, int64_t count) {
  for (int64_t i = 0; i < count; ++i) assembly.addChild(std::make_unique<TestBlock>())->translateLocal({1.0 * i, 0, 0});
}

const AtTwoSizes filling("assembly/fill and clear", small, large, [](benchmark::State& state) {
  for (auto _ : state) {
    // Declared inside the loop, so that its destruction is timed too.
    PRJAssembly assembly;
    fill(assembly, state.range());
  }
});

const AtTwoSizes copying("assembly/copy", small, large, [](benchmark::State& state) {
  PRJAssembly assembly;
  fill(assembly, state.range());
  for (auto _ : state) benchmark::DoNotOptimize(assembly.clone());
});

const AtTwoSizes boxing("assembly/box", small, large, [](benchmark::State& state) {
  PRJAssembly assembly;
  fill(assembly, state.range());
  for (auto _ : state) benchmark::DoNotOptimize(assembly.computeGlobalBoundingBox());
});

const AtTwoSizes removing("assembly/remove one by one", small, large, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJAssembly assembly;
    fill(assembly, state.range());
    while (!assembly.hasNoChildren()) {
      // Each block is asked for its position before it goes, always from the front.
      PRJTransfObj& first = *assembly.children().front();
      benchmark::DoNotOptimize(first.getSiblingPosition());
      assembly.removeChild(first);
    }
  }
});

}  // namespace
