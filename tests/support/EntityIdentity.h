// The record of an object's name and serial.
#pragma once

#include "base/EntityRecord.h"

inline EntityRecord identityOf(const char* name, uint32_t serial = 0) {
  EntityRecord record;
  record.serial.words[0] = serial;
  record.setName(name);
  return record;
}
