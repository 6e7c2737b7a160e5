/*
 * Hands notes to visitors and carries an edited text between the owner and its data sets.
 */
#include "model/PRJNotes.h"

#include "datasets/NoteDataSet.h"
#include "model/ZYNVisitor.h"

void PRJNotes::accept(ZYNVisitor& visitor) { visitor.visitPRJNotes(*this); }

void exchangeNotes(PRJEntity& owner, zyndata::NoteDataSet& next, zyndata::NoteDataSet& previous) {
  std::string text;
  if (!next.note.getModifiedValue(text)) return;
  if (PRJNotes* const notes = owner.getNotes()) {
    previous.note.setStoredValue(notes->getText());
    // Notes that are emptied stay with the owner, with an empty text.
    notes->setText(text);
  } else if (!text.empty()) {
    previous.note.setStoredValue({});
    owner.setNotes(std::make_unique<PRJNotes>(text));
  }
}
