// What the tests of smart parts share: the names of what a part consists of, and attributes for it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJThermalP.h"
#include "model/PRJComposite.h"

inline std::vector<std::string> namesOf(const PRJComposite::Children& children) {
  std::vector<std::string> names;
  for (const auto& child : children) names.emplace_back(child->getName());
  return names;
}
inline std::vector<std::string> namesOf(PRJComposite& part) { return namesOf(part.children()); }

inline PRJMaterialP makeMaterial(const char* name, float conductivity) {
  MaterialAttributeRecord record;
  initMaterialRecord(record, name);
  record.conductivityType = ConductivityType::isotropic;
  record.conductivity = conductivity;
  return PRJMaterialP(record);
}

inline std::unique_ptr<PRJThermalP> makePower(float watts) {
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power");
  record.totalPower = watts;
  return std::make_unique<PRJThermalP>(record);
}
