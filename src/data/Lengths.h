// Lengths as the project's user reads them, in its unit.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Vector3D.h"

// The unit that a project has chosen.
struct ChosenLengthUnit {
  template <class Project>  // or who else knows its units
  ChosenLengthUnit(const Project& project) : index(project.getUnitSettings()[0]) {}

  std::uint32_t index;
};

std::string shownLength(double metres, ChosenLengthUnit unit);  // without the unit
std::string shownLengths(const Vector3D& metres, std::string_view between, ChosenLengthUnit unit);
std::string shownSize(const Vector3D& metres, ChosenLengthUnit unit);  // "1 x 2 x 3 m"
std::string lengthUnitOf(ChosenLengthUnit unit);
