// Where the solver takes the initial value of a variable from: for each variable, and for all at once.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct InitialValueTypeEnum : CodedEnum<InitialValueTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "initialValue";
  static constexpr EnumRow rows[] = {{"automatic", 0}, {"userSpecified", 1}, {"selectedSolutionSet", 2}};
};

struct InitialValueToAllEnum : CodedEnum<InitialValueToAllEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "allInitialValues";
  static constexpr EnumRow rows[] = {
      {"automatic", 0}, {"userSpecified", 1}, {"selectedSolutionSet", 2}, {"setIndividually", 3}};
  static std::vector<ValueList> lists() {
    return {without({{3, {"useInitialValueToChangeASingleVariable", "give the variables an initialValue each"}}})};
  }

  // The last entry is no value of the model: it shows that the variables differ.
  static unsigned indexFromModelValue(int code) { return code == 3 ? 0 : CodedEnum::indexFromModelValue(code); }
  bool initSetIndividually() { return initValue(3); }
};

}  // namespace zyndata
