// One model with all that belongs to it: its geometry, its library of attributes, its groups, and what users have set
// about how it is solved and shown. The parts are public members, and each is used as it is. What changes the project
// as a whole stands in files of its own: `project/ProjectAttributes.h` for attributes, and operations that derive
// from `project/operations/ProjectOperations.h`. They keep `state`, which also says why something was refused.
//
//   Project project(Project::Roots::standard);
//   project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJSolidCuboid>());
//
// Used by one thread at a time.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/AttributeResolver.h"
#include "model/ObjectRegistry.h"
#include "project/AttributeLibrary.h"
#include "project/PRJGeometricModel.h"
#include "project/PRJdata.h"
#include "project/ProjectAttributes.h"
#include "project/ProjectGroups.h"
#include "project/ProjectState.h"
#include "project/ProjectStateFile.h"
#include "project/SolverControls.h"
#include "records/PartRecord.h"
#include "records/ProjectPreferences.h"
#include "settings/ElectromagneticSettings.h"
#include "settings/PRJDeactiveKeypoints.h"
#include "settings/PRJGlobalSettings.h"
#include "settings/PRJGravity.h"
#include "settings/PRJGridPatchList.h"
#include "settings/PRJGridSmooth.h"
#include "settings/PRJModelData.h"
#include "settings/PRJOverallControl.h"
#include "settings/PRJSolverExport.h"
#include "settings/PRJTimePatchList.h"
#include "settings/PRJTransientControl.h"
#include "settings/PRJTransientSaveTimeList.h"
#include "settings/PRJTurbulence.h"

class PRJFluidP;
class PRJNotes;
class ZYNUserConfig;
struct ProjectRecord;

class Project : public PRJEntity {
 public:
  using Roots = PRJGeometricModel::Roots;
  static constexpr const char* defaultName = "PENTIUM TEST";
  static constexpr const char* defaultTitle = "Quorvane V2.0 Test Case: Pentium PC Model";

  // The first two have the built-in thermal attributes. Only the standard roots have assemblies and a domain.
  Project();
  explicit Project(Roots roots);
  explicit Project(const EntityRecord& identity);
  explicit Project(const ProjectRecord& record);
  Project(const Project&) = delete;
  Project& operator=(const Project&) = delete;
  ~Project() override;

  // --- What it is made of. What is used by others stands before them, so that it ends after them.

  ProjectState state;
  ObjectRegistry objects{[this] { state.gridOutOfDate = 1; }};  // what stands in the geometric model
  AttributeLibrary attributeLibrary{objects};
  ProjectAttributes attributes{attributeLibrary, state};
  ProjectGroups groups{state, objects};
  PRJGeometricModel geometricModel;

  ProjectPreferences preferences;

 private:
  UnitSettings unitSettings_{};
  struct Answers final : zyndata::AttributeResolver {  // to the solver's controls
    explicit Answers(const Project& project) : project(project) {}
    PRJTransfObj* getObject(const ZYNSerial& serial) const override { return project.objects.find(serial); }
    UnitSettings getUnitSettings() const override { return project.getUnitSettings(); }
    const Project& project;
  } answers_{*this};

 public:
  SolverControls solver{state, &answers_};

  PRJdata projectData;
  PRJGravity gravity;
  PRJGlobalSettings globalSettings;
  PRJModelData modelData;
  PRJOverallControl overallControl;
  PRJGridSmooth thermalGridSmooth, emGridSmooth;
  PRJTurbulence turbulence;
  PRJTransientControl transientControl;
  PRJTransientSaveTimeList transientSaveTimes;
  PRJSolverExport solverExport;
  PRJEMCSolCntl emcSolverControl;
  PRJEMCAdvCntl emcAdvancedControl;
  PRJFarField farField;
  PRJCylindricalSurface cylindricalSurface;
  PRJEMModelData emModelData;
  PRJEMCOutputLists emcOutputLists;
  PRJEMCCellCombining emcCellCombining;
  PRJEMCBroadbandEmission emcBroadbandEmission;

  PRJGridPatchList gridPatches;
  PRJTimePatchList timePatches;
  PRJDeactiveKeypoints deactivatedKeypoints;

  std::map<ZYNSerial, std::unique_ptr<PRJNotes>> parkedNotes;  // by their serial, until their owner is known

  // Kept for the host.
  std::string recordText1, recordText2, recordText3, recordText4;
  EntityRecord linkedEntityRecord;
  std::string projectDirectory;
  std::vector<std::string> textList;
  uint32_t mode = 0;
  bool getModeFlag() const { return mode == 2 || mode == 3; }

