// A board has tens of thousands of vias in one group.
#include "board/EDABoard.h"
#include "board/EDAElectricalVia.h"
#include "board/EDAElectricalViasAssembly.h"
#include "datasets/LocationDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "support/AtTwoSizes.h"

namespace {

// Puts the vias 0.001 apart along the first axis, so no two are moved to the same place, and gives
// each a cuboid as its child.
void addVias(PRJComposite& group, int count) {
  // Lives to the end of the function, so it spans every addChild of the loop.
  const PRJComposite::KeepNames keepNames;
  for (int i = 0; i < count; ++i) {
    EDAElectricalVia& via = *group.addChild(std::make_unique<EDAElectricalVia>());
    via.addChild(std::make_unique<PRJSolidCuboid>());
    via.translateLocal({i * 0.001, 0, 0});
  }
}

const AtTwoSizes moving("vias/to another group", 1000, 10'000, [](benchmark::State& state) {
  EDABoard board;
  EDAAssembly* from = board.addChild(std::make_unique<EDAElectricalViasAssembly>());
  EDAAssembly* to = board.addChild(std::make_unique<EDAElectricalViasAssembly>());
  addVias(*from, static_cast<int>(state.range()));
  for (auto _ : state) {
    to->takeChildrenFrom(*from);
    // The next pass moves the same vias back, so the loop needs no untimed refilling between
    // passes.
    std::swap(from, to);
  }
});

// The copy and the sheet are made inside the loop, so destroying them is part of the time.
const AtTwoSizes copying("vias/copy and show", 1000, 10'000, [](benchmark::State& state) {
  EDAElectricalViasAssembly group;
  addVias(group, static_cast<int>(state.range()));
  for (auto _ : state) {
    const auto copy = group.clone();
    zyndata::LocationDataSet sheet(nullptr);
    copy->fillDataSet(sheet);
    benchmark::DoNotOptimize(copy->getGlobalBox());
  }
});

}  // namespace
