// A command on a selection makes one location data set for every object.
#include <malloc.h>

#include <memory>
#include <vector>

#include "datasets/LocationDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

// Only the first coordinate depends on the argument, so sets made for different places agree in
// name and size.
std::unique_ptr<LocationDataSet> filled(double at) {
  auto set = std::make_unique<LocationDataSet>(nullptr);
  set->name.initValue("Block");
  load(set->position, std::array<double, 3>{at, 0, 0});
  load(set->size, std::array<double, 3>{1, 1, 1});
  return set;
}

const AtTwoSizes makingAndMerging("location data sets/make, fill, merge", 1'000, 10'000, [](benchmark::State& state) {
  std::size_t bytes = 0;
  for (auto _ : state) {
    std::vector<std::unique_ptr<LocationDataSet>> sets;
    // Nothing is reserved in the vector yet, so the bytes include its growing buffer of pointers
    // as well as the sets.
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (int64_t i = 0; i < state.range(); ++i) sets.push_back(filled(static_cast<double>(i)));
    // Read before merging, so anything a merge allocates stays out of the count.
    bytes = mallinfo2().uordblks + mallinfo2().hblkhd - before;
    for (const auto& set : sets) sets.front()->merge(*set);
  }
  state.counters["bytes"] = static_cast<double>(bytes) / static_cast<double>(state.range());
});

}  // namespace
