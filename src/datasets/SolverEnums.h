// The choices of how the project's equations are solved.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct CouplingTypeEnum : CodedEnum<CouplingTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "solverOption";
  static constexpr EnumRow rows[] = {{"segregatedConjugateResidual", 1}, {"multiGrid", 2}};
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = 2;

  bool isMultiGrid() const { return value == 1; }
};

// Whether a value is worked out or given by the user.
struct AutoUserTypeEnum : CodedEnum<AutoUserTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"automatic", 0}, {"userSpecified", 1}};

  bool isUserSpecified() const { return value == 1; }
};

}  // namespace zyndata
