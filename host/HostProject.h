// The open project of the headless host: its geometry, its attributes and its groups.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "attributes/PRJProperty.h"
#include "model/PRJAssembly.h"
#include "model/PRJGroup.h"

class HostProject {
 public:
  using Attributes = std::vector<std::unique_ptr<PRJProperty>>;
  using Groups = std::vector<std::unique_ptr<PRJGroup>>;

  HostProject();  // with the thermal attributes that every project has
  HostProject(const HostProject&) = delete;
  HostProject& operator=(const HostProject&) = delete;
  ~HostProject();

  PRJProperty& addAttribute(std::unique_ptr<PRJProperty> attribute);
  // Null, and the attribute stays, while something uses it.
  std::unique_ptr<PRJProperty> removeAttribute(const ZYNSerial& serial);
  PRJProperty* findAttribute(const ZYNSerial& serial) const;
  const Attributes& getAttributes() const { return attributes_; }  // in the order in which they came

  // The group of that kind and name, made when there is none. Null for an empty name.
  PRJGroup* addGroup(GroupKind kind, const std::string& name);
  const Groups& getGroups() const { return groups_; }

  PRJEntity* findAttachable(const ZYNSerial& serial) const;  // an attribute or a group

 private:
  std::unordered_map<ZYNSerial, PRJProperty*> bySerial_;
  Attributes attributes_;  // outlive the geometry, which counts its uses of them, as do the groups
  Groups groups_;          // by their numbers

 public:
  PRJAssembly root;  // "Root Assembly"
};
