/*
 * Builds the solver settings and initial values of every variable and shows those of one. The
 * constructor fills two parallel lists whose index is the variable's key; lookups turn a solver
 * code into that key. All records are laid out on the page once, and selecting a variable only
 * changes which are visible.
 */
#include "datasets/VariableControlDataSet.h"

#include <algorithm>

namespace zyndata {
namespace {

// The unit categories of initial values, each for a number of variables in the order of `variableNames`.
constexpr int plainNumber = 71;
// The counts add up to 27, for keys 0 to 26: pressure is 0, velocities 1 to 3, temperature 4,
// concentrations 5 to 19. Changing a count or the order shifts the units of all later variables.
constexpr struct {
  unsigned count;
  int category;
} initialValueUnits[] = {{1, PressureUnit::category},
                         {3, VelocityUnit::category},
                         {1, TemperatureUnit::category},
                         {15, ConcentrationUnit::category},
                         {1, SpecificEnergyUnit::category},
                         {1, SpecificPowerUnit::category},
                         {1, plainNumber},
                         {1, DynamicViscosityUnit::category},
                         {1, DensityUnit::category},
                         {1, DynamicViscosityUnit::category},
                         {1, VoltageUnit::category}};
// A solver code, not a key.
constexpr unsigned viscosity = 14;

template <class Records>
auto* findRecord(Records& records, unsigned code) {
  // A key past the end gives null, as for a variable that has a name but no settings.
  const unsigned key = variableKey(code);
  return key < records.size() ? &records[key] : nullptr;
}

}  // namespace

VariableControlDataSet::VariableControlDataSet(const Host& host) : SettingsPage(host) {
  variable.isOfView = true;
  unsigned key = 0;
  for (auto [count, category] : initialValueUnits) {
    // Looked up once per run, by its first key, which suffices because viscosity is a run of one.
    const UnitEnum* const unit = variableNames[key].code == viscosity ? &viscosityUnit : findUnit(category);
    // Without a unit the pointer stays null, and there is nothing to convert.
    const UnitProxy* const shownIn = unit ? static_cast<const UnitProxy*>(*unit) : nullptr;
    for (; count > 0; --count, ++key) {
      variables.emplace_back(*this, key);
      // Both lists grow together, so one key serves both. A deque keeps earlier records in place
      // as it grows.
      Number& value = initialVariables.emplace_back(*this, key, shownIn).value;
      if (!isConcentration(variableNames[key].code)) continue;
      // Concentrations are fractions, from 0 to 1 with both ends allowed.
      value.limits.setMinimum(0, LimitKind::inclusive);
      value.limits.setMaximum(1, LimitKind::inclusive);
    }
  }
}
VariableControlDataSet::~VariableControlDataSet() = default;

// Leaves out viscosityUnit, which shares its category with dynamicViscosityUnit; the constructor
// picks it by variable code.
UnitEnum* VariableControlDataSet::findUnit(int category) {
  const std::initializer_list<UnitEnum*> units = {
      &timeUnit,          &powerUnit,         &massFlowrateUnit,     &forceUnit,   &powerDissipationUnit,
      &pressureUnit,      &velocityUnit,      &temperatureUnit,      &densityUnit, &specificEnergyUnit,
      &specificPowerUnit, &concentrationUnit, &dynamicViscosityUnit, &voltageUnit, &currentUnit};
  const auto* const found = std::ranges::find(units, category, &UnitEnum::getUnitCategory);
  return found == units.end() ? nullptr : *found;
}

VariableData* VariableControlDataSet::findVariable(unsigned code) { return findRecord(variables, code); }

InitialVariableData* VariableControlDataSet::findInitialVariable(unsigned code) {
  return findRecord(initialVariables, code);
}

void VariableControlDataSet::selectVariable(unsigned code) {
  // Hiding everything first means that a code without records leaves no settings shown.
  for (VariableData& record : variables) record.hideAll();
  for (InitialVariableData& record : initialVariables) record.hideAll();
  if (VariableData* const chosen = findVariable(code)) chosen->updateVisibility();
  if (InitialVariableData* const chosen = findInitialVariable(code)) chosen->updateVisibility();
}

void VariableControlDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(line_, variable);
  for (VariableData& record : variables) record.appendTo(getGroup());
  layOutPage(initialTitle_, allInitialValues);
  for (InitialVariableData& record : initialVariables) record.appendTo(getGroup());
}

}  // namespace zyndata
