/*
 * Keeps the start value of each variable and offers one choice of start type for all of them
 * together. For the sheet, listOffered narrows the entries down, haveCommonInitType looks for a
 * type they share, and a new choice is written to the settings of the single variables in the data
 * set. The entries themselves are only read on that path.
 */
#include "settings/PRJInitVarList.h"

#include <algorithm>

#include "data/SolverVariables.h"
#include "settings/SolverVariableSet.h"

bool PRJInitVarList::isVariableAvailable(uint32_t code) const {
  // Without an owner nothing counts as available, so removeUnavailableInitVars would empty such a
  // list.
  if (!solved_) return false;
  const std::vector<uint32_t> available = solved_->listSteered(SolverVariables::initialValueBit);
  return std::ranges::find(available, code) != available.end();
}

void PRJInitVarList::removeUnavailableInitVars() {
  entries_.eraseIf([this](const PRJInitVar& entry) { return !isVariableAvailable(entry.getVariableId()); });
}

// Does not look for an entry with this code first; addMissingInitVars does.
PRJInitVar& PRJInitVarList::appendInitVar(uint32_t code, const UnitSettings* units) {
  InitVarRecord record;
  return entries_.add(makeDefaultInitVarRecord(record, code, units));
}

void PRJInitVarList::addMissingInitVars(const std::vector<uint32_t>& codes, const UnitSettings* units) {
  for (const uint32_t code : codes) {
    // The search runs again for each code, so one that is listed twice still gets a single entry.
    if (!findInitVar(code)) appendInitVar(code, units);
  }
}

// Adds to what the vector already holds and does not clear it.
void PRJInitVarList::collectVariableIds(std::vector<uint32_t>& codes) const {
  for (const PRJInitVar& entry : entries_) codes.push_back(entry.getVariableId());
}

void PRJInitVarList::setInitVarValue(uint32_t code, float value) {
  if (PRJInitVar* const entry = findInitVar(code)) {
    entry->setUserValue(value);
    return;
  }
  InitVarRecord record;
  record.identity.setName("Initial Value");
  record.variableId = code;
  record.initType = InitType::userSpecified;
  record.userValue = value;
  entries_.add(record);
}

bool PRJInitVarList::getInitVarValue(uint32_t code, float& value) const {
  const PRJInitVar* const entry = findInitVar(code);
  if (entry) value = entry->getUserValue();
  return entry != nullptr;
}

InitVarRecord& PRJInitVarList::getInitVarRecord(InitVarRecord& record, uint32_t code) const {
  if (const PRJInitVar* const entry = findInitVar(code)) return entry->getRecord(record);
  // Assigning the whole record would reset its identity as well, so that is saved and put back.
  const EntityRecord identity = record.identity;
  record = {.identity = identity, .initType = InitType::userSpecified};
  return record;
}

bool PRJInitVarList::getCommonInitType(uint32_t& type) const {
  std::vector<uint32_t> codes;
  collectVariableIds(codes);
  return haveCommonInitType(codes, type);
}

void PRJInitVarList::exchangeChanged(RecordExchange& x, std::string_view name, const UnitSettings& units) {
  entries_.exchangeChanged<InitVarRecord>(
      x, name, [&units](InitVarRecord& record, uint32_t code) { makeDefaultInitVarRecord(record, code, &units); });
}

bool PRJInitVarList::haveCommonInitType(const std::vector<uint32_t>& codes, uint32_t& type) const {
  // Each code must have an entry, as the result of the search is used without a check; the callers
  // take their codes from the entries. No codes at all count as agreeing on automatic.
  type = codes.empty() ? InitType::automatic : findInitVar(codes.front())->getInitType();
  for (const uint32_t code : codes) {
    const uint32_t other = findInitVar(code)->getInitType();
    if (other != type) return type = other, false;
  }
  return true;
}

std::vector<uint32_t> PRJInitVarList::listOffered(zyndata::VariableControlDataSet& set) const {
  std::vector<uint32_t> codes;
  collectVariableIds(codes);
  // Variables without settings on the sheet are dropped here, which lets applyInitTypeFromDataSet
  // use the result of findInitialVariable unchecked.
  std::erase_if(codes, [&](uint32_t code) { return !set.findInitialVariable(code) || !isVariableAvailable(code); });
  std::ranges::sort(codes, {}, zyndata::variableKey);  // entries stand in another order once a project is opened
  return codes;
}

void PRJInitVarList::fillInitTypeToDataSet(zyndata::VariableControlDataSet& set) const {
  const std::vector<uint32_t> codes = listOffered(set);
  if (uint32_t type; haveCommonInitType(codes, type)) {
    set.allInitialValues.initFromModelValue(static_cast<int>(type));
  } else {
    set.allInitialValues.initSetIndividually();
  }
  set.variable.setAvailableVariables(codes);
}

void PRJInitVarList::applyInitTypeFromDataSet(zyndata::VariableControlDataSet& next,
                                              zyndata::VariableControlDataSet& previous) const {
  constexpr int setIndividually = 3;
  int chosen;
  if (!next.allInitialValues.getModifiedModelValue(chosen)) return;
  const std::vector<uint32_t> codes = listOffered(next);
  // The previous data set gets the choice as the entries have it now, before the new one is
  // spread.
  if (uint32_t type; haveCommonInitType(codes, type)) {
    previous.allInitialValues.setStoredFromModelValue(static_cast<int>(type));
  } else {
    previous.allInitialValues.setStoredValue(setIndividually);
  }
  if (chosen == setIndividually) return;
  for (const uint32_t code : codes) {
    auto& setting = next.findInitialVariable(code)->initialValue;
    const bool differs = static_cast<int>(findInitVar(code)->getInitType()) != chosen;
    // An entry that already has the chosen type still needs this when its own setting was edited,
    // or that edit would win over the choice for all. Where neither holds, the setting stays
    // unmodified and brings no change.
    if (differs || setting.isModified()) setting.setStoredFromModelValue(chosen);
  }
}
