// The project's transient solution for commands: its timing, its time patches and its save times, changed in one step.
#pragma once

#include "datasets/TransientSolutionDataSet.h"
#include "project/Project.h"
#include "zyninterface/SettingsManagers.h"

class HostTransientSolution final : public zyninterface::GuiTransientSolutionInterfaceManager {
 public:
  HostTransientSolution(Project& project, zyndata::AttributeResolver& resolver);

  zyndata::TransientSolutionDataSet* getCurrentDataSet() override;
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;

 private:
  void load();
  void apply(zyndata::TransientSolutionDataSet& next);

  Project& project_;
  bool isTransient_ = false;  // when it was loaded
  zyndata::TransientSolutionDataSet shown_;
};
