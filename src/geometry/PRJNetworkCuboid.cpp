/*
 * Turns a solid block into the body of a network node and restricts what it may carry.
 * Construction strips the attributes that the network replaces, and the later checks keep them
 * from being attached again.
 */
#include "geometry/PRJNetworkCuboid.h"

#include "datasets/LocationDataSet.h"
#include "model/PRJComposite.h"
#include "records/RecordExchange.h"

PRJNetworkCuboid::PRJNetworkCuboid(const PRJSolidCuboid& solid) : Primitive(solid) {
  detachAttribute(AttributeType::thermal);
  detachAttribute(AttributeType::material);
  detachAttribute(AttributeType::surfaceExchange);
  leave(GroupKind::blockCorrection);
}

bool PRJNetworkCuboid::canAttachAttribute(uint32_t type, int face) const {
  // A grid constraint is accepted on any face without asking the solid; surface and radiation
  // still need its consent, and all else is refused.
  if (type == AttributeType::gridConstraint) return true;
  const bool taken = type == AttributeType::surface || type == AttributeType::radiation;
  return taken && PRJSolidCuboid::canAttachAttribute(type, face);
}

void PRJNetworkCuboid::offerSettings(zyndata::LocationDataSet& set) const {
  PRJCuboid::offerSettings(set);  // what else a solid offers is not meant for the body of a node
  if (getParent() && getParent()->getTypeCode() == TypeCode::heatPipe) set.collapse.setValid(false);
  set.deActivate.setValid(false);
}

void PRJNetworkCuboid::exchangeRecords(RecordExchange& x) {
  x("builtByNetwork", builtByNetwork_);
  x("node", nodeIndex_);
}
