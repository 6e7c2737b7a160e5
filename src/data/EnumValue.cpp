#include "data/EnumValue.h"

#include <algorithm>

namespace zyndata {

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
