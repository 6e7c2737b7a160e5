// An imported net as a plain record: the file that has its power map, without a directory.
#pragma once

#include "records/AttributeRecord.h"

struct QXNetRecord {
  static constexpr std::size_t fieldCount = 2;

  static constexpr const char* withoutFile = "XML_IMPORT";

  EntityRecord identity;
  char fileName[256] = {};
};
