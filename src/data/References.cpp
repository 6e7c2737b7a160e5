/*
 * Looks ids up through the resolver at each call, and yields null or an empty name where there is
 * no resolver or nothing is set.
 */
#include "data/References.h"

namespace zyndata {

Interface::IProperty* PropertyId::getAttribute() const {
  return resolver_ && id_ != 0 ? resolver_->getAttribute(typeCode_, id_) : nullptr;
}

void PropertyId::setAttribute(const Interface::IProperty* attribute) {
  id_ = resolver_ && attribute ? resolver_->getAttributeId(*attribute) : 0;
}

void PropertyId::assignFrom(const PropertyId& other) {
  typeCode_ = other.typeCode_;
  id_ = other.id_;
}

PRJTransfObj* ZynNodeId::getNode() const { return resolver_ && isSet() ? resolver_->getObject(serial_) : nullptr; }

// A node that was found implies a resolver, so the second call needs no test of its own.
std::string ZynNodeId::getName() const { return getNode() ? resolver_->getObjectName(serial_) : std::string(); }

PRJGroup* GroupId::getGroup() const {
  return resolver_ && group_.id != 0 ? resolver_->getGroup(groupType_, group_.id) : nullptr;
}

void GroupId::setGroup(const PRJGroup* group) { group_ = resolver_ && group ? resolver_->identify(*group) : NamedId(); }

}  // namespace zyndata
