// The open project of the headless host: a new project whose domain is filled with air, so that there is something to
// solve. To what a project is, it adds the look-ups that several managers share.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "model/project/Project.h"

class HostProject : public Project {
 public:
  HostProject();

  PRJAssembly& root = *geometricModel.getRootAssembly();  // of the user's geometry

  PRJProperty& addAttribute(std::unique_ptr<PRJProperty> attribute);
  // Null, and the attribute stays, while something uses it.
  std::unique_ptr<PRJProperty> removeAttribute(const ZYNSerial& serial);
  PRJProperty* findAttribute(const ZYNSerial& serial) const { return attributeLibrary.find(serial); }

  // The group of that kind and name, made when there is none. Null for an empty name.
  PRJGroup* addGroup(GroupKind kind, const std::string& name);
  std::vector<PRJGroup*> getGroups() const;  // by their numbers

  PRJEntity* findAttachable(const ZYNSerial& serial) const;  // an attribute or a group

  // Only the content of the root can be deleted, moved and copied.
  bool isContent(const PRJTransfObj& object) const { return &object != &root && object.isSelfOrDescendantOf(root); }
};
