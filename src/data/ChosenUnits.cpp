/*
 * Brings unit settings in line with a project's choice by matching their quantities to slots. Both
 * entry points walk all settings and let newUnitFor decide; chooseUnits then sets the unit as a
 * change, while loadUnits loads it as an initial value.
 */
#include "data/ChosenUnits.h"

#include <optional>
#include <vector>

#include "data/Units.h"
#include "files/ZYNUserConfig.h"

namespace zyndata {
namespace {

std::vector<Property*> settingsOf(const DataSet& set) {
  std::vector<Property*> settings;
  set.getProperties(settings);
  return settings;
}

// The unit that was chosen for the quantity of a setting, if it is one and if that is another one than before.
std::optional<unsigned> newUnitFor(const Property& setting, const UnitSettings& chosen, const UnitSettings& before) {
  // The casts to UnitEnum further down rely on this test, as only such settings get a result.
  const auto* const unit = setting.valueType == ValueType::unit ? dynamic_cast<const UnitEnum*>(&setting) : nullptr;
  if (!unit) return std::nullopt;
  std::size_t slot = 0;
  while (slot < chosen.size() && getUnitCategoryOfSlot(slot) != unit->getUnitCategory()) ++slot;
  if (slot == chosen.size() || chosen[slot] == before[slot]) return std::nullopt;
  return chosen[slot];
}

}  // namespace

void chooseUnits(DataSet& settings, const UnitSettings& chosen, const UnitSettings& before) {
  for (Property* const setting : settingsOf(settings)) {
    // Earlier changes are dropped first, so that only units set below count.
    if (setting->isModified()) setting->resetState();
    const std::optional<unsigned> unit = newUnitFor(*setting, chosen, before);
    // A unit that is already right is skipped and so does not count as changed.
    if (unit && static_cast<UnitEnum*>(setting)->value != *unit) static_cast<UnitEnum*>(setting)->setValue(*unit);
  }
}

void loadUnits(DataSet& settings, const UnitSettings& chosen) {
  if (chosen == UnitSettings()) return;
  for (Property* const setting : settingsOf(settings)) {
    if (const auto unit = newUnitFor(*setting, chosen, {})) static_cast<UnitEnum*>(setting)->initValue(*unit);
  }
}

}  // namespace zyndata
