// The choices of flow resistances. All but the loss coefficient are a yes or no in the model.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct ResistanceTypeEnum : CodedEnum<ResistanceTypeEnum> {  // whether it is planar
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "resistanceType";
  static constexpr EnumRow rows[] = {{"planar", true}, {"volume", false}};

  bool isPlanar() const { return value == 0; }
};

struct LossCoefficientTypeEnum : CodedEnum<LossCoefficientTypeEnum> {  // the velocity that it refers to
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "lossCoefficientBasedOn";
  static constexpr EnumRow rows[] = {{"approachVelocity", 0}, {"deviceVelocity", 1}, {"accelerated", 2}};
};

struct ResistanceFormulaTypeEnum : CodedEnum<ResistanceFormulaTypeEnum> {  // whether it is the standard one
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "formulaType";
  static constexpr EnumRow rows[] = {{"standard", true}, {"advanced", false}};

  bool isStandard() const { return value == 0; }
};

struct ExternalAngledResistanceTypeEnum : CodedEnum<ExternalAngledResistanceTypeEnum> {  // whether it is angled
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "externalAngledResistance";
  static constexpr EnumRow rows[] = {{"normal", false}, {"angled", true}};

  bool isAngled() const { return value == 1; }
};

}  // namespace zyndata
