#include "geometry/UnitShape.h"

#include <limits>

#include "datasets/LocationDataSet.h"

namespace {

// What a unit box spans along the axes of the frame that its transform leads to, seen from its origin. A turn leaves a
// rounding error in place of 0, which is no extent, however large the edge is. A flat box has two edges.
struct Span {
  Span(const Transform3D& place, bool isFlat) : edges(isFlat ? 2 : 3) {
    for (int edge = 0; edge < edges; ++edge) {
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

  int edges;
  Vector3D low, high;
};

// The transform after it was stretched to a size along the axes of that frame. With mode 1 the origin stays, otherwise
// the lower corner. An axis with no extent, or with the size that it has, stays as it is to the last bit.
Transform3D resized(const Transform3D& place, const Span& span, const Vector3D& size, int mode) {
  const Vector3D now = span.size();
  Transform3D::Rows edges{place.row(0), place.row(1), place.row(2)};
  Vector3D origin = place.translation();
  for (int i = 0; i < 3; ++i) {
    if (now[i] < std::numeric_limits<float>::min() || size[i] == now[i]) continue;
    for (int edge = 0; edge < span.edges; ++edge) {
      edges[edge][i] = Span::along(place.row(edge), i) / now[i] * size[i];
    }
    if (mode != 1) origin[i] += span.low[i] - span.low[i] / now[i] * size[i];
  }
  return {edges, origin, place.scale()};
}

}  // namespace

UnitShape::UnitShape(const EntityRecord& record, const Vector3D& position, const Vector3D& size)
    : PRJTransfObj(record) {
  composeRelativeTransform(Transform3D::makeScaling(size) * Transform3D::makeTranslation(position));
}

ZYNDoubleBox UnitShape::getLocalBoundingBox() {
  static const ZYNDoubleBox cube(0, 1, 0, 1, 0, 1), square(0, 1, 0, 1, 0, 0, true, 3);
  return isFlat() ? square : cube;
}

ZYNDoubleBox UnitShape::getRelativeExtentBox() {
  return Span(getRelativeTransform(), isFlat()).boxAt(getRelativeTransform().translation());
}

Vector3D UnitShape::getRelativeExtentSize() { return Span(getRelativeTransform(), isFlat()).size(); }

ZYNDoubleBox UnitShape::computeGlobalExtentBox() {
  const Transform3D global = getGlobalTransform();
  return Span(global, isFlat()).boxAt(global.translation());
}

void UnitShape::setRelativeSize(const Vector3D& size, int mode) {
  const Span span(getRelativeTransform(), isFlat());
  setRelativeTransform(resized(getRelativeTransform(), span, settled(size, span.size(), false), mode));
  moved();
}

void UnitShape::setGlobalSize(const Vector3D& size, int mode) {
  const Transform3D global = getGlobalTransform(), back = getCumulativeTransform().inverse();
  const Span span(global, isFlat());
  const Transform3D larger = resized(global, span, settled(size, span.size(), true), mode);
  const Vector3D shift = back.transformDirection(larger.translation() - global.translation());
  setRelativeTransform((larger * back).withTranslation(getRelativeTransform().translation() + shift));
  moved();
}

Vector3D UnitShape::settled(const Vector3D& wanted, const Vector3D& now, bool) const {
  Vector3D size = now;
  for (int i = 0; i < 3; ++i) {
    if (wanted[i] > 0 && !nearlyZero(wanted[i])) size[i] = wanted[i];
  }
  return size;
}

void UnitShape::offerSettings(zyndata::LocationDataSet& set) const {
  PRJTransfObj::offerSettings(set);
  if (!canCollapse()) set.collapse.setValid(false);
}
