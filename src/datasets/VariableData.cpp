#include "datasets/VariableData.h"

#include <algorithm>
#include <numeric>

#include "base/NearlyEqual.h"
#include "datasets/VariableControlDataSet.h"

namespace zyndata {
namespace {

// -19 to 19 for time steps. Those of residuals end at 9.
constexpr std::size_t residualSteps = 29;
constexpr auto dampingSteps = [] {
  std::array<double, 39> steps{};
  std::iota(steps.begin(), steps.end(), -19);
  return steps;
}();

// It starts at 1 and takes what the model loads.
void prepareDamping(BoundedDoubleValue& damping, std::size_t steps) {
  damping.value = 1;
  damping.numberOfSteps = static_cast<unsigned>(steps);
  damping.setSteps(std::span(dampingSteps).first(steps));
  damping.sliderFlag = false;
  damping.secondFlag = true;
  damping.markedSteps = {0, 19, damping.numberOfSteps - 1};
}

}  // namespace

void ResidualUnitKind::setFromUnitCategory(int category) {
  const auto* const found = std::ranges::find(categories, category);
  if (found != std::end(categories)) index = static_cast<unsigned>(found - categories);
}

VariableData::Residual::Residual(DataSet& owner, unsigned firstId, const UnitProxy* unit)
    : autoValue(owner, firstId, "terminationResidualsAutoValue", unit),
      value(owner, firstId + 1, "terminationResidualsValue", unit, atLeast(1e-15), atMost(1e15)) {
  autoValue.setForceChanged(true);
}

VariableData::VariableData(VariableControlDataSet& owner, unsigned variableKey)
    : VariableData(owner, variableKey, 6545 + idBlockSize * variableKey) {}

VariableData::VariableData(VariableControlDataSet& owner, unsigned variableKey, unsigned firstId)
    : innerIterations(owner, firstId, "innerIterations", atLeast(1), atMost(32767)),
      falseTimeStepType(owner, firstId + 1, "falseTimeStepType"),
      falseTimeStepDamping(owner, firstId + 2, "falseTimeStepDamping"),
      falseTimeStepAutoValue(owner, firstId + 3, "falseTimeStepValue", owner.timeUnit),
      falseTimeStepValue(owner, firstId + 4, "falseTimeStepValue", owner.timeUnit, atLeast(1e-15), atMost(1e15)),
      terminationResidualsType(owner, firstId + 5, "terminationResidualsType"),
      terminationResidualsDamping(owner, firstId + 6, "terminationResidualsDamping"),
      linearRelaxation(owner, firstId + 17, "linearRelaxation", atLeast(0), atMost(1)),
      variableKey_(variableKey) {
  falseTimeStepAutoValue.setForceChanged(true);
  linearRelaxation.isOfView = true;  // at 1 it hides itself
  prepareDamping(falseTimeStepDamping, dampingSteps.size());
  prepareDamping(terminationResidualsDamping, residualSteps);
  unsigned id = firstId + 7;
  for (const int category : ResidualUnitKind::categories) {
    residuals.emplace_back(owner, id, *owner.findUnit(category));
    id += 2;
  }
  for (Property* const member : members()) member->key.qualifier = variableNames[variableKey].name;
  setResidualUnit(ResidualUnitKind::categories[0]);
}

std::vector<Property*> VariableData::members() {
  std::vector<Property*> all = {&innerIterations,
                                &falseTimeStep,
                                &falseTimeStepType,
                                &falseTimeStepDamping,
                                &falseTimeStepAutoValue,
                                &falseTimeStepValue,
                                &terminationResiduals,
                                &terminationResidualsType,
                                &terminationResidualsDamping};
  for (auto& [autoValue, value] : residuals) all.insert(all.end(), {&autoValue, &value});
  all.push_back(&linearRelaxation);
  return all;
}

void VariableData::setResidualUnit(int category) {
  residualUnit_.setFromUnitCategory(category);
  for (unsigned i = 0; i < residuals.size(); ++i) {
    residuals[i].autoValue.setValid(i == residualUnit_.index);
    residuals[i].value.setValid(i == residualUnit_.index);
  }
}

void VariableData::updateVisibility() {
  const std::string_view variable = variableNames[variableKey_].name;
  const bool isSolved = variable != "turbVis" && variable != "density" && variable != "viscosity";
  const bool hasTimeStep = isSolved && variable != "pressure";
  const bool ownTimeStep = falseTimeStepType.isUserSpecified(),
             ownResidual = terminationResidualsType.isUserSpecified();
  show(isSolved, innerIterations, terminationResiduals, terminationResidualsType);
  show(hasTimeStep, falseTimeStep, falseTimeStepType);
  show(hasTimeStep && !ownTimeStep, falseTimeStepDamping, falseTimeStepAutoValue);
  show(hasTimeStep && ownTimeStep, falseTimeStepValue);
  terminationResidualsDamping.setVisible(isSolved && !ownResidual);
  for (unsigned i = 0; i < residuals.size(); ++i) {
    const bool isShown = isSolved && i == residualUnit_.index;
    residuals[i].autoValue.setVisible(isShown && !ownResidual);
    residuals[i].value.setVisible(isShown && ownResidual);
  }
  linearRelaxation.setVisible(!nearlyEqual(linearRelaxation.value, 1));
}

void VariableData::hideAll() {
  for (Property* const member : members()) member->setVisible(false);
}

// All of them: which pair of residuals applies is known only once the model has filled them.
void VariableData::appendTo(LogicalGroup& group) {
  for (Property* const member : members()) group.members.push_back(member);
}

InitialVariableData::InitialVariableData(DataSet& owner, unsigned variableKey, const UnitProxy* unit)
    : initialValue(owner, 7569 + idBlockSize * variableKey),
      value(owner, 7570 + idBlockSize * variableKey, "value", unit),
      solutionSet(owner, 7572 + idBlockSize * variableKey, "solutionSet", ValueType::solutionSet) {
  initialValue.key.qualifier = value.key.qualifier = solutionSet.key.qualifier = variableNames[variableKey].name;
}

void InitialVariableData::updateVisibility() {
  initialValue.setVisible(true);
  value.setVisible(initialValue.value == 1);
  solutionSet.setVisible(initialValue.value == 2);
}

}  // namespace zyndata
