// The records of the attributes that only the electromagnetic solver reads. What their words mean is known to it and to
// the host.
#pragma once

#include <array>

#include "records/AttributeRecord.h"

struct FieldComponentAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  std::array<uint32_t, 6> componentFlags{1, 1, 1, 0, 0, 0};
};

struct EMOutputAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t word1 = 0, word3 = 1, word4 = 1;  // numbered as in `PRJEMOutputP::getOutputSettings`
  uint32_t word6 = 0, word7 = 0, word8 = 0, word9 = 0;
  uint32_t word11 = 1, word12 = 1;
};

struct EMSourceAttributeRecord {
  static constexpr std::size_t fieldCount = 9;

  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  float sourceValue = 0;
  uint32_t sourceValueUnit = 0;
  uint32_t sourceKind = 0;
  uint32_t referenceMode = 0;    // 1: the name resolver is asked
  char referenceName[256] = {};  // ended by a zero byte
  EntityRecord transient;
};

struct CircuitAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0, availabilityMask = 0;
  uint32_t circuitWord1 = 0, circuitWord2 = 0;
};

struct CircuitElementAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t nodeA = 1, nodeB = 2;
  uint32_t elementKind = 0;
  std::array<float, 4> values{};
  std::array<uint32_t, 4> valueWords{};
  uint32_t extraWord = 0;
  EntityRecord transient;
};

// The host exchanges them as they lie in memory.
static_assert(sizeof(FieldComponentAttributeRecord) == 84);
static_assert(sizeof(EMOutputAttributeRecord) == 96);
static_assert(sizeof(EMSourceAttributeRecord) == 384);
static_assert(sizeof(CircuitAttributeRecord) == 68);
static_assert(sizeof(CircuitElementAttributeRecord) == 156);
