// The choices of perforated plates, and of sources on a plate. What a plate's sizes rule out stays in its list and says
// why; what is chosen stays chosen.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

inline constexpr std::string_view patternTooLarge = "a hole or a pitch is larger than the plate",
                                  holesTooClose = "such holes would overlap at these pitches";

// The face of a flat source cuboid that the source acts on, or the side of a plate on which the flow is straightened.
struct SourceSideEnum : CodedEnum<SourceSideEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "";
  static constexpr EnumRow rows[] = {{"lowSide", 0}, {"highSide", 1}};
};

struct PerforatedPlateResistanceTypeEnum : CodedEnum<PerforatedPlateResistanceTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "resistanceModel";
  static constexpr EnumRow rows[] = {{"automatic", 2}, {"standard", 0}, {"advanced", 1}};
  static constexpr std::optional<int> otherCode = 2;
  static std::vector<ValueList> lists() {
    return {without({}), without({{0, {"perfPlateDisableAutomatic", patternTooLarge}}})};
  }

  void setAutomaticDisabled(bool on) { selector = on; }
  bool isAutomatic() const { return value == 0; }
  bool isStandard() const { return value == 1; }
  bool isAdvanced() const { return value == 2; }
};

struct PerforatedPlateHoleTypeEnum : CodedEnum<PerforatedPlateHoleTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "holeType";
  static constexpr EnumRow rows[] = {{"square", 0}, {"round", 1}, {"hexagonal", 2}};
  static std::vector<ValueList> lists() {
    constexpr Reason square{"perfPlateDisableSqaure", holesTooClose}, hexagonal{"perfPlateDisableHex", holesTooClose};
    return {without({}), without({{2, hexagonal}}), without({{0, square}, {2, hexagonal}})};
  }

  void setDisabledHoleTypes(unsigned list) { selector = list; }  // 0 none, 1 hexagonal, 2 square too
  bool isSquare() const { return value == 0; }
  bool isRound() const { return value == 1; }
};

struct PerforatedPlateCoverageOptionEnum : CodedEnum<PerforatedPlateCoverageOptionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "coverage";
  static constexpr EnumRow rows[] = {{"calculate", 1}, {"define", 0}};
  static constexpr std::optional<int> otherCode = 1;
  static std::vector<ValueList> lists() {
    return {without({}), without({{0, {"perfPlateDisableCalculate", patternTooLarge}}})};
  }

  void setCalculateDisabled(bool on) { selector = on; }
  bool isCalculated() const { return value == 0; }
};

}  // namespace zyndata
