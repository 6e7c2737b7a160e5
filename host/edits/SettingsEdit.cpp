/*
 * Turns an edit of the settings into a step that undoes it and, once taken back, can be done
 * again. The constructor notes the state and the accounts of the project and its thermal domain;
 * the settings are then changed, and either `end` or `takeBack` closes the edit. A step refers to
 * things by serial, so `undo` looks each of them up anew.
 */
#include "SettingsEdit.h"

#include <algorithm>

#include "geometry/PRJOverAll.h"

namespace {

struct SettingsStep final : zyndata::DataSet {
  SettingsStep(std::unique_ptr<Step> step, const ProjectState& marks) : step(std::move(step)), marks(marks) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  std::unique_ptr<Step> step;
  ProjectState marks;
};

// The finder holds a reference, so the project must outlive it.
FindEntity finderIn(Project& project) {
  return [&project](const ZYNSerial& known) -> PRJEntity* {
    if (known == project.getSerial()) return &project;
    const ZYNSerial serial = project.objects.serialOf(project.objects.numberOf(known));  // it may have another one now
    PRJEntity* const attribute = project.attributeLibrary.find(serial);
    return attribute ? attribute : project.objects.find(serial);
  };
}

bool isOfUnitsAlone(const Step& step) {
  return std::ranges::all_of(step.changes, [](const auto& changed) { return changed.second.isOfUnitsAlone(); });
}

}  // namespace

SettingsEdit::SettingsEdit(Project& project) : project_(project), before_(project.state) {
  settings_.start({&project, project.getThermalDomain()});  // which has the fluid
  project.state.clearMarks();
}

std::unique_ptr<zyndata::DataSet> SettingsEdit::end() {
  std::unique_ptr<Step> step = settings_.end();
  // The former state is back before the return below, which thereby drops the marks of an edit
  // without a change.
  ProjectState marks = std::exchange(project_.state, before_);
  if (!step) return nullptr;
  if (isOfUnitsAlone(*step)) marks.clearMarks();  // all else is as it was, only shown otherwise
  project_.state.addMarks(marks);
  project_.state.modified = 1;
  return std::make_unique<SettingsStep>(std::move(step), marks);
}

void SettingsEdit::takeBack() {
  if (const auto step = settings_.end()) step->takeBack(finderIn(project_));
  project_.refreshSolvedVariables();
  // Comes last, to overwrite whatever the two calls above have marked.
  project_.state = before_;
}

bool SettingsEdit::undo(Project& project, const zyndata::DataSet& kept, std::unique_ptr<zyndata::DataSet>& replaced) {
  const auto* const known = dynamic_cast<const SettingsStep*>(&kept);
  if (!known) return false;
  // The opposite step gets the same marks, as either direction puts the same results out of date.
  replaced = std::make_unique<SettingsStep>(known->step->takeBack(finderIn(project)), known->marks);
  project.refreshSolvedVariables();
  project.state.addMarks(known->marks);
  return true;
}
