/*
 * Translates between the position of an action in the list and its name, for display and for
 * scripts; the list itself is referred to, not copied.
 */
#include "data/ActionValue.h"

#include <algorithm>

namespace zyndata {

ActionValue::ActionValue(unsigned id, std::string_view name, std::span<const ActionEntry> actions)
    : Cloned(id, name), actions_(actions) {
  valueType = ValueType::action;
}

ActionValue::ActionValue(DataSet& owner, unsigned id, std::string_view name, std::span<const ActionEntry> actions)
    : Cloned(owner, id, name), actions_(actions) {
  valueType = ValueType::action;
}

void ActionValue::formatValue(unsigned position, std::string& text) const {
  text = position < actions_.size() ? actions_[position].name : "Invalid Index";
}

bool ActionValue::parseValue(unsigned& position, std::string_view text) const {
  // The first of equal names wins, and the third entry gives position 2. An unknown name leaves
  // the caller's position as it was.
  const auto entry = std::ranges::find(actions_, text, &ActionEntry::name);
  if (entry == actions_.end()) return false;
  position = static_cast<unsigned>(entry - actions_.begin());
  return true;
}

}  // namespace zyndata
