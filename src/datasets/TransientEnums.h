// The choices of transient attributes: how a condition varies with time.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct TransientTimeTypeEnum : CodedEnum<TransientTimeTypeEnum> {  // the model keeps whether it is a profile
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"profile", true}, {"function", false}};
  static constexpr std::optional<int> otherCode = true;

  bool isProfile() const { return value == 0; }
};

struct TransientTimeOverlapEnum : CodedEnum<TransientTimeOverlapEnum> {  // of sub-functions that meet
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"add", 0}, {"multiply", 1}};
  static constexpr unsigned otherIndex = 1;
};

struct TransientSubFuncTypeEnum : CodedEnum<TransientSubFuncTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"linear", 0},   {"powerLaw", 1}, {"exponential", 2},      {"sinusoidal", 3},
                                     {"gaussian", 4}, {"pulse", 5},    {"doubleExponential", 6}};
  static constexpr unsigned none = 7;  // no sub-function is chosen; never on offer
  static constexpr unsigned otherIndex = none;
  static constexpr std::optional<int> otherCode = none;

  // The kind that is shown; false when there is none.
  bool getValidSubFunctionType(unsigned& kind) const {
    unsigned index;
    if (!getValue(index)) return false;
    kind = static_cast<unsigned>(modelValueFromIndex(index));
    return kind != none;
  }
};

}  // namespace zyndata
