// How the project's solver treats its field variables: which ones it solves, and for each of them its control, its
// relaxation, its ranges and its initial value. The lists follow the solved variables: a new one gets all it needs,
// with defaults, and one that is no longer solved keeps its settings for the day it comes back.
//
// The sheet shows one variable at a time, and holds the settings of all.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "settings/PRJInitVarList.h"
#include "settings/PRJVarControl.h"
#include "settings/SolverVariableSet.h"

struct ProjectState;

class SolverControls {
 public:
  // Both outlive it. The resolver finds monitor points and tells the project's units; it may be null.
  SolverControls(ProjectState& state, zyndata::AttributeResolver* resolver);
  SolverControls(const SolverControls&) = delete;
  SolverControls& operator=(const SolverControls&) = delete;

  // The solved variables that have a bit of `SolverVariables`. `nextSolvedVariable` answers the first of them, or with
  // `goOn` the one after its last answer for that bit, and 0 after the last.
  void refreshSolvedVariables(const SolverInputs& inputs);
  void updateVariableControls();  // gives the solved variables what they lack
  std::size_t countSolvedVariables(unsigned bit) const { return solved_.listSteered(bit).size(); }
  uint32_t nextSolvedVariable(unsigned bit, bool goOn);
  SolverVariableSet& getSolvedVariables() { return solved_; }

  // Records. A variable without settings answers the defaults. Reading makes no settings for it, but for its range.
  VarControlRecord& getVarControlRecord(VarControlRecord& record, uint32_t code) const;
  int setVarControl(const VarControlRecord& record);  // the answer of the project's observer
  SolControlRecord& getSolControlRecord(SolControlRecord& record, uint32_t code) const;  // variable 0: it has none
  void setSolControl(const SolControlRecord& record);
  RangeRecord& getRangeRecord(RangeRecord& record, uint32_t code);
  void setRange(const RangeRecord& record);
  InitVarRecord& getInitialValue(InitVarRecord& record, uint32_t code) const;
  void setInitialValue(const InitVarRecord& record);
  void resetSolverControls();  // stops, ranges and initial values stay

  // The monitor points that stop a transient solution. False without a control of the variable.
  bool addVarControlMonitor(const TerminatorRecord& record);
  bool removeVarControlMonitor(const TerminatorRecord& record);

  // The entities, made from the defaults where the variable has none.
  PRJVarControl& getVarControl(uint32_t code);
  PRJSolControl& getSolControl(uint32_t code);
  PRJInitVar& getInitVar(uint32_t code);
  PRJInitVarList& getInitVarList() { return initialVariables_; }

  // The sheet. Other data sets than that of the variables are left alone.
  void fillDataSet(zyndata::DataSet& set);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord* changes = nullptr);
  void fillDataSetForVariable(zyndata::VariableControlDataSet& set, uint32_t code);
  PRJVarControl& getCurrentVarControl() { return getVarControl(currentVariable_); }
  void collectVariables(std::vector<uint32_t>& codes) const;  // that have an initial value
  void syncInitVars();

  // The monitor points of temperature.
  bool getTemperatureMonitorValue(const PRJEntity& monitorPoint, double& value);
  bool setTemperatureMonitorValue(const PRJEntity& monitorPoint, double value);
  // The stops of all variables at a monitor point that leaves the model. The project's observer hears of each.
  struct Stop {
    uint32_t variable;
    PRJVarControl::TakenStop taken;
  };
  void takeStops(const PRJEntity& monitorPoint, std::vector<Stop>& taken);
  void returnStops(const std::vector<Stop>& taken);
  void fillTemperatureMonitoring(zyndata::MonitorPointStopDataSet& set);
  void applyTemperatureMonitoring(zyndata::MonitorPointStopDataSet& next, zyndata::MonitorPointStopDataSet& previous,
                                  zyndata::DataChangeRecord* changes = nullptr);

  // All settings that somebody has changed, also of variables that are not solved now. The monitor points that they
  // name have to be in the model before they are read.
  void exchangeRecords(RecordExchange& x);

  // Ranges, initial values, solver controls and variable controls, and the stops of all of these at the end.
  void accept(ZYNVisitor& visitor);

 private:
  struct UnitsOfSheet;

  UnitSettings getUnits() const;             // of the project
  UnitSettings getUnitsOfNewValues() const;  // or as chosen in the sheet
  zyndata::VariableUnits listUnits() const;
  void takeUnits(const zyndata::VariableUnits& units);
  void chooseUnit(int category, unsigned unit);

  ProjectState& state_;
  zyndata::AttributeResolver* resolver_;
  SolverVariableSet solved_;
  struct {
    unsigned bit = 0;
    uint32_t code = 0;
  } walk_;
  VariableEntities<PRJRange> ranges_;
  PRJInitVarList initialVariables_;
  VariableEntities<PRJSolControl> solverControls_;
  VariableEntities<PRJVarControl> variableControls_;
  uint32_t currentVariable_ = 1;
  std::map<int, unsigned> units_;  // that users chose for the sheet, by category
};
