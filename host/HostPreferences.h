// Units and preferences for commands. Both belong to the open project; what the user has stored for himself plays no
// part, so a script means the same for everybody.
#pragma once

#include "HostBlock.h"
#include "hostdata/UnitsDataSet.h"
#include "hostdata/UserPreferencesDataSet.h"
#include "project/Project.h"
#include "zyninterface/SettingsManagers.h"

class HostUnits final : public zyninterface::GuiUnitsInterfaceManager {
 public:
  // The settings of the project `follow` when units are chosen, and get the choice of before.
  using Follow = std::function<void(const UnitSettings& before)>;
  HostUnits(Project& project, Follow follow);

  zyndata::DataSet* getDataSet() override { return units_.get(); }
  bool setData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override { return units_.set(set, old); }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  void choose(zyndata::UnitsDataSet& next, zyndata::UnitsDataSet& old);

  Project& project_;
  Follow follow_;
  HostBlock<zyndata::UnitsDataSet> units_;
};

class HostPreferences final : public zyninterface::GuiUserPreferencesInterfaceManager {
 public:
  explicit HostPreferences(Project& project);

  zyndata::UserPreferencesDataSet* getDataSet() override { return preferences_.get(); }
  bool setData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override {
    return preferences_.set(set, old);
  }
  void setBetaEnable(bool on) override { project_.preferences.betaEnabled = on; }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

 private:
  Project& project_;
  HostBlock<zyndata::UserPreferencesDataSet> preferences_;
};
