// Hosts name objects by serial, in models of any size.
#include <vector>

#include "geometry/PRJSolidCuboid.h"
#include "project/Project.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 10'000, large = 100'000;

std::vector<ZYNSerial> fill(Project& project, int64_t count) {
  std::vector<ZYNSerial> serials;
  for (int64_t i = 0; i < count; ++i) {
    auto block = std::make_unique<PRJSolidCuboid>();
    // The serial has to be read here, since block is empty once it has been moved into the root
    // assembly.
    serials.push_back(block->getSerial());
    project.geometricModel.getRootAssembly()->addChild(std::move(block));
  }
  return serials;
}

const AtTwoSizes entering("project/enterObjects", small, large, [](benchmark::State& state) {
  for (auto _ : state) {
    // The project is made within the loop so that each pass fills an empty one; making and
    // destroying it counts in the time.
    Project project(Project::Roots::standard);
    fill(project, state.range());
  }
});

const AtTwoSizes finding("project/findObjects", small, large, [](benchmark::State& state) {
  Project project(Project::Roots::standard);
  const std::vector<ZYNSerial> serials = fill(project, state.range());
  for (auto _ : state) {
    for (const ZYNSerial& serial : serials) benchmark::DoNotOptimize(project.findEntity(serial));
  }
});

const AtTwoSizes takingOut("project/takeOutAndBack", small, large, [](benchmark::State& state) {
  Project project(Project::Roots::standard);
  const std::vector<ZYNSerial> serials = fill(project, state.range());
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  for (auto _ : state) {
    std::vector<std::unique_ptr<PRJTransfObj>> outside;
    // Blocks leave from last to first and return from the back of outside, thus in the order in
    // which fill added them. For a, b, c the list outside holds c, b, a.
    for (auto serial = serials.rbegin(); serial != serials.rend(); ++serial) {
      // The result of findEntity is used without a check, so each pass must put all blocks back.
      outside.push_back(root.removeChild(*project.findEntity(*serial)));
    }
    for (auto object = outside.rbegin(); object != outside.rend(); ++object) root.addChild(std::move(*object));
  }
});

const AtTwoSizes savingTimes("project/addSaveTimes", 1'000, small, [](benchmark::State& state) {
  for (auto _ : state) {
    PRJTransientSaveTimeList times;
    // Times go in from the latest down to 1, so each new one is earlier than all before it.
    for (int64_t i = state.range(); i > 0; --i) times.addSaveTime(static_cast<float>(i));
  }
});

}  // namespace
