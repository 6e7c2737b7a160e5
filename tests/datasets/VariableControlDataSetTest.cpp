/*
 * Checks the page that controls how a solver treats each variable: iterations, false time step,
 * residuals, relaxation and initial value. Values move between a model and the page through an
 * exchange function, and choosing a variable decides which of its settings go onto the property
 * sheet. What is shown depends on the kind of variable, on its selected types and on its units.
 * The tests read the outcome from a logical group that the page fills, which is why that group
 * exists before the page.
 */
#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "datasets/VariableControlDataSet.h"

using namespace zyndata;

namespace {

struct VariableControls : testing::Test {
  static constexpr unsigned pressure = 1, xVelocity = 2, temperature = 7, density = 13, viscosity = 14, potential = 104;
  LogicalGroup group{"solver"};
  VariableControlDataSet page{{group}};

  // The names of what is shown, each with its unit category, if it has one.
  std::string shown() {
    std::string names;
    PropertySheet sheet;
    group.clearMembers();
    page.fillPropertySheet(sheet);
    for (const Property* setting : group.members) {
      if (setting->key.qualifier.empty() || setting->visibility != Visibility::shown) continue;
      names.append(setting->key.name);
      const auto* const number = dynamic_cast<const Number*>(setting);
      // The unit category is added to the name directly, so "terminationResidualsValue12" is a
      // residual in category 12.
      if (number && number->limits.unit) names += std::to_string(number->limits.unit->getUnit().getUnitCategory());
      names += ' ';
    }
    return names;
  }
};

// What the model keeps of one variable.
struct Damping {
  float step = -19, residual = 4;
  // One function serves both directions: fill takes the model's numbers to the page, and apply
  // takes the page's back to the model. The variable is looked up on whichever page is passed in.
  void exchange(Exchange& x, DataSet& all) {
    VariableData& part = *dynamic_cast<VariableControlDataSet&>(all).findVariable(VariableControls::temperature);
    x(part.falseTimeStepDamping, step, 0);
    x(part.terminationResidualsDamping, residual, 0);
  }
};
// Provides what apply asks of a record, a flag type and a way to mark it, and discards the marks
// because the test looks at the values alone.
struct Unrecorded {
  using Flag = int;
  void mark(Flag) {}
};

}  // namespace

TEST_F(VariableControls, ShowsTheDampingOfTheModelAndLeavesItAlone) {
  VariableData& part = *page.findVariable(temperature);
  EXPECT_EQ(part.falseTimeStepDamping.value, 1);
  // The steps count up from -19: a value of 1 is step 20, and the model's -19 and 4 below become
  // steps 0 and 23.
  EXPECT_EQ(part.falseTimeStepDamping.getStep(), 20u);

  Damping model;
  fill(model, page);
  EXPECT_EQ(part.falseTimeStepDamping.getStep(), 0u);
  EXPECT_EQ(part.terminationResidualsDamping.getStep(), 23u);
  VariableControlDataSet old({group});
  Unrecorded record;
  // Filling the page is not an edit, so there is nothing to apply.
  EXPECT_FALSE(apply(model, page, old, record));
  // Forces every value to be written back, which shows that the conversion to steps and back
  // returns exactly -19 and 4.
  page.markAllModified();
  apply(model, page, old, record);
  EXPECT_EQ(model.step, -19);
  EXPECT_EQ(model.residual, 4);
}

