/*
 * Turns lengths held in metres into text in the project's unit; the number and the unit's name
 * both go by the same entry of its unit settings, so they agree.
 */
#include "Lengths.h"

#include <cmath>

#include "data/Units.h"
#include "files/NumberText.h"
#include "project/Project.h"

namespace {

constexpr int lengthCategory = 0;
constexpr double leftOfATurn = 1e-12;  // metres that stand for none

}  // namespace

std::string shownLength(double metres, const Project& project) {
  double shown = metres;
  zyndata::convertUnits(lengthCategory, 0, static_cast<int>(project.getUnitSettings()[lengthCategory]), metres, shown);
  // The test is on the metres, so it is the same in each unit. What rounding leaves, as in 0.3 - 3
  // * 0.1 = -5.6e-17, is shown as 0.
  return shownNumber(std::abs(metres) < leftOfATurn ? 0 : shown);
}

std::string shownLengths(const Vector3D& metres, std::string_view between, const Project& project) {
  std::string text;
  for (int axis = 0; axis < 3; ++axis) {
    text.append(axis == 0 ? "" : between).append(shownLength(metres[axis], project));
  }
  return text;
}

std::string shownSize(const Vector3D& metres, const Project& project) {
  return shownLengths(metres, " x ", project) + ' ' + lengthUnitOf(project);
}

std::string lengthUnitOf(const Project& project) {
  return std::string(zyndata::LengthUnit().getValueList()[project.getUnitSettings()[lengthCategory]].name);
}
