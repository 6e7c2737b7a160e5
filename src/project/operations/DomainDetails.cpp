/*
 * Handles the details of the domain that are neither plain objects nor attributes in the library:
 * patches of time and grid, initial sub-domains, face types of cut-outs, wire and monitor points,
 * and networks. Most requests find their target by serial, note in the shared state what has
 * become out of date, and then change it. Some failures set a status and others give a bare 0, so
 * callers cannot count on a status after every 0.
 */
#include "project/operations/DomainDetails.h"

#include "attributes/PRJTransientP.h"
#include "geometry/PRJCutOut.h"
#include "geometry/PRJInitialSubDomain.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJWirePoint.h"
#include "project/operations/AttributeAssignment.h"

// Patches

void DomainDetails::timePatchesChanged() {
  // Time patches affect the grid as well, so both flags are set before the observers hear of it.
  state.modified = state.gridOutOfDate = 1;
  tell(&ProjectObserver::timeSettingsChanged, ProjectObserver::timePatches);
}

int DomainDetails::addTimePatch(TimePatchRecord& record) {
  auto patch = std::make_unique<PRJTimePatch>(record);
  // Read before the patch is moved away, so the record gets a serial even if the project does not
  // take the patch.
  record.identity.serial = patch->getSerial();
  const bool isTaken = project.timePatches.addPatch(std::move(patch));
  // Called whether or not the patch was taken; the return value alone tells that.
  timePatchesChanged();
  return isTaken;
}

int DomainDetails::getTimePatchRecord(TimePatchRecord& record) const {
  const PRJTimePatch* const patch = project.timePatches.findPatch(ZYNSerial(record.identity.serial));
  if (!patch) return state.fail(ProjectStatus::missing);
  record = patch->getRecord();
  return 1;
}

int DomainDetails::setTimePatch(const TimePatchRecord& record) {
  PRJTimePatch* const patch = project.timePatches.findPatch(ZYNSerial(record.identity.serial));
  if (!patch) return 0;
  patch->setRecord(record);
  // A record without a name leaves the patch the name it had.
  if (const std::string name(record.identity.getName()); !name.empty()) patch->setName(name.c_str());
  timePatchesChanged();
  return 1;
}

int DomainDetails::deleteTimePatch(const zynserial& serial) {
  if (!project.timePatches.removePatch(ZYNSerial(serial))) return state.fail(ProjectStatus::nothingToRemove);
  timePatchesChanged();
  return 1;
}

int DomainDetails::addGridPatch(GridPatchRecord& record) {
  auto patch = std::make_unique<PRJGridPatch>(record);
  record.identity.serial = patch->getSerial();
  // Set before the patch is offered, so a refused one marks the project and the grid too. No
  // observer is told here, unlike for time patches.
  state.modified = state.gridOutOfDate = 1;
  return project.gridPatches.addPatch(std::move(patch));
}

// Initial sub-domains

PRJInitialSubDomain* DomainDetails::createInitialSubDomain(const ObjectRecord& record) {
  state.modified = 1;
  PRJAssembly* const system = project.geometricModel.getSystemAssembly();
  auto made = std::make_unique<PRJInitialSubDomain>(record);
  // Has to come before the sub-domain joins the model, where its serials must not clash with those
  // in use.
  project.objects.giveFreeSerials(*made);
  // Without a system assembly the new sub-domain is dropped and the result is null, though the
  // project is marked by then.
  return system ? system->addChild(std::move(made)) : nullptr;
}

int DomainDetails::addInitialSubDomain(ObjectRecord& record) {
  const PRJInitialSubDomain* const made = createInitialSubDomain(record);
  // Taken from the object and not from the record, since giving free serials may have changed it.
  if (made) record.identity.serial = made->getSerial();
  return made != nullptr;
}

int DomainDetails::deleteInitialSubDomain(const zynserial& serial) {
  auto* const subDomain = findObject<PRJInitialSubDomain>(serial);
  if (!subDomain) return state.fail(ProjectStatus::nothingToRemove);
  state.modified = 1;
  subDomain->getParent()->removeChild(*subDomain);
  return 1;
}

