// How an object is drawn, and whether it is flattened onto one of its faces or its middle.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct VisualizationStateEnum : CodedEnum<VisualizationStateEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "visualizationState";
  static constexpr EnumRow rows[] = {{"inherit", 0}, {"solid", 1}, {"wireframe", 2}, {"solidWithEdges", 3}};
};

// Direction 1 x, 2 y, 3 z; side 1 low face, 2 middle, 3 high face. Anything else is no collapse, written as 0 and 0.
struct Collapse {
  // Both zero means no collapse, the same pair that collapseOf gives for code 0.
  unsigned direction = 0, side = 0;
  friend bool operator==(const Collapse&, const Collapse&) = default;
};

struct CollapseEnum : CodedEnum<CollapseEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "collapse";
  // The codes run through x, y and z for one side before going on to the next side. The arithmetic
  // below depends on that order, so a new row cannot be put in between.
  static constexpr EnumRow rows[] = {{"noCollapse", 0}, {"x0LowFace", 1}, {"y0LowFace", 2}, {"z0LowFace", 3},
                                     {"x0MidFace", 4},  {"y0MidFace", 5}, {"z0MidFace", 6}, {"x0HighFace", 7},
                                     {"y0HighFace", 8}, {"z0HighFace", 9}};

  // Direction 2 with side 3 gives 2 + 3 * 2 = 8, y0HighFace. Without the range check, direction 4
  // with side 1 would give 4 and pass for x0MidFace.
  static constexpr unsigned collapseCode(unsigned direction, unsigned side) {
    const bool named = direction >= 1 && direction <= 3 && side >= 1 && side <= 3;
    return named ? direction + 3 * (side - 1) : 0;
  }
  // Reverses collapseCode: for 8, 7 % 3 + 1 is direction 2 and 7 / 3 + 1 is side 3. The check
  // comes first because 0 - 1 would wrap around in unsigned arithmetic.
  static constexpr Collapse collapseOf(unsigned code) {
    return code >= 1 && code <= 9 ? Collapse{(code - 1) % 3 + 1, (code - 1) / 3 + 1} : Collapse{};
  }

  void initCollapse(unsigned direction, unsigned side) { initValue(collapseCode(direction, side)); }
  void setStoredCollapse(unsigned direction, unsigned side) { setStoredValue(collapseCode(direction, side)); }
  // Writes to neither argument when it returns false.
  bool getModifiedCollapse(unsigned& direction, unsigned& side) const {
    unsigned code;
    if (!getModifiedValue(code)) return false;
    const Collapse collapse = collapseOf(code);
    direction = collapse.direction, side = collapse.side;
    return true;
  }
};

inline void load(CollapseEnum& setting, const Collapse& field) { setting.initCollapse(field.direction, field.side); }
inline void keep(CollapseEnum& setting, const Collapse& field) {
  setting.setStoredCollapse(field.direction, field.side);
}
inline bool take(const CollapseEnum& setting, Collapse& field) {
  return setting.getModifiedCollapse(field.direction, field.side);
}

}  // namespace zyndata
