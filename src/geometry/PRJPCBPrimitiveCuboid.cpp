/*
 * Attaches the component heights to a board's plate and turns them into grid points. A side adds a
 * point when it is marked as having components and its height is not nearly zero.
 */
#include "geometry/PRJPCBPrimitiveCuboid.h"

#include <ostream>

#include "attributes/PRJPCBPrimitiveP.h"
#include "model/GridCollector.h"

void PRJPCBPrimitiveCuboid::attachPCBPrimitive(PRJPCBPrimitiveP& heights) {
  attachments().attach(&heights, "pcbprimitive", "object");
}

PRJPCBPrimitiveP* PRJPCBPrimitiveCuboid::getPCBPrimitive() const {
  return dynamic_cast<PRJPCBPrimitiveP*>(attachments().find("pcbprimitive", "object"));
}

void PRJPCBPrimitiveCuboid::addToGridCollector(GridCollector* boxes, TimeCollector* times) {
  Primitive::addToGridCollector(boxes, times);
  const PRJPCBPrimitiveP* const heights = getPCBPrimitive();
  if (!boxes || !heights) return;
  const ZYNDoubleBox plate = getGlobalBox();
  for (const int side : {0, 1}) {
    const double height = heights->getComponentHeight(side);
    if (!hasComponentSide(side) || nearlyZero(height)) continue;
    const Vector3D face = side == 0 ? plate.upperCorner() : plate.lowerCorner();
    // The offset follows the plate's own z axis. Unrotated, with its upper corner at z 2 and a
    // height of 10 on top, the point lies at 12; with the lower corner at 0 and 5 below, at -5.
    boxes->insertPoint(face + toGlobalDirection({0, 0, side == 0 ? height : -height}));
  }
}

std::ostream& PRJPCBPrimitiveCuboid::print(std::ostream& stream) const {
  Primitive::print(stream);
  const PRJEntity* const heights = attachments().find("pcbprimitive", "object");
  return heights ? stream << "Attached PRJPCBPrimitiveP - \n" << *heights : stream << "No Attached PRJPCBPrimitiveP\n";
}
