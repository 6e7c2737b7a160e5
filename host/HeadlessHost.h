// One open project of an application without windows, with the managers through which commands act on it. A new one has
// a domain filled with air, so that there is something to solve. HostApplication opens one project after the other.
#pragma once

#include "HostAttributeManager.h"
#include "HostGeometryManager.h"
#include "HostGroupManager.h"
#include "HostNodes.h"
#include "HostPreferences.h"
#include "HostResolver.h"
#include "HostSettings.h"
#include "HostTransientSolution.h"
#include "project/Project.h"
#include "zyninterface/GuiInterfaceManager.h"

class HeadlessHost final : public zyninterface::GuiInterfaceManager {
 public:
  HeadlessHost() : HeadlessHost(nullptr) {}
  // As it was written (ProjectText.h). Throws XMLError with the line of what is wrong.
  explicit HeadlessHost(const zynscript::XMLNode& stored) : HeadlessHost(&stored) {}
  ~HeadlessHost() override;

  HostGeometryManager& getGuiGeometryNodeInterfaceManager() override { return geometry_; }
  HostAttributeManager& getGuiAttributeInterfaceManager() override { return attributes_; }
  zyninterface::GuiProjectInterfaceManager& getGuiProjectInterfaceManager() override { return projects_; }
  zyninterface::GuiGroupInterfaceManager& getGuiGroupInterfaceManager() override { return groups_; }
  HostSolverControl& getGuiSolutionControlInterfaceManager() override { return solverControl_; }
  HostModelConfig& getGuiModelConfigInterfaceManager() override { return modelConfig_; }
  HostSpecies& getGuiConcentrationsInterfaceManager() override { return species_; }
  HostUnits& getGuiUnitsInterfaceManager() override { return units_; }
  HostPreferences& getGuiUserPreferencesInterfaceManager() override { return preferences_; }
  HostTransientSolution& getGuiTransientSolutionInterfaceManager() override { return transientSolution_; }

  Project project{Project::Roots::standard};

 private:
  // Hands out the resolver, and can do nothing else yet.
  struct ProjectManager final : zyninterface::GuiProjectInterfaceManager {
    explicit ProjectManager(HostResolver& resolver) : resolver(resolver) {}
    zyndata::AttributeResolver* getAttributeNotifier() override { return &resolver; }
    HostResolver& resolver;
  };

  explicit HeadlessHost(const zynscript::XMLNode* stored);  // null: a new one

  // The files of the project while it is open, such as the power maps of nets. Stored projects hold them themselves.
  struct Files {
    explicit Files(Project& project);
    ~Files();
    std::string directory;
    const int process;  // a forked one leaves what its parent works on
  } files_{project};
  HostResolver resolver_{project};
  struct Content {  // stands before the managers look at the project
    Content(Project& project, const zynscript::XMLNode* stored);
  } content_;
  HostNodes nodes_{project, resolver_};
  HostGeometryManager geometry_{project, nodes_};
  HostAttributeManager attributes_{project, resolver_};
  HostGroupManager groups_{project};
  ProjectManager projects_{resolver_};
  HostSolverControl solverControl_{project, resolver_};
  HostModelConfig modelConfig_{project, resolver_};
  HostSpecies species_{project, resolver_};
  HostUnits units_{project, [this](const UnitSettings& before) {
                     solverControl_.takeUnits(before);
                     modelConfig_.takeUnits(before);
                     transientSolution_.takeUnits(before);
                   }};
  HostPreferences preferences_{project};
  HostTransientSolution transientSolution_{project, resolver_};
};
