#include "data/EnumValue.h"

#include <algorithm>
#include <typeinfo>

template class std::vector<zyndata::EnumValueEntry>;
template class std::vector<zyndata::ValueList>;

namespace zyndata {

EnumValue::EnumValue(const EnumValue&) = default;
EnumValue& EnumValue::operator=(const EnumValue&) = default;
EnumValue::~EnumValue() = default;

void EnumValue::copyValueList(const EnumValue& other) {
  if (typeid(other) == typeid(*this)) selector = other.selector;
}

bool EnumValue::copyValue(const Property& from) {
  if (!Value<unsigned>::copyValue(from)) return false;
  if (typeid(from) == typeid(*this)) selector = static_cast<const EnumValue&>(from).selector;  // the position's list
  return true;
}

namespace {

bool offersAllOf(const ValueList& list, const ValueList& other) {
  return std::ranges::all_of(other, [&](const EnumValueEntry& entry) {
    const auto isOffered = [&](const EnumValueEntry& own) { return own.available && own.name == entry.name; };
    return !entry.available || std::ranges::any_of(list, isOffered);
  });
}

}  // namespace

void EnumValue::allowAlso(const Property& other) {
  const EnumValue* const theirs = sameKind(*this, other);
  if (!theirs || &theirs->getValueList() == &getValueList()) return;
  if (offersAllOf(getValueList(), theirs->getValueList())) return;
  if (offersAllOf(theirs->getValueList(), getValueList())) return copyValueList(*theirs);
  selector = 0;  // the list in which most are offered
}

std::string EnumValue::getValueLabel(unsigned position) const {
  const ValueList& list = getValueList();
  if (!hasValueLabels() || position >= list.size()) return {};
  return ":" + std::string(key.name) + "_" + list[position].name;
}

bool EnumValue::matchesValue(const EnumValue& other, bool wantEqual) const {
  unsigned shown;
  if (!getVisibleValue(shown)) return false;
  const auto matches = [&](unsigned position) { return (position == other.value) == wantEqual; };
  return matches(shown) || std::any_of(extraValues.begin(), extraValues.end(), matches);
}

bool EnumValue::setValue(unsigned position) {
  const ValueList& list = getValueList();
  return position < list.size() && Value<unsigned>::setValue(position) && list[position].available;
}

void EnumValue::formatValue(unsigned position, std::string& text) const {
  const ValueList& list = getValueList();
  text = position < list.size() ? list[position].name : "Invalid Index";
}

bool EnumValue::parseValue(unsigned& position, std::string_view text) const {
  const ValueList& list = getValueList();
  const auto entry = std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry.name == text; });
  position = static_cast<unsigned>(entry - list.begin());
  return entry != list.end();
}

bool EnumValue::setStoredValueFromString(std::string_view text, unsigned) { return parseValue(value, text); }

}  // namespace zyndata
