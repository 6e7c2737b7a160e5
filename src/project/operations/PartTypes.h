// The classes of geometry that have a record of their own, one row each: whoever knows the type alone can make such an
// object, read its record and apply one. A new class adds its row in the .cpp, with the attributes that its record
// names, by the members that lead to them:
//
//   part<GOCylinder>(),
//   part<GODie, Names<PRJMaterialP, &DieRecord::material>>(),
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "attributes/AttributeTypes.h"
#include "model/PRJTransfObj.h"
#include "records/PartRecord.h"

// The records and objects given are of the row's type.
struct PartType {
  uint32_t typeCode;
  PartRecord (*makeRecord)(const char* name, const UnitSettings* units);  // of a new object
  std::unique_ptr<PRJTransfObj> (*make)(const ObjectRecord& object, const PartRecord& part, const FindAttribute& find);
  void (*get)(const PRJTransfObj& object, PartRecord& part);                             // null: it has nothing to tell
  bool (*set)(PRJTransfObj& object, const PartRecord& part, const FindAttribute& find);  // false: it refused the values
  const RecordLayout& (*getLayout)();                                                    // of the record
};

// Whether a part can keep all numbers of the record, which it does in single precision.
bool isFinite(const PartRecord& part);

std::span<const PartType> getPartTypes();
const PartType* findPartType(uint32_t typeCode);  // null when the type has no row
