// The user's note on an object or an attribute: one text of any length, in a group of its own. It stands inside the
// data set of what it belongs to.
#pragma once

#include <string>

#include "data/DataSet.h"
#include "data/Value.h"

namespace zyndata {

class NoteDataSet : public Cloned<NoteDataSet, DataSet> {
 public:
  NoteDataSet() = default;

  Value<std::string>& getNoteProperty() { return note; }
  // Offers the note also where the object has none yet.
  void fillPropertySheet(PropertySheet& sheet) override;

  Value<std::string> note{*this, 7, "note"};

 private:
  LogicalGroup notes_{"notes", "Object"};
};

}  // namespace zyndata
