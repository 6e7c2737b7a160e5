// One edit of many selected objects, and the boxes that the grid generator asks them for.
#include <vector>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "support/AtTwoSizes.h"
#include "support/ModelObjects.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

// The data sets and the record are new for each block, so no pass meets what an earlier one left
// in them.
const AtTwoSizes editing("objects/fill, change, undo", small, large, [](benchmark::State& state) {
  std::vector<TestBlock> blocks(state.range());
  for (auto _ : state) {
    for (TestBlock& block : blocks) {
      zyndata::LocationDataSet edit(nullptr), undo(nullptr), redo(nullptr);
      zyndata::DataChangeRecord record;
      block.fillDataSet(edit);
      edit.size[2].setValue(2);
      // What this call leaves in undo is the input of the next one, so the two must stay in this
      // order.
      block.applyDataSet(edit, undo, record);
      block.applyDataSet(undo, redo, record);
    }
  }
});

const AtTwoSizes inflating("objects/inflated box", small, large, [](benchmark::State& state) {
  std::vector<TestBlock> blocks(state.range());
  for (auto _ : state) {
    // Nothing else uses the box, so DoNotOptimize keeps the compiler from dropping the call.
    for (TestBlock& block : blocks) benchmark::DoNotOptimize(block.getInflatedBox());
  }
});

}  // namespace
