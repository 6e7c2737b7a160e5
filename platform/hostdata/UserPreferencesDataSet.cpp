/*
 * Turns the tables of preference fields into settings that can be shown and looked up by key. The
 * constructor goes through four tables; for each row it builds a property that suits the type of
 * the field, and files it under its whole key and its group. The data set owns the settings, and
 * the lookup map only points at them.
 */
#include "hostdata/UserPreferencesDataSet.h"

#include <string>
#include <variant>

#include "data/ColourValue.h"
#include "data/NumericValue.h"
#include "data/StringProperty.h"
#include "files/Preferences.h"

namespace zyndata {
namespace {

// The overload is picked by the type of the field alone; the pointer to the member is not read, so
// no user's value enters here.
template <class User>
std::unique_ptr<Property> make(int User::*, unsigned id, std::string_view name) {
  return std::make_unique<Count>(id, name);
}
template <class User>
std::unique_ptr<Property> make(double User::*, unsigned id, std::string_view name) {
  return std::make_unique<Number>(id, name);
}
template <class User>
std::unique_ptr<Property> make(bool User::*, unsigned id, std::string_view name) {
  return std::make_unique<Switch>(id, name);
}
template <class User>
std::unique_ptr<Property> make(Colour User::*, unsigned id, std::string_view name) {
  return std::make_unique<ColourValue>(id, name);
}
template <class User>
std::unique_ptr<Property> make(std::string User::*, unsigned id, std::string_view name) {
  return std::make_unique<StringProperty>(id, name);
}

}  // namespace

template <class Table>
void UserPreferencesDataSet::addSettings(const Table& fields) {
  for (const auto& [key, member] : fields) {
    // "AnalyzePreferences.ShowTitle" has its dot at 18 and gives the group "AnalyzePreferences"
    // and the name "ShowTitle". A key without a dot becomes both.
    const std::size_t dot = key.find('.');
    const auto id = static_cast<unsigned>(settings_.size() + 1);
    const auto name = key.substr(dot + 1), group = key.substr(0, dot);
    std::unique_ptr<Property> setting =
        std::visit([&](auto fieldOfUser) { return make(fieldOfUser, id, name); }, member);
    setting->key.qualifier = group;
    addProperty(*setting);
    // Both maps keep views of the key's text and no copy, so the tables must outlive this object.
    byKey_.emplace(key, setting.get());
    groups_.try_emplace(group, group, "Preferences");
    settings_.push_back(std::move(setting));
  }
}

UserPreferencesDataSet::UserPreferencesDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  addSettings(preferenceFields);
  addSettings(solverUpdateFields);
  addSettings(drawingBoardFields);
  addSettings(analyzeFields);
}
UserPreferencesDataSet::~UserPreferencesDataSet() = default;

Property* UserPreferencesDataSet::find(std::string_view key) const {
  const auto found = byKey_.find(key);
  return found == byKey_.end() ? nullptr : found->second;
}

void UserPreferencesDataSet::fillPropertySheet(PropertySheet& sheet) {
  for (auto& [name, group] : groups_) {
    group.members.clear();
    // Handed over while empty and filled below, which relies on the sheet holding the group itself
    // and not a copy.
    sheet.addGroup(group);
  }
  for (const auto& setting : settings_) append(groups_.at(setting->key.qualifier), *setting);
}

}  // namespace zyndata
