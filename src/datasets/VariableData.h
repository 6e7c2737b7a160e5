// The settings of one solver variable within the variable-control data set: how the solver steps, stops and relaxes it,
// and what it starts from. Each setting carries the name of its variable, which tells it from those of the others.
//
// Some stand several times under one name. The time step does once as worked out and once as the user gives it. The
// residual does for each unit that one can have, and only the pair in the variable's own unit applies.
#pragma once

#include <deque>

#include "data/BoundedDoubleValue.h"
#include "data/DataSet.h"
#include "data/SplitterProperty.h"
#include "data/StringProperty.h"
#include "data/Units.h"
#include "datasets/InitialValueEnums.h"
#include "datasets/SolverEnums.h"

namespace zyndata {

class VariableControlDataSet;

// The unit of a variable's residual, by its position among those that there are.
struct ResidualUnitKind {
  static constexpr int categories[] = {PowerUnit::category, MassFlowrateUnit::category, ForceUnit::category,
                                       PowerDissipationUnit::category, CurrentUnit::category};
  unsigned index = 0;

  void setFromUnitCategory(int category);  // another category changes nothing
};

struct VariableData {
  static constexpr unsigned idBlockSize = 18;

  // The variable's key is its position in `variableNames`.
  VariableData(VariableControlDataSet& owner, unsigned variableKey);

  struct Residual {
    Residual(DataSet& owner, unsigned firstId, const UnitProxy* unit);
    Number autoValue, value;
  };

  Count innerIterations;
  SplitterProperty falseTimeStep{"falseTimeStep"};
  AutoUserTypeEnum falseTimeStepType;
  BoundedDoubleValue falseTimeStepDamping;
  Number falseTimeStepAutoValue, falseTimeStepValue;
  SplitterProperty terminationResiduals{"terminationResiduals"};
  AutoUserTypeEnum terminationResidualsType;
  BoundedDoubleValue terminationResidualsDamping;
  std::deque<Residual> residuals;  // one for each category of ResidualUnitKind
  Number linearRelaxation;

  // The variable's settings entity says this before it fills or applies them.
  void setResidualUnit(int category);
  const ResidualUnitKind& getResidualUnit() const { return residualUnit_; }

  void updateVisibility();
  void hideAll();
  void appendTo(LogicalGroup& group);

 private:
  VariableData(VariableControlDataSet& owner, unsigned variableKey, unsigned firstId);
  std::vector<Property*> members();

  unsigned variableKey_;
  ResidualUnitKind residualUnit_;
};

struct InitialVariableData {
  static constexpr unsigned idBlockSize = 4;

  InitialVariableData(DataSet& owner, unsigned variableKey, const UnitProxy* unit);

  InitialValueTypeEnum initialValue;
  Number value;
  StringProperty solutionSet;

  void updateVisibility();
  void hideAll() { show(false, initialValue, value, solutionSet); }
  void appendTo(LogicalGroup& group) { append(group, initialValue, value, solutionSet); }
};

}  // namespace zyndata
