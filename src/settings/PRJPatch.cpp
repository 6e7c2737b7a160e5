/*
 * Reads the stored values of a patch as a rule for laying out lines, compares two patches by that
 * rule and prints them. The step type decides whether the cell count or the largest size counts;
 * the other value stays stored but has no say in a comparison.
 */
#include "settings/PRJPatch.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ostream>

// Exactly one of this and getMaxSize has a value. Each step type other than maximumSize counts as
// a number of cells.
std::optional<uint32_t> PRJPatch::getNumCells() const {
  return getMaxSize() ? std::nullopt : std::optional(values_.cellCount);
}

std::optional<float> PRJPatch::getMaxSize() const {
  const bool isSized = static_cast<PatchStepType>(values_.stepType) == PatchStepType::maximumSize;
  return isSized ? std::optional(values_.maximumSize) : std::nullopt;
}

PatchRule PRJPatch::getRule() const {
  PatchRule rule;
  rule.start = values_.start;
  rule.end = values_.end;
  rule.stepType = static_cast<PatchStepType>(values_.stepType);
  // The stored count is unsigned. A count of 3000000000 becomes 2147483647 here instead of a
  // negative number.
  rule.count = static_cast<int>(std::min<uint32_t>(values_.cellCount, std::numeric_limits<int>::max()));
  rule.maximumSize = values_.maximumSize;
  rule.distribution = static_cast<PatchDistribution>(values_.distribution);
  if (rule.distribution != PatchDistribution::uniform) rule.power = values_.power;
  return rule;
}

// Compares the rules rather than the raw values, so two uniform patches with the stored powers 2
// and 3 are equal. The tolerance is absolute: 0.5 and 0.5000005 match, 0.5 and 0.50001 do not.
bool PRJPatch::equals(const PRJPatch& other) const {
  const auto near = [](float a, float b) { return std::abs(a - b) <= 1e-6f; };
  const PatchRule a = getRule(), b = other.getRule();
  if (!near(a.start, b.start) || !near(a.end, b.end)) return false;
  if (a.stepType != b.stepType || a.distribution != b.distribution || !near(a.power, b.power)) return false;
  // The step types are equal by now, so that of this patch speaks for both. Counts are compared as
  // stored, before getRule limits them.
  return getMaxSize() ? near(a.maximumSize, b.maximumSize) : values_.cellCount == other.values_.cellCount;
}

std::ostream& PRJPatch::printValues(std::ostream& stream, const Labels& labels,
                                    std::optional<uint32_t> direction) const {
  const auto& [start, startUnit, end, endUnit, step] = labels.values;
  stream << *this << labels.title << '\n'
         << start << values_.start << '\n'
         << startUnit << values_.startUnit << '\n'
         << end << values_.end << '\n'
         << endUnit << values_.endUnit << '\n'
         << step << values_.stepType << '\n'
         << "num cells         " << values_.cellCount << '\n'
         << "max size          " << values_.maximumSize << '\n'
         << "Patch distribution" << values_.distribution << '\n';
  if (direction) stream << "Patch direction   " << *direction << '\n';
  return stream << "Patch power       " << values_.power << '\n';
}
