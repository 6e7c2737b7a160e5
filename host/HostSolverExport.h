// The export of a reduced-order model, as commands set it for the host's project. Such a change cannot be taken back.
#pragma once

#include "hostdata/BciRomDataSet.h"
#include "model/project/Project.h"
#include "zyninterface/SettingsManagers.h"

class HostSolverExport : public zyninterface::GuiSolutionControlInterfaceManager {
 public:
  explicit HostSolverExport(Project& project) : project_(project) { load(); }

  zyndata::BciRomDataSet* getBciRomDataSet() override { return &export_; }
  bool setBciRomDataSet(zyndata::DataSet& dataSet) override {
    if (!dynamic_cast<zyndata::BciRomDataSet*>(&dataSet)) return false;
    project_.solverExport.applyDataSet(dataSet);
    project_.state.modified = 1;
    load();
    return true;
  }

 private:
  void load() {
    export_.resetAllStates();
    project_.solverExport.fillDataSet(export_);
  }

  Project& project_;
  zyndata::BciRomDataSet export_;
};
