// A smart assembly as a plain record. What stands in it, and the attributes that it keeps for that, are not part of it.
#pragma once

#include "records/AttributeRecord.h"

struct SmartAssemblyRecord {
  EntityRecord identity;
  uint32_t representedType = 0;  // a TypeCode: the assembly is found among such objects, too; 0: it stands for itself
};
static_assert(sizeof(SmartAssemblyRecord) == 56);  // the host exchanges it as it lies in memory
