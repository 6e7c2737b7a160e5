// The choices of perforated plates, and of sources on a plate.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// The face of a flat source cuboid that the source acts on.
struct SourceSideEnum : CodedEnum<SourceSideEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "";
  static constexpr EnumRow rows[] = {{"lowSide", 0}, {"highSide", 1}};
};

}  // namespace zyndata
