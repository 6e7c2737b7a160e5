/*
 * Times the rebuild of a cylinder and of a sloping plate, where the size of the case sets the
 * number of steps.
 */
#include "smartparts/GOCylinder.h"
#include "smartparts/GOSlopingPlate.h"
#include "support/AtTwoSizes.h"

namespace {

// By steps, of which each makes the same number of solids.

const AtTwoSizes cylinders("cylinder/build", 10, 100, [](benchmark::State& state) {
  CylinderRecord record;
  record.stepCount = static_cast<int32_t>(state.range());
  GOCylinder cylinder(record);
  for (auto _ : state) {
    cylinder.rebuildLater();
    benchmark::DoNotOptimize(cylinder.children().size());
  }
});

const AtTwoSizes plates("sloping plate/build", 100, 10'000, [](benchmark::State& state) {
  SlopingPlateRecord record;
  record.modelingLevel = 0;
  // The plate takes its steps from the thickness, here the length divided by an odd number: 201
  // for 100 steps, 20'001 for 10'000.
  record.thickness = record.length / (2. * static_cast<double>(state.range()) + 1);
  GOSlopingPlate plate(record);
  for (auto _ : state) {
    plate.rebuildLater();
    benchmark::DoNotOptimize(plate.children().size());
  }
});

}  // namespace
