/*
 * Fills a new project with its first fluid and gives shared access to the attribute library and
 * the groups, where adding or removing an attribute marks the project as modified.
 */
#include "HostProject.h"

#include <algorithm>

#include "geometry/PRJOverAll.h"
#include "model/records/FluidAttributeRecord.h"

HostProject::HostProject() : Project(Roots::standard) {
  getThermalDomain()->setName("System");  // as its sheet says
  TypedAttributeRecord air = findAttributeClass(AttributeType::fluid)->makeRecord("Air", &unitSettings);
  attributes.createAttribute(air);
  setDomainFluid(air.get<EntityRecord>().serial);
  // Comes last, so that nothing the steps above may have marked makes a new project count as
  // edited.
  state.modified = 0;
}

PRJProperty& HostProject::addAttribute(std::unique_ptr<PRJProperty> attribute) {
  state.modified = 1;
  return *attributeLibrary.add(std::move(attribute));
}

std::unique_ptr<PRJProperty> HostProject::removeAttribute(const ZYNSerial& serial) {
  PRJProperty* const attribute = findAttribute(serial);
  // A refusal returns before the mark is set, so it is no edit. After a removal the caller owns
  // the attribute.
  if (!attribute || attribute->getUseCount() > 0) return nullptr;
  state.modified = 1;
  return attributeLibrary.remove(*attribute);
}

PRJGroup* HostProject::addGroup(GroupKind kind, const std::string& name) {
  EntityRecord identity;
  identity.setName(name);
  return groups.add(kind, identity);
}

std::vector<PRJGroup*> HostProject::getGroups() const {
  std::vector<PRJGroup*> all;
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    std::ranges::copy(groups.list(static_cast<GroupKind>(kind)), std::back_inserter(all));
  }
  // The lists come kind by kind, but the numbers run across them: 1 and 4 of one kind and 2 of the
  // next give 1, 2, 4.
  std::ranges::sort(all, {}, &PRJGroup::groupNumber);
  return all;
}

PRJEntity* HostProject::findAttachable(const ZYNSerial& serial) const {
  if (PRJProperty* const attribute = findAttribute(serial)) return attribute;
  return groups.find(serial);
}
