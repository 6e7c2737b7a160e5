// The choices of how a grid is divided. Each owner has its own codes for them (`data/CodeMap.h`).
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// Cells no larger than a size, or a least number of them.
struct GridSpecEnum : CodedEnum<GridSpecEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "minNoMaxSize";
  static constexpr EnumRow rows[] = {{"maximumSize", 0}, {"minimumNumber", 1}};
  static constexpr auto otherCode = noCode;

  bool isMaximumSize() const { return value == 0; }
};

// An inflation as a percentage of the object's extent or as a size.
struct GridSizeEnum : CodedEnum<GridSizeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "inflation";
  static constexpr EnumRow rows[] = {{"percentSize", 0}, {"size", 1}};
  static constexpr auto otherCode = noCode;

  bool isSize() const { return value == 1; }
};

// The direction whose system grid is edited, or all three together.
struct DirectionEnum : CodedEnum<DirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "direction";
  static constexpr EnumRow rows[] = {{"overrideAll", 0}, {"x", 1}, {"y", 2}, {"z", 3}};
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists() { return {without({}), without({{0, {}}})}; }

  void setOverrideAllAvailable(bool available) { selector = available ? 0 : 1; }
};

// Which table of levels the smoothing goes by. The model's code is whether it is the third.
struct GridVersionEnum : CodedEnum<GridVersionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "version";
  static constexpr EnumRow rows[] = {{"v3", true}, {"v2", false}};
};

}  // namespace zyndata
