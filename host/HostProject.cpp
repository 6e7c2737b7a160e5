#include "HostProject.h"

#include <algorithm>

#include "attributes/PRJThermalP.h"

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
