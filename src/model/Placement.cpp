/*
 * Carries codes between an object's own frame and the global one and corrects angles and senses
 * for mirrored placements. The way back needs just one row of the transposed rotation, so no
 * inverse is computed.
 */
#include "model/Placement.h"

#include "records/ObjectRecord.h"

namespace {

// A turn that leads one global axis back: the rotation's column for it, as the row of that axis.
Transform3D backAlong(const Transform3D& rotation, int axis) {
  Transform3D::Rows rows{};
  if (const int i = axisToIndex(axis); i >= 0) rows[i] = {rotation.row(0)[i], rotation.row(1)[i], rotation.row(2)[i]};
  return {rows, {}, 1};
}

}  // namespace

int Placement::toLocalFace(int face) const {
  // Two faces share an axis: 5 and 6 both give 3. Codes 0 and 7 have none and come back unchanged.
  return face < 1 || face > 6 ? face : backAlong(getGlobalRotation(), (face + 1) / 2).transformFace(face);
}

Transform3D::AxisImage Placement::toLocalAxis(int axis) const {
  return backAlong(getGlobalRotation(), axis).transformAxis(axis);
}

Side Placement::toGlobalSide(int axis, Side side) const {
  return getGlobalRotation().transformSide(sideToCode(side), axis) == sideToCode(Side::low) ? Side::low : Side::high;
}

bool Placement::isMirrored() const {
  const Transform3D rotation = getRelativeRotation();
  // A negative triple product of the rows means a mirrored frame; a mirrored parent does not
  // count.
  return rotation.row(0).dot(rotation.row(1).cross(rotation.row(2))) < 0;
}

void Placement::correctAngleForMirror(AxisTurn& turn) const {
  if (isMirrored()) turn.degrees = -turn.degrees;
}

uint32_t Placement::swapSenseForMirror(uint32_t sense) const {
  return (sense == 3 || sense == 4) && isMirrored() ? 7 - sense : sense;
}
