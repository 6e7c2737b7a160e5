// The choices of surface-exchange attributes.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// Pairs the keys of three choices with numbers. SurfaceExchangeDataSet compares with 0 and 1
// directly, so a changed number also changes which settings it shows.
struct HeatTransferMethodTypeEnum : CodedEnum<HeatTransferMethodTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "heatTransferMethod";
  static constexpr EnumRow rows[] = {{"surface", 0}, {"volume", 1}};
  static constexpr auto otherCode = noCode;
};

// Serves both the surface coefficient and the reference temperature, so each use passes its own
// key.
struct SurfaceExchangeTypeEnum : CodedEnum<SurfaceExchangeTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"calculated", 0}, {"specified", 1}};
  static constexpr auto otherCode = noCode;
};

struct SurfaceVolumeExchangeTypeEnum : CodedEnum<SurfaceVolumeExchangeTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"constant", 0}, {"specifiedProfile", 1}};
  static constexpr auto otherCode = noCode;
};

}  // namespace zyndata