TEST_F(VariableControls, ShowsTheChosenVariableAloneInItsOwnUnits) {
  // A time step type of 0 shows the damping, and 1 hides it. A residual type of 0 shows damping
  // with an automatic value, and 1 a value to enter. The initial type adds nothing for 0, a value
  // for 1 and a solution set for 2. Density and viscosity have neither time step nor residuals, so
  // their unit 71 does not appear.
  const struct {
    unsigned variable;
    int residualUnit;
    unsigned ownTimeStep, ownResidual, initialType;
    const char* shown;
  } cases[] = {
      {pressure, 14, 0, 0, 0,
       "innerIterations terminationResiduals terminationResidualsType terminationResidualsDamping "
       "terminationResidualsAutoValue14 linearRelaxation initialValue "},
      {xVelocity, 12, 0, 1, 1,
       "innerIterations falseTimeStep falseTimeStepType falseTimeStepDamping falseTimeStepValue2 terminationResiduals "
       "terminationResidualsType terminationResidualsValue12 linearRelaxation initialValue value10 "},
      {temperature, 5, 1, 1, 2,
       "innerIterations falseTimeStep falseTimeStepType falseTimeStepValue2 terminationResiduals "
       "terminationResidualsType terminationResidualsValue5 linearRelaxation initialValue solutionSet "},
      {density, 71, 0, 0, 1, "linearRelaxation initialValue value17 "},
      {viscosity, 71, 0, 0, 1, "linearRelaxation initialValue value16 "},
      {potential, 57, 0, 1, 1,
       "innerIterations falseTimeStep falseTimeStepType falseTimeStepDamping falseTimeStepValue2 terminationResiduals "
       "terminationResidualsType terminationResidualsValue57 linearRelaxation initialValue value51 "}};
  for (const auto& expected : cases) {
    VariableData& part = *page.findVariable(expected.variable);
    // The unit and types are set before the variable is selected, and the trailing number of its
    // residual must match the unit given here.
    part.setResidualUnit(expected.residualUnit);
    part.falseTimeStepType.initValue(expected.ownTimeStep);
    part.terminationResidualsType.initValue(expected.ownResidual);
    page.findInitialVariable(expected.variable)->initialValue.initValue(expected.initialType);
    page.selectVariable(expected.variable);
    EXPECT_EQ(shown(), expected.shown);
  }
  page.selectVariable(111);  // has no settings
  EXPECT_EQ(shown(), "");
}

TEST_F(VariableControls, HidesARelaxationOfOne) {
  VariableData& part = *page.findVariable(density);
  // A relaxation within 0.0000001 of one counts as one and is hidden, while 0.999999 already
  // differs enough to be shown. Zero is shown too.
  for (const auto& [value, isShown] : {std::pair(1.0, false), {0.9999999, false}, {0.999999, true}, {0.0, true}}) {
    // Written straight into the field, so the visibility has to be updated by hand.
    part.linearRelaxation.value = value;
    part.updateVisibility();
    EXPECT_EQ(part.linearRelaxation.visibility == Visibility::shown, isShown) << value;
  }
}

TEST_F(VariableControls, HasItsSettingsUnderTheirIdsAndWithinTheirLimits) {
  EXPECT_EQ(page.getProperty(6545), &page.findVariable(pressure)->innerIterations);
  EXPECT_EQ(page.getProperty(7030), &page.findVariable(potential)->linearRelaxation);
  EXPECT_EQ(page.getProperty(7676), &page.findInitialVariable(potential)->solutionSet);
  VariableData& part = *page.findVariable(temperature);
  // The second category replaces the first, and the chosen unit must then be the one at index 1
  // for category 6.
  part.setResidualUnit(14);
  part.setResidualUnit(6);
  EXPECT_EQ(part.getResidualUnit().index, 1u);
  // Any size from 1e-15 to 1e15 will do as long as it is positive; zero is refused, as it is for
  // the iterations.
  EXPECT_TRUE(part.falseTimeStepValue.setValue(1e-15) && part.falseTimeStepValue.setValue(1e15));
  EXPECT_FALSE(part.falseTimeStepValue.setValue(0) || part.innerIterations.setValue(0));
  // This variable's initial value is a share, with both 0 and 1 allowed and 1.1 out of range.
  Number& share = page.findInitialVariable(93)->value;
  EXPECT_TRUE(share.setValue(0) && share.setValue(1));
  EXPECT_FALSE(share.setValue(1.1));
}
