/*
 * Finds the owner of notes by serial and reads, replaces, extends or parks them. The functions
 * that take an owner's serial resolve it through findOwner, and new or parked notes are handed
 * over by attach, which gives the owner sole possession. Parked notes live in a map of the project
 * under their own serial until attachParkedNotes moves them out.
 */
#include "project/operations/ProjectNotes.h"

#include "attributes/PRJProperty.h"
#include "model/PRJNotes.h"

// The project is tested first, then the objects, then the library; the first match wins. Null
// means that no owner has this serial.
PRJEntity* ProjectNotes::findOwner(const zynserial& serial) const {
  if (project.hasSerial(serial)) return &project;
  if (PRJTransfObj* const object = findObject(serial)) return object;
  return findAttributeBySerial(serial);
}

// Those of the project itself are among what it has to save.
int ProjectNotes::attach(PRJEntity& owner, std::unique_ptr<PRJNotes> notes) {
  if (&owner == &project) state.modified = 1;
  owner.setNotes(std::move(notes));
  return 1;
}

PRJNotes* ProjectNotes::getNotesBySerial(const zynserial& owner) const {
  const PRJEntity* const entity = findOwner(owner);
  return entity ? entity->getNotes() : nullptr;
}

int ProjectNotes::getNotesText(const zynserial& owner, std::string& text) const {
  const PRJEntity* const entity = findOwner(owner);
  return entity ? getNotesTextOf(*entity, text) : 0;
}

int ProjectNotes::getNotesSerial(const zynserial& owner, zynserial& serial) const {
  const PRJNotes* const notes = getNotesBySerial(owner);
  // The output is reset when there are no notes, so no serial from an earlier call remains in it.
  serial = notes ? zynserial(notes->getSerial()) : zynserial();
  return notes != nullptr;
}

int ProjectNotes::attachNewNotes(const zynserial& owner, std::string_view text) {
  PRJEntity* const entity = findOwner(owner);
  return entity ? attach(*entity, std::make_unique<PRJNotes>(text)) : 0;
}

int ProjectNotes::setNotesText(const zynserial& owner, std::string_view text) {
  PRJNotes* const notes = getNotesBySerial(owner);
  // Null can mean an owner without notes or no owner at all. attachNewNotes looks the owner up
  // again and answers 0 in the second case.
  if (!notes) return attachNewNotes(owner, text);
  notes->setText(text);
  return 1;
}

int ProjectNotes::appendNotesText(const zynserial& owner, std::string_view text) {
  PRJNotes* const notes = getNotesBySerial(owner);
  if (!notes) return attachNewNotes(owner, text);
  notes->appendText(text);
  return 1;
}

// Before their owner is known

int ProjectNotes::createParkedNotes(EntityRecord& record, std::string_view text) {
  auto notes = std::make_unique<PRJNotes>(record, text);
  // The identity is copied now because the next line moves the notes into the map.
  const EntityRecord identity = notes->getIdentity();
  // try_emplace does not replace an entry. If the serial is taken, the new notes are destroyed on
  // return and the record is not assigned.
  if (!project.parkedNotes.try_emplace(notes->getSerial(), std::move(notes)).second) return 0;
  record = identity;
  return 1;
}

int ProjectNotes::getParkedNotesText(const zynserial& serial, std::string& text) const {
  const auto found = project.parkedNotes.find(serial);
  if (found == project.parkedNotes.end()) return 0;
  text = found->second->getText();
  return 1;
}

int ProjectNotes::attachParkedNotes(const zynserial& owner, const zynserial& serial) {
  PRJEntity* const entity = findOwner(owner);
  const auto found = project.parkedNotes.find(serial);
  // Both sides are checked before anything is taken out, so a wrong owner leaves the notes parked
  // for another try.
  if (!entity || found == project.parkedNotes.end()) return 0;
  return attach(*entity, std::move(project.parkedNotes.extract(found).mapped()));
}

// For an owner that is at hand

int ProjectNotes::attachNewNotesTo(PRJEntity& owner, std::string_view text) {
  // This is static and has no project at hand, so marking it as modified is up to the caller.
  owner.setNotes(std::make_unique<PRJNotes>(text));
  return 1;
}

int ProjectNotes::getNotesTextOf(const PRJEntity& owner, std::string& text) {
  if (!owner.getNotes()) return 0;
  text = owner.getNotes()->getText();
  return 1;
}

int ProjectNotes::setNotesTextOf(PRJEntity& owner, std::string_view text) {
  if (!owner.getNotes()) return attachNewNotesTo(owner, text);
  owner.getNotes()->setText(text);
  return 1;
}
