/*
 * Tests how the solver controls follow the set of solved variables and exchange settings with an
 * editing page. A test sets the solution type, refreshes the controls, fills a page, changes it
 * and applies it. Applying also fills a second page with the former settings, and applying that
 * one undoes the change. Records, visitors and walks reach the same controls without a page, and
 * the listener and observer record what was reported.
 */
#include <gtest/gtest.h>

#include "data/SolverVariables.h"
#include "project/ProjectState.h"
#include "project/SolverControls.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingObserver.h"
#include "support/RecordingSolverListener.h"
#include "support/RecordingVisitor.h"

using zyndata::VariableControlDataSet;

namespace {

constexpr uint32_t pressure = 1, xVelocity = 2, temperature = 7, species = 8, block = 18;
// Solution type 0 solves flow and heat together. With 1 the temperature is left out, and with 2
// the flow variables are.
constexpr int flowAlone = 1, heatAlone = 2;

using Codes = std::vector<uint32_t>;
using Texts = std::vector<std::string>;

struct ProjectSolver : testing::Test {
  FakeResolver resolver;
  RecordingSolverListener listener;
  ProjectState state;
  SolverControls solver{state, &resolver};
  SolverInputs inputs;
  zyndata::LogicalGroup group{"solver"};

  using Page = std::unique_ptr<VariableControlDataSet>;

  // The inputs stay in the fixture, so a changed dimensionality or coupling holds for later calls
  // until a test resets it.
  void solve(int solutionType) {
    inputs.model.solutionType = solutionType;
    solver.refreshSolvedVariables(inputs);
  }
  Page page() {
    return std::make_unique<VariableControlDataSet>(VariableControlDataSet::Host{group, &listener, &resolver});
  }
  Page filledPage() {
    auto set = page();
    solver.fillDataSet(*set);
    return set;
  }
  // The returned page holds what was set before the call. Applying it undoes the change and
  // returns another page that redoes it, so the tests chain undo and redo without any other store.
  Page apply(VariableControlDataSet& next) {
    auto previous = page();
    solver.applyDataSet(next, *previous);
    return previous;
  }
  std::string shownVariable() { return textOf(filledPage()->variable); }
  static std::string textOf(const zyndata::Property& setting) {
    std::string text;
    setting.getValueString(text);
    return text;
  }
  // Asks the solver directly and not a page, so variables that the page does not offer can be
  // checked too.
  Codes typesOf(const Codes& codes) {
    Codes types;
    for (const uint32_t code : codes) types.push_back(solver.getInitVar(code).getInitType());
    return types;
  }
};

}  // namespace

TEST_F(ProjectSolver, GivesANewVariableItsSettingsAndLeavesTheOthers) {
  solve(flowAlone);
  VarControlRecord control;
  makeDefaultVarControlRecord(control, pressure);
  control.innerIterations = 77;
  solver.setVarControl(control);
  InitVarRecord start;
  solver.getInitialValue(start, pressure).userValue = 5;
  solver.setInitialValue(start);
  EXPECT_EQ(start.unitCategory, 13u);

  // Temperature is not solved yet, and its unit category is 4. The index 2 set here must therefore
  // turn up in its initial value once solve(0) adds it, while pressure keeps its 77 iterations and
  // its value 5.
  resolver.unitSettings[4] = 2;
  solve(0);
  EXPECT_EQ(solver.getVarControlRecord(control, pressure).innerIterations, 77u);
  EXPECT_EQ(solver.getInitialValue(start, pressure).userValue, 5);
  EXPECT_EQ(solver.getVarControlRecord(control, temperature).innerIterations, 100u);
  SolControlRecord relaxation;
  EXPECT_EQ(solver.getSolControlRecord(relaxation, temperature).variableId, temperature);
  EXPECT_EQ(solver.getInitialValue(start, temperature).unitCategory, 4u);
  EXPECT_EQ(start.unitIndex, 2u);

  // Refreshing again with the same inputs must add no second entry, so both visits record the same
  // calls.
  RecordingVisitor before, after;
  solver.accept(before);
  solve(0);
  solver.accept(after);
  EXPECT_EQ(before.calls, after.calls);  // nothing comes twice
}

