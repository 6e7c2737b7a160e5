#pragma once

#include <cstdint>

#include "base/EntityRecord.h"

// How the solver relaxes one variable.
struct SolControlRecord {
  EntityRecord identity;
  uint32_t variableId = 0;  // the variable's code
  float linearRelaxation = 0;
  int32_t errorFrequency = 0;
  float relaxation = 0;
};
static_assert(sizeof(SolControlRecord) == 68);  // the host exchanges it as it lies in memory

inline SolControlRecord& makeDefaultSolControlRecord(SolControlRecord& record, uint32_t code) {
  record = {};
  record.variableId = code;
  record.linearRelaxation = record.relaxation = 1;
  return record;
}
