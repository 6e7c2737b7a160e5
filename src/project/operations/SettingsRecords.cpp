/*
 * Stores settings records in a project and marks what they put out of date: the grid, the
 * solution, or the state of the solution. Most setters store the record, refresh the solved
 * variables where these depend on it, and then let the observer know. Model data needs a
 * comparison with the old values first, because its marks depend on what has changed. The domain
 * is either updated in place or replaced, depending on the serial in the record.
 */
#include "project/operations/SettingsRecords.h"

#include "attributes/PRJFluidP.h"
#include "attributes/PRJTransientP.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJOverAll.h"
#include "project/operations/ObjectPlacement.h"
#include "project/operations/ObjectRecords.h"

// Marks are only ever set here, never cleared, so calls add up. Empty marks still record that the
// project was modified.
void SettingsRecords::mark(const Marks& marks) {
  state.modified = 1;
  if (marks.grid) state.gridOutOfDate = 1;
  if (marks.solution) state.solutionOutOfDate = 1;
  if (marks.solutionState) state.lowerSolutionTo(0);
}

int SettingsRecords::setTurbulence(const TurbulenceRecord& record) {
  set(project.turbulence, record, {.solutionState = true});
  // Which variables are solved is worked out again from the stored settings, so this has to follow
  // the storing.
  project.refreshSolvedVariables();
  return ask(&ProjectObserver::modelSettingsChanged);
}

int SettingsRecords::setGravity(const GravityRecord& record) {
  set(project.gravity, record, {.solution = true});
  return ask(&ProjectObserver::modelSettingsChanged);
}

int SettingsRecords::setGlobalSettings(const GlobalSettingsRecord& record) {
  mark({});
  // The record names its transients by serial, while the settings take the attributes themselves.
  // A serial that is not a transient's in the library gives null.
  const auto transient = [this](const EntityRecord& identity) {
    return project.attributeLibrary.find<PRJTransientP>(identity.serial);
  };
  project.globalSettings.setRecord(record, transient(record.ambientTransient), transient(record.radiantTransient));
  return ask(&ProjectObserver::modelSettingsChanged);
}

int SettingsRecords::setOverallControl(const OverallControlRecord& record) {
  set(project.overallControl, record);
  // The refresh runs whether or not there is an observer. Its result is the answer just when
  // nobody listens; otherwise the observer's answer counts.
  const int isRefreshed = project.refreshSolvedVariables();
  return state.observer ? state.observer->solverControlsChanged() : isRefreshed;
}

int SettingsRecords::setTransientControl(const TransientControlRecord& record) {
  set(project.transientControl, record, {.grid = true});
  tell(&ProjectObserver::timeSettingsChanged, ProjectObserver::transientControl);
  return 1;
}

int SettingsRecords::setSolverExport(const SolverExportRecord& record) {
  project.solverExport.setRecord(record);
  return ask(&ProjectObserver::modelSettingsChanged);
}

// Model data

int SettingsRecords::setModelData(const ModelDataRecord& record) {
  // The old values are copied before the new ones are stored, since each mark below depends on the
  // difference.
  ModelDataRecord old;
  project.modelData.getRecord(old);
  if (old.dimensionality != record.dimensionality || old.transient != record.transient) state.gridOutOfDate = 1;
  if (old.radiation != record.radiation) state.lowerSolutionTo(0);
  if (old.solarRadiation != record.solarRadiation) state.solutionOutOfDate = 1;

  // With the sun switched off there is no position to compare, and switching it off was already
  // covered by the check above.
  if (record.solarRadiation == 0) {
    project.modelData.setRecord(record);
  } else {
    Vector3D before, now;
    // The direction has to be read before the record is stored, as the same call afterwards gives
    // the new one. Comparing the results catches a change of place or time that moves the sun,
    // without listing those fields.
    const int wasUp = project.getSunDirection(before);
    project.modelData.setRecord(record);
    // The solution stays valid if the intensity and cloudiness are the same, the sun is up or down
    // as before, and the direction is nearly equal in all three components.
    const bool isSame = !shinesOtherwise(old, record) && project.getSunDirection(now) == wasUp &&
                        allNearlyEqual({{before.x, now.x}, {before.y, now.y}, {before.z, now.z}});
    if (!isSame) state.solutionOutOfDate = 1;
  }
  return ask(&ProjectObserver::modelSettingsChanged);
}

// The cloudiness matters just while it is in use: a change from 0.2 to 0.6 with byCloudiness at 0
// before and after makes no difference. Values are compared with a tolerance, so rounding in a
// record does not count as a change.
bool SettingsRecords::shinesOtherwise(const ModelDataRecord& before, const ModelDataRecord& now) const {
  return before.byCloudiness != now.byCloudiness ||
         (now.byCloudiness != 0 && !nearlyEqual(before.cloudiness, now.cloudiness)) ||
         !nearlyEqual(before.solarIntensity, now.solarIntensity);
}

