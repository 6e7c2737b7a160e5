// How air passes the openings of recirculation devices and fixed flows.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// The value counts rows from 0, while the second number of a row is its code. "sheared" is thus
// value 2 with code 4, and the tests below compare with 2, not 4. A row inserted before it would
// shift them.
struct SupplyFlowDirectionEnum : CodedEnum<SupplyFlowDirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "supplyDirection";
  static constexpr EnumRow rows[] = {{"normal", 0}, {"angled", 1}, {"sheared", 4}};
  static constexpr bool labelled = true;

  bool isAngled() const { return value == 1; }
  bool isSheared() const { return value == 2; }
};

// The three choices of a sheared flow.
struct ShearDirectionEnum : CodedEnum<ShearDirectionEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "shearDirection";
  // Codes start at 1 here and positions at 0: "xo" is value 0 with code 1, "yo" value 1 with code
  // 2.
  static constexpr EnumRow rows[] = {{"xo", 1}, {"yo", 2}};
  static constexpr auto otherCode = noCode;
};
struct MaxVelocityLocationEnum : CodedEnum<MaxVelocityLocationEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "maxVelocityLocation";
  // Position and code agree, unlike in ShearDirectionEnum, so "low" is 1 either way.
  static constexpr EnumRow rows[] = {{"high", 0}, {"low", 1}};
  static constexpr auto otherCode = noCode;
};
struct ShearModelTypeEnum : CodedEnum<ShearModelTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "shearModel";
  static constexpr EnumRow rows[] = {{"constant", 0}, {"flowDependent", 1}};
  static constexpr auto otherCode = noCode;
};

// Tells whether a fixed flow is given by its volume per time or by its velocity normal to the
// opening.
struct FixedFlowTypeEnum : CodedEnum<FixedFlowTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "fixedFlowType";
  static constexpr EnumRow rows[] = {{"volumeFlowRate", 0}, {"normalVelocity", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = 1;

  // With two rows, whatever is not 0 is normalVelocity. A third row would count as a velocity too
  // until this test is changed.
  bool isVelocity() const { return value != 0; }
};
struct FixedFlowAngleEnum : CodedEnum<FixedFlowAngleEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "fixedFlowAngle";
  static constexpr EnumRow rows[] = {{"normal", 0}, {"angled", 1}};
  static constexpr unsigned otherIndex = 1;

  // Compares the position, which for this enum equals the code; the rows have to keep their order
  // for it.
  bool isAngled() const { return value == 1; }
};
struct FixedFlowDirectionTypeEnum : CodedEnum<FixedFlowDirectionTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "fixedFlowDirectionType";
  static constexpr EnumRow rows[] = {{"inflow", 0}, {"outflow", 1}};

  // Position 1 is "outflow"; position 0, "inflow", gives false.
  bool isOutflow() const { return value == 1; }
};

}  // namespace zyndata
