// Imported boards hold thousands of packages.
#include <memory>
#include <vector>

#include "smartparts/electronics/GONetwork.h"
#include "support/AtTwoSizes.h"

namespace {

const AtTwoSizes packages("compact package/build", 100, 1'000, [](benchmark::State& state) {
  std::vector<std::unique_ptr<GONetwork>> board;
  // The packages are made before the loop, so their construction stays out of the time.
  for (int64_t i = 0; i < state.range(); ++i) board.push_back(std::make_unique<GONetwork>());
  for (auto _ : state) {
    for (const auto& package : board) {
      package->rebuildLater();
      // Asking for the children brings a build that was put off into the timed pass.
      benchmark::DoNotOptimize(package->children().size());
    }
  }
});

}  // namespace
