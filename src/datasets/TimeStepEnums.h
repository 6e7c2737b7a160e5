// How a patch of time is divided into steps.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// Pairs the choices for a patch's time steps, how they are set and how they are distributed, with
// their codes.
struct TransientTimeStepsEnum : CodedEnum<TransientTimeStepsEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "stepsType";
  static constexpr EnumRow rows[] = {{"additionalSteps", 0}, {"minimumNumber", 1}, {"maximumSize", 2}};
};

struct TransientTimeStepDistributionEnum : CodedEnum<TransientTimeStepDistributionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "distributionType";
  // Row and code are the same number here: symmetricalPower is row 3 and code 3.
  static constexpr EnumRow rows[] = {
      {"uniform", 0}, {"increasingPower", 1}, {"decreasingPower", 2}, {"symmetricalPower", 3}};
};

}  // namespace zyndata
