// Units and preferences for commands. Both are those of the open project: what its user has stored for himself stays as
// it is, and a script means the same for everybody.
#pragma once

#include "HostProject.h"
#include "hostdata/UnitsDataSet.h"
#include "hostdata/UserPreferencesDataSet.h"
#include "zyninterface/SettingsManagers.h"

class HostUnits final : public zyninterface::GuiUnitsInterfaceManager {
 public:
  explicit HostUnits(HostProject& project);

  zyndata::DataSet* getDataSet() override { return &shown_; }
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  HostProject& project_;
  zyndata::UnitsDataSet shown_;
};

class HostPreferences final : public zyninterface::GuiUserPreferencesInterfaceManager {
 public:
  explicit HostPreferences(HostProject& project);

  zyndata::UserPreferencesDataSet* getDataSet() override { return &shown_; }
  bool setData(zyndata::DataSet& dataSet, zyninterface::PreviousDataSet& previous) override;
  void setBetaEnable(bool on) override;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  static void offerSettings(const zyndata::UserPreferencesDataSet& set);  // those that a project keeps

  HostProject& project_;
  zyndata::UserPreferencesDataSet shown_;
};
