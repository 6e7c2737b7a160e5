// The choices of a printed circuit board and of the components on it.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct PCBCompSideOfBoardEnum : CodedEnum<PCBCompSideOfBoardEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "sideOfBoard";
  static constexpr EnumRow rows[] = {{"top", 0}, {"bottom", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = 1;
};

struct PCBCompModelingOptionEnum : CodedEnum<PCBCompModelingOptionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "modelingOption";
  static constexpr EnumRow rows[] = {{"applyOverBoard", 0}, {"discreteFootprint", 1}, {"solidComponent", 2}};

  bool isApplyOverBoard() const { return value == 0; }
  bool isDiscreteFootprint() const { return value == 1; }
  bool isSolidComponent() const { return value == 2; }
};

// A board has one code for both of these: 0 where it does not conduct, else what it is composed of.
struct PCBModelingLevelEnum : CodedEnum<PCBModelingLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "modelingLevel";
  static constexpr EnumRow rows[] = {{"nonConducting", 0}, {"conducting", 1}};
  static constexpr unsigned otherIndex = 1;

  bool isConducting() const { return value == 1; }
};

struct PCBMaterialCompositionEnum : CodedEnum<PCBMaterialCompositionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "materialComposition";
  static constexpr EnumRow rows[] = {{"percentageConductor", 1}, {"boardMass", 2}, {"layerDefinition", 3}};
  static constexpr std::optional<int> otherCode = 1;

  bool isPercentageConductor() const { return value == 0; }
  bool isBoardMass() const { return value == 1; }
  bool isLayerDefinition() const { return value == 2; }
};

}  // namespace zyndata
