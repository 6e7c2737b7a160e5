// What a finished grid loses is told with every grid, so it has to take less time than the grid.
#include <cmath>

#include "attributes/PRJGridConstraintP.h"
#include "geometry/PRJOverAll.h"
#include "grid/PRJGrid.h"
#include "gridding/GridModel.h"
#include "host/HeadlessHost.h"
#include "host/findings/GridLosses.h"
#include "project/operations/ProjectGrid.h"
#include "support/AtTwoSizes.h"

namespace {

// Chips under a board, each with a grid of its own, and thin layers through them.
struct LayeredBoard {
  explicit LayeredBoard(int64_t count) {
    project.geometricModel.getDomain()->setRelativeSize({10, 10, 10}, 0);
    addBlock("Board", {0, 0, 5}, {10, 10, 1});
    // The layers start at heights 4.1 to 4.8 and the chips reach from 4 to 5, so all eight cut
    // through each chip.
    for (int i = 0; i < 8; ++i) addBlock("Layer", {0, 0, 4.1 + 0.1 * i}, {10, 10, 0.001});
    // The chips stand in a square: 1,000 of them give a side of 32, which has 1,024 places, and a
    // pitch of 0.3125. Each fills half the pitch and begins a quarter in, so neighbours stay half
    // a pitch apart.
    const auto side = static_cast<int64_t>(std::ceil(std::sqrt(count)));
    const double pitch = 10.0 / static_cast<double>(side);
    GridConstraintAttributeRecord record;
    record.minimumNumber = 4;
    auto& constraint = *project.attributeLibrary.add(std::make_unique<PRJGridConstraintP>(record));
    for (int64_t i = 0; i < count; ++i) {
      const double x = static_cast<double>(i % side) + 0.25, y = static_cast<double>(i / side) + 0.25;
      PRJTransfObj& chip = addBlock("Chip", {x * pitch, y * pitch, 4}, {pitch / 2, pitch / 2, 1});
      chip.state.localizedGrid = 1;
      // One constraint serves all chips, on each of the three axes.
      for (int axis = 1; axis <= 3; ++axis) chip.attachGridConstraint(constraint, axis);
    }
  }
  PRJTransfObj& addBlock(const char* name, const Vector3D& position, const Vector3D& size) {
    return *project.geometricModel.getRootAssembly()->addChild(makeCuboid<PRJSolidCuboid>(name, position, size));
  }

  HeadlessHost host;
  // Refers into the host, which therefore has to be declared above it.
  Project& project = host.project;
};

const AtTwoSizes making("grid losses/make the grid", 1'000, 10'000, [](benchmark::State& state) {
  LayeredBoard board(state.range());
  for (auto _ : state) benchmark::DoNotOptimize(calculateGrid(board.project));
});

const AtTwoSizes telling("grid losses/tell them", 1'000, 10'000, [](benchmark::State& state) {
  LayeredBoard board(state.range());
  // Made once, ahead of the loop, so only the search for losses is timed, on the same boards as
  // making.
  const std::unique_ptr<PRJGrid> grid = calculateGrid(board.project);
  for (auto _ : state) benchmark::DoNotOptimize(findGridLosses(board.project, *grid));
});

}  // namespace
