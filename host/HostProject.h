// The open project of the headless host: its geometry and its attributes.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "attributes/PRJProperty.h"
#include "model/PRJAssembly.h"

class HostProject {
 public:
  using Attributes = std::vector<std::unique_ptr<PRJProperty>>;

  HostProject();  // with the thermal attributes that every project has
  HostProject(const HostProject&) = delete;
  HostProject& operator=(const HostProject&) = delete;
  ~HostProject();

  PRJProperty& addAttribute(std::unique_ptr<PRJProperty> attribute);
  // Null, and the attribute stays, while something uses it.
  std::unique_ptr<PRJProperty> removeAttribute(const ZYNSerial& serial);
  PRJProperty* findAttribute(const ZYNSerial& serial) const;
  const Attributes& getAttributes() const { return attributes_; }  // in the order in which they came

 private:
  std::unordered_map<ZYNSerial, PRJProperty*> bySerial_;
  Attributes attributes_;  // outlive the geometry, which counts its uses of them

 public:
  PRJAssembly root;  // "Root Assembly"
};