// A visit must reach entries added while it runs, and adding must not move the ones already handed
// out. The visitor keeps adding until it has seen 20 of each kind.
TEST_F(ProjectSolver, ShowsAVisitorAlsoWhatItAdds) {
  struct Adding final : ZYNVisitor {
    explicit Adding(SolverControls& solver) : solver(solver) {}
    void visitPRJVarControl(PRJVarControl&) override {
      // The count rises before the comparison, so the first visit (pressure, 1) creates variable 2
      // and the nineteenth creates variable 20. The twentieth adds nothing, which ends the visit.
      if (++controls < 20) solver.getVarControl(controls + 1);
    }
    void visitPRJVarTerminator(PRJVarTerminator& stop) override {
      // The stop is added before the reference is read again, so a container that moved its
      // elements would leave that reference dangling.
      if (++stops < 20) addStop();
      EXPECT_EQ(stop.getVariableId(), pressure);  // it stays where it is
    }
    void addStop() {
      TerminatorRecord stop;
      // Takes a new serial each time, from 1 before the visit up to 20, because an equal stop
      // would be refused as a duplicate.
      stop.monitoredSerial = {{stops + 1}};
      stop.variableId = pressure;
      solver.addVarControlMonitor(stop);
    }
    SolverControls& solver;
    uint32_t controls = 0, stops = 0;
  } visitor(solver);
  // Creates the pressure entry first, since this test refreshes no solved variables and the stops
  // need a variable to belong to.
  solver.getVarControl(pressure);
  visitor.addStop();
  solver.accept(visitor);
  EXPECT_EQ(visitor.controls, 20u);
  EXPECT_EQ(visitor.stops, 20u);
}

TEST_F(ProjectSolver, ChangesSeveralVariablesInOneSheetAndBack) {
  solve(0);
  const auto set = filledPage();
  auto& speed = *set->findVariable(xVelocity);
  speed.falseTimeStepType.setValue(1);
  speed.falseTimeStepValue.setValue(0.25);
  set->findVariable(temperature)->residuals[0].value.setValue(0.1);
  set->findVariable(temperature)->linearRelaxation.setValue(0.3);
  set->variable.setValueFromString("temperature");
  const auto undo = apply(*set);
  // Variables are reported in the order of their codes, and for one variable the relaxation comes
  // before the control. Setting the shown variable is not reported.
  const Texts heard = {"control 2", "relaxation 7", "control 7"};
  EXPECT_EQ(listener.take(), heard);
  VarControlRecord control;
  EXPECT_EQ(solver.getVarControlRecord(control, xVelocity).falseTimeStepValue, 0.25f);
  EXPECT_EQ(solver.getVarControlRecord(control, temperature).terminationResidualsValue, 0.1f);
  EXPECT_EQ(shownVariable(), "temperature");

  const auto redo = apply(*undo);
  EXPECT_EQ(listener.take(), heard);
  // Undo brings back the defaults, 1e14 for the false time step and 1e-10 for the residuals, and
  // also the variable shown before.
  EXPECT_EQ(solver.getVarControlRecord(control, xVelocity).falseTimeStepValue, 1e14f);
  EXPECT_EQ(control.falseTimeStepType, 0);
  EXPECT_EQ(solver.getVarControlRecord(control, temperature).terminationResidualsValue, 1e-10f);
  SolControlRecord relaxation;
  EXPECT_EQ(solver.getSolControlRecord(relaxation, temperature).linearRelaxation, 1);
  EXPECT_EQ(shownVariable(), "pressure");
  apply(*redo);
  EXPECT_EQ(solver.getSolControlRecord(relaxation, temperature).linearRelaxation, 0.3f);
}

TEST_F(ProjectSolver, SetsAllInitialValuesTogetherAndGivesEachItsOwnBack) {
  solve(0);
  const Codes codes = {pressure, xVelocity, temperature};
  auto set = filledPage();
  set->findInitialVariable(xVelocity)->initialValue.setValue(1);
  set->findInitialVariable(xVelocity)->value.setValue(3);
  set->findInitialVariable(temperature)->initialValue.setValue(2);
  apply(*set);
  // Three different types, 0, 1 and 2, so a restore that gave all variables one common type would
  // be noticed.
  ASSERT_EQ(typesOf(codes), (Codes{0, 1, 2}));

  set = filledPage();
  // The common setting reads setIndividually as long as the offered variables differ. Choosing 1
  // there overwrites them all, and the undo page must still hold each variable's own type.
  EXPECT_EQ(textOf(set->allInitialValues), "setIndividually");
  set->allInitialValues.setValue(1);
  const auto undo = apply(*set);
  EXPECT_EQ(typesOf(codes), (Codes{1, 1, 1}));
  EXPECT_EQ(textOf(filledPage()->allInitialValues), "userSpecified");
  const auto redo = apply(*undo);
  EXPECT_EQ(typesOf(codes), (Codes{0, 1, 2}));
  apply(*redo);
  EXPECT_EQ(typesOf(codes), (Codes{1, 1, 1}));
}

