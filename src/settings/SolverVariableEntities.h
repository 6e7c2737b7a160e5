// What the project keeps for a field variable beside its control (`PRJVarControl`): how the solver relaxes it, what it
// starts from, and two ranges of its values. There is one of each at most for a variable; the lists of `SolverControls`
// own them, and initial sub-domains have initial values of their own.
#pragma once

#include "records/InitVarRecord.h"
#include "records/RangeRecord.h"
#include "records/SolControlRecord.h"
#include "settings/VariableEntity.h"

class PRJSolControl
    : public VariableEntity<PRJSolControl, SolControlRecord, zyndata::VariableData, &ZYNVisitor::visitPRJSolControl,
                            &SolverControlListener::solverControlChanged> {
 public:
  using VariableEntity::VariableEntity;

  void exchangePart(zyndata::Exchange& x, zyndata::VariableData& part);
  std::ostream& print(std::ostream& stream) const override;
};

class PRJInitVar : public VariableEntity<PRJInitVar, InitVarRecord, zyndata::InitialVariableData,
                                         &ZYNVisitor::visitPRJInitVar, &SolverControlListener::initialValueChanged> {
 public:
  using VariableEntity::VariableEntity;

  InitVarRecord& getValues(InitVarRecord& record) const;  // all but the identity, which stays
  uint32_t getInitType() const { return data.initType; }
  float getUserValue() const { return data.userValue; }
  void setUserValue(float value) { data.userValue = value; }

  // The unit that its record came with, until the sheet chooses another for all variables.
  uint32_t getUnitCategory() const { return data.unitCategory; }
  uint32_t getUnit() const { return data.unitIndex; }
  void setUnit(uint32_t unit) { data.unitIndex = unit; }

  void exchangePart(zyndata::Exchange& x, zyndata::InitialVariableData& part);
  std::ostream& print(std::ostream& stream) const override;
};

class PRJRange : public SettingsEntity<PRJRange, RangeRecord, availabilityUnset, &ZYNVisitor::visitPRJRange> {
 public:
  using SettingsEntity::SettingsEntity;  // takes any record as it is
  explicit PRJRange(uint32_t variableId);

  uint32_t getVariableId() const { return data.variableId; }
  bool sameVariable(const PRJRange& other) const { return getVariableId() == other.getVariableId(); }

  // Refused where the lower end does not lie below the upper one.
  bool setFirstRange(float low, float high) { return setEnds(data.first, {low, high}); }
  bool setSecondRange(float low, float high) { return setEnds(data.second, {low, high}); }
  // Refuses another variable. A refused range also keeps what follows it in the record from being taken.
  bool setFromRecord(const RangeRecord& record);
  void setRecord(const RangeRecord& record) { setFromRecord(record); }

 private:
  static bool setEnds(RangeRecord::Ends& ends, RangeRecord::Ends next);
};
