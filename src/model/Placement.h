// Where a positioned object stands: the relative transform leads from its own frame to its parent's, the cumulative one
// from there to the global frame, both in metres. Codes, points, directions and boxes are carried between the frames
// here; what moves an object stands in PRJTransfObj.
//
// Faces are 1 +x, 2 -x, 3 +y, 4 -y, 5 +z, 6 -z, 7 the slope and 0 the whole object. Codes and directions follow the
// rotation alone.
#pragma once

#include <cstdint>

#include "base/Axis.h"
#include "base/Transform3D.h"
#include "base/ZYNBox.h"

struct AxisTurn;

class Placement {
 public:
  // As it is now, also where it follows from something else: a class whose place does so overrides this.
  virtual const Transform3D& getRelativeTransform() const { return relative_; }
  const Transform3D& getCumulativeTransform() const { return cumulative_; }
  Transform3D getGlobalTransform() const { return getRelativeTransform() * cumulative_; }
  Transform3D getRelativeRotation() const { return getRelativeTransform().normalizedRotation(); }
  Transform3D getCumulativeRotation() const { return cumulative_.normalizedRotation(); }
  Transform3D getGlobalRotation() const { return getRelativeTransform().rotationOnly() * cumulative_.rotationOnly(); }

  // Where the parent stands. Whoever changes it lets the object hand it down.
  void setCumulativeTransform(const Transform3D& transform) { cumulative_ = transform; }
  void setCumulativeFromParent(const Placement& parent) { cumulative_ = parent.getGlobalTransform(); }

  // From the object's own frame to the global one, and back.
  int toGlobalFace(int face) const { return getGlobalRotation().transformFace(face); }
  int toLocalFace(int face) const;
  Transform3D::AxisImage toGlobalAxis(int axis) const { return getGlobalRotation().transformAxis(axis); }
  Transform3D::AxisImage toLocalAxis(int axis) const;
  Side toGlobalSide(int axis, Side side) const;
  Vector3D toGlobalPoint(const Vector3D& point) const { return parentToGlobalPoint(toParentPoint(point)); }
  Vector3D toLocalPoint(const Vector3D& point) const { return getGlobalTransform().inverse().transformPoint(point); }
  Vector3D toGlobalDirection(const Vector3D& v) const { return getGlobalRotation().transformDirection(v); }
  Vector3D toLocalDirection(const Vector3D& v) const { return getGlobalRotation().inverse().transformDirection(v); }
  ZYNDoubleBox toGlobalBox(const ZYNDoubleBox& box) const { return box.transformed(getGlobalTransform()); }
  ZYNDoubleBox toLocalBox(const ZYNDoubleBox& box) const { return box.transformed(getGlobalTransform().inverse()); }

  // The two steps of the way to the global frame.
  Vector3D toParentPoint(const Vector3D& point) const { return getRelativeTransform().transformPoint(point); }
  Vector3D parentToGlobalPoint(const Vector3D& point) const { return cumulative_.transformPoint(point); }
  Vector3D toParentDirection(const Vector3D& v) const {
    return getRelativeTransform().rotationOnly().transformDirection(v);
  }
  Vector3D parentToGlobalDirection(const Vector3D& v) const { return cumulative_.rotationOnly().transformDirection(v); }

  // Mirrored placements, which other programs do not know.
  bool isMirrored() const;
  // The same as a code for them: 2 mirrored, 0 not. Nothing in the library asks.
  int getRelativeAxisMapping() const { return isMirrored() ? 2 : 0; }
  void correctAngleForMirror(AxisTurn& turn) const;
  uint32_t swapSenseForMirror(uint32_t sense) const;  // 3 and 4 change places
  // How a composite mirrors its children: by axis code, and without telling anybody.
  void flipRelativeColumn(int axis) { relative_.flipColumn(axis); }
  void flipRelativeTranslation(int axis) { relative_.flipTranslation(axis); }

 protected:
  Placement() = default;
  explicit Placement(const Transform3D& relative) : relative_(relative) {}
  ~Placement() = default;

  void replaceRelativeTransform(const Transform3D& transform) { relative_ = transform; }

 private:
  Transform3D relative_, cumulative_;
};