int DomainDetails::setInitialValue(const zynserial& serial, uint32_t variable, float value) {
  auto* const subDomain = findObject<PRJInitialSubDomain>(serial);
  if (!subDomain) return state.fail(ProjectStatus::missing);
  state.modified = 1;
  subDomain->initialValues.setInitVarValue(variable, value);
  return 1;
}

// Faces

int DomainDetails::setFaceType(const FaceTypeRecord& record) {
  // Two searches keep two cases apart: an unknown serial is reported as missing, while an object
  // that is no cut-out gives 0 without that status.
  if (!findObject(record.identity.serial)) return state.fail(ProjectStatus::missing);
  auto* const cutOut = findObject<PRJCutOut>(record.identity.serial);
  if (!cutOut) return 0;
  // The solution is given up before the type is looked at, so an unknown face type also costs it.
  state.lowerSolutionTo(0);
  state.modified = state.solutionOutOfDate = 1;
  const int face = static_cast<int>(record.face);
  switch (record.type) {
    case BoundaryType::open:
      return cutOut->setFaceOpen(face), 1;
    case BoundaryType::symmetry:
      return cutOut->setFaceSymmetry(face), 1;
    case BoundaryType::third:
      // What the record calls the third type is type two in the cut-out's own terms.
      return cutOut->setFaceTypeTwo(face), 1;
    default:
      return state.fail(ProjectStatus::unknownFaceType);
  }
}

int DomainDetails::getFaceType(FaceTypeRecord& record) const {
  const auto* const cutOut = findObject<PRJCutOut>(record.identity.serial);
  // Here an object of another kind counts as missing too, unlike when the type is set.
  if (!cutOut) return state.fail(ProjectStatus::missing);
  record.type = cutOut->getFaceType(static_cast<int>(record.face));
  return 1;
}

// Points

int DomainDetails::setWirePoint(const zynserial& serial, const WirePointRecord& record) {
  auto* const point = findObject<PRJWirePoint>(serial);
  if (!point) return 0;
  state.modified = 1;
  // Forgets the number kept for the project, so that none from before this change is used on.
  project.highestWirePointNumber.reset();
  // The place of the point decides where the transient is sought: first in the smart assemblies
  // around it, then in the library.
  PRJProperty* const transient =
      AttributeAssignment(project).references(point)(record.transient, AttributeType::transient);
  // The caller's record may carry another serial. Taking that over would change the serial by
  // which the point was just found, so a copy with the point's own is used.
  WirePointRecord own = record;
  own.identity.serial = point->getSerial();  // under which the project knows it
  // The cast relies on the search having been made for the transient type; null stays null.
  point->setFromRecord(own, static_cast<PRJTransientP*>(transient));
  return 1;
}

int DomainDetails::setMonitorPointMode(const zynserial& serial, uint32_t mode) {
  constexpr uint32_t modes = 3;
  // Modes 0, 1 and 2 are taken. Mode 3 or above skips the search and ends in the same 0 as an
  // unknown point.
  auto* const point = mode < modes ? findObject<PRJMonitorPoint>(serial) : nullptr;
  if (!point) return 0;
  state.modified = 1;
  point->setMonitorMode(mode);
  return 1;
}

// Networks

int DomainDetails::setNetworkAssembly(const zynserial& serial, const NetworkAssemblyRecord& record) {
  auto* const network = findObject<PRJNetworkAssembly>(serial);
  if (!network) return state.fail(ProjectStatus::missing);
  network->setFromRecord(record);
  return 1;
}

int DomainDetails::getNetworkAssembly(const zynserial& serial, NetworkAssemblyRecord& record) const {
  const auto* const network = findObject<PRJNetworkAssembly>(serial);
  if (!network) return state.fail(ProjectStatus::missing);
  network->getRecord(record);
  return 1;
}

int DomainDetails::addNetworkNodePair(const zynserial& serial, const NodeIdLink& pair) {
  auto* const network = findObject<PRJNetworkAssembly>(serial);
  if (!network) return state.fail(ProjectStatus::missing);
  // The network's own answer is passed on, so a 0 without the missing status means that it did not
  // take the pair.
  return network->addNodePair(pair);
}

int DomainDetails::clearNetworkNodePairs(const zynserial& serial) {
  auto* const network = findObject<PRJNetworkAssembly>(serial);
  if (!network) return 0;
  network->clearNodePairs();
  return 1;
}
