// An edit of the settings of the project. While it lasts, the project's marks of what is out of date are put aside, so
// that all new ones are those of the edit. These are dropped when the edit has changed nothing.
#pragma once

#include <memory>

#include "Step.h"
#include "project/Project.h"

class SettingsEdit {
 public:
  explicit SettingsEdit(Project& project);
  SettingsEdit(const SettingsEdit&) = delete;
  SettingsEdit& operator=(const SettingsEdit&) = delete;

  std::unique_ptr<zyndata::DataSet> end();  // what undoes it; null: nothing has changed
  void takeBack();                          // in place of `end`

  // Takes a former edit back, or does it again. False: `kept` does not come from an edit.
  static bool undo(Project& project, const zyndata::DataSet& kept, std::unique_ptr<zyndata::DataSet>& replaced);

 private:
  Project& project_;
  ProjectState before_;
  EditedThings settings_;
};
