#include "data/ListedChoice.h"

#include <algorithm>

namespace zyndata {

void AbstractNameChoiceProperty::getValueString(std::string& text, unsigned* occurrence) const {
  std::uint64_t index = noChoice;
  std::vector<std::string> names;
  getChoices(index, names);
  if (index >= names.size()) return;
  text = names[index];
  if (occurrence) *occurrence = static_cast<unsigned>(std::count(names.begin(), names.begin() + index, text));
}

bool AbstractNameChoiceProperty::setValueFromString(std::string_view text, unsigned occurrence) {
  std::uint64_t index = noChoice;
  std::vector<std::string> names;
  getChoices(index, names);
  for (unsigned i = 0; i < names.size(); ++i) {
    if (names[i] == text && occurrence-- == 0) return setValue(i);
  }
  return false;
}

void AbstractNameChoiceProperty::getStoredValueString(std::string& text, unsigned* occurrence) const {
  getValueString(text, occurrence);
}

bool AbstractNameChoiceProperty::setStoredValueFromString(std::string_view text, unsigned occurrence) {
  return setValueFromString(text, occurrence);
}

void AbstractNameChoiceProperty::markLoaded() {
  state = ValueState::loaded;
  value = noChoice;
}

void AbstractNameChoiceProperty::markChanged() {
  Property::markModified();
  value = noChoice;
}

}  // namespace zyndata
