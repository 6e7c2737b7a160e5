// Replaces the settings of the system grid by those of a preset, when somebody chooses one.
#pragma once

#include "data/ActionValue.h"

namespace zyndata {

class PresetGridAction : public ActionValue {
 public:
  static constexpr ActionEntry presets[] = {{"none"}, {"coarse"}, {"medium"}, {"fine"}};
  static constexpr unsigned noPreset = 3;  // the presets' own codes are 0 coarse, 1 medium, 2 fine

  PresetGridAction(unsigned id, std::string_view name) : ActionValue(id, name, presets) { initValue(0); }
  PresetGridAction(DataSet& owner, unsigned id, std::string_view name) : ActionValue(owner, id, name, presets) {
    initValue(0);
  }

  // "none" counts as a choice.
  bool getModifiedPreset(unsigned& preset) const {
    unsigned index;
    if (!getModifiedValue(index)) return false;
    preset = presetFromIndex(index);
    return true;
  }
  static constexpr unsigned presetFromIndex(unsigned index) { return index >= 1 && index <= 3 ? index - 1 : noPreset; }
  static constexpr unsigned indexFromPreset(unsigned preset) { return preset < noPreset ? preset + 1 : 0; }
};

}  // namespace zyndata
