/*
 * Times making, copying and searching entities that carry attachments. All blocks of a run share
 * one attribute, attached under three of the five kinds that each block has keys for. Copying also
 * tells the memory of one block, from malloc's counts before and after a copy of the whole vector.
 */
#include <malloc.h>

#include <vector>

#include "model/PRJEntity.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

class Block : public PRJEntity {
 public:
  Block() {
    for (const AttachKind kind : {AttachKind("material"), AttachKind("thermal"), AttachKind("surfacefinish"),
                                  AttachKind("radiation"), AttachKind("gridconstraint")}) {
      attachments().addKey(kind);
    }
  }
};

std::vector<Block> makeBlocks(int64_t count, PRJEntity& attribute) {
  std::vector<Block> blocks(count);
  for (Block& block : blocks) {
    block.attachments().attach(&attribute, "material", "object");
    block.attachments().attach(&attribute, "surfacefinish", "AllFaces");
    block.attachments().attach(&attribute, "gridconstraint", "thermal_dirx");
  }
  return blocks;
}

const AtTwoSizes making("entities/make", small, large, [](benchmark::State& state) {
  PRJEntity attribute;
  for (auto _ : state) benchmark::DoNotOptimize(makeBlocks(state.range(), attribute));
});

const AtTwoSizes copying("entities/copy", small, large, [](benchmark::State& state) {
  PRJEntity attribute;
  const std::vector<Block> blocks = makeBlocks(state.range(), attribute);
  const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
  // This copy stays alive for the second reading and is made outside the timed loop. The growth
  // holds the vector's own storage too, and whole-number division drops the rest.
  const std::vector<Block> copies(blocks);
  state.counters["bytes each"] = (mallinfo2().uordblks + mallinfo2().hblkhd - before) / state.range();
  for (auto _ : state) benchmark::DoNotOptimize(std::vector<Block>(blocks));
});

const AtTwoSizes questioning("entities/question", small, large, [](benchmark::State& state) {
  PRJEntity attribute;
  const std::vector<Block> blocks = makeBlocks(state.range(), attribute);
  for (auto _ : state) {
    for (const Block& block : blocks) {
      benchmark::DoNotOptimize(block.attachments().find("material", "object"));
      // The attribute was attached under "AllFaces", so this asks by a name that no block was
      // given, unlike the other two, which repeat the names used in attaching.
      benchmark::DoNotOptimize(block.attachments().find("surfacefinish", "XLow"));
      benchmark::DoNotOptimize(block.attachments().find("gridconstraint", "thermal_dirx"));
    }
  }
});

}  // namespace
