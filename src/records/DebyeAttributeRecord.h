#pragma once

#include "records/AttributeRecord.h"

// What the values mean is known to the electromagnetic solver alone.
struct DebyeAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  float value1 = 1;
  uint32_t value1Unit = 0;
  float value2 = 1;
  uint32_t value2Unit = 0;
  float value3 = 0, value4 = 0, value5 = 0;
  uint32_t debyeWord = 0;
};
static_assert(sizeof(DebyeAttributeRecord) == 88);  // the host exchanges it as it lies in memory
