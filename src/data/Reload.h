#pragma once

#include <initializer_list>
#include <utility>
#include <vector>

#include "data/Property.h"

namespace zyndata {

// Has the model load these settings again, which would keep the first value otherwise. What `refill` does not load, for
// its object may be gone, stays as it was.
template <class Refill>
void reload(std::initializer_list<Property*> settings, Refill refill) {
  std::vector<std::pair<Property*, ValueState>> before;
  for (Property* const setting : settings) {
    if (setting) before.emplace_back(setting, setting->state);
  }
  for (const auto& [setting, state] : before) setting->resetState();
  refill();
  for (const auto& [setting, state] : before) {
    if (!setting->hasValue()) setting->state = state;
  }
}

}  // namespace zyndata
