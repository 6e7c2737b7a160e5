// In which cells a result of the solver counts, by its variable code. A few variables are read from the field of
// another one: temperatures of the solid and of the fluid from that of all cells.
#pragma once

#include <cstdint>

#include "data/SolverVariables.h"

constexpr std::uint32_t mapFieldVariableCode(std::uint32_t code) {
  return code == 130 || code == 131 ? SolverVariable::temperature : code;
}

constexpr bool isSolidOnlyVariable(std::uint32_t code) {
  return (code >= 104 && code <= 111) || (code >= 120 && code <= 122) || code == 130;
}

constexpr bool isFluidOnlyVariable(std::uint32_t code) {
  constexpr struct {
    std::uint32_t first, last;
  } ranges[] = {{1, 6}, {8, 12}, {14, 16}, {19, 23}, {29, 35}, {65, 72}, {75, 75}, {83, 103}, {123, 123}, {131, 132}};
  for (const auto& range : ranges) {
    if (code >= range.first && code <= range.last) return true;
  }
  return false;
}
