// What a user prefers to see, under the keys of `files/Preferences.h`: "AnalyzePreferences.ShowTitle" is the setting
// "ShowTitle" of the group "AnalyzePreferences". Whoever fills it switches off what he does not keep.
#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "data/DataSet.h"

namespace zyndata {

class UserPreferencesDataSet : public Cloned<UserPreferencesDataSet, DataSet> {
 public:
  explicit UserPreferencesDataSet(AttributeResolver* resolver = nullptr);
  ~UserPreferencesDataSet() override;

  Property* find(std::string_view key) const;  // by the whole key; null when there is none

  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  template <class Table>
  void addSettings(const Table& fields);

  std::vector<std::unique_ptr<Property>> settings_;
  std::map<std::string_view, Property*> byKey_;
  std::map<std::string_view, LogicalGroup> groups_;
};

}  // namespace zyndata
