#include <string>
#include <vector>

#include "grid/PRJKeyPointList.h"
#include "support/AtTwoSizes.h"

namespace {

struct Block final : KeyPointCreator {
  Origin getKeyPointOrigin() const override { return {serial, serial, "Component"}; }
  void addKeyPoints(float, int, std::optional<Side>) override {}
  void markThin(int, std::optional<Side>, float) override {}

  ZYNSerial serial;
};

// Components on a board, in no order; about every other face lands on a line that is there.
const AtTwoSizes faces("grid lines/insert the faces of an object", 5'000, 50'000, [](benchmark::State& state) {
  std::vector<Block> blocks(state.range());
  for (Block& block : blocks) block.serial.makeNewSerial();
  const double pitch = 1.0 / state.range();
  for (auto _ : state) {
    PRJKeyPointList lists(ZYNDoubleBox(0, 1, 0, 1, 0, 1), {1e-9f, 1e-9f, 1e-9f});
    for (int64_t i = 0; i < state.range(); ++i) {
      const double low = i * 7919 % state.range() * pitch, high = low + pitch;
      lists.addBoxFacesTolerance(ZYNDoubleBox(low, high, low, high, 0.25, 0.5), &blocks[i], 1e-7f);
    }
    benchmark::DoNotOptimize(lists);
  }
});

// An interval with a key point for every ten lines.
PRJGridList boardLines(int64_t lines) {
  PRJGridList list(0, 1, 1e-9f, 1);
  for (int64_t i = 1; i < lines / 10; ++i) list.insertKeyPointDefault(nullptr, i / (lines / 10.0f));
  return list;
}

const AtTwoSizes refining("grid lines/refine between faces", 2'000, 20'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list = boardLines(state.range());
    list.refineToMaxSize(0, 1, 1.0f / state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

const AtTwoSizes distributing("grid lines/distribute between faces", 2'000, 20'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list = boardLines(state.range());
    list.distributeCells(0, 1, state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

// One layer without a face inside: each line spaces all the others anew.
const AtTwoSizes layering("grid lines/distribute in one layer", 1'000, 10'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list(0, 1, 1e-9f, 1);
    list.distributeCells(0, 1, state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

}  // namespace
