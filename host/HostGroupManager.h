// Makes the project's groups for commands, which cannot take that back.
#pragma once

#include <map>
#include <memory>

#include "project/Project.h"
#include "zyninterface/SettingsManagers.h"

class HostGroupManager final : public zyninterface::GuiGroupInterfaceManager {
 public:
  explicit HostGroupManager(Project& project) : project_(project) {}

  zyninterface::GuiGroupInterface* createGuiGroupInterface(zyncoreinterface::GuiGroupInterfaceType type,
                                                           const std::string& name) override;

 private:
  Project& project_;
  std::map<const PRJGroup*, std::unique_ptr<zyninterface::GuiGroupInterface>> nodes_;  // made when asked for
};
