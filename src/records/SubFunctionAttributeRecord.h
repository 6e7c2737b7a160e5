#pragma once

#include "records/AttributeRecord.h"

// Of a function over time that belongs to a transient attribute. The shapes share the fields below the range; each says
// in `parameters` (attributes/TransientSubFunctions.h) what it keeps where.
struct SubFunctionAttributeRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t kind = 0;  // 0 linear, 1 power law, 2 exponential, 3 sinusoidal, 4 Gaussian, 5 pulse, 6 double exponential
  float start = 0;    // the range, in seconds
  uint32_t startUnit = 0;
  float end = 0;
  uint32_t endUnit = 0;
  float baseLine = 0;
  float coefficient = 0;
  uint32_t coefficientUnit = 0;
  float parameter = 0;
  uint32_t parameterUnit = 0;
  float zeroTime = 0;
  uint32_t zeroTimeUnit = 0;
  float fallTime = 0;
  uint32_t fallTimeUnit = 0;

  friend bool operator==(const SubFunctionAttributeRecord&, const SubFunctionAttributeRecord&) = default;
};
static_assert(sizeof(SubFunctionAttributeRecord) == 112);  // the host exchanges it as it lies in memory
