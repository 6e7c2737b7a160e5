#pragma once

#include <array>
#include <cstdint>

#include "base/EntityRecord.h"
#include "data/SolverVariables.h"
#include "datasets/VariableNames.h"

// How the solver steps and stops one variable. A type of 1 stands for the user's own value, any other for the one
// worked out.
struct VarControlRecord {
  EntityRecord identity;
  uint32_t variableId = 0;  // the variable's code
  int32_t falseTimeStepType = 0;
  float falseTimeStepValue = 0;  // seconds
  int32_t terminationResidualsType = 0;
  float terminationResidualsValue = 0;
  uint32_t innerIterations = 0;
  float falseTimeStepAutoValue = 0;
  float terminationResidualsAutoValue = 0;
  std::array<uint32_t, 3> hostWords{};  // for the host alone
  float terminationResidualsDamping = 0;
  float falseTimeStepDamping = 0;
  uint32_t transientMonitoring = 0;  // 1: monitor points stop a transient solution
};
static_assert(sizeof(VarControlRecord) == 108);  // the host exchanges it as it lies in memory

// The unit that users chose for a category in the sheet of the variables.
struct VariableUnitRecord {
  int32_t category = 0;
  uint32_t unit = 0;
};

// A monitor point that stops the solution, and the temperature at which it does.
struct TerminatorRecord {
  EntityRecord identity;  // that of the monitor point
  float stopValue = 0;
  zynserial monitoredSerial;
  uint32_t variableId = 0;
};
static_assert(sizeof(TerminatorRecord) == 76);  // the host exchanges it as it lies in memory

// What the control of a variable starts with.
inline VarControlRecord& makeDefaultVarControlRecord(VarControlRecord& record, uint32_t code) {
  using namespace SolverVariable;
  record = {};
  record.variableId = code;
  record.falseTimeStepValue = 1e14f;
  record.terminationResidualsValue = 1e-10f;
  record.innerIterations = code == pressure                                        ? 50
                           : code == temperature || zyndata::isConcentration(code) ? 100
                           : code == potential                                     ? 1000
                                                                                   : 1;
  return record;
}
