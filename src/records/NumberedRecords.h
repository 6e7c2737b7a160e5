// Records that the library starts for the host and never reads. The host numbers their kinds from 1 to 31, and knows
// what stands in them.
#pragma once

#include <cstdint>
#include <span>

#include "base/EntityRecord.h"
#include "base/UnitSettings.h"

// `record` is the whole record in words. Gives it the name and no serial, and writes the fields that have a default;
// the others stay. `given` goes where the kind has a word of the caller's. False, and no change, when there is no such
// kind or the record is too short for it.
bool initHostRecord(uint32_t kind, std::span<uint32_t> record, const char* name, const UnitSettings* units = nullptr,
                    uint32_t given = 0);

// The frequency of a control as the host keeps it. Attributes have a `ControlFrequencyAttributeRecord`.
inline bool initControlFrequencyRecord(std::span<uint32_t> record, const char* name,
                                       const UnitSettings* units = nullptr) {
  return initHostRecord(31, record, name, units);
}

// How one record refers to an entity.
struct ReferenceRecord {
  EntityRecord identity;
  uint32_t first = 0, second = 0, third = 0;
};

inline ReferenceRecord& initReferenceRecord(ReferenceRecord& record, const EntityRecord& identity, uint32_t first,
                                            uint32_t second) {
  return record = {identity, first, second, 0};
}
inline ReferenceRecord& clearReferenceRecord(ReferenceRecord& record) { return record = {}; }
