#include "geometry/PRJCuboid.h"

#include <cmath>
#include <limits>
#include <ostream>

#include "base/Axis.h"

namespace {

const ZYNDoubleBox& unitCube() {
  static const ZYNDoubleBox cube(0, 1, 0, 1, 0, 1);
  return cube;
}

// The step that gives a box a new size around a fixed point. Requests are settled one after the other, and each is
// compared with the others only while these are below `largest`.
Transform3D resizing(const Vector3D& anchor, Vector3D now, Vector3D wanted, double largest) {
  for (int i = 0; i < 3; ++i) {
    const double size = std::abs(wanted[i]);
    const double one = std::abs(wanted[cyclicIndex(i, 1)]), other = std::abs(wanted[cyclicIndex(i, 2)]);
    const bool isNothing = one < largest && other < largest && 1e-8 * std::hypot(one, other) > size;
    if (nearlyZero(size) || isNothing || now[i] == 0) now[i] = wanted[i] = 1;
  }
  const Vector3D factors{wanted.x / now.x, wanted.y / now.y, wanted.z / now.z};
  return Transform3D::makeTranslation(-anchor) * Transform3D::makeScaling(factors) *
         Transform3D::makeTranslation(anchor);
}

}  // namespace

PRJCuboid::PRJCuboid(const ObjectRecord& record)
    : PRJTransfObj(record),
      collapsedTo_(static_cast<int>(record.collapsedTo)),
      collapseDirection_(static_cast<int>(record.collapseDirection)) {}

PRJCuboid::PRJCuboid(const EntityRecord& record, const Vector3D& position, const Vector3D& size)
    : PRJTransfObj(record) {
  composeRelativeTransform(Transform3D::makeScaling(size) * Transform3D::makeTranslation(position));
}

std::ostream& PRJCuboid::print(std::ostream& stream) const {
  return PRJTransfObj::print(stream) << "CollapsedTo - " << collapsedTo_ << "\nCollDirn - " << collapseDirection_
                                     << '\n';
}

ZYNDoubleBox PRJCuboid::getLocalBoundingBox() {
  if (collapsedTo_ == 0 || collapseDirection_ == 0) return unitCube();
  Vector3D low, high{1, 1, 1};
  if (const int i = axisToIndex(collapseDirection_); i >= 0) {
    low[i] = high[i] = collapsedTo_ == 2 ? 0.5 : collapsedTo_ == 3 ? 1 : 0;
  }
  return ZYNDoubleBox::fromCorners(low, high, true, collapseDirection_);
}

ZYNDoubleBox PRJCuboid::getRelativeExtentBox() { return unitCube().transformed(getRelativeTransform()); }

Vector3D PRJCuboid::getRelativeExtentSize() {
  const Vector3D diagonal = getRelativeTransform().transformDirection({1, 1, 1});
  return {std::abs(diagonal.x), std::abs(diagonal.y), std::abs(diagonal.z)};
}

ZYNDoubleBox PRJCuboid::computeGlobalExtentBox() { return toGlobalBox(unitCube()); }

void PRJCuboid::setRelativeSize(const Vector3D& size, int mode) {
  const Vector3D anchor = mode == 1 ? getRelativeOrigin() : getRelativeExtentBox().lowerCorner();
  applyTransform(resizing(anchor, getRelativeExtentSize(), size, std::numeric_limits<double>::infinity()));
}

void PRJCuboid::setGlobalSize(const Vector3D& size, int mode) {
  constexpr double largestRequest = 1e9;
  const ZYNDoubleBox box = computeGlobalExtentBox();
  const Vector3D anchor = mode == 1 ? getGlobalOrigin() : box.lowerCorner();
  applyGlobalTransform(resizing(anchor, box.size(), size, largestRequest));
}

bool PRJCuboid::applyAreaFactor(double& power) {
  const Vector3D size = getGlobalSize();
  double plate = 1;
  for (int i = 0; i < 3; ++i) plate *= size[i] == 0 ? 1 : size[i];
  const bool isBox = size.x != 0 && size.y != 0 && size.z != 0;
  power *= isBox ? 2 * (size.x * size.y + size.x * size.z + size.y * size.z) : plate;
  return true;
}
