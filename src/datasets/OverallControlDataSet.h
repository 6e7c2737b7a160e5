// How the solver works as a whole: its method and number of iterations, what it damps and corrects, the error it
// stores, and when it takes the temperatures at monitor points for settled.
#pragma once

#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"
#include "datasets/SettingsPage.h"
#include "datasets/SolverEnums.h"
#include "datasets/SourceProperty.h"

namespace zyndata {

// A page of the solver control. Its fields carry their own limits and units, and the two forms of
// updateVisibility() work on one stored flag: one sets it, the other applies it together with the
// switches.
class OverallControlDataSet : public SolverControlChildDataSet<OverallControlDataSet> {
 public:
  explicit OverallControlDataSet(const Host& host);
  ~OverallControlDataSet() override;

  CouplingTypeEnum solverOption{*this, 6273};
  Count outerIteration{*this, 6272, "outerIteration", atLeast(1), atMost(32767)};
  Number fanRelaxation{*this, 6280, "fanRelaxation", atLeast(0), atMost(1)};
  Switch usePlateConduction{*this, 6274, "usePlateConduction"};
  Switch useDoublePrecisionSolver{*this, 6284, "useDoublePrecisionSolver"};
  Switch useNetworkAssemblyBlockCorrection{*this, 6279, "useNetworkAssemblyBlockCorrection"};
  Switch useMultiGridDamping{*this, 6275, "useMultiGridDamping"};
  Switch useFreezeFlow{*this, 6276, "useFreezeFlow"};
  Switch storeError{*this, 6277, "storeError"};
  // Visible while storeError is on.
  SourceProperty errorVariable{*this, 6281, "errorVariable"};
  VelocityUnit velocityUnit{*this, 6283};
  // Has to be above 0, whereas requiredAccuracy below may be 0 itself.
  Number estimatedFreeConvectionVelocity{*this, 6282, "estimatedFreeConvectionVelocity", velocityUnit, above(0)};
  // Has neither owner nor id, unlike the settings around it: it divides the page and holds no
  // value.
  SplitterProperty monitorPoint{"monitorPoint"};
  Switch useMonitorPointConvergenceForTemp{*this, 6278, "useMonitorPointConvergenceForTemp"};
  // Declared before requiredAccuracy, whose constructor takes it. It is also shown and hidden
  // together with that number.
  TemperatureDifferenceUnit temperatureDifferenceUnit{*this, 6286};
  Number requiredAccuracy{*this, 6285, "requiredAccuracy", temperatureDifferenceUnit, atLeast(0)};
  Count numberOfIterations{*this, 6287, "numberOfIterations", atLeast(1), atMost(32767)};
  Number residualThreshold{*this, 6288, "residualThreshold", above(0)};

  // Makes no copy: whoever clones through the base class gets null here.
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet& sheet) override;
  // Stores the flag before applying it, so that later calls without an argument, as after a switch
  // has changed, keep the section as it was last set.
  void updateVisibility(bool showMonitorPointSection) {  // after the page was filled
    showsMonitorPoints_ = showMonitorPointSection;
    updateVisibility();
  }
  void updateVisibility() override;
  // Shows or hides the four fields regardless of the switches; the next updateVisibility() decides
  // anew.
  void setConvergenceFieldsVisible(bool visible);

 private:
  // Until the overload with an argument has set it, the monitor point settings stay hidden.
  bool showsMonitorPoints_ = false;
};

}  // namespace zyndata
