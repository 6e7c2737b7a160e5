// The project's transient solution for commands: its timing, its time patches and its save times, changed in one step.
#pragma once

#include "datasets/TransientSolutionDataSet.h"
#include "host/edits/SettingsEdit.h"
#include "zyninterface/SettingsManagers.h"

class HostTransientSolution final : public zyninterface::GuiTransientSolutionInterfaceManager {
 public:
  HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver);

  // Its lists stand for the whole, so an edit that somebody has begun goes when the project has got other times.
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
