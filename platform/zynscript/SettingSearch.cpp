/*
 * Flattens data sets and sheets into plain lists of settings and searches these by name. A sheet
 * is taken apart group by group in `settingsOn`, on which the other searches build; `findSetting`
 * ranks settings of equal name. A search that fails ends in a note of what would have fitted,
 * instead of a bare null.
 */
#include "zynscript/SettingSearch.h"

#include <algorithm>

#include "data/DataSet.h"
#include "data/PropertyGroup.h"
#include "data/PropertySheet.h"
#include "data/Units.h"
#include "zynscript/Command.h"
#include "zynscript/SettingEntry.h"

namespace zynscript {

using zyndata::DataSet;
using zyndata::Property;
using zyndata::PropertySheet;
using zyndata::UnitEnum;

namespace {

// What a message can call it; nothing for one that users know by no name.
std::string nameForUsers(const Property& setting) {
  return setting.key.name.ends_with("STRING") ? std::string() : std::string(setting.key.name);
}

}  // namespace

std::vector<Property*> settingsOf(DataSet& dataSet) {
  std::vector<Property*> settings;
  dataSet.getProperties(settings);
  PropertySheet sheet;
  dataSet.fillPropertySheet(sheet);
  // The sorted copy serves the search alone. `settings` keeps the order in which the data set gave
  // them, with those of the sheet alone behind.
  std::vector<Property*> known = settings;
  std::ranges::sort(known);
  for (Property* setting : settingsOn(&sheet)) {
    if (!std::ranges::binary_search(known, setting)) settings.push_back(setting);
  }
  return settings;
}

Property* getPropertyFromName(const PropertySheet* sheet, std::string_view name) {
  return findSetting(settingsOn(sheet), [name](const Property& setting) { return setting.key.name == name; });
}

std::vector<Property*> settingsOn(const PropertySheet* sheet) {
  std::vector<Property*> settings;
  if (!sheet) return settings;
  std::vector<zyndata::LogicalGroup*> groups;
  sheet->getGroups(groups);
  for (const auto* group : groups) group->collectMembers(settings);
  return settings;
}

Property* findOnSheet(const PropertySheet* sheet, std::string_view name, const std::string& kind, IsOfKind isOfKind) {
  Property* const found = getPropertyFromName(sheet, name);
  if (found && isOfKind(*found)) return found;
  // Reached also when the name exists but its setting is of another kind.
  std::vector<std::string> known;
  for (const Property* const setting : settingsOn(sheet)) {
    if (isOfKind(*setting)) known.emplace_back(setting->key.name);
  }
  // `std::unique` drops only equal neighbours, so the names have to be sorted first.
  std::ranges::sort(known);
  known.erase(std::unique(known.begin(), known.end()), known.end());
  noteUnknown("no " + kind + " is named", name, std::move(known));
  return nullptr;
}

// What is out of sight, since it has no effect at present, is named when it is likely to be meant.
void noteNoSetting(const std::string& name, const std::string& group, DataSet& dataSet) {
  std::vector<Property*> settings = settingsOf(dataSet);
  std::erase_if(settings, [](const Property* one) { return !one->valid || one->isShownOnly; });
  std::vector<std::string> known, groups;
  for (const Property* const setting : settings) {
    if (setting->key.name == name) groups.emplace_back(setting->key.qualifier);
    const std::string text = nameForUsers(*setting);
    const bool isOffered = setting->visibility == zyndata::Visibility::shown || isLike(name, text);
    if (isOffered && !text.empty() && std::ranges::find(known, text) == known.end()) known.push_back(text);
  }
  // The name exists, so it is the group that needs telling. If one match has an empty qualifier
  // and another does not, the groups are listed; only when all are empty is none needed.
  if (!groups.empty()) {
    const bool needsNone = std::ranges::all_of(groups, &std::string::empty);
    return note('"' + name + (needsNone ? "\" needs no group_name" : "\" needs one of these as its group_name: ") +
                (needsNone ? "" : listChoices(group, std::move(groups))));
  }
  noteUnknown("there is no setting", name, std::move(known), [&](const std::string& likely) {
    // Dereferenced without a check: `likely` has to be one of `known`, whose texts are unaltered
    // names of these settings.
    const Property& setting = **std::ranges::find(settings, likely, [](const Property* one) { return one->key.name; });
    // For a number with a unit, its units are what there is to choose from.
    const UnitEnum* const unit = unitOf(setting);
    return listNames(choicesOf(unit ? *unit : setting));
  });
}

}  // namespace zynscript
