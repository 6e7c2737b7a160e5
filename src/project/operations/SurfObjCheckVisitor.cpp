/*
 * Compares global boxes to tell what one object rests on. The constructor stores the box of that
 * object, and each accepted visit intersects it with the box, or a face, of the visited object. If
 * the shared part equals the whole stored box within tolerance, the pointer for that kind of host
 * is overwritten. `getFaceOn` is meant for afterwards, with a host that was found.
 */
#include "project/operations/SurfObjCheckVisitor.h"

#include <algorithm>
#include <cmath>

#include "base/NearlyEqual.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidPrism.h"

SurfObjCheckVisitor::SurfObjCheckVisitor(PRJTransfObj& object, double tolerance)
    : object_(object), tolerance_(tolerance), box_(object.getGlobalBox()) {
  box_.tolerance = tolerance;
  for (auto* const bounds : {&box_.lo, &box_.hi}) {  // a turn leaves a hair in place of 0
    for (double& bound : *bounds) bound = nearlyZero(bound) ? 0 : bound;
  }
}

// Works for a box with a flat axis only; others get 0. With index 2, the low bound of the host
// gives face 2 * 2 + 2 = 6 and the high one 5, which `toLocalFace` then turns into the host's own
// numbering.
int SurfObjCheckVisitor::getFaceOn(PRJTransfObj* other) const {
  const int i = axisToIndex(box_.axis);
  if (!other || i < 0) return 0;
  const ZYNDoubleBox global = other->getGlobalBox();
  const int face = nearlyEqual(box_.lo[i], global.lo[i])   ? 2 * i + 2
                   : nearlyEqual(box_.lo[i], global.hi[i]) ? 2 * i + 1
                                                           : 0;
  return other->toLocalFace(face);
}

// Whether what the object shares with another one is the whole of it.
bool SurfObjCheckVisitor::isWithinTolerance(ZYNDoubleBox& shared) const {
  shared.tolerance = tolerance_;
  if (!shared.valid) return false;
  const auto ofShared = shared.getAbsoluteTolerance(), own = box_.getAbsoluteTolerance();
  for (int i = 0; i < 3; ++i) {
    const double allowed = std::max(ofShared[i], own[i]);
    // The negated `<=` also rejects a bound that is NaN, which a plain `>` would let through.
    if (!(std::abs(shared.lo[i] - box_.lo[i]) <= allowed && std::abs(shared.hi[i] - box_.hi[i]) <= allowed)) {
      return false;
    }
  }
  return true;
}

void SurfObjCheckVisitor::visitPRJTransfObj(PRJTransfObj& object) {
  // Its own box would match itself, and hide the real container.
  if (&object == &object_) return;
  ZYNDoubleBox shared;
  object.getGlobalBox().intersect(shared, box_);
  if (isWithinTolerance(shared)) container = &object;
}

void SurfObjCheckVisitor::visitPRJSolidCuboid(PRJSolidCuboid& object) { visitPRJTransfObj(object); }
void SurfObjCheckVisitor::visitPRJSolidPrism(PRJSolidPrism& object) { visitPRJTransfObj(object); }

// Tries six faces, two bounds on each of three axes, and stops at the first that covers the whole
// flat box.
bool SurfObjCheckVisitor::liesOnFaceOf(PRJTransfObj& other) const {
  if (object_.getCollapsedTo() == 0 || &other == &object_) return false;
  const ZYNDoubleBox global = other.getGlobalBox();
  for (int axis = 1; axis <= 3; ++axis) {
    for (const int bound : {1, 3}) {
      const ZYNDoubleBox face = global.crossSection(bound, axis);
      ZYNDoubleBox shared;
      face.commonFace(shared, box_);
      if (isWithinTolerance(shared)) return true;
    }
  }
  return false;
}

void SurfObjCheckVisitor::visitPRJCutOut(PRJCutOut& object) {
  if (liesOnFaceOf(object)) cutOut = &object;
}

void SurfObjCheckVisitor::visitPRJOverAll(PRJOverAll& object) {
  if (liesOnFaceOf(object)) domain = &object;
}
