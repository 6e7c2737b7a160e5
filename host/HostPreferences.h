// Units and preferences for commands. Both are those of the open project: what its user has stored for himself stays as
// it is, and a script means the same for everybody.
#pragma once

#include "hostdata/UnitsDataSet.h"
#include "hostdata/UserPreferencesDataSet.h"
#include "model/project/Project.h"
#include "zyninterface/SettingsManagers.h"

class HostUnits final : public zyninterface::GuiUnitsInterfaceManager {
 public:
  explicit HostUnits(Project& project);

  zyndata::DataSet* getDataSet() override { return &shown_; }
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  Project& project_;
  zyndata::UnitsDataSet shown_;
};

class HostPreferences final : public zyninterface::GuiUserPreferencesInterfaceManager {
 public:
  explicit HostPreferences(Project& project);

  zyndata::UserPreferencesDataSet* getDataSet() override { return &shown_; }
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;
  void setBetaEnable(bool on) override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  static void offerSettings(const zyndata::UserPreferencesDataSet& set);  // those that a project keeps

  Project& project_;
  zyndata::UserPreferencesDataSet shown_;
};
