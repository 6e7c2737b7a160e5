#include "commands/MadeNodes.h"

#include <utility>

namespace zyncmd {

bool MadeNodes::takeOut(const ZynCmdModelAccess& access) {
  auto& geometry = access.getGuiGeometryNodeInterfaceManager();
  zyncoreinterface::DataSets removedNodes, removedAttributes;
  if (!nodes.empty() && !geometry.deleteNodes(nodes, &removedNodes)) return false;
  if (!attributes.empty() &&
      !access.getGuiAttributeInterfaceManager().deleteAttributes(attributes, &removedAttributes)) {
    if (!nodes.empty()) geometry.createNodes(removedNodes);
    return false;
  }
  removedNodes_ = std::move(removedNodes);
  removedAttributes_ = std::move(removedAttributes);
  return true;
}

bool MadeNodes::bringBack(const ZynCmdModelAccess& access) {
  auto& attributeManager = access.getGuiAttributeInterfaceManager();
  if (!attributes.empty() && !attributeManager.createAttributes(removedAttributes_)) return false;
  if (nodes.empty() || access.getGuiGeometryNodeInterfaceManager().createNodes(removedNodes_)) return true;
  if (!attributes.empty()) {
    removedAttributes_.clear();
    attributeManager.deleteAttributes(attributes, &removedAttributes_);
  }
  return false;
}

}  // namespace zyncmd
