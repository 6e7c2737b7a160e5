// Finding the settings of a data set and of a sheet by their names, and telling which there are in place of one that is
// not.
#pragma once

#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "data/Property.h"

namespace zyndata {
class PropertySheet;
}

namespace zynscript {

// All settings of a data set: its own, and those that stand on its sheet alone.
std::vector<zyndata::Property*> settingsOf(zyndata::DataSet& dataSet);
std::vector<zyndata::Property*> settingsOn(const zyndata::PropertySheet* sheet);  // null: none

// Of several settings that fit, the one that applies to the object, then the one that the user sees. Of those out of
// sight it is the one that is the user's to give. Null when none fits.
template <class Fits>
zyndata::Property* findSetting(const std::vector<zyndata::Property*>& settings, Fits fits) {
  const auto rank = [](const zyndata::Property& setting) {
    const bool isHidden = setting.visibility == zyndata::Visibility::hidden;
    return std::tuple(!setting.valid, isHidden, setting.forceChanged);
  };
  zyndata::Property* best = nullptr;
  for (zyndata::Property* setting : settings) {
    if (fits(*setting) && (!best || rank(*setting) < rank(*best))) best = setting;
  }
  return best;
}

// Null when the sheet has no setting of that name.
zyndata::Property* getPropertyFromName(const zyndata::PropertySheet* sheet, std::string_view name);

// Of one class of settings, such as tables, which a note calls `kind`. It names those that there are in place of one
// that is not: then the answer is null.
using IsOfKind = bool (*)(const zyndata::Property& setting);
zyndata::Property* findOnSheet(const zyndata::PropertySheet* sheet, std::string_view name, const std::string& kind,
                               IsOfKind isOfKind);
template <class Setting>
Setting* findOnSheet(const zyndata::PropertySheet* sheet, std::string_view name, const std::string& kind) {
  const IsOfKind isOfKind = [](const auto& setting) { return dynamic_cast<const Setting*>(&setting) != nullptr; };
  return dynamic_cast<Setting*>(findOnSheet(sheet, name, kind, isOfKind));
}

// Or in which groups those of its name stand.
void noteNoSetting(const std::string& name, const std::string& group, zyndata::DataSet& dataSet);

}  // namespace zynscript
