// What the project makes of each type of attributes, in the order in which its lists are walked. What the classes are
// stands in `attributes/AttributeTypes.h`.
#pragma once

#include <array>
#include <cstdint>
#include <limits>

#include "data/AttributeType.h"

// Which attribute of the project a record with a serial stands for. Where there is none, and for every record without a
// serial, a new attribute is made.
enum class Reuse {
  equalOfName,       // one of the same name and content
  serial,            // the one with its serial
  serialAndName,     // the one with its serial, if it has its name, too
  serialWithReason,  // the one with its serial; the project's status says how the record differs from it
};

// What a change puts out of date.
struct Outdated {
  static constexpr int32_t unaffected = std::numeric_limits<int32_t>::max();

  bool grid = false, solution = false;
  int32_t solutionState = unaffected;  // the project's own is lowered to this
};

struct AttributeRule {
  uint32_t type;
  Reuse reuse = Reuse::equalOfName;
  bool isForHost = true;          // the host may create and change it
  bool isSoughtByContent = true;  // before one is created for a record of any name
  Outdated whenChanged{};         // when an attribute gets new values
  Outdated whenAttached{};        // when it is hung on an object or taken off; on a deactivated one the grid alone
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
