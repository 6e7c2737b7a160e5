// The record of a smart part, a board object or any other object with values of its own, beside the ObjectRecord that
// all have. `project/operations/PartTypes.h` says which record belongs to which type.
#pragma once

#include <cstdint>

#include "records/RecordRoom.h"

class PartRecord : public RecordRoom<800> {
 public:
  PartRecord() = default;
  template <class Record>
  PartRecord(uint32_t type, const Record& record) : type(type) {
    set(record);
  }

  uint32_t type = 0;  // a TypeCode; 0: no record
};
