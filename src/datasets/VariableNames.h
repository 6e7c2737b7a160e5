// The solver's field variables: their names in settings and their codes in the model. The position in the table is the
// variable's key, by which records of variables are indexed.
#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

#include "data/SolverVariables.h"

namespace zyndata {

struct VariableName {
  std::string_view name = "NO_VARIABLE_NAME";
  unsigned code = 0;
};

inline constexpr VariableName variableNames[] = {
    {"pressure", SolverVariable::pressure},
    {"xVelocity", SolverVariable::xVelocity},
    {"yVelocity", SolverVariable::yVelocity},
    {"zVelocity", SolverVariable::zVelocity},
    {"temperature", SolverVariable::temperature},
    {"concentration1", 8},
    {"concentration2", 9},
    {"concentration3", 10},
    {"concentration4", 11},
    {"concentration5", 12},
    {"concentration6", 84},
    {"concentration7", 85},
    {"concentration8", 86},
    {"concentration9", 87},
    {"concentration10", 88},
    {"concentration11", 89},
    {"concentration12", 90},
    {"concentration13", 91},
    {"concentration14", 92},
    {"concentration15", 93},
    {"keTurb", SolverVariable::turbulentEnergy},
    {"dissTurb", SolverVariable::turbulentDissipation},
    {"generation", SolverVariable::generation},
    {"turbVis", SolverVariable::turbulentViscosity},
    {"density", SolverVariable::density},
    {"viscosity", SolverVariable::viscosity},
    {"potential", SolverVariable::potential},
    {"meltFraction", SolverVariable::meltFraction},
    {"speed", SolverVariable::speed},
    {"xMassFlux", SolverVariable::xMassFlux},
    {"yMassFlux", SolverVariable::yMassFlux},
    {"zMassFlux", SolverVariable::zMassFlux},
    {"magMassFlux", 23},
    {"xHeatFlux", SolverVariable::xHeatFlux},
    {"yHeatFlux", SolverVariable::yHeatFlux},
    {"zHeatFlux", SolverVariable::zHeatFlux},
    {"magHeatFlux", 27},
    {"xGradT", 77},
    {"yGradT", 78},
    {"zGradT", 79},
    {"magGradT", 80},
    {"bn", 76},
    {"sc", 81},
    {"powerDensity", SolverVariable::powerDensity},
};
inline constexpr unsigned noVariable = std::size(variableNames);  // the key of a code without a variable

constexpr bool isConcentration(unsigned code) { return (code >= 8 && code <= 12) || (code >= 84 && code <= 93); }

constexpr unsigned variableKey(unsigned code) {
  const auto* const row = std::ranges::find(variableNames, code, &VariableName::code);
  return static_cast<unsigned>(row - variableNames);
}

}  // namespace zyndata
