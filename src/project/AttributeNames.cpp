/*
 * Finds out which names are in use across all attribute types and makes a free one by numbering.
 */
#include "project/AttributeNames.h"

#include <algorithm>

#include "model/ChildNaming.h"

bool isNameTaken(const AttributeLibrary& library, const std::string& name) {
  return std::ranges::any_of(attributeRules,
                             [&](const AttributeRule& rule) { return library.list(rule.type).findByName(name); });
}

std::string numberedName(const std::string& name, int number) {
  const std::string behind = ':' + std::to_string(number), base(splitNameIndex(name).base);
  return base.substr(0, EntityRecord::maxNameLength - behind.size()) + behind;
}

// Of thousands that are taken it looks at a few.
std::string makeFreeName(const AttributeLibrary& library, const std::string& wanted) {
  const auto isTaken = [&](int number) { return isNameTaken(library, numberedName(wanted, number)); };
  if (!isNameTaken(library, wanted)) return wanted;
  // Doubles `free` until it hits a free number, then halves the gap. With 1 to 5 taken it tries 1,
  // 2, 4, 8, then 6 and 5, and answers 6. With gaps the number need not be the lowest.
  int taken = 0, free = 1;
  while (isTaken(free)) taken = std::exchange(free, 2 * free);
  while (free - taken > 1) {
    const int between = (taken + free) / 2;
    (isTaken(between) ? taken : free) = between;
  }
  return numberedName(wanted, free);
}
