// One pass of the grid generator over many blocks, in assemblies of ten with further assemblies in them.

#include "geometry/PRJSolidCuboid.h"
#include "gridding/GridRun.h"
#include "gridding/RootLines.h"
#include "model/PRJAssembly.h"
#include "support/AtTwoSizes.h"

namespace {

// Splits the blocks into ten assemblies until ten are left, which become cuboids one unit apart.
// 10,000 blocks thus lie under three levels of assemblies. The count must be a power of ten from
// 10 up: 50 would make ten assemblies of ten blocks each.
void fill(PRJAssembly& assembly, int64_t blocks, double position) {
  constexpr int most = 10;
  for (int i = 0; i < most; ++i) {
    const double place = position + static_cast<double>(i * blocks / most);
    if (blocks > most) {
      fill(*assembly.addChild(std::make_unique<PRJAssembly>()), blocks / most, place);
    } else {
      assembly.addChild(std::make_unique<PRJSolidCuboid>(EntityRecord(), Vector3D{place, 0, 0}, Vector3D{0.5, 1, 1}));
    }
  }
}

const AtTwoSizes recording("grid visitors/record nested objects", 10'000, 100'000, [](benchmark::State& state) {
  PRJAssembly root;
  fill(root, state.range(), 0);
  // As long as the row of blocks, whose last one starts at the size less 1 and is 0.5 long.
  PRJSolidCuboid domain(EntityRecord(), Vector3D(), Vector3D{static_cast<double>(state.range()), 1, 1});
  GridInput input;
  input.root = &root;
  input.domain = &domain;
  for (auto _ : state) {
    GridRun run(input);
    recordObjects(run);
    benchmark::DoNotOptimize(run.root->objects.size());
  }
});

}  // namespace
