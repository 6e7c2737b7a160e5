// The managers of settings that apply to the project or the user as a whole, each held as one data set.
//
// A getter hands out the manager's own data set, or null. It has the project's values until somebody edits it, and
// again after its states were reset: so does a command that has taken note of an edit. A setter applies the changed
// settings of the one it is given, which stays the caller's, and hands back a new one with the values replaced. Taken
// or refused, it leaves its own data set with the model's values: what was refused does not wait there for the next
// change.
#pragma once

#include <memory>
#include <string>

#include "data/DataSet.h"
#include "zyncoreinterface/InterfaceTypes.h"
#include "zynguinodes/GuiNode.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace zyndata {
class ConcentrationsDataSet;
class TransientSolutionDataSet;
}  // namespace zyndata

namespace zyninterface {

using zyndata::DataSet;
using PreviousDataSet = std::unique_ptr<DataSet>;

class GuiSolutionControlInterfaceManager {
 public:
  virtual ~GuiSolutionControlInterfaceManager();
  virtual DataSet* getDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual const zyndata::PropertySheet* getPropertySheet() { return nullptr; }  // of the same data set

  virtual DataSet* getBciRomDataSet() { return nullptr; }
  virtual bool setBciRomDataSet(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual DataSet* getThermalNetlistDataSet() { return nullptr; }
  virtual bool setThermalNetlistDataSet(DataSet& dataSet) { return false; }
};

class GuiModelConfigInterfaceManager {
 public:
  virtual ~GuiModelConfigInterfaceManager();
  virtual DataSet* getDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual DataSet* getSolarDataSet() { return nullptr; }
  virtual bool setSolarData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual DataSet* getVisibilityDataSet() { return nullptr; }
  virtual bool setVisibilityData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual DataSet* getAuxiliaryVariablesDataSet() { return nullptr; }
  virtual bool setAuxiliaryVariablesData(DataSet& dataSet) { return false; }
};

class GuiUnitsInterfaceManager {
 public:
  virtual ~GuiUnitsInterfaceManager();
  virtual DataSet* getDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
};

class GuiUserPreferencesInterfaceManager {
 public:
  virtual ~GuiUserPreferencesInterfaceManager();
  virtual DataSet* getDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual void setBetaEnable(bool on) {}
};

class GuiConcentrationsInterfaceManager {
 public:
  virtual ~GuiConcentrationsInterfaceManager();
  virtual zyndata::ConcentrationsDataSet* getConcentrationsDataSet() { return nullptr; }
  virtual zyndata::ConcentrationsDataSet* getInitialisedConcentrationsDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
  virtual void postCommandRefresh() {}
};

class GuiTransientSolutionInterfaceManager {
 public:
  virtual ~GuiTransientSolutionInterfaceManager();
  virtual zyndata::TransientSolutionDataSet* getCurrentDataSet() { return nullptr; }
  virtual bool setData(DataSet& dataSet, PreviousDataSet& previous) { return false; }
};

// The parameters of a measurement with the thermal transient tester.
class CalibrationSetupMessage {
 public:
  CalibrationSetupMessage(double power, double duration, double temperatureInitial, bool regenerateTimePatches)
      : power_(power),
        duration_(duration),
        temperatureInitial_(temperatureInitial),
        regenerateTimePatches_(regenerateTimePatches) {}

  double getQolVisPower() const { return power_; }
  double getQolVisDuration() const { return duration_; }
  double getQolVisTemperatureInitial() const { return temperatureInitial_; }
  bool getRegenerateTimePatches() const { return regenerateTimePatches_; }

 private:
  double power_, duration_, temperatureInitial_;
  bool regenerateTimePatches_;
};

// The state before a calibration. The host derives its own record.
struct CalibrationSetupUndoData {
  virtual ~CalibrationSetupUndoData() = default;
};
using HeldCalibration = std::unique_ptr<CalibrationSetupUndoData>;

class GuiCalibrationSetupInterfaceManager {
 public:
  virtual ~GuiCalibrationSetupInterfaceManager();
  virtual bool doCalibrationSetup(const CalibrationSetupMessage& message, HeldCalibration& undo) { return false; }
  // Restores what is held, and hands back what that replaced.
  virtual bool undoCalibrationSetup(const HeldCalibration& held, HeldCalibration& fresh) { return false; }
};

class GuiGroupInterface : public zynguinodes::GuiNode {};

class GuiGroupInterfaceManager {
 public:
  virtual ~GuiGroupInterfaceManager();
  virtual GuiGroupInterface* createGuiGroupInterface(zyncoreinterface::GuiGroupInterfaceType type,
                                                     const std::string& name) {
    return nullptr;
  }
};

class GuiZoomInInterfaceManager {
 public:
  virtual ~GuiZoomInInterfaceManager();
  virtual bool requestZoomIn(const std::string& projectName, bool byScript) { return false; }
};

class GuiSystemMessageInterfaceManager {
 public:
  virtual ~GuiSystemMessageInterfaceManager();
  virtual void closeMainWindow() {}
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
