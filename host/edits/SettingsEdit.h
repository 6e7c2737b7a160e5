// An edit of what users have set about the whole project. While it lasts, the project has no marks, so that those which
// it gets are those of the edit. Where nothing has changed, none of them stay.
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

  // Takes a former edit back, or does it again. False: what is kept is none.
  static bool undo(Project& project, const zyndata::DataSet& kept, std::unique_ptr<zyndata::DataSet>& replaced);

 private:
  Project& project_;
  ProjectState before_;
  EditedThings settings_;
};
