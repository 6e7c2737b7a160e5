// The choices of sized parts: dies, blocks with holes, enclosures, sloping plates, heat sinks and tilted resistances.
#pragma once

#include <optional>
#include <string>

#include "data/GappedEnum.h"

namespace zyndata {

struct DirectionFromOriginEnum : CodedEnum<DirectionFromOriginEnum> {  // an axis of the object
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"x0", 1}, {"y0", 2}, {"z0", 3}};
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists();  // the second names them "x", "y" and "z"
  unsigned listInForce() const { return selector != 0; }
};

struct DiePowerDissipationTypeEnum : CodedEnum<DiePowerDissipationTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"uniformDissipation", 0}, {"nonUniformDissipation", 1}};
  static constexpr auto otherCode = noCode;

  bool isNonUniform() const { return value == 1; }
};

struct DieNonUniformDissipationSourceTypeEnum : CodedEnum<DieNonUniformDissipationSourceTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"discreteSources", 0}, {"totalCoverageSources", 1}};
  static constexpr auto otherCode = noCode;

  bool isTotalCoverage() const { return value == 1; }
};

struct SimpleCollapseEnum : CodedEnum<SimpleCollapseEnum> {  // along the direction of the block's holes
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "collapseTo";
  static constexpr EnumRow rows[] = {{"noCollapse", 0}, {"lowFace", 1}, {"midPoint", 2}, {"highFace", 3}};
  static constexpr auto otherCode = noCode;
};

struct SizeTypeEnum : CodedEnum<SizeTypeEnum> {  // of an enclosure
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "sizeDefinition";
  static constexpr EnumRow rows[] = {{"internal", 0}, {"external", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr auto otherCode = noCode;
};

// Of one wall, which can follow its enclosure, or of the enclosure itself, which has the first two alone.
struct EnclosureWallModelLevelEnum : CodedEnum<EnclosureWallModelLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "modelingLevel";
  static constexpr EnumRow rows[] = {{"thick", 0}, {"thin", 1}, {"enclosureSet", 2}};
  static constexpr unsigned otherIndex = 1;
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists() { return {without({}), first(2)}; }
  unsigned indexFromModelValue(int code) const;

  void setOfEnclosure(bool on) { selector = on; }
  bool isEnclosureSet() const { return value == 2; }
};

struct SlopingBlockModelingLevelEnum : CodedEnum<SlopingBlockModelingLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"thick", 0}, {"thin", 1}};
};

struct SlopingBlockDimensionEnum : CodedEnum<SlopingBlockDimensionEnum> {  // what gives the slope
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"angle", 0}, {"sides", 1}};

  bool isBySides() const { return value == 1; }
};

struct HeatSinkTypeEnum : CodedEnum<HeatSinkTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"plateFin", 0}, {"pinFin", 1}};
};

struct HeatSinkModelingMethodEnum : CodedEnum<HeatSinkModelingMethodEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"detailed", 0}, {"compact", 1}};
};

struct HeatSinkPinShapeEnum : CodedEnum<HeatSinkPinShapeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"rectangular", 0}, {"circular", 1}};
};

struct HeatSinkPinArrangementEnum : CodedEnum<HeatSinkPinArrangementEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"inLine", 0}, {"staggered", 1}};
};

// How a heat sink is made. Two of its measures can rule out bonded fins, each with a number that the host shows beside
// the reason; the first is named when both do.
struct HeatSinkFabricationEnum : ShapedEnum<HeatSinkFabricationEnum> {
  using ShapedEnum::ShapedEnum;
  static constexpr EnumRow rows[] = {{"extrudedCast", 0}, {"bonded", 1}};

  void restrictBondedByGrooveDepth(bool on, double value);
  void restrictBondedByWidthDiameter(bool on, double value);
  void copyValueList(const EnumValue& other) override;

 private:
  void giveReason();

  std::optional<double> grooveDepth_, widthDiameter_;
};

// Its reason is a whole sentence, which belongs to the setting.
struct HeatSinkFinStyleEnum : ShapedEnum<HeatSinkFinStyleEnum> {
  using ShapedEnum::ShapedEnum;
  HeatSinkFinStyleEnum(const HeatSinkFinStyleEnum& other);  // a copy offers all, until its data set rules it out too
  HeatSinkFinStyleEnum& operator=(const HeatSinkFinStyleEnum&) = delete;
  static constexpr EnumRow rows[] = {{"uniform", 0}, {"fullTaper", 1}};

  // The measure that has to reach the minimum, in metres: 1 fin width, 2 pin width, 3 pin diameter; any other: none.
  void restrictFullTaper(unsigned rule, double minimum);
  void copyValueList(const EnumValue& other) override;

 private:
  unsigned rule_ = 0;
  double minimum_ = 0;
  std::string reason_;
};

// The axis about which a flat resistance is tilted. That across it is left out of the list; a value that stands there
// shows as the entry before it.
struct RotateAxisEnum : GappedEnum<RotateAxisEnum> {
  using GappedEnum::GappedEnum;
  static constexpr std::string_view defaultKey = "about";
  static constexpr EnumRow rows[] = {{"none", 0}, {"xAxis", 1}, {"yAxis", 2}, {"zAxis", 3}};
  static std::vector<ValueList> lists();  // all, then without each axis

  void setExcludedAxis(unsigned axis) {  // 0 leaves it as it was
    if (axis != 0) selector = axis;
  }
  unsigned getAxisCode() const { return static_cast<unsigned>(getStoredModelValue()); }

  unsigned missingRow() const { return selector == 1 || selector == 2 ? selector : noGap; }  // z stands last
  unsigned positionOfMissing() const { return selector - 1; }
};

}  // namespace zyndata
