/*
 * Keeps a choice tied to its frequency while the list changes beneath it. The reading methods
 * first rebuild the list through getValueList(); refreshValueList() then finds the held frequency
 * again and moves value to its new position. After each refresh value, position_ and chosen_
 * agree.
 */
#include "datasets/FrequencyChoiceProperty.h"

#include <algorithm>
#include <map>

#include "data/AttributeResolver.h"

namespace zyndata {

const ValueList& FrequencyChoiceProperty::getValueList() const {
  const_cast<FrequencyChoiceProperty*>(this)->refreshValueList();  // the project has changed, not the choice
  return list_;
}

void FrequencyChoiceProperty::refreshValueList() {
  // A value that differs from position_ was set since the last refresh and now names the choice.
  // Its frequency has to be looked up before the old list is cleared.
  if (value != position_) chosen_.reset();
  if (!chosen_ && value < frequencies_.size()) chosen_ = frequencies_[value];

  // The map sorts by frequency and merges equal ones, the last name winning.
  std::map<double, std::string> names;
  if (resolver_) {
    for (NamedFrequency& entry : resolver_->listFrequencies()) names[entry.frequency] = std::move(entry.name);
  }
  list_.clear();
  frequencies_.clear();
  for (const auto& [frequency, name] : names) {
    frequencies_.push_back(frequency);
    list_.push_back({.name = name});
  }

  if (chosen_) {
    // With 1 and 2 GHz listed and 2 chosen, adding 0.5 moves value from 1 to 2. The comparison is
    // exact, so an edited frequency counts as gone and the choice falls to the lowest.
    const auto found = std::ranges::find(frequencies_, *chosen_);
    value = found == frequencies_.end() ? 0 : static_cast<unsigned>(found - frequencies_.begin());
  } else if (value >= frequencies_.size()) {
    value = 0;
  }
  position_ = value;
  chosen_ = value < frequencies_.size() ? std::optional(frequencies_[value]) : std::nullopt;
}

void FrequencyChoiceProperty::copyValueList(const EnumValue& other) {
  // An object of another class leaves the list untouched. The frequencies are not taken over, so
  // position and choice still refer to this object's own.
  if (const auto* const same = dynamic_cast<const FrequencyChoiceProperty*>(&other)) list_ = same->list_;
}

bool FrequencyChoiceProperty::getValue(unsigned& position) const {
  getValueList();
  return EnumValue::getValue(position);
}

void FrequencyChoiceProperty::getValueString(std::string& text, unsigned* occurrence) const {
  getValueList();
  EnumValue::getValueString(text, occurrence);
}

double FrequencyChoiceProperty::getSelectedFrequency() const {
  getValueList();
  return chosen_.value_or(0);
}

}  // namespace zyndata
