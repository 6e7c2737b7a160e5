/*
 * Joins the project's settings, attributes and geometry, and does the work that needs several of
 * them. The constructors lead to one that starts the settings from default records; a stored
 * project then puts its own values over some of these. A change of the domain's fluid runs from
 * detaching the old one to `refreshSolvedVariables`, which gathers the inputs from several blocks
 * and hands them to the solver together. Failures and the need to save are noted in `state`, and
 * an observer, if there is one, is told of fluid changes.
 */
#include "project/Project.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <optional>

#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "base/DeveloperLines.h"
#include "base/EnvironmentSetup.h"
#include "data/DataChangeRecord.h"
#include "data/Units.h"
#include "files/ZYNUserConfig.h"
#include "geometry/PRJOverAll.h"
#include "model/GeometrySearch.h"
#include "model/PRJNotes.h"
#include "model/ZYNVisitor.h"
#include "project/ProjectObserver.h"
#include "project/SettingsBlocks.h"
#include "project/UserPreferences.h"
#include "records/DefaultSettings.h"
#include "records/ProjectRecord.h"
#include "records/RecordText.h"
#include "settings/SolarLoad.h"

namespace {

EntityRecord named(const char* name) {
  EntityRecord identity;
  identity.setName(name);
  return identity;
}

// What the text begins with, as a number; 0 without one.
std::optional<int32_t> readNumber(const char* variable) {
  const std::optional<std::string> text = readEnvironment(variable);
  if (!text) return std::nullopt;
  using Limits = std::numeric_limits<int32_t>;
  // The value is limited before the cast, so 3000000000 becomes 2147483647 and does not turn
  // negative.
  return static_cast<int32_t>(
      std::clamp<long long>(std::strtoll(text->c_str(), nullptr, 10), Limits::min(), Limits::max()));
}

// Fills a fresh record by `init` and hands it to the entity. `more` passes on what some
// `setRecord` takes besides, such as the two null pointers of the global settings.
template <class Record, class Entity, class... More>
void start(Entity& entity, Record& (*init)(Record&), More... more) {
  Record record;
  entity.setRecord(init(record), more...);
}

void startSmoothing(PRJGridSmooth& smoothing, uint32_t analysis) {
  GridSmoothRecord record;
  initGridSmoothRecord(record).availabilityMask = analysis;
  smoothing.setRecord(record);
}

}  // namespace

// `objects` has to be constructed before `geometricModel`, which enters its assemblies in that
// registry at once when it is given the standard roots.
Project::Project(const EntityRecord& identity, Roots roots, const char* title)
    : PRJEntity(identity), geometricModel(objects, roots) {
  projectData.setTitle(title);
  start(transientControl, initTransientControlRecord);
  start(gravity, initGravityRecord);
  start(solverExport, initSolverExportRecord);
  start(globalSettings, initGlobalSettingsRecord, nullptr, nullptr);
  ModelDataRecord model;
  modelData.setRecord(initModelDataRecord(model, &unitSettings_));
  start(turbulence, initTurbulenceRecord);
  startSmoothing(thermalGridSmooth, thermalAnalysis);
  startSmoothing(emGridSmooth, emAnalysis);
  start(overallControl, initOverallControlRecord);
}

Project::Project() : Project(named(defaultName), Roots::none, defaultTitle) { createDefaultThermals(); }

Project::Project(Roots roots) : Project(named("No Name"), roots, "No Title") { createDefaultThermals(); }

// Makes no default thermal attributes, unlike the two constructors above.
Project::Project(const EntityRecord& identity) : Project(identity, Roots::none, "No Title") {}

Project::Project(const ProjectRecord& record) : Project(record.identity, Roots::none, "") {
  projectData = PRJdata(record);
  projectData.setTitle(projectData.getTitle());  // blanks stand for one that is not given, and are cut as any other
  recordText1 = textIn(record.text1);
  recordText2 = textIn(record.text2);
  recordText3 = textIn(record.text3);
  recordText4 = textIn(record.text4);
  stateValue_ = record.stateValue;
  // A stored version of 0 counts as 1.
  setStoredGriddingVersion(std::max<uint32_t>(record.griddingVersion, 1));
}

Project::~Project() = default;

void Project::createDefaultThermals() {
  for (const auto& [name, model] : {std::pair(PRJThermalP::conductingName, ThermalModel::conduction),
                                    std::pair(PRJThermalP::nonConductingName, ThermalModel::powerPerArea)}) {
    TypedAttributeRecord typed = findAttributeClass(AttributeType::thermal)->makeRecord(name, nullptr);
    // This is a copy, so the changed record has to be set again before the attribute is created
    // from it.
    auto record = typed.get<ThermalAttributeRecord>();
    record.thermalModel = model;
    typed.set(record);
    attributes.createAttribute(typed);
  }
}

// Look-ups

