#include "gridding/SnapshotTree.h"
#include "model/PRJAssembly.h"
#include "support/AtTwoSizes.h"

namespace {

// Half of them have the name of the assembly, which is taken.
const AtTwoSizes adding("snapshots/add blocks to an assembly", 10'000, 100'000, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJAssembly root;
    SnapshotTree tree(1);
    tree.setRoot(&root);
    PRJAssembly* const stage = tree.addAssembly("stage");
    for (int64_t i = 0; i < state.range(); ++i) {
      tree.addBoxCuboid({0, 1, 0, 1, 0, 1}, stage, i % 2 == 0 ? "stage" : std::to_string(i));
    }
  }
});

}  // namespace
