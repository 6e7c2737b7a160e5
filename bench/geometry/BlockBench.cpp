// Imported boards bring tens of thousands of blocks, and the grid generator asks each for its attributes, face by face.
#include <vector>

#include "geometry/PRJSolidCuboid.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

const AtTwoSizes making("blocks/make and copy", small, large, [](benchmark::State& state) {
  for (auto _ : state) {
    const std::vector<PRJSolidCuboid> blocks(state.range());
    benchmark::DoNotOptimize(std::vector<PRJSolidCuboid>(blocks));
  }
});

const AtTwoSizes asking("blocks/attributes of six faces", small, large, [](benchmark::State& state) {
  const std::vector<PRJSolidCuboid> blocks(state.range());
  for (auto _ : state) {
    for (const PRJSolidCuboid& block : blocks) {
      for (int face = 1; face <= 6; ++face) {
        for (const uint32_t type : {AttributeType::surface, AttributeType::radiation, AttributeType::thermal}) {
          benchmark::DoNotOptimize(block.getAttribute(type, face));
        }
      }
    }
  }
});

}  // namespace
