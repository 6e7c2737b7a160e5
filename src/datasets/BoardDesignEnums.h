// The choices of boards and what stands on them.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct EDASideEnum : CodedEnum<EDASideEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "boardSide";
  static constexpr EnumRow rows[] = {{"top", 0}, {"bottom", 1}};
  static constexpr auto otherCode = noCode;
};

struct EDARotationEnum : CodedEnum<EDARotationEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "zRotation";
  // The codes count quarter turns: 270 degrees is code 3, as 3 times 90.
  static constexpr EnumRow rows[] = {{"none", 0}, {"90Degrees", 1}, {"180Degrees", 2}, {"270Degrees", 3}};
  static constexpr auto otherCode = noCode;
};

struct EDAHeatsinkIFTypeEnum : CodedEnum<EDAHeatsinkIFTypeEnum> {  // how a heat sink's interface is given
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "edaHeatsinkInterfaceType";
  static constexpr EnumRow rows[] = {{"byMaterial", 0}, {"byValue", 1}};
  static constexpr auto otherCode = noCode;
};

struct EDALayerTypeEnum : CodedEnum<EDALayerTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "layerType";
  static constexpr EnumRow rows[] = {{"metallic", 0}, {"dielectric", 1}};
  static constexpr auto otherCode = noCode;
};

// The compact model of a component. The model has one code for a detailed component and knows by other means whether it
// is powered; what it does not know shows as "unknown".
struct ComponentModel {
  // No row of EDAComponentTypeEnum has this code, so it cannot be mistaken for a listed type.
  static constexpr int unknown = 6;

  int code = 0;
  bool powered = false;
  friend bool operator==(const ComponentModel&, const ComponentModel&) = default;
};

// Holds the type as an index into the rows, not as a code, because the two detailed rows share
// code 3. Code and power together give the index on the way in through load() and keep(), while
// take() gives back the code.
struct EDAComponentTypeEnum : CodedEnum<EDAComponentTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "edaComponentType";
  // The unpowered row must directly follow the powered one, because indexFromModelValue() steps
  // from one to the other by adding 1. The codes are not in row order, so an index must not be
  // used as a code.
  static constexpr EnumRow rows[] = {{"simple", 0},      {"twoResistor", 1},     {"delphiResistor", 2},   {"qolVis", 4},
                                     {"cylindrical", 5}, {"detailedPowered", 3}, {"detailedUnPowered", 3}};
  // The seven rows have indices 0 to 6, so 7 is the place of the "unknown" entry that lists()
  // appends after them. A further row would move this number up by one.
  static constexpr unsigned otherIndex = 7;
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists() {
    ValueList list = without({});
    list.push_back({.name = "unknown"});
    return {list};
  }

  static unsigned indexFromModelValue(int code, bool powered) {
    // The base must find the first of the two rows with code 3, at index 5. The comparison then
    // adds 0 or 1: code 3 with power stays at 5, and without power becomes 6. For other codes the
    // power makes no difference.
    return CodedEnum::indexFromModelValue(code) + (code == 3 && !powered);
  }
  bool initFromModelValue(int code, bool powered) { return initValue(indexFromModelValue(code, powered)); }
  void setStoredFromModelValue(int code, bool powered) { setStoredValue(indexFromModelValue(code, powered)); }
};

inline void load(EDAComponentTypeEnum& setting, const ComponentModel& model) {
  setting.initFromModelValue(model.code, model.powered);
}
inline void keep(EDAComponentTypeEnum& setting, const ComponentModel& model) {
  setting.setStoredFromModelValue(model.code, model.powered);
}
inline bool take(const EDAComponentTypeEnum& setting, ComponentModel& model) {  // its code alone
  unsigned index;
  // An unmodified setting leaves the model untouched. The index itself is not used.
  if (!setting.getModifiedValue(index)) return false;
  // Set beforehand, so that 6 stands where the next call writes no code. The powered flag keeps
  // its value, so a change between the two detailed rows yields code 3 either way.
  model.code = ComponentModel::unknown;
  return setting.getModifiedModelValue(model.code);
}

struct EDAModellingLevelEnum : CodedEnum<EDAModellingLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "modellingLevel";
  static constexpr EnumRow rows[] = {{"trend", 0}, {"accurate", 1}};
  static constexpr auto otherCode = noCode;
};

struct EDAMountTypeEnum : CodedEnum<EDAMountTypeEnum> {  // of a board on another board
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "mountType";
  // Here the codes run from 0 in row order, so index and code are the same number, unlike for the
  // component types.
  static constexpr EnumRow rows[] = {{"parallel", 0},
                                     {"perpendicularXLow", 1},
                                     {"perpendicularXHigh", 2},
                                     {"perpendicularYLow", 3},
                                     {"perpendicularYHigh", 4}};
  static constexpr auto otherCode = noCode;
};

}  // namespace zyndata
