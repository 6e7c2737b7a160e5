// How smart parts are resized, their boxes and their grid.
#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/OwnSize.h"

// Replaces sides that are zero, negative or vanishingly small beside the other two by the present
// ones. Wanted (1, 0, 1) with a present y of 4 gives (1, 4, 1). Sides are settled in turn, so a
// later one is compared with those already replaced.
Vector3D settledSize(Vector3D wanted, const Vector3D& now) {
  for (int i = 0; i < 3; ++i) {
    const double others = std::hypot(wanted[cyclicIndex(i, 1)], wanted[cyclicIndex(i, 2)]);
    if (nearlyZero(wanted[i]) || 1e-8 * others > wanted[i]) wanted[i] = now[i];
  }
  return wanted;
}

// Finds the sides of the part whose turned box has the wanted extent. If each axis is reached by
// one side only, the inverse transform gives the answer directly. Otherwise it starts from the
// present size and approaches step by step.
Vector3D ownSizeFor(const Vector3D& wanted, const Vector3D& before, const Transform3D& outward) {
  constexpr double rounding = 1e-12;
  constexpr int mostSteps = 10000;  // so many are needed near 45 degrees
  const auto reachAlong = [&outward](int i) {
    return Vector3D(std::abs(outward.row(0)[i]), std::abs(outward.row(1)[i]), std::abs(outward.row(2)[i])) *
           std::abs(outward.scale());
  };
  const Vector3D reaches[] = {reachAlong(0), reachAlong(1), reachAlong(2)};
  const bool isSquare = std::ranges::all_of(reaches, [](const Vector3D& reach) {
    const double most = std::max({reach.x, reach.y, reach.z});
    return reach.x + reach.y + reach.z - most <= rounding * most;
  });
  Vector3D own = isSquare ? outward.inverse().transformDirection(wanted) : before;
  double missing = isSquare ? 0 : 1;
  for (int step = 0; step < mostSteps && missing > rounding; ++step) {
    missing = 0;
    for (int i = 0; i < 3; ++i) {
      // Each step corrects one axis exactly along its own reach, which disturbs the others a
      // little; the rounds go on until the largest relative error is within rounding. It divides
      // by the wanted size, so that must have gone through settledSize.
      const double more = wanted[i] - reaches[i].dot(own);
      own += reaches[i] * (more / reaches[i].dot(reaches[i]));
      missing = std::max(missing, std::abs(more) / wanted[i]);
    }
  }
  for (int i = 0; i < 3; ++i) {
    // The inverse may turn a side negative, where only its length counts. In the stepwise case a
    // negative side means that no such box exists, and it becomes 0. Sides that hardly differ keep
    // their exact old value.
    own[i] = isSquare ? std::abs(own[i]) : std::max(own[i], 0.);
    if (nearlyEqual(own[i], before[i])) own[i] = before[i];
  }
  return own;
}

void GOGenericObject::setRelativeSize(const Vector3D& size, int mode) { takeSize(size, mode, false); }

bool GOGenericObject::takeGlobalSize(const Vector3D& size, int mode) { return takeSize(size, mode, true); }

bool GOGenericObject::takeSize(const Vector3D& size, int mode, bool global) {
  const Transform3D outward = global ? getGlobalTransform() : getRelativeTransform();
  const ZYNDoubleBox extent = global ? computeGlobalExtentBox() : getRelativeExtentBox();
  const Vector3D wanted = settledSize(size, extent.size());

  const ZYNDoubleBox local = getLocalBoundingBox();
  const Vector3D own = ownSizeFor(wanted, local.size(), outward);
  constexpr double most = std::numeric_limits<float>::max();  // that all parts can keep
  // The test is written as a negation so that a side that is not a number fails it as well.
  if (!(own.x <= most && own.y <= most && own.z <= most)) return false;
  if (mode != 0) {  // the origin stays, also of a part that moves when it is resized
    const Transform3D place = getRelativeTransform();
    if (!resizeBox(own)) return false;
    if (getRelativeTransform().toPlainRecord() != place.toPlainRecord()) setRelativeTransform(place);
    return true;
  }

  // The lower corner of the box stays: where that is another corner of the part, the part moves.
  const ZYNDoubleBox box = local.transformed(outward);
  const Vector3D corner = outward.transformPoint(local.lowerCorner());
  Vector3D shift;
  // Worked out before the resize, from the old box. A part turned by half a turn may span -2 to 0;
  // widened to 3 it would span -3 to 0. The shift of 3 - 2 = 1 brings it to -2 to 1, so the lower
  // corner stays.
  for (int i = 0; i < 3; ++i) shift[i] = nearlyEqual(corner[i], box.lo[i]) ? 0 : wanted[i] - box.size()[i];
  if (!resize(own)) return false;
  global ? translate(shift) : translateLocal(shift);
  return true;
}

bool GOGenericObject::hasThinFlags() const {
  return PRJComposite::hasThinFlags() ||
         std::ranges::any_of(primitives(), [](const auto& child) { return child->hasThinFlags(); });
}

// Null if the part has no localized space of its own, or if its grid is left to its primitives.
Interface::IProperty* GOGenericObject::getOwnerGridConstraint(int axis, uint32_t mode) const {
  const PRJTransfObj* const space = isDecomposableForGrid() ? nullptr : grid.localizedSpace;
  return space ? space->getGridConstraintAttribute(axis, mode) : nullptr;
}
