// A data set's sheet in short: its groups with the keys of their members, or what a user sees of one group.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/DataSet.h"

inline std::vector<zyndata::LogicalGroup*> groupsOf(zyndata::DataSet& set) {
  zyndata::PropertySheet sheet;
  set.fillPropertySheet(sheet);
  std::vector<zyndata::LogicalGroup*> groups;
  sheet.getGroups(groups);
  return groups;
}

// A line for each group, with its name and tab and the keys of its members.
inline std::vector<std::string> layoutOf(zyndata::DataSet& set) {
  std::vector<std::string> layout;
  for (const zyndata::LogicalGroup* group : groupsOf(set)) {
    std::string line = group->getQualifiedName() + ":";
    for (const zyndata::Property* member : group->members) line += ' ' + std::string(member->key.name);
    layout.push_back(line);
  }
  return layout;
}

// The keys of the settings that a user sees and can change, without the lines between them.
inline std::vector<std::string_view> shownIn(const zyndata::Group& group) {
  std::vector<std::string_view> keys;
  for (const zyndata::Property* member : group.members) {
    if (member->visibility == zyndata::Visibility::shown && member->valueType != zyndata::ValueType::splitter) {
      keys.push_back(member->key.name);
    }
  }
  return keys;
}

// The same of the sheet's first page, the only one that most attributes have.
inline std::vector<std::string_view> shownOn(zyndata::DataSet& set) { return shownIn(*groupsOf(set).at(0)); }

// The same of the construction page of a part, by the name of its tab.
inline std::vector<std::string_view> shownOn(zyndata::DataSet& set, std::string_view tab) {
  const std::string name = "constructionData_" + std::string(tab);
  for (const zyndata::LogicalGroup* group : groupsOf(set)) {
    if (group->getQualifiedName() == name) return shownIn(*group);
  }
  return {};
}

// What a user sees on any tab: a line for each group, with the keys of the settings shown there.
inline std::vector<std::string> groupsShownOn(zyndata::DataSet& set, std::string_view tab) {
  std::vector<std::string> shown;
  for (const zyndata::LogicalGroup* group : groupsOf(set)) {
    if (group->getTabName() != tab || group->visibility == zyndata::Visibility::hidden) continue;
    std::string line = std::string(group->key.name) + ":";
    for (const std::string_view key : shownIn(*group)) line += ' ' + std::string(key);
    shown.push_back(line);
  }
  return shown;
}
