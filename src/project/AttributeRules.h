// What the project makes of each type of attributes, in the order in which its lists are walked. What the classes are
// stands in `attributes/AttributeTypes.h`.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "data/AttributeType.h"

// When a record stands for an attribute that is there already, and needs no new one.
enum class Reuse {
  equalOfName,       // the record has a serial, and one of its name has the same content
  serial,            // one has its serial
  serialAndName,     // one has both, whatever its content
  serialWithReason,  // one has its serial; the status says how they differ
};

struct AttributeRule {
  static constexpr int32_t unaffected = std::numeric_limits<int32_t>::max();

  uint32_t type;
  Reuse reuse = Reuse::equalOfName;
  bool isForHost = true;          // the host may create and change it
  bool isSoughtByContent = true;  // before one is created for a record of any name
  // What a changed record puts out of date.
  bool grid = false, solution = false;
  int32_t solutionState = unaffected;  // at most, afterwards
};

inline constexpr AttributeRule attributeRules[] = {
    {.type = AttributeType::fluid},
    {.type = AttributeType::material, .solution = true, .solutionState = 1},
    {.type = AttributeType::surface, .solutionState = 1},
    {.type = AttributeType::surfaceExchange},
    {.type = AttributeType::resistance, .solutionState = 0},
    {.type = AttributeType::thermal, .solutionState = 0},
    {.type = AttributeType::source, .reuse = Reuse::serial, .isSoughtByContent = false},
    {.type = AttributeType::occupancy, .reuse = Reuse::serialWithReason},
    {.type = AttributeType::control, .reuse = Reuse::serialAndName},
    {.type = AttributeType::transient, .isSoughtByContent = false, .grid = true},
    {.type = AttributeType::radiation, .solutionState = 0},
    {.type = AttributeType::gridConstraint, .grid = true},
    {.type = AttributeType::ambient},
    {.type = AttributeType::circuit, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::emSource, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::emOutput, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::fieldComponent, .reuse = Reuse::serialWithReason, .isForHost = false},
};

constexpr const AttributeRule* findAttributeRule(uint32_t type) {  // null when the library keeps no such attributes
  const auto* const found = std::ranges::find(attributeRules, type, &AttributeRule::type);
  return found == std::end(attributeRules) ? nullptr : found;
}
