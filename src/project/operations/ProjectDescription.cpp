/*
 * Translates between a project and its record, and answers questions about its objects by serial.
 * The attribute queries go through findAttached, which decides whether an attribute belongs to the
 * object itself, and then turn the result into an identity or a place in the library list. The
 * surface queries send a SurfObjCheckVisitor through the whole geometric model and pass what it
 * found to answer.
 */
#include "project/operations/ProjectDescription.h"

#include <algorithm>

#include "geometry/PRJCuboid.h"
#include "model/GeometrySearch.h"
#include "model/PRJNotes.h"
#include "project/operations/SurfObjCheckVisitor.h"
#include "records/RecordText.h"
#include "smartparts/electronics/GONetwork.h"

namespace {

// The attribute itself, not one that comes from a material or from the parent.
PRJEntity* findAttached(const PRJTransfObj& object, uint32_t type, int face, int axis, bool forAllFaces) {
  // Grid constraints are kept by axis and looked up for the analysis of the running product. The
  // face and `forAllFaces` play no part in this case.
  if (type == AttributeType::gridConstraint) {
    Interface::IProperty* const constraint = object.getGridConstraintAttribute(axis, currentProductMode().analysis);
    return constraint ? &constraint->entity() : nullptr;
  }
  if (!object.canAttachAttribute(type, face)) return nullptr;
  const int origin = object.getAttributeOrigin(type, face);
  // A type that does not hang on faces must have the object as its origin. For one that does, the
  // origin must be the face, or all faces if the caller accepts that. An attribute set for all
  // faces is thus found on face 2 with `forAllFaces`, and gives null without it.
  const bool isOwn = !AttributeType::hangsOnFaces(type)
                         ? origin == AttributeOrigin::object
                         : origin == AttributeOrigin::face || (forAllFaces && origin == AttributeOrigin::allFaces);
  Interface::IProperty* const attribute = isOwn ? object.getAttribute(type, face) : nullptr;
  return attribute ? &attribute->entity() : nullptr;
}

// Turns the visitor's result into the 1 or 0 that programs get. With nothing found, identity and
// face keep the values that the caller put there.
int answer(const SurfObjCheckVisitor& check, PRJTransfObj* found, EntityRecord& identity, int& face) {
  if (!found) return 0;
  identity = found->getIdentity();
  face = check.getFaceOn(found);
  return 1;
}

}  // namespace

ProjectRecord ProjectDescription::getProjectRecord() const {
  ProjectRecord record;
  record.identity = project.getIdentity();
  record.notesSerial = getNotesSerial(project);
  record.userId = getUserID();
  // Without a Root Assembly the serial in the record stays as the record was constructed.
  if (const PRJAssembly* const root = project.geometricModel.getRootAssembly()) record.rootSerial = root->getSerial();
  putText(record.title, project.projectData.getTitle());
  putText(record.text1, project.recordText1);
  putText(record.text2, project.recordText2);
  putText(record.text3, project.recordText3);
  putText(record.text4, project.recordText4);
  record.stateValue = project.getStateValue();
  record.griddingVersion = project.getStoredGriddingVersion();
  return record;
}

// Overwrites every field that it handles, so a caller who wants to change one value starts from
// getProjectRecord, as the debugger does for the name and title.
void ProjectDescription::setProjectRecord(const ProjectRecord& record) {
  state.modified = 1;
  // setName takes a C string, and the temporary std::string provides it until the call returns.
  project.setName(std::string(record.identity.getName()).c_str());
  project.projectData.setTitle(textIn(record.title));
  project.recordText1 = textIn(record.text1);
  project.recordText2 = textIn(record.text2);
  project.recordText3 = textIn(record.text3);
  project.recordText4 = textIn(record.text4);
  project.setStoredStateValue(record.stateValue);
  project.setStoredGriddingVersion(record.griddingVersion);
}

// The notes are taken out of the parked ones and replace those of the project. An unknown serial
// yields an empty node and leaves the notes alone, but the project is marked as modified either
// way.
void ProjectDescription::unregisterEntity(const zynserial& serial) {
  state.modified = 1;
  auto parked = project.parkedNotes.extract(ZYNSerial(serial));
  if (parked) project.setNotes(std::move(parked.mapped()));
}

ZYNSerial ProjectDescription::getNotesSerial(const PRJEntity& entity) {
  return entity.getNotes() ? entity.getNotes()->getSerial() : ZYNSerial();
}

// The type selects the list, and the serial is looked up in that list alone. An attribute of
// another type therefore gives noIndex, like one that is not in the library.
uint32_t ProjectDescription::getAttributeIndex(const EntityRecord& attribute, uint32_t type) const {
  if (type == AttributeType::transient || type == AttributeType::control) return noIndex;
  const AttributeList& list = project.attributeLibrary.list(type);
  const PRJProperty* const found = list.find(attribute.serial);
  return found ? static_cast<uint32_t>(list.placeOf(*found)) : noIndex;
}

uint32_t ProjectDescription::getAttachedAttributeIndex(const zynserial& serial, uint32_t type, int face,
                                                       int axis) const {
  const PRJTransfObj* const object = findObject(serial);
  // Passing true accepts an attribute set for all faces as that of the face asked for.
  const PRJEntity* const attached = object ? findAttached(*object, type, face, axis, true) : nullptr;
  return attached ? getAttributeIndex(attached->getIdentity(), type) : noIndex;
}

int ProjectDescription::getAttachedAttributeIdentity(EntityRecord& identity, const PRJTransfObj& object, uint32_t type,
                                                     int face, int axis, bool forAllFaces) const {
  const PRJEntity* const attached = findAttached(object, type, face, axis, forAllFaces);
  // The identity is written in both cases, so the caller must go by the return value to know
  // whether an attribute was there.
  identity = identityOf(attached);
  return attached != nullptr;
}

int ProjectDescription::findSurfaceContainer(const zynserial& serial, EntityRecord& identity, int& face,
                                             double tolerance) const {
  // The typed lookup also gives null for an object of another class, so a serial that is not a
  // cuboid's answers 0 before the model is searched.
  auto* const cuboid = findObject<PRJCuboid>(serial);
  if (!cuboid) return 0;
  SurfObjCheckVisitor check(*cuboid, tolerance);
  project.geometricModel.accept(check);
  return answer(check, check.container, identity, face);
}

int ProjectDescription::findSurfaceBoundary(PRJTransfObj& object, EntityRecord& identity, int& face,
                                            double tolerance) const {
  SurfObjCheckVisitor check(object, tolerance);
  project.geometricModel.accept(check);
  // The visitor can report both a domain and a cut-out; the domain wins.
  return answer(check, check.domain ? check.domain : check.cutOut, identity, face);
}

uint32_t ProjectDescription::getMaxNetworkNodeCount() const {
  FoundObjects parts;
  if (PRJAssembly* const root = project.geometricModel.getRootAssembly()) {
    collectByType(parts, *root, TypeCode::networkPart);
  }
  // Starting at 1 gives the lower limit when there is no root, no package, or just packages
  // without junctions. Packages with 0, 4 and 7 junctions give 7.
  std::size_t most = 1;
  for (PRJTransfObj* const part : parts) {
    // The search goes by type code, while the junctions need the class, so a part that is not a
    // GONetwork is passed over.
    if (const auto* const package = dynamic_cast<GONetwork*>(part))
      most = std::max(most, package->getJunctions().size());
  }
  return static_cast<uint32_t>(most);
}
