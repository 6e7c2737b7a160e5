// The project's transient solution for commands: its timing, its time patches and its save times, changed in one step.
#pragma once

#include "datasets/TransientSolutionDataSet.h"
#include "host/edits/SettingsEdit.h"
#include "zyninterface/SettingsManagers.h"

class HostTransientSolution final : public zyninterface::GuiTransientSolutionInterfaceManager {
 public:
  HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver);

  // An edit replaces all patches and save times. So one that a window has begun is dropped when the project has got
  // other times since.
  zyndata::TransientSolutionDataSet* getCurrentDataSet() override;
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;
  void takeUnits(const UnitSettings& before);

 private:
  void fill(zyndata::TransientSolutionDataSet& set);
  void load();
  void apply(zyndata::TransientSolutionDataSet& next);

  Project& project_;
  Account loadedFrom_;  // the settings of the project
  bool isTransient_ = false;
  zyndata::TransientSolutionDataSet shown_;
};
