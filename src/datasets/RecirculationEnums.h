// The choices of recirculation devices, racks and cooling units.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// The value is the row, as in the other enumerations here, and the number beside each key is its
// code.
struct RackInletTempPointTypeEnum : CodedEnum<RackInletTempPointTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "rackInletTemperature";
  static constexpr EnumRow rows[] = {{"average", 0}, {"twoThirdsrackHeight", 1}};
  static constexpr auto otherCode = noCode;
};

struct CRACChildUnitTypeEnum : CodedEnum<CRACChildUnitTypeEnum> {  // where the temperature is set
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "temperatureSetPointLocation";
  static constexpr EnumRow rows[] = {{"supply", 0}, {"return", 1}};
  static constexpr auto otherCode = noCode;
  // The first list allows both rows; the second bars row 1, "return", and gives the reason. The
  // selector says which list applies.
  static std::vector<ValueList> lists() {
    return {without({}), without({{1, {"supplyOnly", "such a unit is controlled by its supply"}}})};
  }

  // True selects list 1 and false list 0. The chosen value is not touched, so a "return" chosen
  // earlier stays.
  void setSupplyOnly(bool on) { selector = on; }
};

struct CapacityLimitTypeEnum : CodedEnum<CapacityLimitTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "capacityLimit";
  static constexpr EnumRow rows[] = {{"none", 0}, {"fixed", 1}, {"variable", 2}};
  static constexpr auto otherCode = noCode;
};

// How the flow of a device is given. What there is to choose from, and the code for each, comes with the kind of
// device.
class RecircBaseFlowTypeEnum : public EnumValue {
 public:
  // Stands by itself, without a data set, and may be given another name; the constructor below
  // ties the choice to its owner.
  explicit RecircBaseFlowTypeEnum(unsigned id, std::string_view name = "flowType") : EnumValue(id, name) {}
  RecircBaseFlowTypeEnum(DataSet& owner, unsigned id) : EnumValue(owner, id, "flowType") {}

  // Turns a code of the model into a row, and reverseMapValue() turns a row back into a code. The
  // value held is the row, so whatever passes to or from the model has to go through this pair.
  virtual unsigned mapValue(unsigned code) const = 0;
  virtual unsigned reverseMapValue(unsigned index) const = 0;

  bool initFromModelValue(unsigned code) { return initValue(mapValue(code)); }
  void setStoredFromModelValue(unsigned code) { setStoredValue(mapValue(code)); }
  // For the generic device, a stored row 3 gives code 1.
  unsigned getStoredModelValue() const { return reverseMapValue(value); }
  template <std::integral Code>
  bool getModifiedModelValue(Code& code) const {
    unsigned index;
    // Without a modified value, `code` is left as it was and the index, which is not set then, is
    // not read.
    if (!getModifiedValue(index)) return false;
    code = static_cast<Code>(reverseMapValue(index));
    return true;
  }
};
// These three overloads translate between code and row; a code stored directly as the value would
// choose a wrong row. For the generic device, code 1 must become row 3 and not row 1, which is the
// linear fan curve.
template <class V>
void load(RecircBaseFlowTypeEnum& setting, const V& code) {
  setting.initFromModelValue(static_cast<unsigned>(code));
}
// Differs from load() in going through setStoredValue() instead of initValue().
template <class V>
void keep(RecircBaseFlowTypeEnum& setting, const V& code) {
  setting.setStoredFromModelValue(static_cast<unsigned>(code));
}
// The result tells whether `code` was written.
template <class V>
bool take(const RecircBaseFlowTypeEnum& setting, V& code) {
  return setting.getModifiedModelValue(code);
}

// Of one kind of device, which lists its `rows`.
template <class Self>
class FlowTypeOf : public Cloned<Self, RecircBaseFlowTypeEnum> {
 public:
  using Cloned<Self, RecircBaseFlowTypeEnum>::Cloned;

  const ValueList& getValueList() const override {
    // Built at the first call, once for each kind of device, and then shared by all its objects;
    // hence the return by reference.
    static const ValueList list = makeValueList(Self::rows);
    return list;
  }
  // For the generic device, code 3 is found in row 2.
  unsigned mapValue(unsigned code) const override { return indexOfCode(Self::rows, static_cast<int>(code), 0); }
  unsigned reverseMapValue(unsigned index) const override {
    // A row outside the table gives code 0 instead of a read past its end.
    return index < std::size(Self::rows) ? Self::rows[index].code : 0;
  }
};

// Of the generic device. With an inflow of primary fluid it has no fan curve.
class RecircFlowTypeEnum : public FlowTypeOf<RecircFlowTypeEnum> {
 public:
  using FlowTypeOf::FlowTypeOf;
  // Rows and codes part after the first: row 1 has code 2, row 2 has code 3 and row 3 has code 1.
  // Comparisons with the model's codes must therefore use getStoredModelValue().
  static constexpr EnumRow rows[] = {
      {"volumeFlowRate", 0}, {"linearFanCurve", 2}, {"nonLinearFanCurve", 3}, {"normalVelocityAtSupply", 1}};

  const ValueList& getValueList() const override {
    static constexpr Reason noCurve{"curveDisabled", "first make inflowOfPrimaryFluid false"};
    // The bars go by row, not by code: 1 and 2 are the two fan curves. They must be changed along
    // with the order of the rows.
    static const ValueList all = makeValueList(rows), withoutCurves = makeValueList(rows, {{1, noCurve}, {2, noCurve}});
    return selector == 0 ? all : withoutCurves;
  }
  // Inverted, because list 0 is the full one: true selects 0, false selects 1. A curve that is
  // already chosen remains the value.
  void setFanCurvesEnabled(bool on) { selector = !on; }
};

struct RecircTemperatureSideEnum : CodedEnum<RecircTemperatureSideEnum> {  // of the thermostat
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "applyThermostatTo";
  static constexpr EnumRow rows[] = {{"controlSide", 0}, {"secondarySide", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr std::optional<int> otherCode = 1;
};

struct RecircThermalTypeEnum : CodedEnum<RecircThermalTypeEnum> {  // how the device changes the air's temperature
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "thermalProperty";
  // The data set of the generic device compares the value with these positions, so their order
  // matters as well as their codes.
  static constexpr EnumRow rows[] = {
      {"temperatureChange", 0}, {"heatInputExtractionRate", 1}, {"heatExchanger", 2}, {"crac", 3}};
  static constexpr auto otherCode = noCode;
};

// Row 1 decides whether the fluid, the secondary flow rate and the configuration are shown.
struct HeatExchangerModelTypeEnum : CodedEnum<HeatExchangerModelTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "exchangerModel";
  static constexpr EnumRow rows[] = {{"simple", 0}, {"lmtd", 1}};
  static constexpr auto otherCode = noCode;
};

struct HeatExchangerConfigTypeEnum : CodedEnum<HeatExchangerConfigTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "configurationType";
  static constexpr EnumRow rows[] = {{"parallelFlow", 0}, {"counterFlow", 1}};
  static constexpr auto otherCode = noCode;
};

}  // namespace zyndata
