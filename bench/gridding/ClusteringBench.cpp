/*
 * Times the refinement of grids around many parts, first in single steps on AdaptiveSpaces and
 * then as a whole GridClustering run. PartsOnBoard sets its parts in rows, and PartsAnywhere
 * scatters them through a cube. The template cluster takes either model, limits the cores if
 * asked, and reports cells, time for each cell and part, and peak memory.
 */
#include <sys/resource.h>
#include <tbb/global_control.h>

#include <cmath>
#include <iostream>
#include <memory>
#include <random>

#include "gridding/AdaptiveSpaces.h"
#include "gridding/GridClustering.h"
#include "gridding/GridLayer.h"
#include "support/AtTwoSizes.h"

namespace {

// A board with so many small parts on it.
struct PartsOnBoard : GridModel {
  explicit PartsOnBoard(int64_t count) {
    // The smallest square of slots that holds all parts. 300 parts need 18 slots along a side,
    // which leaves the last row empty; each part fills half the pitch in x and y, a quarter in
    // from the edge of its slot.
    const auto side = static_cast<int64_t>(std::ceil(std::sqrt(count)));
    const double pitch = 10.0 / side;
    addBlock("Board", {0, 0, 4}, {10, 10, 0.1});
    for (int64_t i = 0; i < count; ++i) {
      addBlock(std::to_string(i).c_str(), {(i % side + 0.25) * pitch, (i / side + 0.25) * pitch, 4.1},
               {pitch / 2, pitch / 2, pitch / 4});
    }
  }
};

const AtTwoSizes tagging("clustering/tag a board", 10'000, 100'000, [](benchmark::State& state) {
  PartsOnBoard board(state.range());
  for (auto _ : state) {
    AdaptiveSpaces spaces(board.input());
    benchmark::DoNotOptimize(spaces.tag(spaces.makeLayer({&spaces.makeRoot()})));
  }
});

const AtTwoSizes pieces("clustering/make 1,000 pieces of its layer", 10'000, 100'000, [](benchmark::State& state) {
  PartsOnBoard board(state.range());
  AdaptiveSpaces spaces(board.input());
  const GridSpaceAdaptive& layer = spaces.makeLayer({&spaces.makeRoot()});
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) {
      // 32 pieces of 0.3125 span the 10 units of the board. Piece 33 starts at x = y = 0.3125, and
      // the 1,000 pieces end with the eighth one in the last row.
      const double x = i % 32 * 0.3125, y = i / 32 * 0.3125;
      benchmark::DoNotOptimize(&spaces.makePiece(layer, {x, x + 0.3125, y, y + 0.3125, 4, 5}));
    }
  }
});

// So many small parts that share no line with each other.
struct PartsAnywhere : GridModel {
  explicit PartsAnywhere(int64_t count) {
    // The fixed seed gives each run the same sequence of numbers, so that timings can be compared.
    std::mt19937 random(1);
    const auto draw = [&](double low, double high) { return low + (high - low) * random() / random.max(); };
    for (int64_t i = 0; i < count; ++i) {
      // Positions end at 9.9 and edges at 0.1, so no part reaches beyond 10.
      const Vector3D position(draw(0, 9.9), draw(0, 9.9), draw(0, 9.9));
      addBlock(std::to_string(i).c_str(), position, {draw(0.01, 0.1), draw(0.01, 0.1), draw(0.01, 0.1)});
    }
  }
};

// Arguments: parts, and cores (0 for all). `cells` are those of the refined spaces.
template <class Model>
void cluster(benchmark::State& state) {
  Model model(state.range(0));
  // The limit holds as long as this object lives, hence its place outside the branch. When the
  // argument is 0 none is made, and TBB keeps its own choice of threads.
  std::unique_ptr<tbb::global_control> cores;
  if (state.range(1) > 0) {
    cores = std::make_unique<tbb::global_control>(tbb::global_control::max_allowed_parallelism, state.range(1));
  }
  std::cout.setstate(std::ios::failbit);  // the reports of the layers
  double cells = 0;
  for (auto _ : state) {
    const GridRun run(withMetreCells(model.input()));
    GridClustering clustering(run);
    clustering.refine();
    // Starts again in each pass, so that the counters hold the cells of one pass and not the sum
    // over all.
    cells = 0;
    for (const GridLayer* layer : clustering.getLayers()) {
      for (const GridSpaceAdaptive* space : layer->refined) {
        const auto& [x, y, z] = space->axes;
        // There is one cell fewer than there are lines. Subtracting 1.0 also turns the factors
        // into doubles, so a large product cannot overflow an integer.
        cells += (x.getNumPoints() - 1.0) * (y.getNumPoints() - 1.0) * (z.getNumPoints() - 1.0);
      }
    }
    benchmark::DoNotOptimize(clustering.handOver());
  }
  std::cout.clear();
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  state.counters["cells"] = cells;
  // The rate multiplies by the number of passes and divides by the time; inverted, it reads as
  // seconds for each cell.
  state.counters["each cell"] =
      benchmark::Counter(cells, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  state.counters["each part"] =
      benchmark::Counter(state.range(0), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  // Linux gives this peak in kilobytes for the whole process, and it never falls. A benchmark that
  // runs after a larger one therefore shows the larger one's peak.
  state.counters["peak MB"] = usage.ru_maxrss / 1024.0;
}

// Two part counts and two core settings make four runs. Real time is what counts here, as the
// processor time of the main thread would miss the work of the other threads.
BENCHMARK(cluster<PartsOnBoard>)
    ->Name("clustering/refine a board")
    ->ArgNames({"parts", "cores"})
    ->ArgsProduct({{300, 3000}, {1, 0}})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

BENCHMARK(cluster<PartsAnywhere>)
    ->Name("clustering/refine parts that stand anywhere")
    ->ArgNames({"parts", "cores"})
    ->ArgsProduct({{300, 3000}, {1, 0}})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
