/*
 * Keeps the tilt of a resistance plate in step with its size, its records and its data set. The
 * tilt is an axis and an angle beside the untilted transform, so a global size has to be split
 * into an untilted size and a new angle. Where the plate cannot tilt, sizes and positions go
 * straight to TiltedPlate.
 */
#include "geometry/PRJResistanceCuboid.h"

#include <cmath>
#include <numbers>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/ResistanceObjectDataSet.h"

using zyndata::Access;
using zyndata::Change;

PRJResistanceCuboid::PRJResistanceCuboid(const ObjectRecord& record) : TiltedPlate(record) {
  // An axis code that axisToIndex does not know is stored as 0, while the angle is kept.
  const bool isAxis = axisToIndex(static_cast<int>(record.rotation.axis)) >= 0;
  setRotation({isAxis ? record.rotation.axis : 0, record.rotation.degrees});
  constructionLengthUnit = record.constructionLengthUnit;
}

PRJResistanceCuboid::PRJResistanceCuboid(const PRJResistanceCuboid& other) : TiltedPlate(other) {
  setRotation(other.getRotation());
  constructionLengthUnit = other.constructionLengthUnit;
}

// Place and size

void PRJResistanceCuboid::setGlobalPosition(const Vector3D& corner) {
  canTilt() && isTilted() ? moveGlobalOriginTo(corner) : TiltedPlate::setGlobalPosition(corner);
}

void PRJResistanceCuboid::setGlobalSize(const Vector3D& size, int mode) {
  if (!canTilt()) return TiltedPlate::setGlobalSize(size, mode);
  const AxisTurn tilt = getRotation();
  const int axis = axisToIndex(static_cast<int>(tilt.axis)), normal = axisToIndex(getCollapseDirection());
  // The three indices add up to 3, so a tilt about 0 with the normal 2 leaves 1.
  const int along = 3 - axis - normal;  // the third one, which the tilt turns towards the normal
  const Vector3D asked = toLocalDirection(size);
  Vector3D untilted = getRelativeTransform().getScaleFactors();
  untilted[axis] = asked[axis];
  // The length is the diagonal of what is asked: 3 along and 4 towards the normal give a plate of
  // length 5, tilted by about 53 degrees. The thickness stays as it was.
  untilted[along] = std::hypot(asked[along], asked[normal]);
  // A plate without length has no angle to compute, so it keeps its present one.
  if (!nearlyZero(untilted[along])) {
    const double steepness = std::atan2(std::abs(asked[normal]), std::abs(asked[along])) * 180 / std::numbers::pi;
    // The angle is brought into -180 to 180 first. The new one keeps its sign and its side of 90
    // degrees: with a steepness of 53, a former 120 becomes 127 and a former -30 becomes -53.
    const double before = std::remainder(tilt.degrees, 360),
                 degrees = std::abs(before) > 90 ? 180 - steepness : steepness;
    setRotation({tilt.axis, before < 0 ? -degrees : degrees});
  }
  const Vector3D global = toGlobalDirection(untilted);
  // Turning into global directions can make components negative, which a size must not be.
  TiltedPlate::setGlobalSize({std::abs(global.x), std::abs(global.y), std::abs(global.z)}, 1);
}

void PRJResistanceCuboid::fillObjectRecord(ObjectRecord& record, bool global) {
  TiltedPlate::fillObjectRecord(record, global);
  if (global && isTilted() && canTilt()) record.size = computeGlobalBoundingBox().size();
}

// Values

void PRJResistanceCuboid::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::ResistanceObjectDataSet*>(&all)) {
    x(set->rotate,
      Access{[&] { return getRotation().degrees; },
             [&](double degrees) {
               setRotation({getRotation().axis, degrees});
             }},
      Change::geometry);
    x(set->about,
      Access{[&] { return getRotation().axis; },
             [&](uint32_t axis) {
               setRotation({axis, getRotation().degrees});
             }},
      Change::geometry);
    x(set->angleUnit, constructionLengthUnit, Change::parameter);
  }
  TiltedPlate::exchange(x, all);
}

void PRJResistanceCuboid::fillDataSet(zyndata::DataSet& all) {
  TiltedPlate::fillDataSet(all);
  if (auto* const own = dynamic_cast<zyndata::ResistanceObjectDataSet*>(&all)) {
    own->updateRotationVisibility(static_cast<unsigned>(getCollapseDirection()), getCollapsedTo() != 0);
  }
}
