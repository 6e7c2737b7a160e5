// What the solver starts its variables from: an entry a variable. The project has a list for the whole model, which
// follows the variables that are solved, and every initial sub-domain one for its own region.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "settings/SolverVariableEntities.h"
#include "settings/VariableEntities.h"

class SolverVariableSet;

class PRJInitVarList {
 public:
  // The variables that the project solves. Lists of sub-domains have none.
  void setOwner(const SolverVariableSet* solved) { solved_ = solved; }
  bool isVariableAvailable(uint32_t code) const;
  void removeUnavailableInitVars();

  PRJInitVar* findInitVar(uint32_t code) { return entries_.find(code); }
  const PRJInitVar* findInitVar(uint32_t code) const { return entries_.find(code); }
  // A new entry starts automatically, and is shown in the unit chosen for its quantity.
  PRJInitVar& appendInitVar(uint32_t code, const UnitSettings* units);
  void addMissingInitVars(const std::vector<uint32_t>& codes, const UnitSettings* units);
  void collectVariableIds(std::vector<uint32_t>& codes) const;
  uint32_t getFirstVariableId() const { return entries_.empty() ? 0 : entries_.begin()->getVariableId(); }

  // The value alone; a new entry is the user's own.
  void setInitVarValue(uint32_t code, float value);
  bool getInitVarValue(uint32_t code, float& value) const;  // false, and no change, without an entry
  void setInitVarRecord(const InitVarRecord& record) { entries_.set(record); }
  // Without an entry the record's variable is 0 and its identity stays.
  InitVarRecord& getInitVarRecord(InitVarRecord& record, uint32_t code) const;

  // False when the types differ; the type is then the first that does.
  bool getCommonInitType(uint32_t& type) const;
  // Of the entries those that are solved now, and that the sheet has settings for.
  std::vector<uint32_t> listOffered(zyndata::VariableControlDataSet& set) const;
  // The choice for all variables on offer at once, and which these are. Taking a choice makes it that of each variable
  // in the new data set, from which the entries take it afterwards.
  void fillInitTypeToDataSet(zyndata::VariableControlDataSet& set) const;
  void applyInitTypeFromDataSet(zyndata::VariableControlDataSet& next, zyndata::VariableControlDataSet& previous) const;

  void exchangeRecords(RecordExchange& x, std::string_view name) { entries_.exchangeRecords<InitVarRecord>(x, name); }
  void exchangeChanged(RecordExchange& x, std::string_view name, const UnitSettings& units);  // new ones have these

  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }

 private:
  bool haveCommonInitType(const std::vector<uint32_t>& codes, uint32_t& type) const;

  VariableEntities<PRJInitVar> entries_;
  const SolverVariableSet* solved_ = nullptr;
};
