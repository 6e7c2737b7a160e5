// A value that programs need for undo beside the settings on the sheet, such as the exact place of an object. Users
// neither see nor change it, and only what undo data holds counts as a change.
#pragma once

#include <string_view>
#include <utility>

#include "data/DataSet.h"

namespace zyndata {

template <class V>
class UndoValue : public Cloned<UndoValue<V>, Property> {
 public:
  UndoValue(DataSet& owner, unsigned id, std::string_view name)
      : Cloned<UndoValue<V>, Property>(id, name, ValueType::number) {
    owner.addProperty(*this);
    this->visibility = Visibility::hidden;
  }

  void initValue(const V& loaded) { value = loaded, this->state = ValueState::loaded; }
  void setStoredValue(V previous) { value = std::move(previous), this->state = ValueState::changed; }
  void setVisible(bool) override {}
  void markModified() override {}
  bool copyValue(const Property& from) override {
    const auto* const same = dynamic_cast<const UndoValue*>(&from);
    if (same) value = same->value, this->state = same->state;
    return same != nullptr;
  }

  V value{};
};

template <class V>
void load(UndoValue<V>& setting, const V& field) {
  setting.initValue(field);
}
template <class V>
void keep(UndoValue<V>& setting, const V& field) {
  setting.setStoredValue(field);
}
template <class V>
bool take(const UndoValue<V>& setting, V& field) {
  if (setting.isModified()) field = setting.value;
  return setting.isModified();
}

}  // namespace zyndata
