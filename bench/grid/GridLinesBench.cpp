/*
 * Times how lists of grid lines take in faces and fill up with cells. The first case inserts boxes
 * into the three lists of a PRJKeyPointList; the others refine or divide a single PRJGridList
 * between 0 and 1. These operations change the list, so each pass builds a new one inside the
 * timed loop and the cost of building it is part of the result. The size of a run arrives through
 * state.range().
 */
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
const AtTwoSizes faces("grid lines/insert the faces of an object", 1'000, 100'000, [](benchmark::State& state) {
  std::vector<Block> blocks(state.range());
  for (Block& block : blocks) block.serial.makeNewSerial();
  const double pitch = 1.0 / state.range();
  for (auto _ : state) {
    PRJKeyPointList lists(ZYNDoubleBox(0, 1, 0, 1, 0, 1), {1e-9f, 1e-9f, 1e-9f});
    for (int64_t i = 0; i < state.range(); ++i) {
      // 7919 is a prime that does not divide the size, so each slot comes up once and out of
      // order. With 1,000 faces, i = 1 gives slot 919 and the box from 0.919 to 0.920, and i = 2
      // gives slot 838. The upper face of a slot is the lower face of the next, up to rounding,
      // which the tolerance of 1e-7 has to absorb.
      const double low = i * 7919 % state.range() * pitch, high = low + pitch;
      lists.addBoxFacesTolerance(ZYNDoubleBox(low, high, low, high, 0.25, 0.5), &blocks[i], 1e-7f);
    }
    benchmark::DoNotOptimize(lists);
  }
});

// An interval with a key point for every ten lines.
PRJGridList boardLines(int64_t lines) {
  PRJGridList list(0, 1, 1e-9f, 1);
  // The ends 0 and 1 come from the constructor, so only the inner points are added. For 1,000
  // lines these are 99 points, from 0.01 to 0.99.
  for (int64_t i = 1; i < lines / 10; ++i) list.insertKeyPointDefault(nullptr, i / (lines / 10.0f));
  return list;
}

const AtTwoSizes refining("grid lines/refine between faces", 1'000, 100'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list = boardLines(state.range());
    // For 1,000 lines the key points are 0.01 apart and the largest size is 0.001, which calls for
    // about ten cells in each interval.
    list.refineToMaxSize(0, 1, 1.0f / state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

const AtTwoSizes distributing("grid lines/distribute between faces", 1'000, 100'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list = boardLines(state.range());
    list.distributeCells(0, 1, state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

// The cells of one object after the other.
const AtTwoSizes dividing("grid lines/divide objects", 1'000, 100'000, [](benchmark::State& state) {
  const int64_t objects = state.range() / 10;
  // Divides floats just as boardLines does, so the ends of an object are equal to key points of
  // the list and not merely close to them.
  const auto face = [=](int64_t i) { return i / static_cast<float>(objects); };
  for (auto _ : state) {
    PRJGridList list = boardLines(state.range());
    for (int64_t i = 0; i < objects; ++i) {
      const int64_t object = i * 7919 % objects;
      list.distributeCells(face(object), face(object + 1), 10, 1e-7f);
    }
    benchmark::DoNotOptimize(list);
  }
});

// One layer without a face inside: each line moves all the others.
const AtTwoSizes layering("grid lines/distribute in one layer", 1'000, 100'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJGridList list(0, 1, 1e-9f, 1);
    list.distributeCells(0, 1, state.range(), 1e-7f);
    benchmark::DoNotOptimize(list);
  }
});

}  // namespace
