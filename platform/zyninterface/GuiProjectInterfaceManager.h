// Stored projects, project definitions, and the exchange of whole projects with other formats.
#pragma once

#include <string>

#include "zyninterface/GuiGeometryNodeInterfaceManager.h"
#include "zyninterface/MessageHandlers.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

class ProjectSaveData;
namespace zyndata {
class AttributeResolver;
}

namespace zyninterface {

class GuiProjectInterfaceManager {
 public:
  virtual ~GuiProjectInterfaceManager();

  virtual bool loadProject(const std::string& name) { return false; }
  virtual bool deleteProject(const std::string& name) { return false; }
  virtual bool unlockProject(const std::string& name) { return false; }
  virtual bool saveProject() { return false; }
  virtual bool saveAsProject(const ProjectSaveData& settings) { return false; }
  virtual bool changeSolutionDirectory(const std::string& path) { return false; }

  // Definitions are the templates of new projects, filed by category.
  virtual bool loadProjectDefinition(const std::string& category, const std::string& name) { return false; }
  virtual bool deleteProjectDefinition(const std::string& category, const std::string& name) { return false; }
  virtual bool setDefaultProjectDefinition(const std::string& category, const std::string& name) { return false; }
  virtual bool createCategory(const std::string& name) { return false; }

  virtual bool importProject(const std::string& file, const std::string& type) { return false; }
  // `pending` is set when the export goes on after the answer, `logNextIdle` when the solver's next idling is to stand
  // in the log.
  virtual bool exportProject(const std::string& file, const std::string& type, bool& pending, bool& logNextIdle) {
    return false;
  }
  virtual bool exportAssembly(const std::string& file, const std::string& type, GuiGeometryNodeInterface* node,
                              bool& pending) {
    return false;
  }

  virtual void catalog() {}
  virtual void setBetaEnabled(bool on) {}
  virtual zyndata::AttributeResolver* getAttributeNotifier() { return nullptr; }
  virtual ProjectControlMessageHandler* getProjectControlMessageHandler() { return nullptr; }
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