void SettingsRecords::storeConcentration(const ConcentrationRecord& record) {
  project.modelData.setConcentration(record, project.attributeLibrary.find<PRJFluidP>(record.fluid.serial));
}

int SettingsRecords::setConcentrations(std::span<const ConcentrationRecord> records) {
  // All concentrations are stored before the single refresh, which then sees the complete set.
  for (const ConcentrationRecord& record : records) storeConcentration(record);
  return project.refreshSolvedVariables();
}

// The grid

GridSmoothRecord& SettingsRecords::getGridSmoothRecord(GridSmoothRecord& record, uint32_t mode) const {
  // Mode 0 stands for the analysis of the running product. The fields' smoothing is chosen when
  // emAnalysis is the sole analysis in the mode; everything else gets the thermal one.
  if (mode == 0) mode = currentProductMode().analysis;
  const bool isForFields = (mode & allAnalysesMask) == emAnalysis;
  return (isForFields ? project.emGridSmooth : project.thermalGridSmooth).getRecord(record);
}

int SettingsRecords::setGridSmoothRecord(const GridSmoothRecord& record) {
  mark({.grid = true});
  const auto storeFor = [&record](PRJGridSmooth& smoothing, uint32_t mask) {
    // The caller's record is const and may go to two places with different masks, so each gets a
    // copy with its own.
    GridSmoothRecord own = record;
    own.availabilityMask = mask;
    smoothing.setRecord(own);
  };
  const uint32_t mask = record.availabilityMask;
  // A mask of 0 stores the values for both analyses, each under its own mask. Otherwise the
  // thermal bit is tested first, and a mask that has it goes to the thermal smoothing.
  if (mask == 0) {
    storeFor(project.thermalGridSmooth, thermalAnalysis);
    storeFor(project.emGridSmooth, emAnalysis);
  } else if (mask & thermalAnalysis) {
    storeFor(project.thermalGridSmooth, mask);
  } else if (mask & emAnalysis) {
    storeFor(project.emGridSmooth, mask);
  }
  tell(&ProjectObserver::gridSmoothingChanged);
  return 1;
}

// The domain

int SettingsRecords::getSolutionDomain(ObjectRecord& record) const {
  PRJOverAll* const domain = project.geometricModel.getDomain();
  if (!domain) return state.fail(ProjectStatus::noDomain);
  record = domain->getObjectRecord(project.usesGlobalCoordinates());
  return 1;
}

int SettingsRecords::setSolutionDomain(ObjectRecord& record) {
  PRJOverAll* const domain = project.geometricModel.getDomain();
  if (!domain) return state.fail(ProjectStatus::noDomain);
  // Refused before anything is marked or changed, so a transform with an infinite or undefined
  // number leaves the project as it was.
  if (!isFinite(record.transform)) return state.fail(ProjectStatus::missing);
  mark({});
  // A domain belongs to an analysis, whatever the market, and also where the record leaves it open.
  record.availabilityMask = maskFromRecord(record.availabilityMask) & allAnalysesMask;
  // A record that names no analysis takes over that of the present domain, so the lookup at the
  // end has a mask to search by.
  if (record.availabilityMask == 0) record.availabilityMask = domain->getAvailabilityMask();
  // The serial decides: that of the present domain updates it in place, and any other makes a new
  // domain from the record, under the fixed name "Domain".
  if (domain->hasSerial(record.identity.serial)) {
    if (!ObjectRecords(project).updateObjectBySerial(domain->getSerial(), record)) return 0;
  } else {
    record.identity.setName("Domain");
    state.removed(*project.geometricModel.setDomain(record));  // one may have stood there
  }
  // The caller gets the identity of the domain that now stands for this analysis, which may differ
  // from the one passed in.
  record.identity = project.geometricModel.getDomain(record.availabilityMask)->getIdentity();
  return 1;
}

DomainSettings SettingsRecords::getDomainWords() const {
  const PRJOverAll* const domain = project.geometricModel.getDomain(emAnalysis);
  // Without a domain for this analysis the answer has mask 0 and empty words.
  return domain ? domain->settings : DomainSettings{0, {}};
}

void SettingsRecords::setDomainWords(const DomainSettings& words) {
  // The mask within the words selects the domain. If there is none, nothing is stored and the
  // project is not marked.
  PRJOverAll* const domain = project.geometricModel.getDomain(words.analysisMask);
  if (!domain) return;
  mark({});
  domain->settings = words;
}
