// The variables that the solver handles for the present model: those it solves, and the results that follow from them.
// The set is derived from the project's settings, and made anew when one of them changes; what was written into its
// entries is lost then. The project walks it to give each variable its controls and its initial value.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/ModelDataRecord.h"
#include "records/OverallControlRecord.h"
#include "records/SolControlRecord.h"
#include "records/TurbulenceRecord.h"
#include "records/VarControlRecord.h"

class PRJVarTerminator;

// What decides on the variables.
struct SolverInputs {
  ModelDataRecord model;
  std::vector<ConcentrationRecord> concentrations;
  TurbulenceRecord turbulence;
  OverallControlRecord overall;
  unsigned densityType = 0, viscosityType = 0;  // of the domain's fluid; 1: not constant
  bool hasFluidRegion = false;                  // an active region has a fluid of its own
  bool hasPhaseChange = false;                  // the model is transient, and a material melts
};

struct VariableMonitor {
  float value = 0;
  std::string serial, name;  // of the monitored object
};

// What the solver is told of one variable.
struct VariableControlEntry {
  uint32_t code = 0;
  uint32_t registryId = 0;
  uint32_t enabled = 0, transient = 0, transientMonitoring = 0, selectorFlag = 0;
  float linearRelaxation = 1;
  float minimum = -1e10f, maximum = 1e10f;
  uint32_t storeError = 0;
  uint32_t blockCorrection = 0, blockCorrectionCode = 5;
  uint32_t errorFrequency = 5;
  uint32_t controlSelector = 1;
  float falseTimeStep = 1e15f;
  float terminationResidual = 1e-10f;
  float relaxation = 1;
  uint32_t innerIterations = 25;
  std::vector<VariableMonitor> monitors;

  void addMonitor(float value, std::string serial, std::string name) {
    monitors.push_back({value, std::move(serial), std::move(name)});
  }
};

VariableControlEntry& initVariableControl(VariableControlEntry& entry, uint32_t code);

class SolverVariableSet {
 public:
  SolverVariableSet() = default;  // without any variable
  explicit SolverVariableSet(const SolverInputs& inputs) { update(inputs); }

  void update(const SolverInputs& inputs);
  void setFluid(unsigned densityType, unsigned viscosityType);
  void setTurbulence(const TurbulenceRecord& turbulence);
  void setModelData(const ModelDataRecord& model, const std::vector<ConcentrationRecord>& concentrations);
  void setOverallControl(const OverallControlRecord& overall);
  void clearEntries() { entries_.clear(); }

  // In the order in which the solver has them. Flags are bits of `SolverVariables`; code 0 is no variable.
  const std::vector<VariableControlEntry>& getEntries() const { return entries_; }
  std::size_t getCount() const { return entries_.size(); }
  std::size_t countWithFlag(unsigned bit) const;
  uint32_t getFirst() const;
  uint32_t getFirstWithFlag(unsigned bit) const;
  uint32_t getNext(uint32_t code) const;
  uint32_t getNextWithFlag(uint32_t code, unsigned bit) const;  // 0 also after a variable without the flag
  bool contains(uint32_t code) const { return findEntry(code) != nullptr; }
  bool variableHasFlag(uint32_t code, unsigned bit) const;
  const VariableControlEntry* findEntry(uint32_t code) const;
  VariableControlEntry* findEntry(uint32_t code);

  // The variables that get the entities of this flag. "Block" has an initial value only where pressure uses it.
  std::vector<uint32_t> listSteered(unsigned bit) const;

  // False, and no change, where the variable is not in the set.
  bool addMonitor(const PRJVarTerminator& terminator, const char* name);
  bool fillEntry(uint32_t code, const SolControlRecord& solver, const VarControlRecord& control,
                 const ModelDataRecord& model, const OverallControlRecord& overall, uint32_t selectorWord);

 private:
  void rebuild();
  std::vector<VariableControlEntry>::const_iterator findNext(uint32_t code) const;

  SolverInputs inputs_;
  std::vector<VariableControlEntry> entries_;
};
