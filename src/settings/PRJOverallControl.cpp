/*
 * Holds how the solver runs in one record and carries it between that record, the sheet that the
 * user edits and a text dump. A whole record enters through setRecord, which replaces retired
 * codes. Edits come in through applyDataSet, which then tells the listener of the sheet. The pairs
 * of setting and field stand in exchange, so a further setting of the sheet needs its line there.
 */
#include "settings/PRJOverallControl.h"

#include "base/ToInteger.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "datasets/OverallControlDataSet.h"
#include "settings/SettingsDump.h"
#include "settings/SolverControlListener.h"

// Two codes are replaced after the copy: temperature block correction 1 becomes 0, and coupling
// type 0 becomes 1. Other values pass as they are. The constructor that takes a record comes
// through here too.
void PRJOverallControl::setRecord(const OverallControlRecord& record) {
  data = record;
  if (data.temperatureBlockCorrectionType == 1) data.temperatureBlockCorrectionType = 0;
  if (data.couplingType == 0) data.couplingType = 1;
}

void PRJOverallControl::fillDataSet(zyndata::DataSet& set, const UnitSettings* units, bool showMonitorPoints) {
  // The place of the temperature difference in the user's list of units; without a list the sheet
  // gets unit 0. As exchange has no line for this unit, it goes to the sheet but does not come
  // back into the record.
  constexpr std::size_t temperatureDifference = 37;
  auto* const page = fillPage<zyndata::OverallControlDataSet>(set);
  if (!page) return;
  page->temperatureDifferenceUnit.initValue(units ? units->at(temperatureDifference) : 0);
  page->updateVisibility(showMonitorPoints);
}

// The change record only satisfies applyPage and is dropped afterwards. The listener comes last,
// so that it finds the new values in this object; without a page or a listener nobody is told.
void PRJOverallControl::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous) {
  zyndata::ModelSetupChangeRecord nobodyAsks;
  const auto* const page = applyPage<zyndata::OverallControlDataSet>(next, previous, nobodyAsks);
  if (page && page->getListener()) page->getListener()->overallControlChanged(*this);
}

// The pressure and temperature block correction types and the termination precision have no line
// here, so the sheet leaves them alone. A sheet of another kind is ignored.
void PRJOverallControl::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  using zyndata::SourceProperty;
  auto* const set = dynamic_cast<zyndata::OverallControlDataSet*>(&all);
  if (!set) return;
  x(set->useDoublePrecisionSolver, SwitchWord::field(data.doublePrecisionSolver));
  x(set->outerIteration, data.outerIterations);
  x(set->solverOption, data.couplingType);
  x(set->usePlateConduction, SwitchWord::field(data.plateConduction));
  x(set->useMultiGridDamping, SwitchWord::field(data.multiGridDamping));
  x(set->useFreezeFlow, SwitchWord::field(data.freezeFlow));
  x(set->storeError, SwitchWord::field(data.storeError));
  x(set->useMonitorPointConvergenceForTemp, SwitchWord::field(data.monitorPointConvergenceForTemp));
  x(set->useNetworkAssemblyBlockCorrection, SwitchWord::field(data.networkAssemblyBlockCorrection));
  x(set->fanRelaxation, data.fanRelaxation);
  // The sheet holds a row and the record the number of the variable. The first function turns the
  // number into a row for the sheet, the second turns the chosen row back into the number.
  x(set->errorVariable,
    zyndata::Access{[this] { return SourceProperty::mapValue(data.errorVariable); },
                    [this](unsigned row) { data.errorVariable = SourceProperty::reverseMapValue(row); }});
  x(set->velocityUnit, data.freeConvectionVelocityUnit);
  x(set->estimatedFreeConvectionVelocity, data.freeConvectionVelocity);
  x(set->requiredAccuracy, data.requiredAccuracy);
  x(set->numberOfIterations, data.numberOfIterations);
  x(set->residualThreshold, data.residualThreshold);
}

std::ostream& PRJOverallControl::print(std::ostream& stream) const {
  return dumpSettings(stream, {{" ----Overall control data -------------------- "},
                               {"      Number of outer iterations :", data.outerIterations},
                               {"      Pressure Block correction type      :", data.pressureBlockCorrectionType},
                               {"      Temperature Block correction type      :", data.temperatureBlockCorrectionType},
                               {"      Freeze flow ?              :", data.freezeFlow},
                               {"      StoreError ?               :", data.storeError},
                               {"      StoreError for var number  :", data.errorVariable},
                               {"      Free convection velocity   :", data.freeConvectionVelocity},
                               {"      Free convection vel Units  :", data.freeConvectionVelocityUnit},
                               {"      Fan Relaxation             :", toInteger(data.fanRelaxation)},
                               {"      Solver coupling            :", data.couplingType},
                               {"      Termination Precision      :", toInteger(data.terminationPrecision)}});
}
