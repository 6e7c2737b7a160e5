/*
 * Times cutBoxes on layers of tagged cells: five members far apart in a large space, or one shape
 * in a unit cube. The tags are written once, before timing, as runs of cells along x.
 * cutRepeatedly then makes new boxes from the unchanged layer in each pass and reports how many
 * are kept and how well the tags fill them. It reads the number of cores from the second benchmark
 * argument, so every benchmark that calls it has to pass two.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <tbb/global_control.h>

#include <array>
#include <cmath>
#include <cstddef>
#include <memory>
#include <vector>

#include "gridding/DefaultStrategy.h"
#include "gridding/LayerCutting.h"

namespace {

// Refined regions that lie far apart on a board. Each holds the shell of a ball and a plate below it.
const std::vector<ZYNDoubleBox> members{
    {0, 1, 0, 1, 0, 1}, {9, 10, 9, 10, 0, 1}, {0, 1, 9, 10, 3, 4}, {5, 6, 4, 5, 2, 3}, {9, 10, 0, 1, 3, 4}};

void tagShell(TaggedCells& layer, const ZYNDoubleBox& member, int cellsAlongEdge) {
  const double cell = 1.0 / cellsAlongEdge;
  const ZYNIntBox range = layer.cellsOf(member);
  const int middle = (range.lo[0] + range.hi[0]) / 2;
  const auto halfWidth = [](double radius, double distance) {
    // A row that misses the ball gets 0 instead of the root of a negative number.
    return radius > distance ? std::sqrt(radius * radius - distance * distance) : 0;
  };
  for (int z = range.lo[2]; z < range.hi[2]; ++z) {
    for (int y = range.lo[1]; y < range.hi[1]; ++y) {
      const double distance = std::hypot((y - range.lo[1] + 0.5) * cell - 0.5, (z - range.lo[2] + 0.5) * cell - 0.55);
      // Rounds down to whole cells. With 128 cells, a row near the centre has outer = 51 and inner
      // = 47, so four cells are tagged on either side. At a distance of 0.38 inner is 0 and the
      // two runs meet in the middle; beyond 0.4 both are empty.
      const int outer = halfWidth(0.4, distance) / cell, inner = halfWidth(0.37, distance) / cell;
      layer.addTags({middle - outer, middle - inner, y, y + 1, z, z + 1}, refineAny);
      layer.addTags({middle + inner, middle + outer, y, y + 1, z, z + 1}, refineAny);
    }
  }
  const auto at = [&](int axis, double part) { return range.lo[axis] + static_cast<int>(part * cellsAlongEdge); };
  // The plate ends at a height of 0.1 and the ball begins at 0.55 - 0.4 = 0.15, so an untagged gap
  // remains between them.
  layer.addTags({at(0, 0.1), at(0, 0.9), at(1, 0.2), at(1, 0.8), at(2, 0.05), at(2, 0.1)}, refineX | refineZ);
}

std::size_t memoryInUse() {
  const auto info = mallinfo2();
  // glibc counts large blocks that it maps on their own in hblkhd and not in uordblks, so big
  // arrays would be missing without the second term.
  return info.uordblks + info.hblkhd;
}

// Cuts to the end, however little it gains. On as many cores as the second argument says, 0 for all.
void cutRepeatedly(benchmark::State& state, const TaggedCells& layer, const std::vector<ZYNDoubleBox>& boxes) {
  std::unique_ptr<tbb::global_control> cores;
  if (state.range(1) > 0) {
    cores = std::make_unique<tbb::global_control>(tbb::global_control::max_allowed_parallelism, state.range(1));
  }
  RefinementStrategy strategy = defaultStrategy();
  strategy.fillRatio = 0.8;
  strategy.params[1] = strategy.params[2] = 0;
  double tagged = 0, filled = 0, kept = 0;
  for (auto _ : state) {
    tagged = filled = kept = 0;
    for (const auto& box : cutBoxes(makeCutBoxes(layer, boxes), strategy).boxes) {
      // Covered boxes stay out of all three sums, so that the fill describes only the boxes that
      // are kept.
      if (box->hasMark(CutBox::covered)) continue;
      ++kept;
      tagged += box->getTaggedCount();
      filled += box->getCells().volume();
    }
  }
  state.counters["cells/s"] = benchmark::Counter(tagged, benchmark::Counter::kIsIterationInvariantRate);
  state.counters["cells"] = tagged;
  state.counters["boxes"] = kept;
  // Tagged cells as a share of all cells in the kept boxes; 1 means that no box holds an untagged
  // cell.
  state.counters["fill"] = tagged / filled;
}

// Arguments: cells along the edge of a member, and cores. `cells` are the tagged ones.
void cutFarMembers(benchmark::State& state) {
  const int cellsAlongEdge = state.range(0);
  std::array<std::vector<double>, 3> lines;
  for (auto& axis : lines) {
    // Ten units with 128 cells each give 1,281 lines. Dividing the index, rather than adding up
    // steps, puts a line exactly on every whole number, where the faces of the members are.
    for (int i = 0; i <= 10 * cellsAlongEdge; ++i) axis.push_back(i / static_cast<double>(cellsAlongEdge));
  }
  // Taken after the lines exist, so that their memory, which is moved into the layer, is not
  // counted for the members.
  const std::size_t before = memoryInUse();
  TaggedCells layer(std::move(lines), members);
  for (const ZYNDoubleBox& member : members) tagShell(layer, member, cellsAlongEdge);
  state.counters["bytes/member"] = static_cast<double>(memoryInUse() - before) / members.size();
  cutRepeatedly(state, layer, members);
}

BENCHMARK(cutFarMembers)
    ->Name("cut boxes/members far apart")
    ->ArgNames({"edge", "cores"})
    ->ArgsProduct({{128, 384}, {1, 0}})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

// Shapes in the unit cube.
using Shape = bool (*)(double x, double y, double z);

double fromMiddle(double x, double y, double z) { return std::hypot(x - 0.5, y - 0.5, z - 0.5); }

// The same radii as in tagShell: 0.385 less or plus 0.015 gives 0.37 and 0.4.
bool isInShell(double x, double y, double z) { return std::abs(fromMiddle(x, y, z) - 0.385) < 0.015; }
bool isInSphere(double x, double y, double z) { return fromMiddle(x, y, z) < 0.4; }
bool isInPlate(double x, double y, double z) {
  // The normal (0.5, 0.3, 0.8) has a length of about 0.99, so the plate is about 0.03 thick
  // without further scaling.
  return std::abs(0.5 * (x - 0.5) + 0.3 * (y - 0.5) + 0.8 * (z - 0.5)) < 0.015;
}
// One ball in each of 12 cubed boxes, somewhere.
bool isInBlobs(double x, double y, double z) {
  const double i = std::floor(12 * x), j = std::floor(12 * y), k = std::floor(12 * z);
  const auto somewhere = [&](double axis) {
    const double noise = 1000 * std::sin(12.9 * i + 78.2 * j + 37.7 * k + axis);
    // The fraction of a large sine looks random but depends only on the box and the axis, so all
    // cells of a box agree on its ball. The centre lies between 0.3 and 0.7, which keeps a ball of
    // radius 0.3 inside its box.
    return 0.3 + 0.4 * (noise - std::floor(noise));
  };
  return std::hypot(12 * x - i - somewhere(0), 12 * y - j - somewhere(1), 12 * z - k - somewhere(2)) < 0.3;
}

void cutShape(benchmark::State& state, Shape shape) {
  const int edge = state.range(0);
  std::vector<double> lines;
  for (int i = 0; i <= edge; ++i) lines.push_back(i / static_cast<double>(edge));
  const std::vector<ZYNDoubleBox> whole{{0, 1, 0, 1, 0, 1}};
  TaggedCells layer({lines, lines, lines}, whole);
  const auto middle = [&](int cell) { return (cell + 0.5) / edge; };
  for (int z = 0; z < edge; ++z) {
    for (int y = 0; y < edge; ++y) {
      // Collects neighbouring cells into one run, where first is the cell after the last miss. If
      // cells 3 to 5 are inside, x = 6 writes the run from 3 up to 6 and sets first to 7. The
      // extra step at x = edge counts as a miss without asking the shape, and so writes a run that
      // reaches the end.
      for (int x = 0, first = 0; x <= edge; ++x) {
        if (x < edge && shape(middle(x), middle(y), middle(z))) continue;
        if (x > first) layer.addTags({first, x, y, y + 1, z, z + 1}, refineAny);
        first = x + 1;
      }
    }
  }
  cutRepeatedly(state, layer, whole);
}

void onOneCoreAndAll(benchmark::internal::Benchmark* shape) {
  shape->ArgNames({"edge", "cores"})->ArgsProduct({{128, 256}, {1, 0}})->Unit(benchmark::kMillisecond)->UseRealTime();
}
BENCHMARK_CAPTURE(cutShape, shell, isInShell)->Name("cut boxes/shell")->Apply(onOneCoreAndAll);
BENCHMARK_CAPTURE(cutShape, plate, isInPlate)->Name("cut boxes/slanted plate")->Apply(onOneCoreAndAll);
BENCHMARK_CAPTURE(cutShape, sphere, isInSphere)->Name("cut boxes/sphere")->Apply(onOneCoreAndAll);
BENCHMARK_CAPTURE(cutShape, blobs, isInBlobs)->Name("cut boxes/scattered blobs")->Apply(onOneCoreAndAll);

}  // namespace
