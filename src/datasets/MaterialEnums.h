// The choices of materials and fluids.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

void reportUnknownCode(std::string_view reader, int code);  // to developers

// Says so when the model hands over a code that it should not have; the first value then stands in.
template <class Self>
struct ReportingEnum : CodedEnum<Self> {
  using CodedEnum<Self>::CodedEnum;

  static unsigned indexFromModelValue(int code) {
    constexpr unsigned none = std::size(Self::rows);
    const unsigned index = indexOfCode(Self::rows, code, none);
    if (index < none) return index;
    reportUnknownCode(Self::reader, code);
    return 0;
  }
};

struct ConductivityTypeEnum : ReportingEnum<ConductivityTypeEnum> {
  using ReportingEnum::ReportingEnum;
  static constexpr std::string_view reader = "ConductivityTypeEnum::modelSetCVValue";
  static constexpr EnumRow rows[] = {{"isotropic", 0}, {"orthotropic", 1}, {"biaxial", 2}};
};

struct ConductivityInputTypeEnum : ReportingEnum<ConductivityInputTypeEnum> {
  using ReportingEnum::ReportingEnum;
  static constexpr std::string_view reader = "ConductivityValuesEnum::mapValue";
  static constexpr EnumRow rows[] = {{"singleValue", 0}, {"table", 1}};
};

// What a value depends on. The selector says how many of the choices are on offer: 0 two, 2 four, any other three.
struct CVEnum : ReportingEnum<CVEnum> {
  CVEnum(unsigned id, std::string_view name, unsigned selector) : ReportingEnum(id, name) { this->selector = selector; }
  CVEnum(DataSet& owner, unsigned id, std::string_view name, unsigned selector) : ReportingEnum(owner, id, name) {
    this->selector = selector;
  }
  static constexpr std::string_view reader = "CVEnum::modelSetCVValue";
  static constexpr EnumRow rows[] = {
      {"constant", 0}, {"temperatureDependent", 1}, {"orthotropic", 2}, {"resistance", 3}};
  static std::vector<ValueList> lists() { return {first(2), first(3), first(4)}; }
  unsigned listInForce() const { return selector <= 2 ? selector : 1; }
};

struct DensityEnum : CodedEnum<DensityEnum> {  // the model keeps whether it is constant
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "densityType";
  static constexpr EnumRow rows[] = {{"constant", true}, {"idealGasLaw", false}};

  bool isConstant() const { return value == 0; }
};

}  // namespace zyndata
