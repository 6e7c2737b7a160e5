/*
 * Times cutting tagged cells into boxes for five distant members, on fine and coarse grids, with
 * one core or all. Building the layer and tagging its cells come before the timed loop, and their
 * memory is measured separately. The loop runs makeCutBoxes and cutBoxes, then adds up the boxes
 * that are not covered for the counters.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <tbb/global_control.h>

#include <array>
#include <cmath>
#include <cstddef>
#include <memory>
#include <numeric>
#include <vector>

#include "grid/DefaultStrategy.h"
#include "grid/LayerCutting.h"

namespace {

// Refined regions that lie far apart on a board. Each holds the shell of a ball and a plate below it.
const std::vector<ZYNDoubleBox> members{
    {0, 1, 0, 1, 0, 1}, {9, 10, 9, 10, 0, 1}, {0, 1, 9, 10, 3, 4}, {5, 6, 4, 5, 2, 3}, {9, 10, 0, 1, 3, 4}};

// Tags the shell between radii 0.37 and 0.4 row by row along x, then a flat plate beneath it.
void tagShell(TaggedCells& layer, const ZYNDoubleBox& member, int cellsAlongEdge) {
  const double cell = 1.0 / cellsAlongEdge;
  const ZYNIntBox range = layer.cellsOf(member);
  const int middle = (range.lo[0] + range.hi[0]) / 2;
  // Half the chord that a ball cuts from a row at this distance from its centre, or 0 when the row
  // misses it. Radius 0.4 and distance 0.24 give 0.32.
  const auto halfWidth = [](double radius, double distance) {
    return radius > distance ? std::sqrt(radius * radius - distance * distance) : 0;
  };
  for (int z = range.lo[2]; z < range.hi[2]; ++z) {
    for (int y = range.lo[1]; y < range.hi[1]; ++y) {
      // The added 0.5 measures from the middle of a cell. The ball's centre stands at 0.55 in z,
      // so its lowest point, 0.15, clears the plate's top at 0.1.
      const double distance = std::hypot((y - range.lo[1] + 0.5) * cell - 0.5, (z - range.lo[2] + 0.5) * cell - 0.55);
      // With 128 cells an edge and a distance of 0.24, these are 40 and 36, so four cells are
      // tagged on either side.
      const int outer = halfWidth(0.4, distance) / cell, inner = halfWidth(0.37, distance) / cell;
      layer.addTags({middle - outer, middle - inner, y, y + 1, z, z + 1}, refineAny);
      layer.addTags({middle + inner, middle + outer, y, y + 1, z, z + 1}, refineAny);
    }
  }
  const auto at = [&](int axis, double part) { return range.lo[axis] + static_cast<int>(part * cellsAlongEdge); };
  layer.addTags({at(0, 0.1), at(0, 0.9), at(1, 0.2), at(1, 0.8), at(2, 0.05), at(2, 0.1)}, refineX | refineZ);
}

std::size_t memoryInUse() {
  const auto info = mallinfo2();
  return info.uordblks + info.hblkhd;
}

// Arguments: cells along the edge of a member, and cores (0 for all). `cells` are the tagged ones.
void cutShells(benchmark::State& state) {
  const int cellsAlongEdge = state.range(0);
  std::array<std::vector<double>, 3> lines;
  for (auto& axis : lines) {
    // Needs lines up to 10, the members' largest coordinate; 128 cells an edge make 1,281 lines an
    // axis.
    for (int i = 0; i <= 10 * cellsAlongEdge; ++i) axis.push_back(i / static_cast<double>(cellsAlongEdge));
  }
  const std::size_t before = memoryInUse();
  TaggedCells layer(std::move(lines), members);
  for (const ZYNDoubleBox& member : members) tagShell(layer, member, cellsAlongEdge);
  const std::size_t bytes = memoryInUse() - before;

  // The limit lasts as long as this object, so it is declared outside the condition to cover the
  // timed loop.
  std::unique_ptr<tbb::global_control> cores;
  if (state.range(1) > 0) {
    cores = std::make_unique<tbb::global_control>(tbb::global_control::max_allowed_parallelism, state.range(1));
  }
  RefinementStrategy strategy = defaultStrategy();
  strategy.fillRatio = 0.8;
  strategy.params[1] = strategy.params[2] = 0;  // cuts to the end, however little it gains
  double tagged = 0, filled = 0, boxes = 0;
  for (auto _ : state) {
    // Reset in every pass, so the counters describe one pass and not the sum of all.
    tagged = filled = boxes = 0;
    for (const auto& box : cutBoxes(makeCutBoxes(layer, members), strategy).boxes) {
      if (box->hasMark(CutBox::covered)) continue;
      ++boxes;
      tagged += box->getTaggedCount();
      filled += box->getCells().volume();
    }
  }
  // This flag multiplies the value of one pass by the number of passes before dividing by the
  // time.
  state.counters["cells/s"] = benchmark::Counter(tagged, benchmark::Counter::kIsIterationInvariantRate);
  state.counters["cells"] = tagged;
  state.counters["bytes/member"] = static_cast<double>(bytes) / members.size();
  state.counters["boxes"] = boxes;
  state.counters["fill"] = tagged / filled;
}

// Real time is used because the work may spread over several threads, whose processor time the
// main thread's clock would miss.
BENCHMARK(cutShells)
    ->Name("cut boxes/cut shells and plates")
    ->ArgNames({"edge", "cores"})
    ->ArgsProduct({{128, 384}, {1, 0}})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
