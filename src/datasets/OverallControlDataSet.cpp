/*
 * Lays out the page of overall solver settings and decides which of them show. Visibility follows
 * from the page's own switches, the solver option and a stored flag for the monitor point section.
 * The convergence fields hang on two of these at once.
 */
#include "datasets/OverallControlDataSet.h"

namespace zyndata {

OverallControlDataSet::OverallControlDataSet(const Host& host) : SettingsPage(host) {
  // Decided once, from the product's facts, when the page is built; updateVisibility() leaves it
  // alone.
  useNetworkAssemblyBlockCorrection.setValid(productFacts(host.resolver).electronicsMarket);
  temperatureDifferenceUnit.setForceChanged(true);
}
OverallControlDataSet::~OverallControlDataSet() = default;

void OverallControlDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(solverOption, outerIteration, fanRelaxation, usePlateConduction, useDoublePrecisionSolver,
             useNetworkAssemblyBlockCorrection, useMultiGridDamping, useFreezeFlow, storeError, errorVariable,
             estimatedFreeConvectionVelocity, monitorPoint, useMonitorPointConvergenceForTemp, requiredAccuracy,
             numberOfIterations, residualThreshold);
}

void OverallControlDataSet::updateVisibility() {
  errorVariable.setVisible(storeError.value);
  useMultiGridDamping.setVisible(solverOption.isMultiGrid());
  show(showsMonitorPoints_, monitorPoint, useMonitorPointConvergenceForTemp);
  // Both are needed: with the section shown but the switch off, the switch stays visible while the
  // accuracy, its unit, the iterations and the threshold are hidden.
  setConvergenceFieldsVisible(showsMonitorPoints_ && useMonitorPointConvergenceForTemp.value);
}

void OverallControlDataSet::setConvergenceFieldsVisible(bool visible) {
  show(visible, temperatureDifferenceUnit, requiredAccuracy, numberOfIterations, residualThreshold);
}

}  // namespace zyndata
