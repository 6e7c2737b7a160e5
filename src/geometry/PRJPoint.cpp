/*
 * Gives a point's relative origin in single precision, and withdraws the settings for size,
 * collapse and local grid from the sheet.
 */
#include "geometry/PRJPoint.h"

#include "datasets/LocationDataSet.h"

std::array<float, 3> PRJPoint::getPointPosition() const {
  const Vector3D at = getRelativeOrigin();
  return {static_cast<float>(at.x), static_cast<float>(at.y), static_cast<float>(at.z)};
}

void PRJPoint::offerSettings(zyndata::LocationDataSet& set) const {
  PRJTransfObj::offerSettings(set);
  set.size.setValid(false);
  set.collapse.setValid(false);
  set.localizeGrid.setValid(false);
}
