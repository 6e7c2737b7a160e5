// What the project makes of each type of attributes, in the order in which its lists are walked. What the classes are
// stands in `attributes/AttributeTypes.h`.
#pragma once

#include <array>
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

// What a change puts out of date.
struct Outdated {
  static constexpr int32_t unaffected = std::numeric_limits<int32_t>::max();

  bool grid = false, solution = false;
  int32_t solutionState = unaffected;  // at most, afterwards
};

struct AttributeRule {
  uint32_t type;
  Reuse reuse = Reuse::equalOfName;
  bool isForHost = true;          // the host may create and change it
  bool isSoughtByContent = true;  // before one is created for a record of any name
  Outdated whenChanged{};         // by new values
  Outdated whenAttached{};  // to an object, or taken off it; all but the grid only matters on objects that take part
};

inline constexpr AttributeRule attributeRules[] = {
    {.type = AttributeType::fluid, .whenAttached = {.solution = true}},
    {.type = AttributeType::material,
     .whenChanged = {.solution = true, .solutionState = 1},
     .whenAttached = {.solution = true, .solutionState = 1}},
    {.type = AttributeType::surface, .whenChanged = {.solutionState = 1}, .whenAttached = {.solutionState = 1}},
    {.type = AttributeType::surfaceExchange, .whenAttached = {.solution = true}},
    {.type = AttributeType::resistance, .whenChanged = {.solutionState = 0}, .whenAttached = {.solution = true}},
    {.type = AttributeType::thermal,
     .whenChanged = {.solutionState = 0},
     .whenAttached = {.grid = true, .solutionState = 0}},
    {.type = AttributeType::source, .reuse = Reuse::serial, .isSoughtByContent = false, .whenAttached = {.grid = true}},
    {.type = AttributeType::occupancy, .reuse = Reuse::serialWithReason, .whenAttached = {.solution = true}},
    {.type = AttributeType::control, .reuse = Reuse::serialAndName, .whenAttached = {.solution = true}},
    {.type = AttributeType::transient,
     .isSoughtByContent = false,
     .whenChanged = {.grid = true},
     .whenAttached = {.grid = true}},
    {.type = AttributeType::radiation, .whenChanged = {.solutionState = 0}, .whenAttached = {.solutionState = 0}},
    {.type = AttributeType::gridConstraint, .whenChanged = {.grid = true}, .whenAttached = {.grid = true}},
    {.type = AttributeType::ambient, .whenAttached = {.solutionState = 0}},
    {.type = AttributeType::circuit, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::emSource, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::emOutput, .reuse = Reuse::serialWithReason, .isForHost = false},
    {.type = AttributeType::fieldComponent, .reuse = Reuse::serialWithReason, .isForHost = false},
};

inline constexpr auto attributeRulesByType = [] {
  std::array<const AttributeRule*, 32> rules{};
  for (const AttributeRule& rule : attributeRules) rules.at(rule.type) = &rule;
  return rules;
}();
constexpr const AttributeRule* findAttributeRule(uint32_t type) {  // null when the library keeps no such attributes
  return type < attributeRulesByType.size() ? attributeRulesByType[type] : nullptr;
}
