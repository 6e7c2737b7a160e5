/*
 * Connects the units and preferences of a project with the data sets in which users edit them.
 * Both classes hand over functions that make a set, fill it from the project and apply an edited
 * one, and their exchange methods serve both directions. Preferences are matched by key, through
 * tables that pair each kept field with a member of the user's own preferences.
 */
#include "HostPreferences.h"

#include <algorithm>

#include "data/ColourValue.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/NumericValue.h"
#include "files/ZYNUserConfig.h"
#include "project/UserPreferences.h"

using zyndata::DataSet;
using zyndata::Exchange;

namespace {

// The key under which a field of the user's preferences is stored.
template <class User, class Member>
std::string_view keyOf(std::span<const PreferenceField<User>> table, Member member) {
  // The rows hold pointers to members of several types, and get_if gives null for a row of another
  // type, so just those of the same type are compared. The member must have a row, since the
  // result is used without a test.
  const auto isField = [member](const PreferenceField<User>& field) {
    const auto* const own = std::get_if<Member>(&field.member);
    return own && *own == member;
  };
  return std::ranges::find_if(table, isField)->key;
}

// Calls `visit(field of the project's record, key)`, row by row.
template <class Visit>
void forEachKept(Visit visit) {
  const auto walk = [&visit](const auto& user, const auto& table) {
    using User = std::remove_cvref_t<decltype(user)>;
    forEachPreference(user, [&](auto kept, auto member) {
      // The user's member is passed along as well, because its type later selects the right
      // exchangeField.
      visit(kept, member, keyOf(std::span<const PreferenceField<User>>(table), member));
    });
  };
  walk(Preferences(), preferenceFields);
  walk(SolverUpdatePreferences(), solverUpdateFields);
  walk(DBPreferences(), drawingBoardFields);
  walk(AnalyzePreferences(), analyzeFields);
}

// The last parameter has no name because its type alone matters: counts and switches are both kept
// as uint32_t, so the field could not tell them apart. The cast relies on the setting under that
// key being of the matching kind.
template <class User>
void exchangeField(Exchange& x, zyndata::Property& setting, uint32_t& field, int User::*) {
  x(static_cast<zyndata::Count&>(setting), field);
}
template <class User>
void exchangeField(Exchange& x, zyndata::Property& setting, uint32_t& field, bool User::*) {
  x(static_cast<zyndata::Switch&>(setting), field);
}
template <class User>
void exchangeField(Exchange& x, zyndata::Property& setting, double& field, double User::*) {
  x(static_cast<zyndata::Number&>(setting), field);
}
template <class User>
void exchangeField(Exchange& x, zyndata::Property& setting, PreferenceColour& field, Colour User::*) {
  x(static_cast<zyndata::ColourValue&>(setting),
    zyndata::Access{[&field] { return Colour(static_cast<int>(field.index), field.red, field.green, field.blue); },
                    [&field](const Colour& colour) { keepPreference(field, colour); }});
}

// Offers what a project keeps.
std::unique_ptr<zyndata::UserPreferencesDataSet> makePreferences() {
  auto set = std::make_unique<zyndata::UserPreferencesDataSet>();
  std::vector<zyndata::Property*> all;
  set->getProperties(all);
  // All settings are switched off first and those with a kept field switched on again, so a
  // setting that the project does not keep is not offered.
  for (zyndata::Property* const setting : all) setting->setValid(false);
  forEachKept([&set](auto, auto, std::string_view key) { set->find(key)->setValid(true); });
  return set;
}

}  // namespace

HostUnits::HostUnits(Project& project, Follow follow)
    : project_(project),
      follow_(std::move(follow)),
      units_(project, {[] { return std::make_unique<zyndata::UnitsDataSet>(); },
                       [this](auto& set) { zyndata::fill(*this, set); },
                       [this](auto& next, auto& old) { choose(next, old); }}) {}

void HostUnits::choose(zyndata::UnitsDataSet& next, zyndata::UnitsDataSet& old) {
  // Taken before apply overwrites the units, because follow_ is told which ones were in force
  // until then.
  const UnitSettings before = project_.getUnitSettings();
  zyndata::DataChangeRecord nobodyAsks;
  zyndata::apply(*this, next, old, nobodyAsks);
  const ProjectState marks = project_.state;  // another unit of gravity or of the sun changes no result
  follow_(before);
  project_.state = marks;
}

void HostUnits::exchange(Exchange& x, DataSet& all) {
  const auto* const set = dynamic_cast<const zyndata::UnitsDataSet*>(&all);
  if (!set) return;
  UnitSettings chosen = project_.getUnitSettings();
  for (std::size_t slot = 0; slot < chosen.size(); ++slot) {
    const int category = getUnitCategoryOfSlot(slot);
    // A category for which the set has no unit keeps the one that the project has, since chosen
    // starts as a copy of the present settings.
    const auto unit = std::ranges::find_if(
        set->getUnits(), [category](const auto& each) { return each->getUnitCategory() == category; });
    if (unit != set->getUnits().end()) x(**unit, chosen[slot]);
  }
  project_.setUnitSettings(chosen);
}

HostPreferences::HostPreferences(Project& project)
    : project_(project),
      preferences_(project, {makePreferences, [this](auto& set) { zyndata::fill(*this, set); },
                             [this](auto& next, auto& old) {
                               zyndata::DataChangeRecord nobodyAsks;
                               zyndata::apply(*this, next, old, nobodyAsks);
                             }}) {}

void HostPreferences::exchange(Exchange& x, DataSet& all) {
  const auto* const set = dynamic_cast<const zyndata::UserPreferencesDataSet*>(&all);
  if (!set) return;
  forEachKept([&](auto kept, auto member, std::string_view key) {
    exchangeField(x, *set->find(key), project_.preferences.*kept, member);
  });
}
