// Lengths as the project's user reads them, in its unit.
#pragma once

#include <string>
#include <string_view>

#include "base/Vector3D.h"

class Project;

std::string shownLength(double metres, const Project& project);  // without the unit
std::string shownLengths(const Vector3D& metres, std::string_view between, const Project& project);
std::string shownSize(const Vector3D& metres, const Project& project);  // "1 x 2 x 3 m"
std::string lengthUnitOf(const Project& project);
