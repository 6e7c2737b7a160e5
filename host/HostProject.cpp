#include "HostProject.h"

#include <algorithm>

#include "attributes/PRJThermalP.h"

namespace {

template <class Group>
std::unique_ptr<PRJGroup> makeGroup() {
  return std::make_unique<Group>();
}
constexpr std::unique_ptr<PRJGroup> (*groupMakers[])() = {  // by GroupKind
    makeGroup<PRJHotAisle>,     makeGroup<PRJColdAisle>, makeGroup<PRJHotAisleSub>,
    makeGroup<PRJColdAisleSub>, makeGroup<PRJCRACGroup>, makeGroup<PRJBlockCorrection>};

}  // namespace

HostProject::HostProject() {
  root.setName("Root Assembly");
  for (const auto& [name, model] : {std::pair(PRJThermalP::conductingName, ThermalModel::conduction),
                                    std::pair(PRJThermalP::nonConductingName, ThermalModel::powerPerArea)}) {
    ThermalAttributeRecord record;
    initThermalRecord(record, name).thermalModel = model;
    addAttribute(std::make_unique<PRJThermalP>(record));
  }
}

HostProject::~HostProject() {
  for (const auto& attribute : attributes_) attribute->attachments() = AttachmentTable();
}

PRJProperty& HostProject::addAttribute(std::unique_ptr<PRJProperty> attribute) {
  bySerial_[attribute->getSerial()] = attribute.get();
  return *attributes_.emplace_back(std::move(attribute));
}

std::unique_ptr<PRJProperty> HostProject::removeAttribute(const ZYNSerial& serial) {
  const PRJProperty* const attribute = findAttribute(serial);
  if (!attribute || attribute->getUseCount() > 0) return nullptr;
  const auto place = std::ranges::find(attributes_, attribute, &std::unique_ptr<PRJProperty>::get);
  std::unique_ptr<PRJProperty> removed = std::move(*place);
  attributes_.erase(place);
  bySerial_.erase(serial);
  return removed;
}

PRJProperty* HostProject::findAttribute(const ZYNSerial& serial) const {
  const auto known = bySerial_.find(serial);
  return known == bySerial_.end() ? nullptr : known->second;
}

PRJGroup* HostProject::addGroup(GroupKind kind, const std::string& name) {
  if (name.empty()) return nullptr;
  std::unique_ptr<PRJGroup> group = groupMakers[static_cast<std::size_t>(kind)]();
  group->setName(name.c_str());  // which may cut it
  for (const auto& known : groups_) {
    if (known->getKind() == kind && known->hasName(group->getName())) return known.get();
  }
  group->groupNumber = static_cast<uint32_t>(groups_.size() + 1);
  return groups_.emplace_back(std::move(group)).get();
}

PRJEntity* HostProject::findAttachable(const ZYNSerial& serial) const {
  if (PRJProperty* const attribute = findAttribute(serial)) return attribute;
  const auto group = std::ranges::find(groups_, serial, [](const auto& known) { return known->getSerial(); });
  return group == groups_.end() ? nullptr : group->get();
}