PRJTransfObj* Project::findEntity(const ZYNSerial& serial, Place* place) const {
  Place ignored;
  Place& where = place ? *place : ignored;
  PRJAssembly* const root = geometricModel.getRootAssembly();
  where = Place::rootAssembly;
  // An invalid serial stands for the Root Assembly, as does its own serial. The answer is null
  // while there is no such assembly, but the place is still `rootAssembly`.
  if (serial.isInvalid() || (root && root->hasSerial(serial))) return root;
  // Whatever is not below the System assembly counts as content of the root. That includes a
  // serial that is not found, so the place means nothing when the answer is null.
  PRJTransfObj* const found = objects.find(serial);
  PRJAssembly* const system = geometricModel.getSystemAssembly();
  where = found && system && found->isSelfOrDescendantOf(*system) ? Place::system : Place::rootContent;
  return found;
}

void Project::getAttributes(uint32_t type, std::vector<PRJProperty*>& list) const {
  const AttributeRule* const rule = findAttributeRule(type);
  // Types that are closed to the host are refused like unknown ones, and `list` stays as it was.
  if (!rule || !rule->isForHost) {
    tellDevelopers("Project::getAttributes unsupported <" + std::to_string(static_cast<int>(type)) + ">\n");
    return;
  }
  // Appends, so what the caller had in the list is kept.
  std::ranges::copy(attributeLibrary.all(type), std::back_inserter(list));
}

bool Project::hasAttributesOfType(uint32_t type, uint32_t& count) const {
  count = static_cast<uint32_t>(attributeLibrary.list(type).size());
  return count > 0;
}

void Project::accept(ZYNVisitor& visitor) {
  visitor.visitProject(*this);

  projectData.accept(visitor);
  forEachSettingsBlock(*this, [&visitor](std::string_view, auto& block) { block.accept(visitor); });

  // What a visitor adds to a list is visited, too.
  solver.accept(visitor);
  groups.accept(visitor);
  // The patches are numbered without gaps here: the first null ends the loop. Time patches count
  // from 0, grid patches from 1 within each direction.
  for (int i = 0; PRJTimePatch* const patch = timePatches.getPatch(i); ++i) patch->accept(visitor);
  for (uint32_t direction = 1; direction <= 3; ++direction) {
    for (int number = 1; PRJGridPatch* const patch = gridPatches.getPatch(number, direction); ++number) {
      patch->accept(visitor);
    }
  }
  for (const AttributeClass& one : getAttributeClasses()) {
    const AttributeList& list = attributeLibrary.list(one.type);
    // An index is used and the size is read anew at each turn, because a visitor may add to this
    // very list and an iterator might not survive that. An attribute added to a list that has
    // already been walked is not visited.
    for (std::size_t i = 0; i < list.size(); ++i) list.at(i)->accept(visitor);
  }
  globalSettings.accept(visitor);
  geometricModel.accept(visitor);

  visitor.leaveProject(*this);
}

// Preferences

void Project::loadUserPreferences(ZYNUserConfig& user) {
  // Generic because the user's preferences come in several blocks of different types. Each pair
  // names a member of `preferences` and the member of the block that it is kept from.
  const auto load = [this](const auto& from) {
    forEachPreference(from, [&](auto kept, auto member) { keepPreference(preferences.*kept, from.*member); });
  };
  load(user.getPreferences());
  load(user.getSolverUpdatePreferences());
  load(user.getDrawingBoardPreferences());
  load(user.getAnalyzePreferences());
  // Works on a copy, so that configured units pass the check in `setUnitSettings` before the
  // project takes them. The model data gets them after that.
  UnitSettings units = unitSettings_;
  getConfiguredUnits(user, units);
  setUnitSettings(units);
  modelData.setInitialUnits(&unitSettings_);
}

void Project::setUnitSettings(const UnitSettings& units) {
  for (std::size_t slot = 0; slot < units.size(); ++slot) {
    constexpr int noSuchUnit = 3;
    const auto unit = static_cast<int>(units[slot]);
    double any = 0;
    // The conversion is called for its return code alone; the converted value is thrown away. A
    // number that is no unit of the slot's category is replaced by unit 0.
    const bool isUnit = zyndata::convertUnits(getUnitCategoryOfSlot(slot), 0, unit, any, any) != noSuchUnit;
    unitSettings_[slot] = isUnit ? units[slot] : 0;
  }
}

bool Project::setGlobalCoordinates(bool on) {
  if (usesGlobalCoordinates() == on) return false;
  preferences.coordinateType = on;
  return true;
}

// How it stands

void Project::setStateValue(uint32_t state) {
  stateValue_ = state;
  // Before `readStateFile` has run there is no file, and the value is held in memory alone.
  if (stateFile_) stateFile_->writeState(state);
}

// The file is bound to the directory of this moment, so `projectDirectory` must be set first. A
// later call replaces the file object and reads again.
void Project::readStateFile() { stateValue_ = stateFile_.emplace(projectDirectory).readState(); }

// Settings

