// Names stand in one line of text files. Those that a record from elsewhere gives for others become so when it is
// taken, as the name of an object does.
#pragma once

#include "records/RecordFields.h"

template <class Record>
Record withOneLineNames(Record record) {
  const RecordLayout& layout = RecordLayout::of<Record>();
  for (const RecordLayout::Field& field : layout.fields) {
    if (field.type != RecordLayout::typeOf<EntityRecord>) continue;
    auto named = std::get<EntityRecord>(layout.get(field, &record));
    named.setName(std::string(named.getName()));
    layout.set(field, &record, named);
  }
  return record;
}
