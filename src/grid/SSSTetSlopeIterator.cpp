/*
 * Measures how much of a grid cell the sloping face of a tetrahedron leaves open. evaluate settles
 * cells on one side of the plane at once; for the others it adds up solid lengths into areas with
 * solidArea, and areas into a volume, and stores the open remainders that the getters return. The
 * area of the cut itself is not sampled: getCutFaceArea clips a polygon of the plane to the cell.
 */
#include "grid/SSSTetSlopeIterator.h"

#include <algorithm>
#include <cmath>

#include "geometry/PRJTet.h"

namespace {

constexpr int samples = 10;

double openFraction(double solid, double whole) {
  const double open = 1 - solid / whole;
  // Sums that miss the whole by rounding, or slightly exceed it, count as entirely solid.
  return open < 1e-10 ? 0 : open;
}

// What of a polygon lies on the positive side of a coordinate's limit, or on the negative one.
std::vector<Vector3D> cutOff(const std::vector<Vector3D>& polygon, int i, double limit, double side) {
  std::vector<Vector3D> kept;
  for (std::size_t k = 0; k < polygon.size(); ++k) {
    const Vector3D &from = polygon[k], &to = polygon[(k + 1) % polygon.size()];
    const double a = (from[i] - limit) * side, b = (to[i] - limit) * side;
    if (a >= 0) kept.push_back(from);
    // Only ends strictly on opposite sides add a crossing, so a corner on the limit is not added
    // twice. With a = 3 and b = -1 the crossing lies 3 / 4 of the way along.
    if ((a > 0 && b < 0) || (a < 0 && b > 0)) kept.push_back(from + (to - from) * (a / (a - b)));
  }
  return kept;
}

}  // namespace

std::unique_ptr<SSSBoxCellIterator> PRJTet::createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid) {
  return std::make_unique<SSSTetCellIterator>(range, grid, *this);
}

std::unique_ptr<SSSAbstSlopeIterator> PRJTet::createSlopeCellIterator(const ZYNIntBox& range, GeomGridInterface& grid) {
  return std::make_unique<SSSTetSlopeIterator>(range, grid, *this);
}

SSSTetSlopeIterator::SSSTetSlopeIterator(const ZYNIntBox& range, GeomGridInterface& grid, const PRJTet& tet)
    : GridSlopeIterator(range, grid, tet) {}

void SSSTetSlopeIterator::evaluate() {
  double nearest = distance(low_), farthest = nearest;
  // Starting at the low corner, negative parts of the normal lead to the nearest corner and the
  // others to the farthest. With distance 0.5, normal (0.6, -0.8, 0) and sides of 1, they are -0.3
  // and 1.1, so the plane cuts the cell.
  for (int i = 0; i < 3; ++i) (normal_[i] < 0 ? nearest : farthest) += normal_[i] * size_[i];
  if (nearest >= 0 || farthest <= 0) {
    openVolume_ = nearest >= 0;
    openLow_.fill(openVolume_);
    openHigh_.fill(openVolume_);
    return;
  }

  // Read by column: the face across faces[k] is sampled in strips over across[k], each measured
  // along along[k].
  const int across[] = {first_, second_, first_}, along[] = {second_, slope_, slope_},
            faces[] = {slope_, first_, second_};
  for (int face = 0; face < 3; ++face) {
    const int i = faces[face];
    const double area = size_[across[face]] * size_[along[face]];
    Vector3D start = low_;
    openLow_[i] = openFraction(solidArea(start, across[face], along[face]), area);
    start[i] += size_[i];
    openHigh_[i] = openFraction(solidArea(start, across[face], along[face]), area);
  }
  double solidVolume = 0;
  const double step = size_[second_] / samples;
  for (int k = 0; k < samples; ++k) {
    Vector3D start = low_;
    // Each slice is taken at its middle and stands for its full thickness.
    start[second_] += (k + 0.5) * step;
    solidVolume += solidArea(start, first_, slope_) * step;
  }
  openVolume_ = openFraction(solidVolume, size_.x * size_.y * size_.z);
}

// Of the way through the cell along an axis.
double SSSTetSlopeIterator::solidLength(const Vector3D& start, int along) const {
  const double outside = distance(start), rise = normal_[along], length = size_[along];
  // A plane parallel to the axis has no crossing to divide for, so the line is solid throughout or
  // not at all.
  if (rise == 0) return outside <= 0 ? length : 0;
  // Outside -0.3 with rise 0.6 crosses at 0.5, and what lies before that is solid. With a falling
  // distance the solid part lies behind the crossing. Clamping turns a crossing beyond the cell
  // into all or nothing.
  const double crossing = std::clamp(-outside / rise, 0.0, length);
  return rise > 0 ? crossing : length - crossing;
}

double SSSTetSlopeIterator::solidArea(Vector3D start, int across, int along) const {
  const double step = size_[across] / samples, low = start[across];
  double area = 0;
  for (int k = 0; k < samples; ++k) {
    start[across] = low + (k + 0.5) * step;
    area += solidLength(start, along) * step;
  }
  return area;
}

// The part of the plane that lies over the cell, seen along the axis that it crosses most steeply, without what is
// below or above the cell.
double SSSTetSlopeIterator::getCutFaceArea() const {
  int steep = 0;
  for (int i = 1; i < 3; ++i) {
    // The largest part of the normal keeps the division below well away from 0.
    if (std::abs(normal_[i]) > std::abs(normal_[steep])) steep = i;
  }
  if (normal_[steep] == 0) return 0;
  std::vector<Vector3D> polygon;  // seen from the cell's low corner
  // The corners go round in a ring, since cutOff and the area take neighbours in the list as
  // joined by an edge.
  for (const auto& [one, other] : {std::pair(0, 0), std::pair(1, 0), std::pair(1, 1), std::pair(0, 1)}) {
    Vector3D corner;
    corner[cyclicIndex(steep, 1)] = one * size_[cyclicIndex(steep, 1)];
    corner[cyclicIndex(steep, 2)] = other * size_[cyclicIndex(steep, 2)];
    // Moves the corner along the steep axis to where the distance is 0.
    corner[steep] = -distance(low_ + corner) / normal_[steep];
    polygon.push_back(corner);
  }
  polygon = cutOff(cutOff(polygon, steep, 0, 1), steep, size_[steep], -1);
  return std::abs(polygonProjectedArea(normal_, polygon));
}
