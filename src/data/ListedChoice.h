// Settings whose value is one name of a list that is made anew whenever somebody asks: attributes, nodes, groups. What
// is chosen is kept as an id, so the choice holds however the list changes. A kind says what it lists and takes the
// chosen entry; position, refusal and the text form, a name and how many equal names stand before it, are here.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/Value.h"

namespace zyndata {

class AbstractNameChoiceProperty : public Value<unsigned> {
 public:
  static constexpr unsigned noChoice = 0xFFFFFFFF;                  // the position when nothing is chosen
  static constexpr std::string_view noAttachment = "noAttachment";  // the entry for none, where there is one

  AbstractNameChoiceProperty(unsigned id, std::string_view name, ValueType type) : Value(id, name, type) {}
  AbstractNameChoiceProperty(DataSet& owner, unsigned id, std::string_view name, ValueType type)
      : Value(owner, id, name, type) {}

  // Replaces `names` by what can be chosen now. Whether the setting has a value.
  virtual bool getChoices(std::uint64_t& index, std::vector<std::string>& names) const = 0;
  bool getAllowNone() const { return false; }

  void setMixed() { state = ValueState::mixed; }
  void markModifiedFromMixed() { state = ValueState::changedFromMixed; }

  void getValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setValueFromString(std::string_view text, unsigned occurrence = 0) override;
  void getStoredValueString(std::string& text, unsigned* occurrence = nullptr) const override;
  bool setStoredValueFromString(std::string_view text, unsigned occurrence = 0) override;

 protected:
  // The position is not known until the next listing.
  void markLoaded();
  void markChanged();
  bool isLoaded() const { return state == ValueState::loaded || state == ValueState::mixed; }  // the first load wins
  // Whether the first entry counts after the others of its name. It comes and goes, and their texts have to stay.
  virtual bool countsFirstLast() const { return false; }
  virtual bool refuse() { return false; }  // a position that the last list does not have

 private:
  // Where the name stands in the list, in the order in which equal names are counted.
  std::vector<unsigned> placesOf(std::string_view name, const std::vector<std::string>& names) const;
};

// `Entry` has a name.
template <class Entry, class Base = AbstractNameChoiceProperty>
class ListedChoice : public Base {
 public:
  using Base::Base;

  bool getChoices(std::uint64_t& index, std::vector<std::string>& names) const override {
    unsigned chosen = Base::noChoice;
    listed_ = list(chosen);
    index = chosen;
    names.clear();
    names.reserve(listed_.size());
    for (const Entry& entry : listed_) names.push_back(entry.name);
    return hasValueAt(chosen);
  }
  void refreshChoices() const {
    unsigned chosen;
    listed_ = list(chosen);
  }

  bool setValueFromString(std::string_view text, unsigned occurrence = 0) override {
    const std::optional<std::vector<Entry>> named = find(text);
    if (!named) return Base::setValueFromString(text, occurrence);
    if (occurrence >= named->size()) return false;
    choose((*named)[occurrence]);
    this->markChanged();
    return true;
  }

  // Chooses an entry of the last list.
  bool setValue(unsigned index) override {
    if (index >= listed_.size()) return this->refuse();
    choose(listed_[index]);
    this->markChanged();
    this->value = index;
    return true;
  }

 protected:
  virtual std::vector<Entry> list(unsigned& chosen) const = 0;  // chosen: its position, or noChoice
  virtual void choose(const Entry& entry) = 0;
  // The entries of a name, as they are counted, from whom knows them without the whole list.
  virtual std::optional<std::vector<Entry>> find(std::string_view /*name*/) const { return {}; }
  virtual bool hasValueAt(unsigned) const { return this->hasValue(); }  // given the position in the list just made
  // In the last list; 0 when the entry is not there.
  unsigned positionOf(unsigned id) const {
    const auto entry = std::ranges::find(listed_, id, &Entry::id);
    return entry == listed_.end() ? 0 : static_cast<unsigned>(entry - listed_.begin());
  }

 private:
  mutable std::vector<Entry> listed_;
};

}  // namespace zyndata
