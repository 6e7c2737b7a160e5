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

// What a unit box spans along the axes of the frame that its transform leads to, seen from its origin. A turn leaves a
// rounding error in place of 0, which is no extent, however large the edge is.
struct Span {
  explicit Span(const Transform3D& place) {
    for (int edge = 0; edge < 3; ++edge) {
      for (int i = 0; i < 3; ++i) {
        const double part = along(place.row(edge), i) * place.scale();
        (part < 0 ? low : high)[i] += part;
      }
    }
  }
  static double along(const Vector3D& edge, int i) {
    constexpr double rounding = 1e-12;
    return edge[i] * edge[i] <= rounding * rounding * edge.dot(edge) ? 0 : edge[i];
  }
  Vector3D size() const { return high - low; }
  ZYNDoubleBox boxAt(const Vector3D& origin) const { return ZYNDoubleBox::fromCorners(origin + low, origin + high); }

  Vector3D low, high;
};

// The transform after it was stretched to a size along the axes of that frame. With mode 1 the origin stays, otherwise
// the lower corner. An axis with no extent, or with the size that it has, stays as it is to the last bit.
Transform3D resized(const Transform3D& place, const Vector3D& size, int mode) {
  const Span span(place);
  const Vector3D now = span.size();
  Transform3D::Rows edges{place.row(0), place.row(1), place.row(2)};
  Vector3D origin = place.translation();
  for (int i = 0; i < 3; ++i) {
    if (now[i] == 0 || size[i] == now[i]) continue;
    for (int edge = 0; edge < 3; ++edge) edges[edge][i] = Span::along(place.row(edge), i) / now[i] * size[i];
    if (mode != 1) origin[i] += span.low[i] - span.low[i] / now[i] * size[i];
  }
  return {edges, origin, place.scale()};
}

// The sizes that are asked for, where a request that is nearly nothing, also beside the others, leaves its axis as it
// is. Requests are settled one after the other, one that is passed over counting as 1, and are compared with the others
// only while these are below `largest`.
Vector3D settled(Vector3D wanted, Vector3D now, double largest = std::numeric_limits<double>::infinity()) {
  for (int i = 0; i < 3; ++i) {
    const double size = std::abs(wanted[i]);
    const double one = std::abs(wanted[cyclicIndex(i, 1)]), other = std::abs(wanted[cyclicIndex(i, 2)]);
    const bool isNothing = one < largest && other < largest && 1e-8 * std::hypot(one, other) > size;
    if (nearlyZero(size) || isNothing || now[i] == 0) {
      wanted[i] = 1;
    } else {
      now[i] = wanted[i];
    }
  }
  return now;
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

ZYNDoubleBox PRJCuboid::getRelativeExtentBox() {
  return Span(getRelativeTransform()).boxAt(getRelativeTransform().translation());
}

Vector3D PRJCuboid::getRelativeExtentSize() { return Span(getRelativeTransform()).size(); }

ZYNDoubleBox PRJCuboid::computeGlobalExtentBox() {
  const Transform3D global = getGlobalTransform();
  return Span(global).boxAt(global.translation());
}

void PRJCuboid::setRelativeSize(const Vector3D& size, int mode) {
  setRelativeTransform(resized(getRelativeTransform(), settled(size, getRelativeExtentSize()), mode));
  moved();
}

void PRJCuboid::setGlobalSize(const Vector3D& size, int mode) {
  constexpr double largestRequest = 1e9;
  const Transform3D global = getGlobalTransform(), back = getCumulativeTransform().inverse();
  const Transform3D larger = resized(global, settled(size, Span(global).size(), largestRequest), mode);
  const Vector3D shift = back.transformDirection(larger.translation() - global.translation());
  setRelativeTransform((larger * back).withTranslation(getRelativeTransform().translation() + shift));
  moved();
}

bool PRJCuboid::applyAreaFactor(double& power) {
  const Vector3D size = getGlobalSize();
  double plate = 1;
  for (int i = 0; i < 3; ++i) plate *= size[i] == 0 ? 1 : size[i];
  const bool isBox = size.x != 0 && size.y != 0 && size.z != 0;
  power *= isBox ? 2 * (size.x * size.y + size.x * size.z + size.y * size.z) : plate;
  return true;
}
