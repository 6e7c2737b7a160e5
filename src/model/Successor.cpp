/*
 * Hands on to a successor what its predecessor had. The surface finish is left out of succeed()
 * and has its own function, so a caller can decide on it separately.
 */
#include "model/Successor.h"

#include "model/PRJNotes.h"
#include "model/PRJTransfObj.h"

void succeed(PRJTransfObj& successor, const PRJTransfObj& predecessor) {
  successor.state = predecessor.state;
  successor.setAvailabilityMask(predecessor.getAvailabilityMask());
  const PRJNotes* const notes = predecessor.getNotes();
  // The successor gets its own copy, or null where the predecessor has no notes.
  successor.setNotes(notes ? notes->duplicate() : nullptr);
  for (const auto& [kind, face, entity] : predecessor.attachments().getOwn()) {
    if (kind != "surfacefinish") successor.attachments().attach(entity, kind, face);
  }
}

void passOnFinish(PRJTransfObj& successor, const PRJTransfObj& predecessor) {
  for (const auto& [kind, face, entity] : predecessor.attachments().getOwn()) {
    if (kind == "surfacefinish") successor.attachments().attach(entity, kind, face);
  }
}
