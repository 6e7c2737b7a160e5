#include "board/PRJQXNetLayer.h"

#include "board/PRJQXNet.h"
#include "datasets/LocationDataSet.h"

Interface::IProperty* QXNetPart::getAttribute(uint32_t type, int face) const {
  return getParent() ? getParent()->getAttribute(type, face) : nullptr;
}

int QXNetPart::getAttributeOrigin(uint32_t type, int face) const {
  return getParent() ? getParent()->getAttributeOrigin(type, face) : AttributeOrigin::none;
}

void QXNetPart::offerSettings(zyndata::LocationDataSet& set) const {
  PRJTransfObj::offerSettings(set);
  set.size.setValid(false);
  set.position.setValid(false);
  set.collapse.setValid(false);
  set.localizeGrid.setValid(false);
  set.deActivate.setValid(false);
}

const qx::layer* PRJQXNetLayer::getPowerLayer() const {
  const auto* const owner = dynamic_cast<const PRJQXNet*>(getParent());
  const std::shared_ptr<qx::net> net = owner ? owner->getNet() : nullptr;
  return net ? net->getPowerLayer(getSiblingPosition() - 1) : nullptr;
}
