/*
 * Times local grids from the search for their places to the finished grid. LocalGridRun gets its
 * parts as a list, and layLines follows as a second step; calculateGrid does the whole work from
 * the input alone. The models are built before the timed loops, and each pass makes a new run or
 * grid from them. The cases differ in how the objects lie: side by side, overlapping, touching or
 * inside each other.
 */
#include <malloc.h>

#include <cmath>
#include <string>

#include "grid/PRJGrid.h"
#include "gridding/CalculateGrid.h"
#include "gridding/LocalGrids.h"
#include "support/AtTwoSizes.h"

namespace {

// Chips on a board, each with a grid of its own, which reaches into the board.
struct Board : LocalGridModel {
  explicit Board(int64_t count) {
    const auto side = static_cast<int64_t>(std::ceil(std::sqrt(count)));
    const double pitch = 10.0 / side;
    addBlock("Board", {0, 0, 4}, {10, 10, 1});
    for (int64_t i = 0; i < count; ++i) {
      PRJTransfObj& chip =
          addBlock(std::to_string(i).c_str(), {(i % side + 0.25) * pitch, (i / side + 0.25) * pitch, 5},
                   {pitch / 2, pitch / 2, 1});
      constrain(chip, 4, static_cast<float>(pitch / 8));
      // Only the chips go into the list that LocalGridRun gets; the board has no grid of its own.
      chips.push_back(&chip);
    }
  }
  std::vector<PRJTransfObj*> chips;
};

const AtTwoSizes placing("local grids/find their places", 1'000, 10'000, [](benchmark::State& state) {
  Board board(state.range());
  // The run is a temporary, so its destruction at the end of the statement is timed as well.
  for (auto _ : state) benchmark::DoNotOptimize(LocalGridRun(board.input(), board.chips).root);
});

const AtTwoSizes laying("local grids/lay their lines", 1'000, 10'000, [](benchmark::State& state) {
  Board board(state.range());
  for (auto _ : state) {
    LocalGridRun run(board.input(), board.chips);
    run.layLines();
    benchmark::DoNotOptimize(run.root);
  }
});

// Objects all over a board with 1,000 local grids.
const AtTwoSizes nesting("local grids/nest objects", 10'000, 100'000, [](benchmark::State& state) {
  // The number of chips is fixed here, and the size of the run counts only the objects added
  // below.
  Board board(1'000);
  const auto side = static_cast<int64_t>(std::ceil(std::sqrt(state.range())));
  const double pitch = 10.0 / side;
  for (int64_t i = 0; i < state.range(); ++i) {
    // The prefix keeps these names apart from those of the chips, which are bare numbers. In
    // height the parts reach from 5.2 to 5.7, within the chips' range of 5 to 6.
    board.addBlock(("Part " + std::to_string(i)).c_str(), {i % side * pitch, i / side * pitch, 5.2},
                   {pitch / 2, pitch / 2, 0.5});
  }
  for (auto _ : state) benchmark::DoNotOptimize(LocalGridRun(board.input(), board.chips).root);
});

// A row in which each grid overlaps its two neighbours.
const AtTwoSizes overlapping("local grids/take overlaps apart", 300, 3'000, [](benchmark::State& state) {
  LocalGridModel model;
  std::vector<PRJTransfObj*> parts;
  const double pitch = 9.0 / state.range();
  for (int64_t i = 0; i < state.range(); ++i) {
    const double shift = i % 2 * 0.1;
    // Each part is 1.3 times as long as the pitch, so it reaches 0.3 of a pitch into the next one
    // but not as far as the one after. Every other part is also moved by 0.1 in y, so that the
    // faces of neighbours do not line up there.
    parts.push_back(&model.addBlock(std::to_string(i).c_str(), {i * pitch, 1 + shift, 1}, {pitch * 1.3, 1, 1}));
  }
  for (auto _ : state) benchmark::DoNotOptimize(LocalGridRun(model.input(), parts).root);
});

// All chips stand on one line of the grid, and each grid has that line. The bytes are those of the finished grid.
const AtTwoSizes whole("local grids/make the whole grid", 1'000, 10'000, [](benchmark::State& state) {
  Board board(state.range());
  // calculateGrid takes no list of parts, so the chips are marked in their own state.
  for (PRJTransfObj* chip : board.chips) chip->state.localizedGrid = 1;
  const GridInput input = board.input();
  double bytes = 0;
  for (auto _ : state) {
    // Converted before the subtraction, since the counts are unsigned and a smaller second value
    // would wrap around. The grid is still alive when the second value is taken, so the difference
    // includes what it holds. The figure of the last pass is the one reported.
    const double before = static_cast<double>(mallinfo2().uordblks);
    const std::unique_ptr<PRJGrid> grid = calculateGrid(input);
    bytes = static_cast<double>(mallinfo2().uordblks) - before;
  }
  state.counters["bytes"] = bytes / static_cast<double>(state.range());
});

const AtTwoSizes plain("grids/of plain blocks", 10'000, 100'000, [](benchmark::State& state) {
  GridModel model;
  const auto side = static_cast<int64_t>(std::ceil(std::sqrt(state.range())));
  const double pitch = 10.0 / side;
  for (int64_t i = 0; i < state.range(); ++i) {
    model.addBlock("Part", {i % side * pitch, i / side * pitch, 5}, {pitch / 2, pitch / 2, 1});
  }
  const GridInput input = model.input();
  for (auto _ : state) benchmark::DoNotOptimize(calculateGrid(input));
});

const AtTwoSizes nested("local grids/in each other", 10, 50, [](benchmark::State& state) {
  LocalGridModel model;
  for (int64_t i = 0; i < state.range(); ++i) {
    // Each block starts 5 / (n + 2) further in than the one before, on all sides. For ten blocks
    // the first starts at 0.42 with a size of 9.17, the last at 4.17 with a size of 1.67. Adding 2
    // to the divisor keeps the innermost size above 0.
    const double low = 5.0 * (i + 1) / (state.range() + 2), size = 10 - 2 * low;
    PRJTransfObj& block = model.addBlock(std::to_string(i).c_str(), {low, low, low}, {size, size, size});
    block.state.localizedGrid = 1;
  }
  const GridInput input = model.input();
  for (auto _ : state) benchmark::DoNotOptimize(calculateGrid(input));
});

const AtTwoSizes embedding("local grids/agree with their neighbours", 300, 3'000, [](benchmark::State& state) {
  LocalGridModel model;
  std::vector<PRJTransfObj*> parts;
  const auto side = static_cast<int64_t>(std::ceil(std::sqrt(state.range())));
  const double pitch = 9.0 / side;
  for (int64_t i = 0; i < state.range(); ++i) {  // in rows that are a grid apart
    const Vector3D position(0.5 + i % side * pitch, 0.5 + i / side * pitch, 1);
    // A part is as long in x as the pitch, so neighbours in a row touch; in y it fills half the
    // pitch, which leaves a gap of the same width between rows.
    parts.push_back(&model.addBlock(std::to_string(i).c_str(), position, {pitch, pitch / 2, 1}));
    // The values 3, 4 and 5 take turns, so two neighbours in a row never get the same one.
    model.constrain(*parts.back(), 3 + i % 3);
  }
  for (auto _ : state) {
    LocalGridRun run(model.input(), parts);
    run.layLines();
    benchmark::DoNotOptimize(run.root);
  }
});

}  // namespace
