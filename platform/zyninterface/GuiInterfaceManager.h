// The root of the application's managers, by which commands reach everything. The host overrides the getters of those
// that it has; in place of any other it hands out a plain one, which refuses everything, so nobody tests for null.
#pragma once

#include "zyninterface/GuiAttributeInterfaceManager.h"
#include "zyninterface/GuiCommsInterfaceManager.h"
#include "zyninterface/GuiGeometryNodeInterfaceManager.h"
#include "zyninterface/GuiLibraryInterfaceManager.h"
#include "zyninterface/GuiProjectInterfaceManager.h"
#include "zyninterface/SettingsManagers.h"

namespace zynscriptmodel {
class ScriptQuestionManager;
}

namespace zyninterface {

// What the tool libraries find through the command manager. They alone know what it is.
class ProfilesInterfaceLayer;
class GuiZynGdaManager;
class GuiResultsManager;
class GuiTablesInterfaceManager;
class GuiCommonFindInterfaceManager;

class GuiInterfaceManager {
 public:
  GuiInterfaceManager() = default;
  GuiInterfaceManager(const GuiInterfaceManager&) = delete;
  GuiInterfaceManager& operator=(const GuiInterfaceManager&) = delete;
  virtual ~GuiInterfaceManager() = default;

  virtual GuiGeometryNodeInterfaceManager& getGuiGeometryNodeInterfaceManager();
  virtual GuiAttributeInterfaceManager& getGuiAttributeInterfaceManager();
  virtual GuiLibraryInterfaceManager& getGuiLibraryInterfaceManager();
  virtual GuiProjectInterfaceManager& getGuiProjectInterfaceManager();
  virtual GuiCommsInterfaceManager& getGuiCommsInterfaceManager();

  virtual GuiSolutionControlInterfaceManager& getGuiSolutionControlInterfaceManager();
  virtual GuiModelConfigInterfaceManager& getGuiModelConfigInterfaceManager();
  virtual GuiUnitsInterfaceManager& getGuiUnitsInterfaceManager();
  virtual GuiUserPreferencesInterfaceManager& getGuiUserPreferencesInterfaceManager();
  virtual GuiConcentrationsInterfaceManager& getGuiConcentrationsInterfaceManager();
  virtual GuiTransientSolutionInterfaceManager& getGuiTransientSolutionInterfaceManager();
  virtual GuiCalibrationSetupInterfaceManager& getGuiCalibrationSetupInterfaceManager();
  virtual GuiGroupInterfaceManager& getGuiGroupInterfaceManager();
  virtual GuiZoomInInterfaceManager& getGuiZoomInInterfaceManager();
  virtual GuiSystemMessageInterfaceManager& getGuiSystemMessageInterfaceManager();

  // Null where the host has none.
  virtual zynscriptmodel::ScriptQuestionManager* getScriptQuestionManager() { return nullptr; }
  virtual ProfilesInterfaceLayer* getProfilesInterfaceLayer() { return nullptr; }
  virtual GuiZynGdaManager* getGuiZynGdaManager() { return nullptr; }
  virtual GuiResultsManager* getGuiResultsManager() { return nullptr; }
  virtual GuiTablesInterfaceManager* getGuiTablesInterfaceManager() { return nullptr; }
  virtual GuiCommonFindInterfaceManager* getGuiCommonFindInterfaceManager() { return nullptr; }
};

}  // namespace zyninterface
