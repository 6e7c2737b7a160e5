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
  const AccountChange since(loadedFrom_, Account(project_));
  const bool hasOtherTimes =
      since.concerns("transientControl") || since.concerns("timePatches") || since.concerns("saveTimes");
  if (wasReset || hasOtherTimes || project_.modelData.isTransient() != isTransient_) load();
  return &shown_;
}

void HostTransientSolution::load() {
  loadedFrom_.take(project_);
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
  if (next) {
    SettingsEdit edit(project_);
    apply(*next);
    project_.state.gridOutOfDate = 1;
    project_.refreshSolvedVariables();
    previous = edit.end();
  } else if (!SettingsEdit::undo(project_, dataSet, previous)) {
    return false;
  }
  load();
  return true;
}

void HostTransientSolution::apply(TransientSolutionDataSet& next) {
  TransientSolutionDataSet old(nullptr, next.getAttributeResolver());
  zyndata::ModelSetupChangeRecord changes;
  auto &timing = next.getTransientOverallDataSet(), &oldTiming = old.getTransientOverallDataSet();
  project_.modelData.applyTransientDataSet(timing, oldTiming, changes);
  project_.transientControl.applyDataSet(timing, oldTiming);
  project_.timePatches.applyDataSet(next.getTimePatchesDataSet(), old.getTimePatchesDataSet());
  project_.transientSaveTimes.applyDataSet(next.getSaveTimesListProperty(), old.getSaveTimesListProperty());
}
