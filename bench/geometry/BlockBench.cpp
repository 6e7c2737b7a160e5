// Imported boards bring tens of thousands of blocks, and round bodies hundreds of prisms each. The grid generator asks
// every one for its attributes, face by face.
#include <vector>

#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidPrism.h"
#include "support/AtTwoSizes.h"

namespace {

template <class Solid>
void makeAndCopy(benchmark::State& state) {
  for (auto _ : state) {
    const std::vector<Solid> solids(state.range());
    benchmark::DoNotOptimize(std::vector<Solid>(solids));
  }
}

template <class Solid>
void askForAttributes(benchmark::State& state) {
  const std::vector<Solid> solids(state.range());
  for (auto _ : state) {
    for (const Solid& solid : solids) {
      for (int face = 1; face <= 6; ++face) {
        for (const uint32_t type : {AttributeType::surface, AttributeType::radiation, AttributeType::thermal}) {
          benchmark::DoNotOptimize(solid.getAttribute(type, face));
        }
      }
    }
  }
}

constexpr int64_t small = 10'000, large = 100'000;

const AtTwoSizes makingBlocks("blocks/make and copy", small, large, makeAndCopy<PRJSolidCuboid>);
const AtTwoSizes makingPrisms("prisms/make and copy", small, large, makeAndCopy<PRJSolidPrism>);
const AtTwoSizes askingBlocks("blocks/attributes of six faces", small, large, askForAttributes<PRJSolidCuboid>);
const AtTwoSizes askingPrisms("prisms/attributes of six faces", small, large, askForAttributes<PRJSolidPrism>);

}  // namespace
