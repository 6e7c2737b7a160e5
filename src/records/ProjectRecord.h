#pragma once

#include <cstddef>
#include <cstdint>

#include "base/EntityRecord.h"

// The head of a project. A text that begins with a zero byte is not given, a serial of zeros is none.
struct ProjectRecord {
  static constexpr std::size_t fieldCount = 12;

  EntityRecord identity;
  zynserial notesSerial{};
  uint32_t userId = 0;     // of who made the record
  zynserial rootSerial{};  // of the assembly that holds all geometry
  char title[81] = {};
  char text1[33] = {}, text2[33] = {}, text3[17] = {}, text4[17] = {};
  char reserved[23] = {};
  uint32_t stateValue = 0;
  uint32_t griddingVersion = 0;
};
static_assert(sizeof(ProjectRecord) == 300);  // the host exchanges it as it lies in memory
