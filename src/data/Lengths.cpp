#include "data/Lengths.h"

#include <cmath>

#include "data/Units.h"
#include "files/NumberText.h"

std::string shownLength(double metres, ChosenLengthUnit unit) {
  constexpr double leftOfATurn = 1e-12;  // metres that stand for none
  double shown = metres;
  zyndata::convertUnits(zyndata::LengthUnit::category, 0, static_cast<int>(unit.index), metres, shown);
  return shownNumber(std::abs(metres) < leftOfATurn ? 0 : shown);
}

std::string shownLengths(const Vector3D& metres, std::string_view between, ChosenLengthUnit unit) {
  std::string text;
  for (int axis = 0; axis < 3; ++axis) text.append(axis == 0 ? "" : between).append(shownLength(metres[axis], unit));
  return text;
}

std::string shownSize(const Vector3D& metres, ChosenLengthUnit unit) {
  return shownLengths(metres, " x ", unit) + ' ' + lengthUnitOf(unit);
}

std::string lengthUnitOf(ChosenLengthUnit unit) {
  return std::string(zyndata::LengthUnit().getValueList()[unit.index].name);
}
