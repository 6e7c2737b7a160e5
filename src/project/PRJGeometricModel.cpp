/*
 * Holds the two top assemblies and manages the domains among the children of the System assembly.
 * An assembly comes in through `enter`, which replaces the old one, gives free serials and then
 * sets the registry. Without a System assembly the domain methods answer null.
 */
#include "project/PRJGeometricModel.h"

#include <utility>

#include "geometry/PRJOverAll.h"
#include "model/ObjectRegistry.h"

namespace {

std::unique_ptr<PRJAssembly> makeAssembly(const char* name) {
  EntityRecord identity;
  identity.setName(name);
  return std::make_unique<PRJAssembly>(identity);
}

// The first of the domains that the condition accepts, by their masks.
template <class Condition>
PRJOverAll* findDomain(const PRJAssembly& system, Condition accepts) {
  for (const auto& child : system.userChildren()) {
    auto* const domain = dynamic_cast<PRJOverAll*>(child.get());
    if (domain && accepts(domain->getAvailabilityMask())) return domain;
  }
  return nullptr;
}

}  // namespace

PRJGeometricModel::PRJGeometricModel(ObjectRegistry& objects, Roots roots) : objects_(objects) {
  if (roots == Roots::none) return;
  enter(system_, makeAssembly("System"));
  enter(root_, makeAssembly("Root Assembly"));
  // Called for its effect: it makes the first domain, for which the System assembly must already
  // stand.
  getDomain();
}

PRJGeometricModel::~PRJGeometricModel() = default;

PRJAssembly& PRJGeometricModel::enter(std::unique_ptr<PRJAssembly>& place, std::unique_ptr<PRJAssembly> assembly) {
  place = std::move(assembly);
  objects_.giveFreeSerials(*place);
  place->setRegistry(&objects_);
  return *place;
}

PRJAssembly& PRJGeometricModel::setRootAssembly(const ObjectRecord& record) {
  return enter(root_, std::make_unique<PRJAssembly>(record));
}

PRJAssembly& PRJGeometricModel::replaceSystemAssembly(const ObjectRecord& record) {
  auto system = std::make_unique<PRJAssembly>(record);
  if (system_) {
    // The children move out before `enter` deletes the old assembly, or they would go with it.
    PRJComposite::Objects content;
    system_->releaseChildrenInto(content);
    system->addAll(std::move(content));
  }
  return enter(system_, std::move(system));
}

PRJOverAll* PRJGeometricModel::getDomain(uint32_t mask) {
  if (!system_) return nullptr;
  // The domain may cover more than the mask asks for: one with mask 3 is found for 1, 2 and 3.
  PRJOverAll* const found = findDomain(
      *system_, [mask](uint32_t own) { return mask != 0 ? (own & mask) == mask : isAvailableInProduct(own); });
  if (found) return found;
  auto domain = std::make_unique<PRJOverAll>(mask != 0 ? mask : currentProductMode().analysis);
  domain->setName("Domain");
  return system_->addChild(std::move(domain));
}

PRJOverAll* PRJGeometricModel::setDomain(ObjectRecord& record) {
  if (!system_) return nullptr;
  auto domain = std::make_unique<PRJOverAll>(record);
  const uint32_t mask = domain->getAvailabilityMask();
  // Here the masks must be equal, unlike in `getDomain`. A domain that shares only some of the
  // bits stays beside the new one.
  if (PRJOverAll* const old = findDomain(*system_, [mask](uint32_t own) { return own == mask; })) {
    system_->removeChild(*old);
  }
  objects_.giveFreeSerials(*domain);
  PRJOverAll* const taken = system_->addChild(std::move(domain));
  // The record's serial may have been taken, so the caller gets back the one that the domain
  // really has.
  record.identity = taken->getIdentity();
  record.availabilityMask = mask;
  return taken;
}

void PRJGeometricModel::accept(ZYNVisitor& visitor) {
  constexpr uint32_t modelAlone = 3;
  visitor.visitPRJGeometricModel(*this);
  if (visitor.getTraversalMode() != modelAlone) {
    if (system_) system_->accept(visitor);
    if (root_) root_->accept(visitor);
  }
  visitor.leavePRJGeometricModel(*this);
}
