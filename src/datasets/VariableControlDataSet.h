// How the solver treats each of its variables, and what each starts from. The page holds the settings of all variables,
// so that they are filled and applied together, and shows those of one.
#pragma once

#include <deque>
#include <map>

#include "data/SplitterProperty.h"
#include "data/UndoValue.h"
#include "data/Units.h"
#include "datasets/InitialValueEnums.h"
#include "datasets/SettingsPage.h"
#include "datasets/VariableControlTypeEnum.h"
#include "datasets/VariableData.h"

namespace zyndata {

// In which units the sheet shows all variables, and those that the initial values have in their records.
struct VariableUnits {
  std::map<int, unsigned> chosen{};          // by category; what nobody has chosen is missing
  std::map<unsigned, unsigned> ofRecords{};  // by variable code

  friend bool operator==(const VariableUnits&, const VariableUnits&) = default;
};

class VariableControlDataSet : public SolverControlChildDataSet<VariableControlDataSet> {
 public:
  explicit VariableControlDataSet(const Host& host);
  ~VariableControlDataSet() override;

  TimeUnit timeUnit{*this, 6528};
  PowerUnit powerUnit{*this, 6529};
  MassFlowrateUnit massFlowrateUnit{*this, 6530};
  ForceUnit forceUnit{*this, 6531};
  PowerDissipationUnit powerDissipationUnit{*this, 6532};
  PressureUnit pressureUnit{*this, 6533};
  VelocityUnit velocityUnit{*this, 6534};
  TemperatureUnit temperatureUnit{*this, 6535};
  SpecificEnergyUnit specificEnergyUnit{*this, 6536};
  SpecificPowerUnit specificPowerUnit{*this, 6537};
  DynamicViscosityUnit dynamicViscosityUnit{*this, 6538};
  DensityUnit densityUnit{*this, 6539};
  ConcentrationUnit concentrationUnit{*this, 6540};
  VoltageUnit voltageUnit{*this, 6541};
  CurrentUnit currentUnit{*this, 6542};
  DynamicViscosityUnit viscosityUnit;  // of the initial viscosity, which is always shown in the base unit
  UndoValue<VariableUnits> units{*this, 8000, "units"};

  VariableControlTypeEnum variable{*this, 6543, "variable"};  // the one that is shown
  InitialValueToAllEnum allInitialValues{*this, 6544};
  // By the variables' keys. Not all variables that have a name have settings.
  std::deque<VariableData> variables;
  std::deque<InitialVariableData> initialVariables;

  UnitEnum* findUnit(int category);  // null where nobody chooses one

  // By solver codes. Null for a variable without settings.
  VariableData* findVariable(unsigned code);
  InitialVariableData* findInitialVariable(unsigned code);
  void selectVariable(unsigned code);  // shows its settings alone
  void updateVisibility() override { selectVariable(variable.getStoredModelValue()); }

  bool merge(const DataSet& other) override { return DataSet::merge(other); }
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  SplitterProperty line_, initialTitle_{"initialVariables"};
};

}  // namespace zyndata