TEST_F(ProjectSolver, ShowsAllVariablesInOneUnitAndTakesItsChoiceBack) {
  solve(flowAlone);
  const auto choose = [&](unsigned unit) {
    const auto set = filledPage();
    set->timeUnit.setValue(unit);
    return apply(*set);
  };
  const auto first = choose(1);
  // Temperature joins after unit 1 was chosen. Undoing the second choice must show unit 1 for all
  // variables, and undoing the first must show 0, although that page was made before temperature
  // was solved.
  solve(0);  // one that was not there when the unit was chosen
  const auto second = choose(2);
  EXPECT_EQ(filledPage()->timeUnit.value, 2u);
  apply(*second);
  EXPECT_EQ(filledPage()->timeUnit.value, 1u);
  apply(*first);
  EXPECT_EQ(filledPage()->timeUnit.value, 0u);

  InitVarRecord start;
  // The temperature unit is written through a record here and must appear on the page as 2.
  // Choosing 1 on the page then changes the record, and undo returns it to 2.
  solver.getInitialValue(start, temperature).unitIndex = 2;
  solver.setInitialValue(start);
  EXPECT_EQ(solver.getInitialValue(start, temperature).unitIndex, 2u);
  const auto set = filledPage();
  EXPECT_EQ(set->temperatureUnit.value, 2u);
  set->temperatureUnit.setValue(1);
  const auto undo = apply(*set);
  EXPECT_EQ(solver.getInitialValue(start, temperature).unitIndex, 1u);
  apply(*undo);
  EXPECT_EQ(solver.getInitialValue(start, temperature).unitIndex, 2u);
}

TEST_F(ProjectSolver, ComparesTheInitialValuesThatItOffers) {
  solve(0);
  auto set = filledPage();
  set->findInitialVariable(xVelocity)->initialValue.setValue(1);
  apply(*set);
  EXPECT_EQ(textOf(filledPage()->allInitialValues), "setIndividually");
  // xVelocity is the one variable that differs. With heat alone it is no longer offered, so it
  // must not count in the comparison.
  solve(heatAlone);
  EXPECT_EQ(textOf(filledPage()->allInitialValues), "automatic");
}

TEST_F(ProjectSolver, OffersWhatIsSolvedAndCanBeShown) {
  inputs.overall.pressureBlockCorrectionType = 2;
  inputs.overall.couplingType = 1;
  solve(0);
  solve(heatAlone);
  Codes codes;
  solver.collectVariables(codes);
  EXPECT_EQ(codes, (Codes{temperature, block}));
  const auto set = filledPage();
  // The block variable is solved and collected but cannot be shown, so the list has one entry.
  // Setting all initial values leaves it at type 0 as well.
  EXPECT_EQ(set->variable.getValueList().size(), 1u);
  EXPECT_EQ(textOf(set->variable), "temperature");
  set->allInitialValues.setValue(1);
  apply(*set);
  EXPECT_EQ(typesOf({temperature, block}), (Codes{1, 0}));
}

TEST_F(ProjectSolver, ShowsTheChosenVariableAgainOnceItIsSolved) {
  solve(0);
  auto set = filledPage();
  set->variable.setValueFromString("xVelocity");
  apply(*set);
  // The choice of xVelocity outlasts a time in which it is not solved: temperature stands in for
  // it, and xVelocity returns with the flow.
  solve(heatAlone);
  EXPECT_EQ(shownVariable(), "temperature");
  solve(0);
  EXPECT_EQ(shownVariable(), "xVelocity");
  inputs.model = {};
  inputs.model.solutionType = 3;  // nothing at all
  solver.refreshSolvedVariables(inputs);
  EXPECT_EQ(filledPage()->variable.getValueList().size(), 0u);
}

TEST_F(ProjectSolver, ShowsTheFirstVariableWhicheverWasSolvedFirst) {
  // Temperature is solved before the others, so a fallback in order of creation would show it.
  // Once zVelocity goes with the third dimension, the lowest code, pressure, must appear.
  solve(heatAlone);
  solve(0);
  auto set = filledPage();
  set->variable.setValueFromString("zVelocity");
  apply(*set);
  inputs.model.dimensionality = 0;
  solve(0);
  EXPECT_EQ(shownVariable(), "pressure");
}

