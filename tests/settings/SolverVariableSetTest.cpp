/*
 * Tests the set of variables that is derived from the solver's inputs: which codes it contains and
 * in what order, how it is walked, and what each entry tells the solver. The constructor chooses
 * the codes from the inputs; fillEntry then completes an entry already in the set, and addMonitor
 * attaches monitor points to one. Code 0 stands for no variable, so it ends a walk, and codes
 * outside the set are refused.
 */
#include <gtest/gtest.h>

#include <functional>

#include "data/SolverVariables.h"
#include "settings/PRJVarControl.h"
#include "settings/SolverVariableSet.h"

namespace {

using Codes = std::vector<uint32_t>;

// Keeps the order of the set, so the comparisons below test the order as well as the choice. It is
// not numeric: 19 comes before 7, for example.
Codes codesOf(const SolverVariableSet& set) {
  Codes codes;
  for (const VariableControlEntry& entry : set.getEntries()) codes.push_back(entry.code);
  return codes;
}

}  // namespace

TEST(SolverVariableSet, FollowsTheModel) {
  const struct {
    const char* what;
    std::function<void(SolverInputs&)> change;
    Codes codes;
  } cases[] = {
      {"laminar flow and heat", [](SolverInputs&) {}, {1, 2, 3, 4, 19, 7, 29, 32, 30, 120, 121, 122, 123}},
      {"flow in two dimensions",
       [](SolverInputs& in) { in.model.solutionType = 1, in.model.dimensionality = 0, in.model.storeMassFluxes = 1; },
       {1, 2, 3, 19, 20, 21, 30, 66, 67}},
      {"conduction alone, with all that flow would bring",
       [](SolverInputs& in) {
         // Options that need flow are switched on to show that they are ignored: 20, 21, 66 and
         // 67, listed in the two-dimensional case, do not appear here although mass fluxes are
         // stored.
         in.model.solutionType = 2, in.model.storeMassFluxes = 1, in.model.storeHeatFluxes = 1;
         in.densityType = in.viscosityType = 1, in.hasFluidRegion = true, in.turbulence = {.type = 1, .model = 3};
         in.model.storePowerDensity = 1, in.model.solarRadiation = 1, in.model.jouleHeating = 1;
       },
       {7, 104, 82, 24, 25, 26, 65, 120, 121, 122, 123}},
      {"neither flow nor heat, but species",
       [](SolverInputs& in) {
         in.model.solutionType = 3;
         // Marks 13 of the 17 species as solved, i = 0 and 5 to 16. The set has room for eleven of
         // them, 8 and 84 to 93, so the last two are dropped.
         for (uint32_t i = 0; i < 17; ++i) in.concentrations.push_back({i + 1, i == 0 || i > 4, {}, i > 13});
       },
       {8, 84, 85, 86, 87, 88, 89, 90, 91, 92, 93, 73, 120, 121, 122, 123}},
      {"all that belongs to air in a room",
       [](SolverInputs& in) {
         in.turbulence = {.type = 2, .model = 3};
         // The second species is not solved, so 8 and 10 are expected without 9.
         in.concentrations = {{1, 1, {}, 1}, {2, 0, {}, 1}, {3, 1, {}, 0}};
         in.model.storeMassFluxes = in.model.storeMeanRadiantTemperature = in.model.tracer = 1;
         in.model.storeVisibilityDistance = in.model.transient = 1, in.hasPhaseChange = true;
         in.viscosityType = 1;
       },
       {1,  2,  3,  4,  19, 7,  8,  10, 75, 83, 13, 14, 5,  6,   16,  15,  20,  21,
        22, 28, 31, 34, 35, 29, 32, 33, 30, 66, 67, 68, 70, 111, 120, 121, 122, 123}},
      {"block correction of temperature, with a stored error",
       [](SolverInputs& in) {
         // Compared with the first case, 18 and 17 are added right behind 7, the temperature.
         in.overall.temperatureBlockCorrectionType = 2, in.overall.couplingType = 1;
         in.overall.storeError = 1, in.overall.errorVariable = 7;
       },
       {1, 2, 3, 4, 19, 7, 18, 17, 29, 32, 30, 120, 121, 122, 123}},
      {"the error of a variable that is not solved, and blocks with the multigrid solver",
       [](SolverInputs& in) {
         // No species is given, so variable 8 is not solved and its error is not listed. The
         // result equals that of the first case.
         in.overall.pressureBlockCorrectionType = 2, in.overall.storeError = 1, in.overall.errorVariable = 8;
       },
       {1, 2, 3, 4, 19, 7, 29, 32, 30, 120, 121, 122, 123}}};
  for (const auto& [what, change, codes] : cases) {
    SolverInputs inputs;
    // Comes before change, so that cases start laminar and those with turbulence can still set it.
    inputs.turbulence.type = 0;
    change(inputs);
    EXPECT_EQ(codesOf(SolverVariableSet(inputs)), codes) << what;
  }
}