int Project::getSunDirection(Vector3D& direction) {
  ModelDataRecord model;
  GravityRecord record;
  // The result of `computeSunDirection` is the index, so the order here must follow its
  // enumerators.
  constexpr uint32_t statuses[] = {ProjectStatus::none, ProjectStatus::sunTimeReduced, ProjectStatus::sunBelowHorizon,
                                   ProjectStatus::noSunPosition};  // by SunDirection
  state.status =
      statuses[static_cast<int>(computeSunDirection(modelData.getRecord(model), gravity.getRecord(record), direction))];
  // A reduced sun time still answers 1, and only the status tells it from full success. Success
  // also clears the status that an earlier call left.
  return state.status == ProjectStatus::none || state.status == ProjectStatus::sunTimeReduced;
}

double Project::getSolarIntensity() const {
  ModelDataRecord model;
  return computeSolarIntensity(modelData.getRecord(model));
}

bool Project::isRadiationOn() const {
  ModelDataRecord record;
  return modelData.getRecord(record).radiation != 0;
}

uint32_t Project::getSolarLoadSwitch() const {
  ModelDataRecord record;
  return static_cast<uint32_t>(modelData.getRecord(record).solarRadiation);
}

// Solved variables

PRJFluidP* Project::getDomainFluid() {
  PRJOverAll* const domain = getThermalDomain();
  return domain ? domain->getFluid() : nullptr;
}

void Project::detachDomainFluid() {
  if (!getDomainFluid()) return;
  // The check above found a fluid, and that needs a domain, so there is one to dereference.
  PRJOverAll& domain = *getThermalDomain();
  domain.detachAttribute(AttributeType::fluid);
  state.modified = 1;
  zyndata::DataChangeRecord changes;
  changes.addChangedAttribute(AttributeType::fluid);
  // Told last, so that the observer sees the domain without its fluid and the project marked as
  // modified.
  if (state.observer) state.observer->objectAttributesChanged(domain, changes);
}

int Project::setDomainFluid(const zynserial& serial) {
  PRJFluidP* const fluid = attributeLibrary.find<PRJFluidP>(serial);
  // Looked up before the old fluid is detached: an unknown serial leaves the domain as it was.
  if (!fluid) return state.fail(ProjectStatus::missing);
  detachDomainFluid();
  PRJOverAll* const domain = getThermalDomain();
  const bool isAttached = domain && domain->attachAttribute(*fluid);
  // Runs even when attaching failed, since the old fluid is gone by then. Its own result is
  // dropped; the caller learns only whether the new fluid was attached.
  refreshSolvedVariables();
  if (state.observer) state.observer->modelSettingsChanged();
  return isAttached;
}

int Project::refreshSolvedVariables() {
  // Set before the check for a fluid, so the project counts as modified even when the call fails.
  state.modified = 1;
  const PRJFluidP* const fluid = getDomainFluid();
  if (!fluid) return state.fail(ProjectStatus::noFluid);
  PRJAssembly* const root = geometricModel.getRootAssembly();
  SolverInputs inputs;
  inputs.densityType = fluid->getDensityType();
  inputs.viscosityType = fluid->getViscosityType();
  // Without a Root Assembly there is no fluid region.
  inputs.hasFluidRegion = root && hasFluidRegion(*root);
  inputs.hasPhaseChange = hasPhaseChange();
  modelData.getRecord(inputs.model);
  modelData.getConcentrationRecords(inputs.concentrations);
  turbulence.getRecord(inputs.turbulence);
  overallControl.getRecord(inputs.overall);
  solver.refreshSolvedVariables(inputs);
  return 1;
}

// Needs a transient model, and then a single material of the library is enough, whether or not an
// object uses it.
bool Project::hasPhaseChange() const {
  return modelData.isTransient() &&
         std::ranges::any_of(attributeLibrary.all<PRJMaterialP>(),
                             [](const PRJMaterialP* material) { return material->getPhaseChange().isEnabled(); });
}

bool Project::hasSolarTransparentMaterial() const {
  return getSolarLoadSwitch() == 1 && std::ranges::any_of(attributeLibrary.all<PRJMaterialP>(),
                                                          [](const PRJMaterialP* m) { return m->isTransparent(); });
}

// The grid generator

uint32_t Project::griddingVersion() const {
  // The environment overrides the stored version without changing it, and is read at each call.
  // Numbers from 1 to 888 count; with 0, 900 or a text that begins with no number the stored
  // version holds.
  const std::optional<int32_t> wanted = readNumber("ZYN_GRIDDING_VERSION");
  return wanted && *wanted >= 1 && *wanted <= 888 ? static_cast<uint32_t>(*wanted) : griddingVersion_;
}

uint32_t Project::readMaxNumberOfOverlaps() {
  constexpr uint32_t standard = 20000;
  const std::optional<int32_t> wanted = readNumber("MAX_NUMBER_OF_OVERLAPS");
  // Unlike above, 0 is accepted, and a text without a number gives 0 as well. The standard of
  // 20000 holds when the variable is missing or negative.
  return wanted && *wanted >= 0 ? static_cast<uint32_t>(*wanted) : standard;
}
