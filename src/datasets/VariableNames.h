// The solver's field variables: their names in settings and their codes in the model. The position in the table is the
// variable's key, by which records of variables are indexed.
#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

namespace zyndata {

struct VariableName {
  std::string_view name = "NO_VARIABLE_NAME";
  unsigned code = 0;
};

inline constexpr VariableName variableNames[] = {{"pressure", 1},
                                                 {"xVelocity", 2},
                                                 {"yVelocity", 3},
                                                 {"zVelocity", 4},
                                                 {"temperature", 7},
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
                                                 {"keTurb", 5},
                                                 {"dissTurb", 6},
                                                 {"generation", 16},
                                                 {"turbVis", 15},
                                                 {"density", 13},
                                                 {"viscosity", 14},
                                                 {"potential", 104},
                                                 {"meltFraction", 111},
                                                 {"speed", 19},
                                                 {"xMassFlux", 20},
                                                 {"yMassFlux", 21},
                                                 {"zMassFlux", 22},
                                                 {"magMassFlux", 23},
                                                 {"xHeatFlux", 24},
                                                 {"yHeatFlux", 25},
                                                 {"zHeatFlux", 26},
                                                 {"magHeatFlux", 27},
                                                 {"xGradT", 77},
                                                 {"yGradT", 78},
                                                 {"zGradT", 79},
                                                 {"magGradT", 80},
                                                 {"bn", 76},
                                                 {"sc", 81},
                                                 {"powerDensity", 82}};
inline constexpr unsigned noVariable = std::size(variableNames);  // the key of a code without a variable

constexpr bool isConcentration(unsigned code) { return (code >= 8 && code <= 12) || (code >= 84 && code <= 93); }

constexpr unsigned variableKey(unsigned code) {
  const auto* const row = std::ranges::find(variableNames, code, &VariableName::code);
  return static_cast<unsigned>(row - variableNames);
}

}  // namespace zyndata
