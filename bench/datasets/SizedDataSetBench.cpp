// Selecting sized parts makes a data set for each and merges them for the sheet.
#include <array>
#include <memory>
#include <vector>

#include "datasets/GenObjSizeDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

struct PartDataSet : Cloned<PartDataSet, GenObjSizeDataSet> {
  explicit PartDataSet(AttributeResolver* resolver) : Cloned(resolver, "Part") {}
};

const AtTwoSizes selecting("sized data sets/make, load and merge", 1'000, 10'000, [](benchmark::State& state) {
  for (auto _ : state) {
    std::vector<std::unique_ptr<PartDataSet>> sets(state.range());
    double place = 0;
    for (auto& set : sets) {
      set = std::make_unique<PartDataSet>(nullptr);
      set->name.initValue("Part");
      load(set->position, std::array{++place, 0.0, 0.0});
      load(set->size, std::array{0.1, 0.1, 0.1});
      load(set->ownSize, std::array{0.1, 0.1, 0.1});
    }
    for (const auto& set : sets) sets.front()->merge(*set);
  }
});

}  // namespace
