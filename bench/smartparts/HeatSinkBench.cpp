/*
 * Times two stages of a heat sink with pins: the layout computed from a record, and the rebuild of
 * the part with its solids. Both get their record from recordOf.
 */
#include <cmath>

#include "smartparts/GOHeatSink.h"
#include "support/AtTwoSizes.h"

namespace {

HeatSinkRecord recordOf(int64_t pins) {
  HeatSinkRecord record;
  record.heatSinkType = 1;
  // The pins form a square, so their number is near the one asked for: 1'000 gives 32 by 32, or
  // 1'024.
  record.pinRowCount = record.finCount = static_cast<int32_t>(std::lround(std::sqrt(pins)));
  record.fins.pinShape = 1;
  record.fins.pinSegments = 1;
  record.fins.finHeight = 0.1;
  record.fins.pinDiameter = 0.5 / record.finCount;
  record.gapCellCount = record.finCellCount = 2;
  return record;
}

const AtTwoSizes layouts("heat sink/layout", 1'000, 100'000, [](benchmark::State& state) {
  // The record is read back from a part, so the layout starts from the values the part holds.
  const HeatSinkRecord record = GOHeatSink(recordOf(state.range())).getRecord();
  for (auto _ : state) benchmark::DoNotOptimize(HeatSinkLayout(record).fins.size());
});

// With the solids of the round pins.
const AtTwoSizes sinks("heat sink/build", 1'000, 100'000, [](benchmark::State& state) {
  GOHeatSink sink(recordOf(state.range()));
  for (auto _ : state) {
    sink.rebuildLater();
    std::size_t solids = 0;
    // A composite pin counts by its children, which also asks each pin for them; another counts as
    // one.
    for (const auto& pin : sink.children()) solids += pin->isComposite() ? pin->asComposite()->children().size() : 1;
    benchmark::DoNotOptimize(solids);
  }
});

}  // namespace
