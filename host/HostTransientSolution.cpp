/*
 * Keeps one data set with the project's transient settings, which a command or window edits and
 * hands back. `load` fills it and records the project's settings as they were then;
 * `getCurrentDataSet` measures the project against that record and fills the set anew if it has
 * fallen behind. `setData` writes an edited set to the project as one step that can be undone, or
 * undoes such a step, and loads again either way. `fill` and `apply` go through the same four
 * parts of the project, so a part added to one belongs in the other too.
 */
#include "HostTransientSolution.h"

#include "data/ChosenUnits.h"
#include "data/Exchange.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "zynscript/Command.h"

using zyndata::TransientSolutionDataSet;

static bool concernsTimes(const AccountChange& change) {
  return change.concerns("transientControl") || change.concerns("timePatches") || change.concerns("saveTimes");
}

HostTransientSolution::HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver)
    : project_(project), shown_(nullptr, &resolver) {
  load();
}

TransientSolutionDataSet* HostTransientSolution::getCurrentDataSet() {
  // A switch without a value shows that the set was emptied since the last `load`; it would
  // otherwise be handed out blank.
  const bool wasReset = !shown_.getTransientOverallDataSet().transientSolution.hasValue();
  const bool hasOtherTimes = concernsTimes(AccountChange(loadedFrom_, Account(project_)));
  // The switch is compared on its own, as `concernsTimes` looks at the timing, the patches and the
  // save times alone.
  if (wasReset || hasOtherTimes || project_.modelData.isTransient() != isTransient_) load();
  return &shown_;
}

void HostTransientSolution::fill(TransientSolutionDataSet& set) {
  zyndata::fill(project_.modelData, set.getTransientOverallDataSet());
  project_.transientControl.fillDataSet(set.getTransientOverallDataSet());
  project_.timePatches.fillDataSet(set.getTimePatchesDataSet());
  project_.transientSaveTimes.fillDataSet(set.getSaveTimesListProperty());
}

void HostTransientSolution::load() {
  loadedFrom_.take(project_);
  isTransient_ = project_.modelData.isTransient();
  shown_.resetValidStates();
  fill(shown_);
  shown_.updateStates();
}

bool HostTransientSolution::setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) {
  auto* const next = dynamic_cast<TransientSolutionDataSet*>(&dataSet);
  if (next) {
    SettingsEdit edit(project_);
    apply(*next);
    const AccountChange change(loadedFrom_, Account(project_));
    // Compared with the state at the last `load`, so this has to run before the `load` below
    // renews that record.
    if (!project_.modelData.isTransient() && concernsTimes(change) && !change.isOfUnitsAlone()) {
      zynscript::note("the times have no effect while the transient solution is off");
    }
    project_.state.gridOutOfDate = 1;
    project_.refreshSolvedVariables();
    previous = edit.end();
  } else if (!SettingsEdit::undo(project_, dataSet, previous)) {
    return false;
  }
  // Reached after an edit and after an undo alike. A set that is neither has returned false above,
  // with the shown set left as it was.
  load();
  return true;
}

void HostTransientSolution::takeUnits(const UnitSettings& before) {
  // Works on a set of its own, so that values which a window has begun to edit in `shown_` do not
  // get into the project.
  TransientSolutionDataSet next(nullptr, shown_.getAttributeResolver());
  fill(next);
  zyndata::chooseUnits(next.getTransientOverallDataSet(), project_.getUnitSettings(), before);
  if (next.getTransientOverallDataSet().isModified()) apply(next);
}

void HostTransientSolution::apply(TransientSolutionDataSet& next) {
  // `old` and `changes` take what the parts report of their former state. Nothing here reads them:
  // in `setData`, the way back comes from the `SettingsEdit` around this call.
  TransientSolutionDataSet old(nullptr, next.getAttributeResolver());
  zyndata::ModelSetupChangeRecord changes;
  auto &timing = next.getTransientOverallDataSet(), &oldTiming = old.getTransientOverallDataSet();
  project_.modelData.applyTransientDataSet(timing, oldTiming, changes);
  project_.transientControl.applyDataSet(timing, oldTiming);
  project_.timePatches.applyDataSet(next.getTimePatchesDataSet(), old.getTimePatchesDataSet());
  project_.transientSaveTimes.applyDataSet(next.getSaveTimesListProperty(), old.getSaveTimesListProperty());
}
