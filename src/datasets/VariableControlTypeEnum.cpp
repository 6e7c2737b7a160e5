#include "datasets/VariableControlTypeEnum.h"

#include <algorithm>
#include <string>

#include "base/DeveloperLines.h"

namespace zyndata {

unsigned VariableControlTypeEnum::mapValue(int code) {
  const unsigned key = variableKey(static_cast<unsigned>(code));
  if (key == noVariable) {
    tellDevelopers("VariableControlTypeEnum::mapValue invalid value <" + std::to_string(code) + ">\n");
  }
  return key;
}

unsigned VariableControlTypeEnum::reverseMapValue(int key) {
  return static_cast<unsigned>(key) < noVariable ? variableNames[key].code : 0;
}

bool VariableControlTypeEnum::isVariableIncluded(int key, const std::vector<unsigned>& codes) {
  const unsigned code = reverseMapValue(key);
  return code != 0 && std::ranges::find(codes, code) != codes.end();
}

void VariableControlTypeEnum::setAvailableVariables(const std::vector<unsigned>& codes) {
  keys_.clear();
  entries_.clear();
  for (unsigned key = 0; key < noVariable; ++key) {
    if (!isVariableIncluded(static_cast<int>(key), codes)) continue;
    keys_.push_back(key);
    entries_.push_back({std::string(variableNames[key].name)});
  }
}

bool VariableControlTypeEnum::getModifiedModelValue(unsigned& code) const {
  unsigned key;
  if (!getModifiedValue(key)) return false;
  code = reverseMapValue(static_cast<int>(key));
  return true;
}

bool VariableControlTypeEnum::getValue(unsigned& position) const {
  const auto key = std::ranges::lower_bound(keys_, value);
  if (!valid || !hasValue() || key == keys_.end() || *key != value) return false;
  position = static_cast<unsigned>(key - keys_.begin());
  return true;
}

bool VariableControlTypeEnum::setValue(unsigned position) {
  return position < keys_.size() && Value<unsigned>::setValue(keys_[position]);
}

void VariableControlTypeEnum::getValueString(std::string& text, unsigned*) const {
  unsigned position = noVariable;
  getValue(position);
  formatValue(position, text);
}

void VariableControlTypeEnum::getStoredValueString(std::string& text, unsigned*) const {
  text = value < noVariable ? variableNames[value].name : "Invalid Index";
}

bool VariableControlTypeEnum::setStoredValueFromString(std::string_view text, unsigned) {
  const auto* const row = std::ranges::find(variableNames, text, &VariableName::name);
  value = static_cast<unsigned>(row - variableNames);
  return value != noVariable;
}

}  // namespace zyndata
