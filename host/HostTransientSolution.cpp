#include "HostTransientSolution.h"

#include "data/Exchange.h"
#include "datasets/ModelSetupChangeRecord.h"

using zyndata::TransientSolutionDataSet;

HostTransientSolution::HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver)
    : project_(project), shown_(nullptr, &resolver) {
  load();
}

TransientSolutionDataSet* HostTransientSolution::getCurrentDataSet() {
  const bool wasReset = !shown_.getTransientOverallDataSet().transientSolution.hasValue();
  if (wasReset || project_.modelData.isTransient() != isTransient_) load();  // the model's own settings have it, too
  return &shown_;
}

void HostTransientSolution::load() {
  isTransient_ = project_.modelData.isTransient();
  shown_.resetValidStates();
  zyndata::fill(project_.modelData, shown_.getTransientOverallDataSet());
  project_.transientControl.fillDataSet(shown_.getTransientOverallDataSet());
  project_.timePatches.fillDataSet(shown_.getTimePatchesDataSet());
  project_.transientSaveTimes.fillDataSet(shown_.getSaveTimesListProperty());
  shown_.updateStates();
}

bool HostTransientSolution::setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) {
  auto* const next = dynamic_cast<TransientSolutionDataSet*>(&dataSet);
  if (!next) return false;
  auto old = std::make_unique<TransientSolutionDataSet>(nullptr, next->getAttributeResolver());
  zyndata::ModelSetupChangeRecord changes;
  auto &timing = next->getTransientOverallDataSet(), &oldTiming = old->getTransientOverallDataSet();
  project_.modelData.applyTransientDataSet(timing, oldTiming, changes);
  project_.transientControl.applyDataSet(timing, oldTiming);
  project_.timePatches.applyDataSet(next->getTimePatchesDataSet(), old->getTimePatchesDataSet());
  project_.transientSaveTimes.applyDataSet(next->getSaveTimesListProperty(), old->getSaveTimesListProperty());
  project_.state.gridOutOfDate = 1;
  project_.refreshSolvedVariables();
  previous = std::move(old);
  load();
  return true;
}
