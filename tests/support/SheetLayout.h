// A data set's sheet in short: a line for each group, with its name and tab and the keys of its members.
#pragma once

#include <string>
#include <vector>

#include "data/DataSet.h"

inline std::vector<std::string> layoutOf(zyndata::DataSet& set) {
  zyndata::PropertySheet sheet;
  set.fillPropertySheet(sheet);
  std::vector<zyndata::LogicalGroup*> groups;
  sheet.getGroups(groups);
  std::vector<std::string> layout;
  for (const zyndata::LogicalGroup* group : groups) {
    std::string line = group->getQualifiedName() + ":";
    for (const zyndata::Property* member : group->members) line += ' ' + std::string(member->key.name);
    layout.push_back(line);
  }
  return layout;
}
