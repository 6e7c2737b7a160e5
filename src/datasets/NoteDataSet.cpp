/*
 * Lays out the note as the sole member of its group.
 */
#include "datasets/NoteDataSet.h"

namespace zyndata {

void NoteDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Emptied first, since a second fill would otherwise list the note twice.
  notes_.clearMembers();
  notes_.members.push_back(&note);
  sheet.addGroup(notes_);
}

}  // namespace zyndata
