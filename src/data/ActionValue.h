// A choice among named actions. Choosing one does nothing by itself: whoever applies the data set reads the change and
// acts on it. The value is the position in a list, which outlives the setting and is shared by its copies.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "data/NumericValue.h"

namespace zyndata {

struct ActionEntry {
  std::string_view name;
  bool available = true;
};

class ActionValue : public Cloned<ActionValue, NumericValue<unsigned>> {
 public:
  ActionValue(unsigned id, std::string_view name, std::span<const ActionEntry> actions);
  ActionValue(DataSet& owner, unsigned id, std::string_view name, std::span<const ActionEntry> actions);

  std::span<const ActionEntry> getActionList() const { return actions_; }
  void setActionList(std::span<const ActionEntry> actions) { actions_ = actions; }

  void formatValue(unsigned position, std::string& text) const override;      // "Invalid Index" past the end
  bool parseValue(unsigned& position, std::string_view text) const override;  // the exact name

 private:
  std::span<const ActionEntry> actions_;
};

}  // namespace zyndata
