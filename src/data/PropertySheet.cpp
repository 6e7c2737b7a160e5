/*
 * Passes what is done to a group on to the settings it points to, and flattens groups into one
 * list for the sheet.
 */
#include "data/PropertySheet.h"

#include <cstdio>

namespace zyndata {

void Group::clearMembers() { members.clear(); }

void Group::setVisible(bool shown) {
  for (Property* member : members) member->setVisible(shown);
  Property::setVisible(shown);
}

void Group::resetState() {
  for (Property* member : members) member->resetState();
}

void Group::collectRelatedProperties(std::vector<Property*>& related) const {
  // Replaces the list, where a number appends its unit.
  related.assign(members.begin(), members.end());
}

void Group::dump() const {
  const int length = static_cast<int>(key.name.size());
  Property::dump();
  std::printf("\n\n<%.*s> Sub Properties Start\n\n", length, key.name.data());
  for (const Property* member : members) member->dump();
  std::printf("\n<%.*s> Sub Properties End\n", length, key.name.data());
}

std::string LogicalGroup::getQualifiedName() const { return std::string(key.name).append("_").append(tabName_); }

void LogicalGroup::collectMembers(std::vector<Property*>& collected) const {
  for (Property* member : members) {
    if (member->valueType == ValueType::group) {
      // A list of its own is needed, since the inner group overwrites what it is given. Only one
      // level is opened: a group within the inner group is entered as itself.
      std::vector<Property*> inner;
      member->collectRelatedProperties(inner);
      collected.insert(collected.end(), inner.begin(), inner.end());
    } else {
      collected.push_back(member);
    }
  }
}

}  // namespace zyndata
