// All that a user sees and edits of a project's transient solution: its timing, the patches of time, the save times,
// and the charts of its steps and of the functions of time. The model fills it and applies it against an old one, which
// then holds the previous values and serves as undo data.
#pragma once

#include "data/ListProperty.h"
#include "datasets/TransientAttributeMap.h"
#include "datasets/TransientFunctionsData.h"
#include "datasets/TransientOverallDataSet.h"
#include "datasets/TransientSolutionPlot.h"
#include "datasets/TransientTimePatchesDataSet.h"

namespace zyndata {

class TransientSolutionDataSet : public DataSet {
 public:
  // The host owns both and may do without either.
  explicit TransientSolutionDataSet(TransientListener* listener, AttributeResolver* resolver = nullptr)
      : DataSet(resolver), saveTimes_(400, "UNSEEN_STRING", overall_.timeUnit, listener), attributes_(resolver) {}

  TransientOverallDataSet& getTransientOverallDataSet() { return overall_; }
  TransientTimePatchesDataSet& getTimePatchesDataSet() { return timePatches_; }
  TransientFunctionsData& getFunctionsData() { return functions_; }
  SaveTimesListProperty& getSaveTimesListProperty() { return saveTimes_; }
  TransientSolutionPlot& getPlot() { return plot_; }
  TransientAttributeMap& getTransientAttributeMap() { return attributes_; }
  TransientListener* getTransientListener() const { return saveTimes_.getTransientListener(); }

  // All times are shown and entered in this unit.
  TimeUnit& getTimeUnitProperty() { return overall_.timeUnit; }
  const UnitProxy* getTimeUnitProxy() const { return overall_.timeUnit; }

  bool isTransientSolution() const { return overall_.transientSolution.value; }
  void updateStates();  // after a change of the "transientSolution" switch

  // Timing and patches are found by id and shown in the sheet; lists and charts are reached through the above alone.
  Property* getProperty(unsigned id) const override;
  void fillPropertySheet(PropertySheet& sheet) override;
  std::unique_ptr<DataSet> clone() const override;

  void resetValidStates() override;
  void setForceChangedAll(bool on) override;
  bool isForceChanged() const { return forceChanged_; }

 private:
  TransientOverallDataSet overall_{this};
  TransientTimePatchesDataSet timePatches_{overall_};
  SaveTimesListProperty saveTimes_;
  TransientAttributeMap attributes_;
  TransientFunctionsData functions_{overall_, attributes_};
  TransientSolutionPlot plot_{timePatches_, overall_.timeUnit};
  bool forceChanged_ = false;
};

}  // namespace zyndata
