/*
 * Works out how much of a grid cell the sloping face of a prism leaves open, from the signed
 * distances of four corners: positive is open, negative solid. evaluate has to fill corners_ and
 * tolerance_ for the current cell before anything is asked of it. edgeFractions turns the corners
 * into open shares of the side faces, and getFaceFraction combines those into the share of the
 * cross-section.
 */
#include "grid/SSSPrismSlopeIterator.h"

#include <cmath>

#include "geometry/PRJPrism.h"

namespace {

constexpr double onFace = 1e-15;  // metres

// The open share of an edge, by how far its ends lie outside.
double openShare(double from, double to) {
  // Wherever this divides, the ends differ in sign, so the divisor is not 0. From 3 to -1 the
  // share is 3 / 4, and from -1 to 3 it is the same.
  if (from >= 0) return to < 0 ? from / (from - to) : 1;
  return to >= 0 ? -to / (from - to) : 0;
}

}  // namespace

std::unique_ptr<SSSBoxCellIterator> PRJPrism::createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid) {
  return std::make_unique<SSSPrismCellIterator>(range, grid, *this);
}

std::unique_ptr<SSSAbstSlopeIterator> PRJPrism::createSlopeCellIterator(const ZYNIntBox& range,
                                                                        GeomGridInterface& grid) {
  return std::make_unique<SSSPrismSlopeIterator>(range, grid, *this);
}

SSSPrismSlopeIterator::SSSPrismSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const PRJPrism& prism)
    : GridSlopeIterator(range, grid, prism) {}

void SSSPrismSlopeIterator::evaluate() {
  // The coordinate along the slope axis stays at the middle of the cell, as the distance does not
  // depend on it.
  Vector3D at = low_ + size_ / 2;
  for (int i = 0; i < 2; ++i) {
    for (int j = 0; j < 2; ++j) {
      at[first_] = low_[first_] + i * size_[first_];
      at[second_] = low_[second_] + j * size_[second_];
      corners_[i][j] = distance(at);
    }
  }
  constexpr double nearFace = 0x1.4p-20;  // of what the cell spans across the face
  tolerance_ = nearFace * (std::abs(normal_[first_]) * size_[first_] + std::abs(normal_[second_]) * size_[second_]);
  for (auto& row : corners_) {
    for (double& corner : row) {
      // An exact 0 makes the shares exactly 0 or 1, so rounding leaves no slivers.
      if (std::abs(corner) < tolerance_) corner = 0;
    }
  }
}

bool SSSPrismSlopeIterator::isCellInside() const {
  // The distance is linear, so its two extreme corners decide for the whole cell.
  const bool against = risesAgainst();
  return corners_[0][against] <= onFace && corners_[1][!against] <= onFace;
}

bool SSSPrismSlopeIterator::isCellOutside() const {
  const bool against = risesAgainst();
  return corners_[0][against] > onFace && corners_[1][!against] > onFace;
}

SSSAbstSlopeIterator::Fractions SSSPrismSlopeIterator::edgeFractions(int side) const {
  Fractions open;
  // A placeholder, which the callers that need the cross-section overwrite.
  open[slope_] = 1;
  open[first_] = openShare(corners_[side][side], corners_[side][!side]);
  open[second_] = openShare(corners_[side][side], corners_[!side][side]);
  return open;
}

double SSSPrismSlopeIterator::getFaceFraction(const Fractions& low, const Fractions& high) const {
  const double one = low[first_] + high[first_], other = low[second_] + high[second_];
  const bool against = risesAgainst();
  // These are the two corners between the extremes. If both are open, a solid triangle is taken
  // off: sums of 1.5 and 1.75 leave 1 - 0.5 * 0.5 * 0.25 = 0.9375. Otherwise the open part is a
  // triangle or a trapezoid, and half the product fits both: shares 0.25 and 0.75 on one axis, 0
  // and 1 on the other, give 0.5.
  const bool atMostACornerIsSolid = corners_[0][!against] >= 0 && corners_[1][against] >= 0;
  return atMostACornerIsSolid ? 1 - (2 - one) * 0.5 * (2 - other) : one * 0.5 * other;
}

SSSAbstSlopeIterator::Fractions SSSPrismSlopeIterator::getLowFaceFractions() const {
  Fractions low = edgeFractions(0);
  low[slope_] = getFaceFraction(low, edgeFractions(1));
  return low;
}

SSSAbstSlopeIterator::Fractions SSSPrismSlopeIterator::getHighFaceFractions() const {
  Fractions high = edgeFractions(1);
  high[slope_] = getFaceFraction(edgeFractions(0), high);
  return high;
}

double SSSPrismSlopeIterator::getCutFaceArea() const {
  const Fractions low = edgeFractions(0), high = edgeFractions(1);
  // The differences between opposite faces are the legs of the cut. A cut from corner to corner of
  // a 4 by 3 section is 5 long.
  return std::hypot(size_[first_] * (high[second_] - low[second_]), size_[second_] * (high[first_] - low[first_])) *
         size_[slope_];
}

// Looks from the corner that both faces of a side share to the other end of the face.
bool SSSPrismSlopeIterator::isFaceCut(int axis, int side) const {
  const bool isFirst = axis == getFirstCrossAxis();
  if (!isFirst && axis != getSecondCrossAxis()) return false;
  const double end = isFirst ? corners_[side][!side] : corners_[!side][side];
  // The sign decides whether an end exactly on the face counts as cut: yes if positive, no if
  // negative. On a slope that rises along both axes, corner 01 ends a low and a high face, and
  // only the high one counts.
  double tolerance = !isFirst && risesAgainst() ? -tolerance_ : tolerance_;
  if (side == 0) tolerance = -tolerance;
  return corners_[side][side] >= 0 ? end < tolerance : end >= -tolerance;
}

bool SSSPrismSlopeIterator::isLowFaceCut(int axis) const { return isFaceCut(axis, 0); }
bool SSSPrismSlopeIterator::isHighFaceCut(int axis) const { return isFaceCut(axis, 1); }

SSSPrismSlopeIterator::CutFaces SSSPrismSlopeIterator::classifyCutFaces() const {
  const int first = getFirstCrossAxis(), second = getSecondCrossAxis();
  const bool low[] = {isLowFaceCut(first), isLowFaceCut(second)},
             high[] = {isHighFaceCut(first), isHighFaceCut(second)};
  if (low[0] && low[1]) return {1, first, second};
  if (high[0] && high[1]) return {2, first, second};
  if ((low[0] && high[0]) || (low[1] && high[1])) return {3, low[0] ? first : second, low[0] ? first : second};
  // The axis whose high face is cut comes first, the one whose low face is cut second.
  return {0, high[0] ? first : second, high[0] ? second : first};
}
