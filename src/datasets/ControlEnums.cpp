/*
 * Keeps the frequency choices of a controller as two parallel lists, names to show and values in
 * Hz, so that a stored position finds both. setFrequencies and copyValueList replace the two
 * together, and matchesValue uses the position to compare the value with a frequency chosen
 * elsewhere.
 */
#include "datasets/ControlEnums.h"

#include <charconv>

#include "datasets/FrequencyChoiceProperty.h"

namespace zyndata {

bool parsePosition(unsigned& position, std::string_view text) {
  // Text of nothing but blanks becomes empty, and then the parse fails and leaves the position as
  // it was. " 12 x" gives 12, for what follows the digits is ignored.
  text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
  return std::from_chars(text.data(), text.data() + text.size(), position).ec == std::errc();
}

void ControlFrequencyEnum::setFrequencies(std::span<const NamedFrequency> frequencies) {
  list_.clear();
  frequencies_.clear();
  for (const auto& [frequency, name] : frequencies) {
    list_.push_back({.name = name});
    frequencies_.push_back(frequency);
  }
}

void ControlFrequencyEnum::copyValueList(const EnumValue& other) {
  if (const auto* const same = dynamic_cast<const ControlFrequencyEnum*>(&other)) {
    list_ = same->list_;
    frequencies_ = same->frequencies_;
  }
}

bool ControlFrequencyEnum::matchesValue(const EnumValue& other, bool wantEqual) const {
  const auto* const choice = dynamic_cast<const FrequencyChoiceProperty*>(&other);
  unsigned position;
  // A missing choice or a position past the list matches neither way, whatever wantEqual asks.
  if (!choice || !getVisibleValue(position) || position >= frequencies_.size()) return false;
  return (frequencies_[position] == choice->getSelectedFrequency()) == wantEqual;
}

}  // namespace zyndata
