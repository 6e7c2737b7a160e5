// The settings of a source attribute: what it adds to each of the solver's variables, and in which form. The sheet
// shows the variable that "sourceType" names; with the mode flag, those of all variables. Variables count as the rows
// of SourceProperty do.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "data/AttachmentProperty.h"
#include "data/CurveDataSet.h"
#include "data/FindProperties.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/PowerScalableDataSet.h"
#include "datasets/SourceProperty.h"
#include "datasets/ThermalSourceEnums.h"

namespace zyndata {

// The units of all amounts of one variable's source, or nothing where there is no source. Undo data alone has them, so
// it also takes away what an edit has made.
using SourceUnits = std::optional<std::array<unsigned, 6>>;
struct PreviousSourceUnits {
  std::optional<SourceUnits> kept{};
};
inline void load(PreviousSourceUnits&, const SourceUnits&) {}
inline void keep(PreviousSourceUnits& setting, const SourceUnits& field) { setting.kept = field; }
inline bool take(const PreviousSourceUnits& setting, SourceUnits& field) {
  if (setting.kept) field = *setting.kept;
  return setting.kept.has_value();
}

// The source of one variable. Its settings have the same keys as those of the others; the qualifier names the variable.
struct SourceOptionGroup {
  // The units are those of the six numbers. A variable without one does not have that number.
  using Units = std::array<const UnitProxy*, 6>;
  SourceOptionGroup(DataSet& owner, unsigned firstId, std::string_view name, unsigned solverVariable,
                    const Units& units);
  SourceOptionGroup(const SourceOptionGroup&) = delete;
  SourceOptionGroup& operator=(const SourceOptionGroup&) = delete;

  const unsigned solverVariable;
  Switch activate;
  SourceOptionEnum option;
  Number fixedValue, sourceArea, sourceVolume, totalSource;
  Number value, coefficient;  // of a source that is linear in the variable
  Switch applyTransientToCoeff;
  AttachmentProperty transientAttribute;
  PreviousSourceUnits previousUnits;

  void appendTo(LogicalGroup& group, CurveDataSet& powerCurve);
  void hideAll();
  // From a hidden group: the switch, and of an active source the settings of its form. One whose form the variable does
  // not offer stays hidden.
  void updateVisibility(CurveDataSet& powerCurve);
};

class SourceDataSet : public Cloned<SourceDataSet, AttributeDataSet>, public PowerScalableDataSet {
 public:
  static constexpr int variableCount = 23;

  explicit SourceDataSet(AttributeResolver* resolver);
  ~SourceDataSet() override;

  SourceProperty sourceType{*this, 150, "sourceType"};
  TemperatureUnit temperatureUnit{*this, 381};
  PressureUnit pressureUnit{*this, 382};
  PowerAreaUnit powerAreaUnit{*this, 383};
  PowerUnit powerUnit{*this, 384};
  PowerVolumeUnit powerVolumeUnit{*this, 385};
  ForceUnit forceUnit{*this, 386};
  ForceVolumeUnit forceVolumeUnit{*this, 387};
  MassFlowrateUnit massFlowrateUnit{*this, 388};
  MassFlowratePerAreaUnit massFlowratePerAreaUnit{*this, 389};
  MassFlowratePerVolumeUnit massFlowratePerVolumeUnit{*this, 390};
  HeatXFerCoeffTimesAreaUnit htcaUnit{*this, 391};
  PressureCoefficientUnit pressureCoefficientUnit{*this, 392};
  VelocityUnit velocityUnit{*this, 393};
  SpecificEnergyUnit specificEnergyUnit{*this, 394};
  SpecificPowerUnit specificPowerUnit{*this, 395};
  ConcentrationUnit concentrationUnit{*this, 396};
  PowerDissipationUnit powerDissipationUnit{*this, 397};
  PowerDissipationAreaUnit powerDissipationAreaUnit{*this, 398};
  PowerDissipationVolumeUnit powerDissipationVolumeUnit{*this, 399};
  VoltageUnit voltageUnit{*this, 400};
  CurrentUnit currentUnit{*this, 401};
  CurrentDensityUnit currentDensityUnit{*this, 402};
  CurrentPerVolumeUnit currentPerVolumeUnit{*this, 403};
  CurveDataSet powerCurve;  // over temperature, of a heat source that is not linear; its chart stands here under 147

  // Species have a group from the start where the product offers them, else from the first call on. Null for what is no
  // variable.
  SourceOptionGroup* getOrCreateGroup(int variable);
  SourceOptionGroup* getGroup(int variable) const;  // null too for one that nobody has asked for
  void createAllGroups();

  void fillPropertySheet(PropertySheet& sheet) override;
  void updateVisibility() override;
  void hideAllGroups();
  bool merge(const DataSet& other) override;
  void scalePower(double factor) override;  // the total heat source, whether or not it is in force

  static void appendFindProperties(FindProperties& list, const AttributeResolver* resolver);

 private:
  const UnitProxy* findUnit(int kind) const;  // null for none

  std::array<std::unique_ptr<SourceOptionGroup>, variableCount> groups_;
};

}  // namespace zyndata
