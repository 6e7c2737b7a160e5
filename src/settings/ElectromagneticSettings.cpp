/*
 * Turns the axis and direction codes of the electromagnetic model into axis numbers, and keeps the
 * output lists sorted without near duplicates. Components within epsilon of zero count as zero
 * throughout.
 */
#include "settings/ElectromagneticSettings.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "records/RecordExchange.h"

namespace {

bool isZero(double component) { return std::abs(component) < std::numeric_limits<double>::epsilon(); }

int countZeros(const Vector3D& v) { return isZero(v.x) + isZero(v.y) + isZero(v.z); }

int firstAxisOf(const Vector3D& v) {
  for (int index = 0; index < 3; ++index) {
    if (std::abs(v[index]) > std::numeric_limits<double>::epsilon()) return indexToAxis(index);
  }
  return 0;
}

auto isNear(float value) {
  return [value](float other) { return nearlyEqual(value, other); };
}

}  // namespace

int PRJEMModelData::getDirectionAxis() const {
  // Codes 0 to 5 stand in pairs for the axes: 3 / 2 = 1, the index of y.
  if (data.directionCode < 6) return indexToAxis(static_cast<int>(data.directionCode / 2));
  const Vector3D direction = getDirection();
  return data.directionCode == 6 && countZeros(direction) == 2 ? firstAxisOf(direction) : 0;
}

int PRJEMModelData::getPerpendicularAxis() const {
  if (data.directionFlag == 0) return static_cast<int>(data.axis);
  Vector3D axis;
  // Without a valid axis the vector stays zero, so the cross product is zero and the result 0.
  if (const int index = axisToIndex(static_cast<int>(data.axis)); index >= 0) axis[index] = 1;
  return firstAxisOf(axis.cross(getDirection()));
}

bool PRJEMModelData::isDirectionValid() const {
  // Exactly one component may be zero: (1, 1, 0) passes, (1, 0, 0) and (1, 1, 1) do not.
  return data.directionFlag == 0 || data.directionCode != 6 || countZeros(getDirection()) == 1;
}

void PRJEMCOutputLists::add(std::vector<float>& values, float value) {
  // The binary search relies on the ascending order, which inserting at its result preserves.
  if (std::ranges::none_of(values, isNear(value))) values.insert(std::ranges::upper_bound(values, value), value);
}

void PRJEMCOutputLists::remove(std::vector<float>& values, float value) { std::erase_if(values, isNear(value)); }

void PRJEMCOutputLists::exchangeRecords(RecordExchange& x) {
  x("outputValues1", first_);
  x("outputValues2", second_);
  std::array words{firstWord, secondWord};
  x("outputWords", words);
  if (x.isReading()) firstWord = words[0], secondWord = words[1];
}
