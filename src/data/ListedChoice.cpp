#include "data/ListedChoice.h"

#include <algorithm>

namespace zyndata {

void AbstractNameChoiceProperty::getValueString(std::string& text, unsigned* occurrence) const {
  std::uint64_t index = noChoice;
  std::vector<std::string> names;
  getChoices(index, names);
  if (index >= names.size()) return;
  text = names[index];
  if (!occurrence) return;
  const std::vector<unsigned> places = placesOf(text, names);
  *occurrence = static_cast<unsigned>(std::ranges::find(places, index) - places.begin());
}

bool AbstractNameChoiceProperty::setValueFromString(std::string_view text, unsigned occurrence) {
  std::uint64_t index = noChoice;
  std::vector<std::string> names;
  getChoices(index, names);
  const std::vector<unsigned> places = placesOf(text, names);
  return occurrence < places.size() && setValue(places[occurrence]);
}

std::vector<unsigned> AbstractNameChoiceProperty::placesOf(std::string_view name,
                                                           const std::vector<std::string>& names) const {
  std::vector<unsigned> places;
  for (unsigned i = 0; i < names.size(); ++i) {
    if (names[i] == name) places.push_back(i);
  }
  const bool hasFirst = !places.empty() && places[0] == 0;
  if (hasFirst && countsFirstLast()) std::ranges::rotate(places, places.begin() + 1);
  return places;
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