TEST(SolverVariableSet, IsWalkedByFlag) {
  constexpr unsigned relaxed = SolverVariables::solverControlBit;
  SolverInputs inputs;
  inputs.densityType = 1;
  const SolverVariableSet set(inputs), empty;
  EXPECT_EQ(set.countWithFlag(relaxed), 7u);
  Codes codes;
  // Walks in the order of the set and stops at 0.
  for (uint32_t code = set.getFirstWithFlag(relaxed); code != 0; code = set.getNextWithFlag(code, relaxed)) {
    codes.push_back(code);
  }
  EXPECT_EQ(codes, (Codes{1, 2, 3, 4, 7, 13, 15}));
  EXPECT_EQ(set.getNext(4), 19u);
  // 7 has the flag and stands behind 19, but 19 itself lacks it, and a walk cannot go on from such
  // a code. getNext above does not look at flags.
  EXPECT_EQ(set.getNextWithFlag(19, relaxed), 0u);
  EXPECT_EQ(set.getNext(123), 0u);
  // 8 is not in this set, so nothing follows it, just as nothing follows the last code, 123.
  EXPECT_EQ(set.getNext(8), 0u);
  EXPECT_EQ(empty.getFirst() + empty.getFirstWithFlag(relaxed) + empty.getNext(1), 0u);
}

TEST(SolverVariableSet, TellsTheSolverOfEachVariable) {
  SolverInputs inputs;
  inputs.concentrations = {{1, 1, {}, 0}};
  SolverVariableSet set(inputs);
  const SolControlRecord solver;
  VarControlRecord control;
  control.falseTimeStepType = 1;
  control.falseTimeStepValue = 2;
  control.terminationResidualsAutoValue = 0.1f;
  control.transientMonitoring = 1;
  OverallControlRecord overall{.pressureBlockCorrectionType = 2, .temperatureBlockCorrectionType = 2, .freezeFlow = 1};
  overall.spareWord = 1;
  // Refers to overall, so changes made to it further down affect later calls. The entry is
  // returned as a copy, which a later fill of the same code leaves alone.
  const auto fill = [&](uint32_t code) {
    EXPECT_TRUE(set.fillEntry(code, solver, control, inputs.model, overall, 2));
    return *set.findEntry(code);
  };
  const VariableControlEntry pressure = fill(1), temperature = fill(7), species = fill(8), density = fill(13);
  // Freezing the flow switches off pressure but not temperature. Pressure also gets a termination
  // residual of 1, not the 0.1 set in control.
  EXPECT_EQ(pressure.enabled, 0u);
  EXPECT_EQ(pressure.terminationResidual, 1);
  // Tests two fields in one number: 1 for the correction and 5 for its code.
  EXPECT_EQ(pressure.blockCorrection * 10 + pressure.blockCorrectionCode, 15u);
  EXPECT_EQ(temperature.enabled, 1u);
  EXPECT_EQ(temperature.falseTimeStep, 2);
  EXPECT_EQ(temperature.terminationResidual, 0.1f);
  EXPECT_EQ(temperature.transientMonitoring, 0u);
  EXPECT_EQ(temperature.blockCorrection + temperature.blockCorrectionCode, 0u);  // the multigrid solver has none
  EXPECT_EQ(temperature.controlSelector, 4u);
  // A species is a fraction and is kept within 0 and 1, while density is kept above zero.
  EXPECT_EQ(species.minimum, 0);
  EXPECT_EQ(species.maximum, 1);
  EXPECT_EQ(density.minimum, 1e-10f);
  // With this coupling type the block correction of temperature applies after all.
  overall.couplingType = 1;
  EXPECT_EQ(fill(7).blockCorrectionCode, 5u);
  // Calls the set directly, as fill expects success and would dereference an entry that does not
  // exist.
  EXPECT_FALSE(set.fillEntry(9, solver, control, inputs.model, overall, 2));
  overall.storeError = 1;
  overall.errorVariable = 9;  // is not solved, so it is that of the first
  EXPECT_EQ(fill(1).storeError, 1u);
  EXPECT_EQ(fill(7).storeError, 0u);

  TerminatorRecord stop;
  stop.variableId = 7;
  stop.stopValue = 60;
  // The monitor goes to the entry of its variable, here 7. Variable 9 has no entry, so the same
  // call for it is refused.
  EXPECT_TRUE(set.addMonitor(PRJVarTerminator(stop), "Inlet"));
  EXPECT_EQ(set.findEntry(7)->monitors.at(0).name, "Inlet");
  stop.variableId = 9;
  EXPECT_FALSE(set.addMonitor(PRJVarTerminator(stop), "Inlet"));
}
