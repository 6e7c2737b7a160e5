// The accounts of all that a project holds: of its settings, and of every object and attribute.
#pragma once

#include <map>
#include <string>

#include "EveryObject.h"
#include "host/edits/Account.h"
#include "project/AttributeRules.h"

class AllAccounts {
 public:
  explicit AllAccounts(Project& project) {
    add(project);
    for (const AttributeRule& rule : attributeRules) {
      for (PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) add(*attribute);
    }
    for (PRJTransfObj* const object : objectsOf(project)) add(*object);
  }
  // The names of what differs; none: nothing.
  std::string difference(const AllAccounts& other) const {
    std::string names;
    for (const auto& [serial, known] : all_) {
      const auto there = other.all_.find(serial);
      if (there == other.all_.end()) {
        names += known.name + " is gone, ";
      } else if (const AccountChange change(known.account, there->second.account); !change.isEmpty()) {
        names += known.name + ' ' + change.describe() + ", ";
      }
    }
    return all_.size() == other.all_.size() ? names : names + "other things";
  }

 private:
  struct Known {
    std::string name;
    Account account;
  };
  void add(PRJEntity& entity) { all_.try_emplace(entity.getSerial(), Known{entity.getName(), Account(entity)}); }

  std::map<ZYNSerial, Known> all_;
};
