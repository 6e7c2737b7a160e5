// Where an object stands, to the last bit, for undo: position and size do not tell its turn, and setting them again
// would round. Users neither see nor change it; only what undo data holds counts as a change.
#pragma once

#include <cstring>

#include "base/Transform3D.h"
#include "data/DataSet.h"

namespace zyndata {

struct Place {
  Transform3D transform;  // to the parent's frame
  int collapsedTo = 0, collapseDirection = 1;

  // Equal to the last bit, while transforms alone are equal when they are nearly so.
  friend bool operator==(const Place& a, const Place& b) { return std::memcmp(&a, &b, sizeof(Place)) == 0; }
};
static_assert(sizeof(Place) == sizeof(Transform3D::PlainRecord) + 2 * sizeof(int));  // no padding, which may differ

class ExactPlace : public Cloned<ExactPlace, Property> {
 public:
  ExactPlace(DataSet& owner, unsigned id) : Cloned(id, "exactPlace", ValueType::number) {
    owner.addProperty(*this);
    visibility = Visibility::hidden;
  }

  void initValue(const Place& loaded) { value = loaded, state = ValueState::loaded; }
  void setStoredValue(const Place& previous) { value = previous, state = ValueState::changed; }
  void setVisible(bool) override {}
  void markModified() override {}
  bool copyValue(const Property& from) override {
    const auto* const same = dynamic_cast<const ExactPlace*>(&from);
    if (same) value = same->value, state = same->state;
    return same != nullptr;
  }

  Place value;
};

inline void load(ExactPlace& setting, const Place& field) { setting.initValue(field); }
inline void keep(ExactPlace& setting, const Place& field) { setting.setStoredValue(field); }
inline bool take(const ExactPlace& setting, Place& field) {
  if (setting.isModified()) field = setting.value;
  return setting.isModified();
}

}  // namespace zyndata