  bool checkDuplicateSerials = true;  // a record with the serial of an object that is there changes that object
  std::optional<int32_t> highestWirePointNumber;  // while it is known
  PartRecord rememberedPart;                      // from which the host's next requests make parts of its type

  // --- Look-ups

  // Where an object was found. The zero serial names the Root Assembly.
  enum class Place : uint32_t { rootAssembly = 0, rootContent = 1, system = 3 };
  PRJTransfObj* findEntity(const ZYNSerial& serial, Place* place = nullptr) const;  // null, and `rootContent`: none
  PRJOverAll* getThermalDomain() { return geometricModel.getDomain(thermalAnalysis); }

  // Appends the library's attributes of a type. Those of the electromagnetic analysis are not listed.
  void getAttributes(uint32_t type, std::vector<PRJProperty*>& list) const;
  bool hasAttributesOfType(uint32_t type, uint32_t& count) const;

  // All its settings.
  void exchangeRecords(RecordExchange& x) override;
  // The project and all that it owns, in a fixed order.
  void accept(ZYNVisitor& visitor) override;

  // --- Preferences

  // The units in which new things are shown. A number that stands for no unit of its quantity sets the base unit.
  const UnitSettings& getUnitSettings() const { return unitSettings_; }
  void setUnitSettings(const UnitSettings& units);
  void loadUserPreferences(ZYNUserConfig& user);  // and the units that the user prefers
  bool usesGlobalCoordinates() const { return preferences.coordinateType == 1; }
  bool setGlobalCoordinates(bool on);  // false: they were so already

  // --- How it stands, as other processes see it in the project's directory

  uint32_t getStateValue() const { return stateValue_; }
  void setStateValue(uint32_t state);                                // also in the file, once that was read
  void setStoredStateValue(uint32_t state) { stateValue_ = state; }  // of a record, which may be older than the file
  void readStateFile();                                              // that of `projectDirectory`

  // --- The fluid that fills the domain, and the variables that the solver solves with it

  PRJFluidP* getDomainFluid();                  // null when there is none, or no domain
  int setDomainFluid(const zynserial& serial);  // a fluid of the library
  void detachDomainFluid();
  // After a change that decides which variables are solved. Those that are new get their settings. 0: the domain has no
  // fluid.
  int refreshSolvedVariables();
  bool hasPhaseChange() const;               // the model is transient, and a material melts
  bool hasSolarTransparentMaterial() const;  // the sun shines, and something lets it through

  // --- What follows from the settings

  // The direction of the sun's beam. Answers 0 when there is none; the status says why, or that the time was reduced.
  int getSunDirection(Vector3D& direction);
  double getSolarIntensity() const;  // W/m^2
  bool isModifiedOrGridOutOfDate() const { return state.modified != 0 || state.gridOutOfDate != 0; }
  bool isRadiationOn() const;
  uint32_t getSolarLoadSwitch() const;

  // --- The grid generator

  uint32_t griddingVersion() const;  // "ZYN_GRIDDING_VERSION" overrides the project's own
  void setGriddingVersion(uint32_t version) { griddingVersion_ = version; }
  void setStoredGriddingVersion(uint32_t version) {  // of a record
    griddingVersion_ = version;
    griddingVersionFlag_ = version == newProjectsGriddingVersion;
  }
  uint32_t getStoredGriddingVersion() const { return griddingVersion_; }
  bool isLegacyGridding() const { return legacyGridding_; }
  void setLegacyGridding(bool on) { legacyGridding_ = on, griddingVersion_ = on ? 1 : newProjectsGriddingVersion; }
  bool getGriddingVersionFlag() const { return griddingVersionFlag_; }  // the project was stored with the present one
  void setGriddingVersionFlag(bool on) { griddingVersionFlag_ = on, griddingVersion_ = newProjectsGriddingVersion; }

  bool griddingFlag = false;
  uint32_t maxNumberOfOverlaps = readMaxNumberOfOverlaps();  // of local grids
  static uint32_t readMaxNumberOfOverlaps();                 // from "MAX_NUMBER_OF_OVERLAPS"

 private:
  static constexpr uint32_t newProjectsGriddingVersion = 6;

  Project(const EntityRecord& identity, Roots roots, const char* title);
  void createDefaultThermals();

  uint32_t stateValue_ = 0;
  std::optional<ProjectStateFile> stateFile_;
  uint32_t griddingVersion_ = newProjectsGriddingVersion;
  bool griddingVersionFlag_ = false, legacyGridding_ = false;
};
