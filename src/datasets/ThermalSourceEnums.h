// The choices of thermal and source attributes.
#pragma once

#include "data/GappedEnum.h"

namespace zyndata {

// The model has two codes for a fixed heat flow: 2 with its total power, 3 with its power per area. PowerTypeEnum,
// loaded from the same code, tells them apart.
struct ThermalModelEnum : CodedEnum<ThermalModelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "thermalModel";
  static constexpr EnumRow rows[] = {
      {"conduction", 0}, {"fixedTemperature", 1}, {"fixedHeatFlow", 3}, {"jouleHeating", 4}};
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists() { return {first(3), without({})}; }

  // Joule heating exists in the main product alone, where an attribute can keep it but not be given it anew.
  unsigned listInForce() const;
  bool initFromModelValue(int code);
  static unsigned indexFromModelValue(int code) { return CodedEnum::indexFromModelValue(code == 2 ? 3 : code); }
};

struct PowerTypeEnum : CodedEnum<PowerTypeEnum> {  // by the code of the thermal model
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"powerArea", 3}, {"totalPower", 2}};
  static constexpr auto otherCode = noCode;
};

struct ElectricalFlowTypeEnum : CodedEnum<ElectricalFlowTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"current", 0}, {"voltage", 1}};
  static constexpr auto otherCode = noCode;
};

struct ElectricalDirectionEnum : CodedEnum<ElectricalDirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"longest", 0}, {"x0", 1}, {"y0", 2}, {"z0", 3}};
  static constexpr auto otherCode = noCode;
};

// How a source is given. What is on offer depends on the variable that it is a source of: an electric potential has no
// linear source, though it has the form behind it.
struct SourceOptionEnum : GappedEnum<SourceOptionEnum> {
  enum Row : unsigned { sourceVolume, sourceArea, totalSource, linearSource, fixedValue, nonLinearSource };

  using GappedEnum::GappedEnum;
  static constexpr EnumRow rows[] = {{"sourceVolume", 1}, {"sourceArea", 0}, {"totalSource", 2},
                                     {"linearSource", 4}, {"fixedValue", 3}, {"nonLinearSource", 5}};
  static constexpr std::optional<int> otherCode = 1;
  static std::vector<ValueList> lists();

  void setSourceVariable(unsigned solverVariable);
  unsigned missingRow() const;
  unsigned positionOfMissing() const { return std::size(rows); }
};

}  // namespace zyndata
