#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

#include "base/EntityRecord.h"
#include "base/UnitSettings.h"

// Where the solver takes the initial value of a variable from.
namespace InitType {
enum : uint32_t { automatic, userSpecified, selectedSolutionSet };
}

struct InitVarRecord {
  EntityRecord identity;
  uint32_t variableId = 0;  // the variable's code
  uint32_t spareWord = 0;   // for the host alone
  uint32_t initType = InitType::automatic;
  float userValue = 0;
  uint32_t unitCategory = 0;  // 0: the value is shown as it is
  uint32_t unitIndex = 0;
};
static_assert(sizeof(InitVarRecord) == 76);  // the host exchanges it as it lies in memory

// The unit categories of the variables that are shown in a unit. They are the slots of `UnitSettings` as well.
inline constexpr struct {
  uint32_t firstCode, lastCode, category;
} initialValueUnits[] = {{1, 1, 13},  {2, 4, 10},   {5, 5, 30},   {6, 6, 31},   {7, 7, 4},
                         {8, 12, 44}, {13, 13, 17}, {15, 15, 16}, {84, 93, 44}, {104, 104, 51}};

inline InitVarRecord& makeDefaultInitVarRecord(InitVarRecord& record, uint32_t code,
                                               const UnitSettings* units = nullptr) {
  record = {};
  record.variableId = code;
  const auto* const unit = std::ranges::find_if(
      initialValueUnits, [code](const auto& row) { return row.firstCode <= code && code <= row.lastCode; });
  if (unit == std::end(initialValueUnits)) return record;
  record.unitCategory = unit->category;
  if (units) record.unitIndex = units->at(unit->category);
  return record;
}
