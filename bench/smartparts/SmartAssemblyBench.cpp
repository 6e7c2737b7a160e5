/*
 * Times three uses of a smart assembly: finding its attributes by serial, copying it and taking it
 * apart. Each case gets its assembly from makeFilled before the loop, so the filling is not timed.
 */
#include "attributes/PRJThermalP.h"
#include "geometry/PRJSolidCuboid.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

std::unique_ptr<SmartAssembly> makeFilled(int64_t count) {
  auto assembly = std::make_unique<SmartAssembly>();
  // Stays alive until the function returns, so it covers every addChild and addAttribute below.
  const ChildNaming::KeepNames keepNames;
  for (int64_t i = 0; i < count; ++i) {
    auto& block = *assembly->addChild(std::make_unique<PRJSolidCuboid>());
    // Each block gets an attribute of its own, so count is the number of both blocks and
    // attributes.
    block.attachAttribute(assembly->addAttribute(std::make_unique<PRJThermalP>(ThermalAttributeRecord())));
  }
  return assembly;
}

const AtTwoSizes finding("smart assembly/find an attribute", small, large, [](benchmark::State& state) {
  const auto assembly = makeFilled(state.range());
  for (auto _ : state) {
    // One pass looks up each attribute once, so a search that walks the list would show as a
    // higher cost for each at the larger size.
    for (const PRJProperty* const attribute : assembly->getAttributes()) {
      benchmark::DoNotOptimize(assembly->findAttributeBySerial(attribute->getSerial()));
    }
  }
});

const AtTwoSizes copying("smart assembly/copy", small, large, [](benchmark::State& state) {
  const auto assembly = makeFilled(state.range());
  for (auto _ : state) benchmark::DoNotOptimize(assembly->clone());
});

const AtTwoSizes decomposing("smart assembly/take apart", small, large, [](benchmark::State& state) {
  const auto assembly = makeFilled(state.range());
  for (auto _ : state) benchmark::DoNotOptimize(assembly->decompose().attributes.size());
});

}  // namespace
