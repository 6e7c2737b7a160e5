// The timing of a transient solution as a whole. The data set of the transient solution holds it.
#pragma once

#include "data/DataSet.h"
#include "data/NumericValue.h"
#include "data/SplitterProperty.h"
#include "data/Units.h"

namespace zyndata {

class TransientSolutionDataSet;

class TransientOverallDataSet : public DataSet {
 public:
  explicit TransientOverallDataSet(TransientSolutionDataSet* owner);

  TimeUnit timeUnit{*this, 6};
  Number totalStartTime{*this, 100, "totalStartTime", timeUnit, atLeast(0)};
  Number totalEndTime{*this, 101, "totalEndTime", timeUnit, atLeast(0)};
  Number periodStartTime{*this, 102, "periodStartTime", timeUnit};
  Number periodDuration{*this, 103, "periodDuration", timeUnit, atLeast(0)};
  Number keypointTolerance{*this, 104, "keypointTolerance", timeUnit, atLeast(0)};
  Switch transientSolution{*this, 105, "transientSolution"};
  Number numberOfSteps{*this, 106, "numberOfSteps"};  // these three are worked out from the patches
  Number smallestStepSize{*this, 107, "smallestStepSize", timeUnit};
  Number smallestStepLocation{*this, 108, "smallestStepLocation", timeUnit};

  TransientSolutionDataSet* getTransientSolutionDataSet() const { return owner_; }

  // Without a transient solution its timing can be read, but not edited.
  void updateEnabledStates() { setTimingEnabled(transientSolution.value); }
  void setTimingEnabled(bool enabled);

  std::unique_ptr<DataSet> clone() const override { return std::make_unique<TransientOverallDataSet>(owner_); }
  void fillPropertySheet(PropertySheet& sheet) override;  // the only group of its sheet

 private:
  TransientSolutionDataSet* owner_;
  SplitterProperty splitter_;
  LogicalGroup group_{"UNSEEN_STRING", "TransientOverall"};
};

}  // namespace zyndata