// Each solver keeps its own place in the walk. Two walks take turns here, so a place shared
// between them would make both skip variables.
TEST_F(ProjectSolver, WalksItsVariablesWhateverOthersDo) {
  solve(0);
  ProjectState otherState;
  SolverControls other(otherState, nullptr);
  other.refreshSolvedVariables(inputs);
  constexpr unsigned bit = SolverVariables::initialValueBit;
  const auto walk = [](SolverControls& walked, Codes& codes) {
    // The second argument is false on the first step, which starts the walk, and true afterwards,
    // which continues it. The code 0 marks the end.
    codes.push_back(walked.nextSolvedVariable(bit, !codes.empty()));
  };
  Codes codes, others;
  // Runs one step more than the count, so that six variables and the final 0 are collected.
  for (std::size_t i = 0; i <= solver.countSolvedVariables(bit); ++i) walk(solver, codes), walk(other, others);
  EXPECT_EQ(codes, (Codes{1, 2, 3, 4, 7, 15, 0}));
  EXPECT_EQ(others, codes);
  EXPECT_EQ(solver.nextSolvedVariable(SolverVariables::variableControlBit, true), pressure);

  // The block variable counts only where a walk meets it.
  inputs.overall = {.temperatureBlockCorrectionType = 2, .couplingType = 1};
  solve(0);
  EXPECT_EQ(solver.countSolvedVariables(bit), 6u);
  // Neither the refresh nor the count has made an initial value for the block variable.
  EXPECT_EQ(solver.getInitVarList().findInitVar(block), nullptr);
}

TEST_F(ProjectSolver, ReadsAndWritesRecordsOfAnyVariable) {
  solve(0);
  RecordingObserver observer;
  // Replaces the whole state, which also clears the modified flag that solve(0) may have set. The
  // checks below count from zero.
  state = {.observer = &observer};
  VarControlRecord control;
  EXPECT_EQ(solver.getVarControlRecord(control, species).innerIterations, 100u);
  SolControlRecord relaxation;
  // Reading a variable that is not solved differs by record: the relaxation comes back with
  // variable 0 and the default 1, whereas the initial value carries the requested code and
  // overwrites the 4 left in the record.
  EXPECT_EQ(solver.getSolControlRecord(relaxation, species).variableId, 0u);
  EXPECT_EQ(relaxation.linearRelaxation, 1);
  InitVarRecord start;
  start.userValue = 4;
  EXPECT_EQ(solver.getInitialValue(start, species).variableId, species);
  EXPECT_EQ(start.userValue, 0);
  EXPECT_EQ(state.modified, 0u);

  RangeRecord range;
  // Unlike the three reads above, asking for a range marks the project as modified.
  EXPECT_EQ(solver.getRangeRecord(range, species).second.high, 1);
  EXPECT_EQ(state.modified, 1u);
  // The first pair and the spare word are taken over, but the second pair {3, 3} is not: its upper
  // end still reads 1.
  solver.setRange({.variableId = species, .spareWord = 9, .first = {0, 2}, .second = {3, 3}});
  solver.getRangeRecord(range, species);
  EXPECT_EQ(range.spareWord, 9u);
  EXPECT_EQ(range.first.high, 2);
  EXPECT_EQ(range.second.high, 1);

  makeDefaultVarControlRecord(control, temperature).terminationResidualsType = 1;
  EXPECT_EQ(solver.setVarControl(control), 1);
  solver.resetSolverControls();
  // A reset gives temperature 25 inner iterations, not the 100 it got when it was first solved.
  EXPECT_EQ(solver.getVarControlRecord(control, temperature).innerIterations, 25u);
  EXPECT_EQ(control.terminationResidualsType, 0);
  EXPECT_EQ(observer.take(), Texts{"solver controls changed"});
}

TEST_F(ProjectSolver, TakesStopsByRecord) {
  solve(0);
  RecordingObserver observer;
  state.observer = &observer;
  TestBlock point("Inlet");
  point.setSerial(resolver.addObject(TypeCode::monitorPoint, "Inlet", &point));
  TerminatorRecord stop;
  stop.monitoredSerial = point.getSerial();
  stop.variableId = species;
  EXPECT_FALSE(solver.addVarControlMonitor(stop));  // the species is not solved
  stop.variableId = temperature;
  EXPECT_TRUE(solver.addVarControlMonitor(stop));
  EXPECT_EQ(point.getUseCount(), 1u);
  // The refused duplicate adds no use: a single removal brings the count back to zero.
  EXPECT_FALSE(solver.addVarControlMonitor(stop));
  EXPECT_TRUE(solver.removeVarControlMonitor(stop));
  EXPECT_EQ(point.getUseCount(), 0u);
  EXPECT_FALSE(solver.removeVarControlMonitor(stop));
  // Five calls give four reports. Two of them are removals although only one removal succeeded, so
  // a report does not prove that something changed.
  EXPECT_EQ(observer.take(),
            (Texts{"solver controls changed", "solver controls changed", "monitor removed", "monitor removed"}));
}
