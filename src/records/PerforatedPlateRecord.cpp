/*
 * Derives the area, perimeter and limiting frequency of a hole from its type and size, and checks
 * that the pattern fits the plate. An unknown type gives 0 as frequency.
 */
#include "records/PerforatedPlateRecord.h"

#include <algorithm>
#include <numbers>

namespace {

// The order matters: getHoleFrequency uses these numbers as indices into ofHole.
enum HoleType : uint32_t { square, roundHole, hexagonal };

}  // namespace

float PerforatedPlateRecord::getHoleArea() const {
  const double area = static_cast<double>(holeSize) * holeSize;
  switch (holeType) {
    case square:
      return static_cast<float>(area);
    case roundHole:
      return static_cast<float>(std::numbers::pi * area / 4);
    case hexagonal:
      // Six equilateral triangles on the side: 0.01 m gives about 0.00026 square metres.
      return static_cast<float>(3 * area * std::numbers::sqrt3 / 2);
    default:
      return 1;
  }
}

float PerforatedPlateRecord::getHolePerimeter() const {
  switch (holeType) {
    case square:
      return 4 * holeSize;
    case roundHole:
      return static_cast<float>(std::numbers::pi * holeSize);
    case hexagonal:
      return 6 * holeSize;
    default:
      return 1;
  }
}

float PerforatedPlateRecord::getHoleFrequency() const {
  constexpr double toMHz = 1e-6, ofHole[] = {2.3984e8 / 2, 7.028e7, 7.732e7};
  // A square hole of 0.05 m gives 1.1992e8 / 0.05 Hz, or 2398.4 MHz.
  return holeType < std::size(ofHole) ? static_cast<float>(ofHole[holeType] / holeSize * toMHz) : 0;
}

bool PerforatedPlateRecord::holesFitPlate() const {
  return std::min(sizeX, sizeY) >= std::max({holeSize, pitchX, pitchY});
}
