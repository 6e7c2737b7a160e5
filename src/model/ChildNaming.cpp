/*
 * Splits names at their last colon into a base and a number, and puts them together again with a
 * number that no sibling has. makeChildNameUnique runs both in a loop: freeNumber looks for a gap,
 * applyNameIndex writes it, and a name that was cut to fit is checked once more. The switch for
 * new children holds for the process, while KeepNames suspends it for its own thread.
 */
#include "model/ChildNaming.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <optional>
#include <string>
#include <utility>

#include "data/TypeCode.h"
#include "model/PRJTransfObj.h"

namespace {

// Of these kinds, only objects with their default name are renamed.
constexpr struct {
  uint32_t type;
  std::string_view name;
} defaultNames[] = {
    {TypeCode::monitorPoint, "Monitor Point"}, {TypeCode::regionCuboid, "Region"}, {TypeCode::sourceCuboid, "Source"}};

bool mayBeRenamed(const PRJTransfObj& object) {
  for (const auto& [type, name] : defaultNames) {
    // The start is enough, so "Region:2" still counts as a default name.
    if (object.getTypeCode() == type) return std::string_view(object.getName()).starts_with(name);
  }
  return true;
}

// A number that no sibling of that base name has, or nothing when the name is free. Numbers start at 1, and the first
// gap is taken.
std::optional<int> freeNumber(const NumberedName& name, const ChildNaming::Children& siblings) {
  // Among n siblings at most n of the numbers 1 to n + 1 are used, so a gap lies within these n +
  // 2 entries and larger numbers can be passed over. For a new "Block" beside "Block", "Block:1"
  // and "Block:3" the answer is 2.
  std::vector<bool> used(siblings.size() + 2);
  used[0] = true;
  bool isTaken = false;
  for (const auto& sibling : siblings) {
    const std::string_view siblingName = sibling->getName();
    if (!siblingName.starts_with(name.base)) continue;
    const NumberedName other = splitNameIndex(siblingName);
    if (other.base != name.base) continue;
    if (other.number > 0 && static_cast<std::size_t>(other.number) < used.size())
      used[static_cast<std::size_t>(other.number)] = true;
    isTaken = isTaken || other.number == name.number;
  }
  if (!isTaken) return std::nullopt;
  return static_cast<int>(std::ranges::find(used, false) - used.begin());
}

std::atomic<bool> makesUnique = false;  // the names of new children
thread_local bool keepsNames = false;

}  // namespace

void ChildNaming::setUniqueChildNaming() { makesUnique = true; }
void ChildNaming::clearUniqueChildNaming() { makesUnique = false; }
bool ChildNaming::isUniqueChildNaming() { return makesUnique && !keepsNames; }

ChildNaming::KeepNames::KeepNames() : before_(std::exchange(keepsNames, true)) {}
ChildNaming::KeepNames::~KeepNames() { keepsNames = before_; }

NumberedName splitNameIndex(std::string_view name) {
  // Nine digits fit an int of 32 bits; with more of them the whole name is the base.
  constexpr std::size_t mostDigits = 9;
  const std::size_t colon = name.rfind(':');
  if (colon == name.npos) return {name};
  const std::string_view digits = name.substr(colon + 1);
  // Nothing behind the colon passes as well: "Block:" gives the base "Block" and the number 0.
  const bool isNumber = digits.find_first_not_of("0123456789") == digits.npos;
  if (!isNumber || digits.size() > mostDigits) return {name};
  NumberedName split{name.substr(0, colon), 0};
  std::from_chars(digits.data(), digits.data() + digits.size(), split.number);
  return split;
}

std::string_view trimString(std::string_view text, int mode, char character) {
  const std::size_t first = text.find_first_not_of(character);
  if (first == text.npos) return text;
  if (mode != 0) text = text.substr(0, text.find_last_not_of(character) + 1);
  return mode == 1 ? text : text.substr(first);
}

void ChildNaming::makeChildNameUnique(PRJTransfObj& child, const Children& siblings) {
  if (!mayBeRenamed(child)) return;
  bool wasCut = true;
  while (wasCut) {  // the shorter name may be taken as well
    const auto number = freeNumber(splitNameIndex(child.getName()), siblings);
    if (!number) return;
    wasCut = applyNameIndex(child, *number);
  }
}

int ChildNaming::nextFreeNameIndex(const PRJTransfObj& child, const Children& siblings) {
  const std::string_view base = splitNameIndex(child.getName()).base;
  int next = 0;
  for (const auto& sibling : siblings) {
    const NumberedName other = splitNameIndex(sibling->getName());
    // A name without a number counts as 0, so "Block" alone leads to 1 and "Block:4" to 5.
    if (other.base == base) next = std::max(next, std::max(other.number, 0) + 1);
  }
  return next;
}

bool ChildNaming::applyNameIndex(PRJEntity& entity, int number) {
  // The 0 that nextFreeNameIndex gives for an unused name thus leaves the name as it is.
  if (number <= 0) return false;
  const std::string suffix = ':' + std::to_string(number);
  const std::string base(splitNameIndex(entity.getName()).base);
  // The number is kept whole and the base gives way: ":12" leaves it maxNameLength - 3 characters.
  const std::size_t room = EntityRecord::maxNameLength - suffix.size();
  entity.setName((base.substr(0, room) + suffix).c_str());
  return base.size() > room;
}
